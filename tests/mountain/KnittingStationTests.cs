/*
 * Checks the knitting stall, where a name becomes a pattern of short and long tones that the
 * player keys in with two needles in hand. KnittingPattern makes the pattern,
 * KnittingStationController follows the progress, and the thing on the plate, or a hat if there is
 * none, becomes wool. Tests of the place call Open first, then Put if something shall lie on the
 * plate, then take a needle and key tones with Use. Pattern tests need no place, so there is no
 * constructor that opens one.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Mountain;

/// <summary>Things become wool at the stall in the snow.</summary>
public sealed class KnittingStationTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Searches the stall anew at each call, so it also finds what was loaded after a journey.
    /// </summary>
    private T[] All<T>() where T : Component => world.FindAt<T>("WoolStall");
    private KnittingNeedleController[] Needles => All<KnittingNeedleController>();

    private void Open()
    {
        Resort.Open("Mountain/AtTheWool");
        world.Run(1.5f);
    }

    private WorldItem Put(string kind)
    {
        var plate = All<AttachPoint>().First(static p => p.Name == "Turn");
        var thing = Assets.Load<WorldItem>(kind).Copy(plate.Transform.Position + Vector3.Up, Quaternion.Identity);
        world.Step(3);
        // The thing goes through the assimilator nearest to the plate, and what Assimilate returns
        // is then attached, not the thing as such.
        All<AttachItemAssimilator>()
            .MinBy(a => Vector3.Distance(a.Transform.Position, plate.Transform.Position))
            .Assimilate(thing)
            .ForceAttachTo(plate, playEffects: false, mute: true);
        world.Step(3);
        return thing;
    }

    /// <summary>
    /// Keys one tone. The pause of 0.3 seconds afterwards keeps it apart from the next.
    /// </summary>
    private void Use(float seconds)
    {
        world.HoldKey(Key.E, seconds);
        world.Run(0.3f);
    }

    /// <summary>
    /// The letters are written in Morse code without gaps and cut at the length. "Apple Pie" begins
    /// .- .--. and takes only .- of the second P, which makes 8. Digits, spaces and signs are
    /// dropped: "Ice 9!" is .. -.-. and a dot. A short name isn't filled up, so "TV" has 5 tones.
    /// </summary>
    [Theory]
    [InlineData("Apple Pie", 8, ".-.--..-")]
    [InlineData("Ice 9!", 8, "..-.-..")]
    [InlineData("TV", 8, "-...-")]
    public void ANameIsAPattern(string name, int length, string pattern) => Assert.Equal(pattern, KnittingPattern.FromName(name, length));

    [Fact]
    public void WhatHasNoLettersHasAPatternOfItsOwn()
    {
        string pattern = KnittingPattern.FromName("42", 12);
        // Without letters the name itself serves as the seed. Such a pattern has the full length
        // and begins and ends with a long tone.
        Assert.Equal((pattern, 12), (KnittingPattern.FromSeed("42", 12), pattern.Length));
        Assert.Equal(("-", "-"), (pattern[..1], pattern[^1..]));
        Assert.NotEqual(pattern, KnittingPattern.FromSeed("43", 12));
    }

    [Theory]
    [InlineData(90f)]
    [InlineData(60f)]
    public void TwoNeedlesAndAKeyMakeWool(float displayRate)
    {
        Open();
        world.DisplayRate = displayRate;
        var duck = Put("Items/Duck"); // -.. ..- -
        world.Take(Needles[0]);
        world.Run(1.2f);
        // Only one needle was taken; the other must have come into the other hand by now.
        Assert.All(Needles, static n => Assert.True(n.GrabbableItem.IsCurrInHand));

        // Duck begins with a long tone, so a key held for 0.3 seconds must not count as progress.
        Use(0.3f); // too short for a long tone
        Assert.Equal(0f, All<KnittingStationController>().Single().GetProgress);
        // D and U give -.. and ..-, and the first two tones of C, -., fill the eight. A long tone
        // is held for 0.8 seconds here, a short one for 0.05.
        foreach (char tone in "-....--.") Use(tone == '-' ? 0.8f : 0.05f);
        Assert.Equal("Knitted Duck", duck.ItemName);

        // With that done, they practise: an A is a short and a long one.
        var letter = Find<KnittingPatternStepController>();
        var words = letter.GetBelow<Engine.Text>();
        Use(0.05f);
        Use(0.1f); // too short
        // After a failure the same letter stays to be tried again from its first tone.
        Assert.Equal((KnittingPatternStepController.StepState.Failed, "A"), (letter.State, words.Value));
        Use(0.05f);
        Use(0.5f);
        Assert.Equal("B", words.Value);

        Input.Mouse.Report(MouseControl.Left, false);
        world.Run(1f);
        Assert.All(Needles, static n => Assert.True(n.Get<AttachItem>().HasParent));

        // A walk makes no second one.
        int delivered = 0;
        // Subscribed only after the duck is done, so the count holds just what switching the
        // station off and on sets off.
        WorldEventsManager.Instance.OnEventOccurred += happened => delivered += happened.Contains(WorldEvents.DELIVERED) ? 1 : 0;
        var station = All<KnittingStationController>().Single();
        (station.Enabled, station.Enabled) = (false, true);
        Assert.Equal(0, delivered);
    }

    [Fact]
    public void ABiteBeginsAnew()
    {
        Open();
        var apple = Put("Items/Apple");
        var station = All<KnittingStationController>().Single();
        world.Take(Needles[0]);
        world.Run(1.2f);
        // Apple begins with a short tone, so this one counts, and there is progress to lose.
        Use(0.05f);
        Assert.True(station.GetProgress > 0f);
        apple.Get<EdibleItem>().TakeBite(null);
        // The bite changes the thing on the plate, and progress is back at zero before the next
        // step.
        Assert.Equal(0f, station.GetProgress);

        // Who leaves takes no needle along, and finds two.
        world.Travel("Mountain/AtTheHotTub");
        world.Travel("Mountain/AtTheWool");
        Assert.Equal((2, 0f), (Needles.Length, station.GetProgress));
        Assert.All(Needles, static n => Assert.True(n.Get<AttachItem>().HasParent));
    }

    [Fact]
    public void WithNothingOnThePlateAHatGrowsBetweenTheNeedles()
    {
        Open();
        world.Take(Needles[0]);
        world.Run(1.2f);
        // Four short tones are an H, the first letter of the hat's pattern.
        foreach (char tone in "....") Use(0.05f); // H
        var hat = Find<KnittableItem>();
        Assert.Equal((0, false), (hat.CurrentStepIndex, hat.GrabbableItem.Enabled));
        Assert.InRange(Vector3.Distance(hat.Transform.Position, Needles[0].Tip.Position), 0f, 0.15f);
        Assert.False(IsSaved(hat)); // nobody finds it whole after a night

        Input.Mouse.Report(MouseControl.Left, false); // who puts the needles down loses it
        world.Run(1f);
        Assert.Empty(World.Current.Scenes.FindAll<KnittableItem>());

        world.Take(Needles[0]);
        world.Run(1.2f);
        // The whole word is keyed from the start, since the first hat was lost: .... for H, .- for
        // A and - for T.
        foreach (char tone in ".....--") Use(tone == '-' ? 0.8f : 0.05f);
        hat = Find<KnittableItem>();
        Assert.True(hat is { IsFullyKnitted: true, GrabbableItem.Enabled: true, Transform.LocalScale.x: > 0.9f });
        Assert.True(hat.Get<AttachItem>().HasParent);
        // The finished hat hangs on something. IsSaved looks among loose items only, so it has to
        // be taken off first.
        hat.Get<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        world.Step(2);
        Assert.True(IsSaved(hat));

        // Compares templates, not objects: a hat counts as saved if a place remembers a loose item
        // of its kind.
        static bool IsSaved(KnittableItem hat) =>
            World.Current.Scenes.FindAll<PlaceMemory>().SelectMany(static p => p.LooseItems).Any(i => i.Item.ID == hat.SceneObject.Template);
    }

    [Fact]
    public void ALeverTurnsThePlaceIntoWoolAndBack()
    {
        Open();
        var switcher = All<ToggleObjectBasedOnHingeState>().Single();
        var lever = switcher.GetBelow<GrabbableHinge>();
        Assert.Equal(Shader.Lit, Material.Plain.Shader);
        lever.LockLower();
        world.Run(0.3f);
        Assert.Equal("Knit", Material.Plain.Shader.Name);
        world.GoTo("Mountain/Mountain_LodgeFireplace");
        switcher.SceneObject.SetActive(false);
        // Material.Plain is shared by everything that uses it, so the wool must go when the
        // lever's object is switched off, even with the lever still down.
        Assert.Equal(Shader.Lit, Material.Plain.Shader);
    }
}
