/*
 * Covers the river's fish: catching and weighing them, feeding and colouring them, keeping the
 * river stocked, and their leaps and mishaps. The constructor opens the river and runs it for a
 * second. Some tests wait for fish that swim by, while others make their own at a chosen place to
 * be independent of chance. Time only passes through Run, Step and the helpers that use them, so a
 * check made straight after a call sees its immediate effect.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;
using FishColoring = FishController.FishColoring;
using FishState = FishController.FishState;

namespace Tidewick.Tests.Forest;

public sealed class FishTests : IDisposable
{
    private readonly TestWorld world = new();

    public FishTests()
    {
        Resort.Open("Forest/River");
        world.Run(seconds: 1);
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// The search runs again at each use, so counts and loops see the fish that are active at that
    /// moment.
    /// </summary>
    private static IEnumerable<FishController> Fish => World.Current.Scenes.FindAll<FishController>().Where(static f => f.IsActive);
    private static Vector3 Eyes => Rig.Head.Transform.Position;
    private static string ScaleText => Find<BrainControlledModule_RiverFishScale>().Transform.Find("Name").Get<Engine.Text>().Value;

    private static FishController Make(string path, Vector3 place) => Assets.Load<FishController>(path).Copy(place, Quaternion.Identity);

    /// <summary>One passes by the stand every few seconds.</summary>
    private FishController WaitForFishWithinReach()
    {
        // Looks ten times a second for up to 40 seconds, and then throws, so a caller never gets
        // null.
        for (int i = 0; i < 400; i++)
        {
            world.Run(seconds: 0.1f);
            if (Fish.FirstOrDefault(static f => f.State == FishState.SwimRiver && Vector3.Distance(f.Transform.Position, Eyes) < 1.5f) is { } fish) return fish;
        }
        throw new InvalidOperationException("No fish came by.");
    }

    [Fact]
    public void AMouseCatchesOneAndPutsItOnTheScale()
    {
        FishController fish = null!;
        // No fish is chosen at first, and null differs from Grabbed, so the loop starts. It ends
        // with a catch or after four tries.
        for (int i = 0; i < 4 && fish?.State != FishState.Grabbed; i++) // some slip away
        {
            fish = WaitForFishWithinReach();
            // The pointer follows it until the hand is there.
            Play(
                "0: { mouse: { left: up } } "
                    + string.Concat(Enumerable.Range(0, 30).Select(i => $"{i * 3}: {{ mouse: {{ aim: {fish.Name} }} }} "))
                    + "100: { mouse: { left: down } }",
                130);
        }
        Assert.Equal(FishState.Grabbed, fish.State);

        // The aim is repeated because the hand still moves after the first one. The fish is let go
        // only at 160, well after the last aim has ended at 90.
        Play("0: { mouse: { aim: Plate in: 40 } } 55: { mouse: { aim: Plate in: 10 } } 80: { mouse: { aim: Plate in: 10 } } 160: { mouse: { left: up } }", 240);
        Assert.Equal($"{fish.Coloring} {fish.Species}".ToUpperInvariant(), ScaleText);

        // It makes room for the next one.
        world.HoldButton(true);
        // Half a metre to the left, one below the eyes and 1.8 ahead is over the river, so the
        // fish isn't dropped back onto the scale.
        world.PointAt(Eyes + new Vector3(-0.5f, -1f, 1.8f), 120);
        world.HoldButton(false);
        world.Run(2f);
        Assert.Equal("NO FISH", ScaleText);
    }

    [Theory] // from the eyes
    [InlineData(-0.3f, -0.8f, 2.8f)]
    [InlineData(-0.3f, -0.8f, 6f)] // near the other bank
    [InlineData(0.66f, -0.4f, 0.79f)] // before a sign that stands in it
    public void OneFromTheScaleSwimsOffWhereverAMouseLetsGoOverTheRiver(float right, float up, float ahead)
    {
        var fish = Make("Forest/Trout", Eyes);
        world.Step(2);
        // Attaching it by force skips the catch, so each case begins with a fish that already lies
        // on the scale.
        fish.Get<AttachItem>().ForceAttachTo(Find<BrainControlledModule_RiverFishScale>().FishAttach, playEffects: false, mute: true);
        world.Run(1f);
        world.Take(fish);
        world.PointAt(Eyes + new Vector3(right, up, ahead), 120);
        world.HoldButton(false);
        world.Run(2f);
        Assert.Equal(FishState.SwimRiver, fish.State);
    }

    [Fact]
    public void TheyEatTheTreatsThatAreThrownToThem()
    {
        var launcher = Find<TreatLauncherTool>();
        world.Click(launcher);
        launcher.GetBelow<GrabbableSlider>().SetNormalizedAxisValue(0f);
        EdibleItem eaten = null;
        // Fish that are inactive now may swim by later, so their mouths are listened to as well.
        foreach (var fish in World.Current.Scenes.FindAll<FishController>(includeInactive: true))
            fish.GetBelow<MouthController>(includeInactive: true).OnBiteTaken += food => eaten = food;
        // Shoots up to 20 treats, a second or more apart, and stops at the first bite.
        for (int i = 0; i < 20 && eaten is null; i++)
        {
            world.Click(Eyes + new Vector3(0f, -1f, 2.4f), frames: 40);
            world.Run(1f);
        }
        Assert.NotNull(eaten);
    }

    [Fact]
    public void TheScaleSaysWhatItAsksForNext()
    {
        var scale = Find<BrainControlledModule_RiverFishScale>();
        // Asked looks for the active text at each call, so it also works if the scale shows its
        // next wish on another text.
        Assert.Equal("Pink salmon, green perch", Asked());
        Complete("PinkSalmon", "GreenPerch");
        Assert.Equal("Red trout, yellow catfish", Asked());

        string Asked() => scale.AllBelow<Engine.Text>().Single(static t => t.Name == "Wanted" && t.IsActive).Value;
    }

    [Fact]
    public void TheScaleNamesAFishFromTheSea()
    {
        var puffer = Make("DiveSite/PufferFish", Eyes);
        world.Step(2);
        puffer.Get<AttachItem>().ForceAttachTo(Find<BrainControlledModule_RiverFishScale>().FishAttach, playEffects: false, mute: true);
        // Read without another step, so attaching the fish has to change the text at once.
        Assert.Equal("YELLOW PUFFERFISH", ScaleText);
    }

    [Fact]
    public void WhatItEatsItTurnsInto()
    {
        var fish = Make("Forest/Trout", new(13f, 0.5f, 18.3f));
        var bait = Assets.Load<WorldItem>("Forest/BerryBait");
        // The fish moves, so each bait is placed anew, just before its mouth: 0.19 ahead and 0.02
        // down in the fish's own space. Two berries are needed to see both changes, the colour and
        // the size.
        for (int bite = 0; bite < 2; bite++)
        {
            bait.Copy(fish.Transform.ToWorldPoint(new(0f, -0.02f, 0.19f)), Quaternion.Identity);
            world.Run(seconds: 0.8f);
        }
        Assert.Equal(FishColoring.Red, fish.Coloring);
        Assert.Equal("Big Red Trout", fish.WorldItem.ItemName);
        Assert.True(FishController.IsBigFish(fish.WorldItem));
    }

    [Fact]
    public void ColorsAreMatched()
    {
        var fish = Make("Forest/Trout", new(13f, 0.5f, 18.3f));
        (Color, FishColoring)[] cases =
        [
            (new(1f, 0f, 0.05f), FishColoring.Red), // hues go round
            (new(0.2f, 0.9f, 0.2f), FishColoring.Green),
            (new(0.9f, 0.9f, 0.9f), FishColoring.White),
            (new(0.05f, 0.05f, 0.1f), FishColoring.Black),
        ];
        // The last colour has blue as its strongest part and still counts as black, so darkness
        // goes before hue. The first leans a little towards blue and still counts as red.
        foreach (var (color, expected) in cases) Assert.Equal(expected, (FishColoring)fish.GetColorType(color));
    }

    [Fact]
    public void NeitherFishNorFruitPileUp()
    {
        world.Run(seconds: 5);
        // Noted before the first journey, because at the beach the current group is another one.
        var home = MultiSceneController.Instance.CurrentSceneGroup.Name;
        for (int journey = 0; journey < 3; journey++)
        {
            // Fish or fruit left over from an earlier visit would add to these counts, so the same
            // limits have to hold in each round.
            Assert.InRange(Fish.Count(), 12, 18);
            Assert.Equal(6, World.Current.Scenes.FindAll<EdibleItem>().Count(static f => f.IsActive && f.WorldItem.Data.Name is "Apple" or "Orange" or "Lemon"));
            world.TravelTo("Beach");
            world.TravelTo(home, Assets.Load<TeleportZoneData>("Forest/AtTheRiver"));
        }
    }

    [Fact]
    public void TheRiverStaysStocked()
    {
        var spawner = Find<FishControllerSpawner>();
        Assert.InRange(spawner.GetTotalFishInRiver(), 12, 17); // some on their way up, and some that began next to the river's end
        world.Run(seconds: 60); // all that were there at first are gone by then
        Assert.InRange(spawner.GetTotalFishInRiver(), 10, 18);
        // Pink salmon pass the place where red ones are at home.
        for (int i = 0; i < 30 && !Fish.Any(IsBeyond); i++) world.Run(seconds: 3);
        // The wait before this lasts at most 90 seconds, in steps of three, and ends as soon as
        // one such salmon is seen.
        Assert.Contains(Fish, IsBeyond);
        Assert.InRange(Fish.Count(static f => f.State != FishState.SwimRiver), 0, 2); // in the middle of a leap
        // Switching it off has to empty the river at once, as the next check comes without a step.
        // The sign that depends on the count gets two steps to follow.
        spawner.EnableSpawning(false);
        Assert.Equal(0, spawner.GetTotalFishInRiver());
        world.Step(2);
        Assert.True(World.Current.Scenes.FindAll<ToggleObjectsBasedOnFishInZone>().Single().Transform.Find("Out").SceneObject.ActiveSelf);

        static bool IsBeyond(FishController fish) => fish.Name == "Salmon" && fish.Transform.Position.z > 9f;
    }

    [Fact]
    public void AGuestsFedFishLeavesTheRiverAtItsEnd()
    {
        // Made close to where the river's fish swim, and fed first, because the flag that eating
        // sets is what this case is about.
        var fish = Make("Forest/Trout", new(14f, -0.2f, 20.5f));
        var bait = Assets.Load<WorldItem>("Forest/BerryBait");
        bait.Copy(fish.Transform.ToWorldPoint(new(0f, -0.02f, 0.19f)), Quaternion.Identity);
        world.Run(seconds: 0.8f);
        Assert.True(fish.HasModifiedAsResultOfEating);

        Find<FishControllerSpawner>().FishGotToEndOfRiver(fish);
        world.Run(seconds: 0.3f);
        // The reference itself is still set, so this asks the engine whether the fish has been
        // destroyed.
        Assert.False(fish);
    }

    [Fact]
    public void WhoLandsOnItsNoseSwimsOn()
    {
        var fish = Make("Forest/Perch", new(14f, -0.8f, 20.5f));
        // Points it straight down. Six seconds later an Up.y of at least 0.6 means that it leans
        // by no more than about 53 degrees.
        fish.Transform.Rotation = Quaternion.LookRotation(Vector3.Down, Vector3.Right);
        world.Run(seconds: 6);
        Assert.InRange(fish.Transform.Up.y, 0.6f, 1f);
    }

    [Fact]
    public void WhoBacksIntoTheQuaySwimsOn()
    {
        world.GoTo("Forest/AtTheTargets"); // or it might leap
        var stuck = new Vector3(13.81f, -0.19f, 19.07f);
        var fish = Make("Forest/Perch", stuck);
        for (int i = 0; i < 150; i++)
        {
            // The pose is set again in each of 150 frames, so the fish stays stuck however it
            // struggles. Only after that is it free to get away by itself.
            fish.Get<Body>().SetPose(stuck, new Quaternion(0.00311f, 0.00066f, 0.62071f, 0.78404f)); // on its side, its tail towards the bank
            fish.Get<Body>().Halt();
            world.Step();
        }
        world.Run(6f);
        Assert.True(Vector3.Distance(fish.Transform.Position, stuck) > 0.5f, $"It is still at {fish.Transform.Position}");
    }

    [Fact]
    public void InTheLeapingHourTheyLeapThroughHoops()
    {
        PushWithMouse("GameButton");
        var hoop = Find<RiverGameController>().Transform.Find("2");
        // Read before the hoop has risen, as both the rise and the return at the end are measured
        // from here.
        float sunk = hoop.Position.y;
        world.Run(seconds: 2);
        var middle = hoop.ToWorldPoint(new(0f, 0.5f, 0f));
        Assert.InRange(middle.y - sunk, 2f, 3f);

        // A set counts a fish once, though it may be near the middle for several frames of one
        // leap.
        var through = new HashSet<FishController>();
        for (int i = 0; i < 1200; i++)
        {
            world.Step();
            through.UnionWith(Fish.Where(f => f.State == FishState.Jump && Vector3.Distance(f.Transform.Position, middle) < 0.3f));
        }
        Assert.InRange(through.Count, 2, 15);

        world.Run(seconds: 35);
        Assert.Equal(sunk, hoop.Position.y, 0.01f);
    }

    [Fact]
    public void TheMouseLetsThePlaqueSpeak()
    {
        var plaque = Find<HikingPlaque>();
        // Given a name of its own, since the script finds its target by name.
        plaque.GetBelow<PushableButton>().Transform.Name = "PlaqueButton";
        PushWithMouse("PlaqueButton");
        Assert.True(plaque.GetBelow<AudioSourceHelper>().IsPlaying);
    }

    /// <summary>
    /// Aims twice so that the hand has settled before the press at 90. The button is held for 25
    /// frames, and 116 lies just past the release, so no caller is left with it down.
    /// </summary>
    private void PushWithMouse(string button) =>
        Play($"0: {{ mouse: {{ aim: {button} in: 25 }} }} 40: {{ mouse: {{ aim: {button} in: 5 }} }} 90: {{ mouse: {{ left: down }} }} 115: {{ mouse: {{ left: up }} }}", 116);
}
