/*
 * Plays the stage in a simulated world and checks what is said, what is eaten and what is left
 * lying about. Each test opens "Stage" in its own TestWorld, since xUnit builds the class anew for
 * every test and disposes it afterwards. The tests of the plays hook OnBotVoiceBeganPlaying on the
 * bots, let time pass and compare the names of the lines heard. A handler has to be added before
 * the time it should cover, as it hears nothing that was said earlier. The two tests at the desk
 * read the curtain's scale instead.
 */
using QuillfenVR;
using QuillfenVR.Brain;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Bots;

/// <summary>The play on the open-air stage, from the front row.</summary>
public sealed class StageTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void TheGuestGetsTheRestOfTheTreasure()
    {
        Resort.Open("Stage");
        var spoken = new List<string>();
        var bots = World.Current.Scenes.FindAll<Bot>();
        // All bots write into the same list, so it keeps the order of the lines across speakers.
        foreach (var bot in bots) bot.VoiceController.OnBotVoiceBeganPlaying += l => spoken.Add(l.Info.Name);
        var gull = Find<Bot>("TheFizz").InventoryController;
        gull.AddItemToInventory(SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>("Items/Apple"), gull.InventoryLocation.Position)); // a guest's: she leaves it whole
        // Ends with the step in which the last line begins, or after 5400 steps. In the latter
        // case the comparison below fails and shows how far the play came.
        for (int i = 0; i < 60 * 90 && !spoken.Contains("Stage/TheEnd"); i++) world.Step();
        world.Run(4f);
        // Names may carry a folder, so "Stage/TheEnd" is cut down to "TheEnd". The order counts,
        // and so does a line too many.
        Assert.Equal("LandHo Treasure Albatross Guard Safe Smaller FarAway Wise Psst Smile TheEnd", string.Join(' ', spoken.Select(static s => s.Split('/')[^1])));

        // Single allows just one bitten thing on the stage. Had the gull bitten the apple she was
        // given, there would be two and this would throw.
        var rest = world.FindAt<EdibleItem>("Stage").Single(static e => e.NumOfBitesRemaining < e.TotalNumOfBites);
        Assert.True(Vector3.Distance(rest.Transform.Position, Rig.Head.Transform.Position) < 0.9f);
        // From one bite up to one less than the total: neither eaten up nor whole.
        Assert.InRange(rest.NumOfBitesRemaining, 1, rest.TotalNumOfBites - 1);

        world.GoTo("Stage/OnTheStage"); // the players step aside, and take nothing back
        world.Run(2f);
        Assert.EndsWith("OneBeginsNow", spoken[^1]); // or nobody would greet who stands before a curtain
        // The reference converts to true as long as the object exists, so this says that the rest
        // is still there. The same reference has to turn false once the next play is set up.
        Assert.True(rest);
        Assert.Single(world.FindAt<CameraPicture>("Stage"));

        world.GoTo("Stage/InTheFrontRow"); // where the next play has a whole one
        world.Run(8f);
        Assert.False(rest);
        Assert.InRange(Vector3.Distance(world.FindAt<CameraPicture>("Stage")[0].Transform.Position, Find<Transform>("LeftOnTheTable").Position), 0f, 0.5f); // and the photo doesn't hang in the way
    }

    [Fact]
    public void ItIsPlayedAgainAfterAJourney()
    {
        // The handlers are added only after the return, to the bots found in the world at that
        // time.
        Resort.Open("Stage");
        world.Run(8f);
        world.TravelTo("Beach");
        world.TravelTo("Resort");
        world.GoTo("Stage/InTheFrontRow");
        string first = "";
        // Each line that begins overwrites the last one, so the assertion also demands that no
        // second line has begun within these 6 seconds.
        foreach (var bot in World.Current.Scenes.FindAll<Bot>()) bot.VoiceController.OnBotVoiceBeganPlaying += l => first = l.Info.Name;
        world.Run(6f);
        Assert.Equal("LandHo", first);
    }

    [Fact]
    public void OnlyWhoSeesThePlayRemembersIt()
    {
        // The guest leaves after 3 seconds and later comes by the front row for just one. Neither
        // visit may count as having seen the play, even after 15 more seconds elsewhere.
        Resort.Open("Stage");
        world.Run(3f);
        foreach (string zone in new[] { "Stage/AtTheDesk", "Stage/InTheFrontRow", "Square/AtTheNotices" })
        {
            world.GoTo(zone);
            world.Run(1f);
        }
        world.Run(15f);
        Assert.False(IsDone("PlaySeen"));
        world.GoTo("Stage/InTheFrontRow");
        var spoken = new List<string>();
        foreach (var bot in World.Current.Scenes.FindAll<Bot>()) bot.VoiceController.OnBotVoiceBeganPlaying += l => spoken.Add(l.Info.Name.Split('/')[^1]);
        world.Run(15f);
        // The play has to start from its first line, not go on from where the guest left it.
        Assert.Equal(["LandHo", "Treasure"], spoken.Take(2));
    }

    /// <summary>The captain had a banana in his hand, or the gull was about to give it away.</summary>
    [Theory]
    [InlineData("LandHo")]
    [InlineData("Psst")]
    public void WhoGoesAwayMeanwhileFindsNothingDropped(string line)
    {
        Resort.Open("Stage");
        bool isSpoken = false;
        foreach (var bot in World.Current.Scenes.FindAll<Bot>()) bot.VoiceController.OnBotVoiceBeganPlaying += l => isSpoken |= l.Info.Name == line;
        // Goes on only until the line in question begins, so that the guest leaves while the
        // banana is in use.
        world.RunUntil(() => isSpoken, seconds: 60);
        var supper = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(Assets.Load<UniqueObjectData>("Stage/TheSupper"));
        // Switched on by hand, so that the last assertion proves that coming back puts it away.
        supper.SceneObject.SetActive(true); // of the other play
        world.GoTo("Resort/AtTheStove");
        world.Run(2f);
        world.GoTo("Stage/InTheFrontRow");
        // Of the bananas at the stage, those attached to something are left out of the count
        // below. A dropped one would have no parent and make two, which Single refuses.
        world.Run(1f);
        // the one on the table
        Assert.Single(
            world.FindAt<PickupableItem>("Stage"), static i => i.WorldItem.Data?.Name == "Banana" && i.Get<AttachItem>() is not { HasParent: true });
        Assert.False(supper.SceneObject.ActiveSelf);
    }

    [Fact]
    public void OneSupperIsTheRightOne()
    {
        Resort.Open("Stage");
        world.Run(5f); // both have their roles
        var spoken = new List<string>();
        foreach (var bot in World.Current.Scenes.FindAll<Bot>()) bot.VoiceController.OnBotVoiceBeganPlaying += l => spoken.Add(l.Info.Name.Split('/')[^1]);
        // Swaps the brain of the play for that of the supper while the bots stay the same. The
        // handlers are already in place, so they hear the supper from its beginning.
        UniqueObjectManager.Instance.GetComponentByUniqueObjectData<BrainControlledObjectInstance>(Assets.Load<UniqueObjectData>("Stage/ThePlay"))
            .ManualSetBrain(Assets.Load<BrainData>("Stage/Supper"));
        world.Run(16f);
        var captain = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(Assets.Load<UniqueObjectData>("Stage/TheCaptain")).InventoryController;
        int tries = 0;
        foreach (string food in new[] { "Apple", "Banana", "Lemon" })
        {
            // Asked before each helping, so nothing more is served once the right food was found.
            // After the third there is no further look, which is why the line is asserted below.
            if (spoken.Contains("IRememberNow")) break;

            tries++;
            captain.AddItemToInventory(SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>($"Items/{food}"), captain.InventoryLocation.Position));
            world.Run(14f);
        }
        Assert.Contains("IRememberNow", spoken);
        // Each wrong helping earns one complaint and one hint. If the third food is the right one,
        // tries is 3 and both counts are 2; if the first is, both are 0.
        Assert.Equal(tries - 1, spoken.Count(static l => l == "ThatWasBreakfast"));
        Assert.Equal(tries - 1, spoken.Count(static l => l is "ItWasRed" or "ItWasBent" or "ItWasSour"));
    }

    [Fact]
    public void AClickOnTheCrankRaisesTheCurtainAndTheNextOneLowersIt()
    {
        Resort.Open("Stage");
        world.GoTo("Stage/AtTheDesk");
        var curtain = World.Current.Scenes.FindAll<MeshRenderer>().Single(static r => r.Mesh?.Name == "leftcurtain").Transform;
        // Taken while the curtain is down, as the measure for the ratios below, whatever scale the
        // model has.
        float down = curtain.LocalScale.x;
        foreach (bool rises in (bool[])[true, false, true])
        {
            world.Click(Find<GrabbableHinge>("Crank"));
            world.Run(1f);
            // A raised curtain is gathered to at most 0.3 of its width, a lowered one is back to
            // at least 0.9. The third click shows that it can be raised again.
            Assert.InRange(curtain.LocalScale.x / down, rises ? 0f : 0.9f, rises ? 0.3f : 1f);
        }
    }

    [Fact]
    public void TheDeskWorksSceneryAndCurtain()
    {
        Resort.Open("Stage");
        world.GoTo("Stage/AtTheDesk");
        Lever("Sea").SetNormalizedAxisValue(1f);
        Lever("Crank").Get<WorldItem>().Report(WorldEvents.RELEASED);
        world.Run(1f);
        Assert.False(IsRemembered()); // it was only touched
        for (int i = 0; i < 90; i++)
        {
            // Starts at 0.5, reaches about 0.994 at i = 44, wraps to about 0.006 at i = 45 and
            // ends at 0.5 again. The crank is thus back where it was, and only the way round can
            // have raised the curtain.
            Lever("Crank").SetNormalizedAxisValue((0.5f + (i / 89f)) % 1f); // once round
            world.Step();
        }
        var looks = World.Current.Scenes.FindAll<MeshRenderer>();
        Assert.True(looks.Single(static r => r.Mesh?.Name == "seascenery").Transform.LocalPosition.y < -5f);
        // The night's lever was not touched, so its scenery has to stay up while the sea goes
        // down.
        Assert.True(looks.Single(static r => r.Mesh?.Name == "nightscenery").Transform.LocalPosition.y > 0f);
        Assert.InRange(looks.Single(static r => r.Mesh?.Name == "leftcurtain").Transform.LocalScale.x, 0f, 0.2f);

        world.Run(1f);
        Assert.True(IsRemembered());

        static bool IsRemembered() => IsDone("CurtainRaised");
        static LimitedIndirectGrabbableController Lever(string name) => Find<LimitedIndirectGrabbableController>(name);
    }
}
