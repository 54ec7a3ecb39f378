/*
 * Sends the player between the terrace's zones and between scene groups, and checks what comes
 * along, what stays behind, and in which order listeners are told. Others make listeners fail,
 * stop a transition or ask for another one midway, and expect the game to end in a definite place.
 * The constructor opens the resort and lets it settle, so that scripted hand positions meet the
 * things there. Zones are reached through TeleportManager, scene groups through
 * MultiSceneController; a zone such as ToTheBeach involves both. Input is scripted with Play in
 * frames, where a plus counts from the entry before.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Platform;

/// <summary>The player goes about the terrace, and across the bay.</summary>
public sealed class JourneyTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly MasterHMDAndInputController rig;

    public JourneyTests()
    {
        Resort.Open("Resort");
        rig = Rig;
        world.Step(150); // everything has come to rest
    }

    public void Dispose() => world.Dispose();

    private static TeleportManager Teleports => TeleportManager.Instance;
    private static SaveStateManager Saving => SaveStateManager.Instance;

    /// <summary>
    /// Measures from the right hand, the one that the script in WhatIsHeldComesAlong closes around
    /// the mug.
    /// </summary>
    private float FromHand(GrabbableItem item) => Vector3.Distance(item.Transform.Position, rig.Hands[1].Transform.Position);

    [Fact]
    public void WhatIsHeldComesAlong()
    {
        Play("""
            0:   { right: { at: [.19 .8 .49] } }
            20:  { right: { grip: down } }
            +10: { right: { at: [.2 1.2 .3] in: 30 } }
            """);
        // The lift starts at frame 30 and takes 30, which leaves ten frames for the mug to come to
        // rest in the hand.
        world.Step(70);
        var mug = rig.Hands[1].InteractionHandController.CurrGrabbedItem;
        Assert.Equal("Mug", mug.Name);
        float grip = FromHand(mug);

        foreach (string place in (string[])["Resort/AtTheRailing", "Resort/ToTheBeach", "Beach/InTheShade", "Beach/ToTheTerrace"])
        {
            world.Travel(place);
            // Asks the hand again at each stop instead of keeping the first reference, so the
            // check doesn't depend on the mug staying the same object.
            var held = rig.Hands[1].InteractionHandController.CurrGrabbedItem;
            Assert.Equal("Mug", held.Name);
            Assert.InRange(FromHand(held), grip - 0.02f, grip + 0.02f);
            // The mug has to belong to the scene of the zone arrived at. What belongs to a place
            // left behind is switched off with it, as WhatIsPutDownStaysAndWaits shows.
            Assert.Equal(Teleports.CurrentZone.SceneObject.Scene, held.SceneObject.Scene);
        }
        Assert.Equal("AtTheTable", Teleports.CurrentZone.Name);
    }

    [Fact]
    public void WhatIsPutDownStaysAndWaits()
    {
        var banana = World.Current.Scenes.FindAll<PickupableItem>().Single(static i => i.Name == "Banana");
        var place = banana.Transform.Position;
        world.Travel("Resort/ToTheBeach");
        // The banana is inactive but not destroyed, so the same reference can be asked again after
        // the return.
        Assert.False(banana.SceneObject.ActiveInHierarchy);
        Assert.Equal("Beach", MultiSceneController.Instance.CurrentSceneGroup.Name);
        Assert.Null(Teleports.Teleport(Assets.Load<TeleportZoneData>("Resort/AtTheStove"), instant: false)); // a host's call from there comes too late
        var ball = World.Current.Scenes.FindAll<PickupableItem>().Single(static i => i.Name == "Ball");
        ball.Transform.Position += new Vector3(-0.5f, 0.3f, 0f);
        // Lets the lifted ball fall and come to rest, as its position is compared across two
        // journeys below.
        world.Step(200);
        var dropped = ball.Transform.Position;

        world.Travel("Beach/ToTheTerrace");
        Assert.True(banana.SceneObject.ActiveInHierarchy);
        Assert.True((banana.Transform.Position - place).Length < 0.02f);
        Assert.False(ball.SceneObject.ActiveInHierarchy);

        world.Travel("Resort/ToTheBeach");
        // Compared with where the ball was dropped, not with where the beach first had it: a
        // second visit must not reset the place.
        Assert.True((ball.Transform.Position - dropped).Length < 0.02f);
    }

    [Fact]
    public void AJourneyIsToldInOrder()
    {
        var told = new List<string>();
        Teleports.OnTeleportFadeOutBegan += (to, from, _) => told.Add($"dark soon {from.Name}>{to.Name}");
        Teleports.OnTeleportFadeOutFinished += (_, _) => told.Add($"dark {rig.ScreenFader.CurrentAlpha}");
        // While this is told the current zone must still be the old one; in OnTeleport it must be
        // the new one, with the rig already standing there.
        Teleports.OnWillTeleport += (_, _) => told.Add($"leaving {Teleports.CurrentZone.Name}");
        Teleports.OnTeleport += (_, _) => told.Add($"arrived {Teleports.CurrentZone.Name} {rig.Origin.Position == Teleports.CurrentZone.Position}");
        WorldEventsManager.Instance.OnEventOccurred += happened =>
        {
            if (happened.StartsWith("TELEPORTED")) told.Add(happened);
        };
        world.Travel("Resort/AtTheRailing");
        // Compares the whole list, so an event that is missing, repeated or out of order fails.
        // Darkness has to be complete before the player leaves.
        Assert.Equal(["dark soon AtTheTable>AtTheRailing", "dark 1", "leaving AtTheTable",
            "TELEPORTED_FROM:PlayerHead:Terrace", "TELEPORTED_TO:PlayerHead:Terrace", "TELEPORTED:PlayerHead", "arrived AtTheRailing True"], told);
        Assert.Equal(0f, rig.ScreenFader.CurrentAlpha);
    }

    [Fact]
    public void NothingStopsAJourney()
    {
        // Whoever listens fails, and somebody who can't wait asks for another place in every frame.
        var scenes = MultiSceneController.Instance;
        int faults = 0;
        Teleports.OnTeleportFadeOutBegan += (_, _, _) => Fail();
        Teleports.OnWillTeleport += (_, _) => Fail();
        Teleports.OnTeleport += (_, _) => Fail();
        Saving.OnPreprocessSave += _ => Fail();
        scenes.OnSceneGroupTransitionBegan += (_, _) => Fail();
        scenes.OnSceneGroupTransitionPreResourceCleanup += (_, _) => Fail();
        scenes.OnSceneGroupReady += _ => Fail();
        scenes.OnSceneGroupTransitionEnded += (_, _) => Fail();
        rig.ScreenFader.OnFadeOutComplete += Fail;
        Saving.SetSaveStateIndex(4);

        Assert.NotNull(Teleports.Teleport(Assets.Load<TeleportZoneData>("Resort/ToTheBeach"), instant: false));
        for (int i = 0; i < 500 && (scenes.CurrentSceneGroup.Name != "Beach" || scenes.IsChangingScene); i++)
        {
            // Every second request is instant, the others fade. All have to be turned down with
            // null while the first journey is under way.
            Assert.Null(Teleports.Teleport(Assets.Load<TeleportZoneData>("Resort/AtTheTable"), instant: i % 2 == 0));
            world.Step();
        }
        world.Step(200);

        Assert.True(Resort.IsOpen);
        Assert.Equal((1f, "Beach", "Beach"), (Time.Scale, World.Current.Scenes.Active.Name, Teleports.CurrentZone.SceneObject.Scene.Name));
        // Nine handlers fail, so fewer than nine faults means that at least one was never called.
        // An event may come more than once, but the upper bound rules out one that repeats in each
        // frame.
        Assert.InRange(faults, 9, 20);
        // Accounts for one reported error per fault, counting down to zero, so that none is left
        // over unexpected.
        for (; faults > 0; faults--) world.ExpectError("broken");
        Saving.SetSaveStateIndex(-1);
        SaveLoadHelper.DeleteSaveState(4);

        void Fail()
        {
            faults++;
            throw new InvalidOperationException("broken");
        }
    }

    [Fact]
    public void TheClocksGoOnAfterAJourneyThatBrokeOff()
    {
        var scenes = MultiSceneController.Instance;
        int calls = 0;
        TimeManager.Invoke(() => calls++, 0.5f);
        scenes.DoSceneGroupTransition("Beach", fadeOutDuration: 0.3f);
        world.Step(10);
        // Breaks the transition off during its fade of 0.3 seconds. The call due after 0.5 must
        // still come, exactly once, and the resort must remain the current group with no change
        // under way.
        scenes.StopRoutines();
        world.Step(60);
        Assert.Equal((1, "Resort", false), (calls, scenes.CurrentSceneGroup.Name, scenes.IsChangingScene));
    }

    [Fact]
    public void WhoTravelsOnAtOnceIsUnderWayUntilTheyArrive()
    {
        var scenes = MultiSceneController.Instance;
        float darkness = 0f;
        scenes.DoSceneGroupTransition("Beach", fadeOutDuration: 0.05f);
        world.RunUntil(() => !scenes.IsChangingScene);
        // Added only after the first transition, so it hears just the second. The scene may be
        // cleaned up only in full darkness, here after a fade of two seconds, although the
        // previous arrival has barely ended.
        scenes.OnSceneGroupTransitionPreResourceCleanup += (_, _) => darkness = rig.ScreenFader.CurrentAlpha;
        scenes.DoSceneGroupTransition("Resort", fadeOutDuration: 2f); // the beach settles down meanwhile
        world.RunUntil(() => !scenes.IsChangingScene);
        Assert.Equal(("Resort", 1f), (scenes.CurrentSceneGroup.Name, darkness));
    }

    /// <summary>Between the two, the game is saved in the dark.</summary>
    [Fact]
    public void WhoIsCalledAwayOnLeavingGoesThere()
    {
        var scenes = MultiSceneController.Instance;
        Teleports.Teleport(Assets.Load<TeleportZoneData>("Resort/ToTheBeach"), instant: false);
        // Catches the gap in which the teleport is over but the change of scene group hasn't
        // begun. A transition asked for here has to win over the one to the beach, and clear
        // IsBetweenGroups when it ends.
        world.RunUntil(static () => Teleports is { IsBetweenGroups: true, IsTeleporting: false });
        Assert.False(scenes.IsChangingScene);
        scenes.DoSceneGroupTransition("Forest", fadeOutDuration: 1f);
        world.RunUntil(() => !scenes.IsChangingScene);
        world.Step(30);
        Assert.Equal(("Forest", false), (scenes.CurrentSceneGroup.Name, Teleports.IsBetweenGroups));
    }

    [Theory] // how the mouse moves while the key is down, and for how long that is; where the player is then
    [InlineData("0 120", 50, "ToTheBeach")]
    [InlineData("-75 0", 50, "AtTheRailing")]
    [InlineData("0 120", 4, "AtTheTable")]
    public void TheMousePointsTheWay(string push, int frames, string zone)
    {
        // Starts with the present zone, so that a case without a teleport reports AtTheTable. The
        // event gives the zone pointed at, where the current zone could already be one on the
        // beach.
        string arrived = Teleports.CurrentZone.Name;
        Teleports.OnTeleport += (to, _) => arrived = to.Name;
        // The push ends at frame 20, before the key goes down at 30. The last case pushes just
        // like the first but holds the key for only 4 frames, which must not count as a choice.
        Play($$"""
            0:  { mouse: { push: [{{push}}] in: 20 } }
            30: { keys: { F: down } }
            +{{frames}}: { keys: { F: up } }
            """);
        world.Step(100);
        Assert.Equal(zone, arrived);
    }

    [Fact]
    public void AFixtureGoesByTheHeadOfWhoStandsThere()
    {
        var basket = World.Current.Scenes.FindAll<MatchHeadHeight>().Single().Transform.Find("Basket");
        float before = basket.LocalPosition.y;
        HeadAt(1.3f);
        // The player stands elsewhere, so the basket must not move at all, whatever the head does.
        Assert.Equal(before, basket.LocalPosition.y);

        world.Travel("Resort/InTheCorner");
        // The basket hangs 0.65 below the head, between 0.3 and 1.2: a head at 1.75 gives 1.1, one
        // at 2.2 would give 1.55 and is held at 1.2, and one at 0.4 would give -0.25 and is held
        // at 0.3.
        foreach (var (head, height) in ((float, float)[])[(1.3f, 0.65f), (1.75f, 1.1f), (2.2f, 1.2f), (0.4f, 0.3f)])
        {
            HeadAt(head);
            Assert.InRange(basket.LocalPosition.y, height - 0.01f, height + 0.01f);
        }

        world.Travel("Resort/AtTheTable");
        HeadAt(1.7f);
        // The basket keeps the 0.3 from the last height in the corner; following the head at 1.7
        // would have put it at 1.05.
        Assert.InRange(basket.LocalPosition.y, 0.29f, 0.31f);

        void HeadAt(float height)
        {
            // The invariant culture keeps the decimal point, where a local one might write a comma
            // into the script.
            Play($"0: {{ head: {{ at: [0 {height.ToString(System.Globalization.CultureInfo.InvariantCulture)} 0] }} }}");
            world.Step(120);
        }
    }

    /// <summary>The demo's guest leaves by an empty scene.</summary>
    [Fact]
    public void AfterADemoTheNextGuestArrives()
    {
        MultiSceneController.Instance.DoSceneGroupTransition(Scenes.BLANK, cleanUpExistingScenes: true, allowHeldItemsToBeKept: false);
        world.Run(2f);
        // Checked in between, so that the resort seen open four seconds later must have been
        // loaded again and not simply left standing.
        Assert.DoesNotContain(world.Scenes.Loaded, static s => s.Name == Scenes.RESORT);
        world.Run(4f);
        Assert.True(Resort.IsOpen);
        Assert.Equal(Scenes.TRAVEL_MUSEUM, MultiSceneController.Instance.CurrentSceneGroup.Name);
    }

    [Fact]
    public void ALeverMakesThePlayerTaller()
    {
        world.Travel("Resort/InTheCorner");
        Assert.False(rig.IsScaled); // or the lever would stand at "taller" for who comes back
        var lever = World.Current.Scenes.FindAll<HeightLeverController>().Single().Transform;
        float eyes = rig.Head.Transform.Position.y;
        // Goes up and back again, each time measured against the first eye height, so the second
        // round also shows that nothing of the scaling remains.
        foreach (float scale in (float[])[1.25f, 1f])
        {
            // The hand takes the knob, and moves it to the other end.
            var knob = lever.ToWorldPoint(new Vector3(0, 0, -0.17f));
            string from = Place(knob), to = Place(knob + new Vector3(0, scale > 1f ? -0.3f : 0.3f, 0));
            Play($$"""
                0:   { right: { at: {{from}} in: 20 } }
                30:  { right: { grip: down } }
                +10: { right: { at: {{to}} in: 40 } }
                +60: { right: { grip: up at: [.3 1.1 0] in: 20 } }
                """);
            world.Step(200);
            Assert.InRange(rig.Head.Transform.Position.y, (eyes * scale) - 0.01f, (eyes * scale) + 0.01f);
            // The hands keep their size in the world while the player grows: a unit vector of
            // theirs still has length 1, to four decimals.
            Assert.Equal(1f, rig.Hands[0].Transform.ToWorldVector(Vector3.Up).Length, 4);
        }

        // The palm there.
        string Place(Vector3 point)
        {
            // Scripts place the hand relative to the rig's origin, so the point is brought into
            // that space first, which also allows for a scaled player. Taking off the offset puts
            // the palm there instead of the hand's own origin: a local point of (0.2, 1, 0.3)
            // becomes about [0.2 1.03 0.25].
            var at = rig.Origin.ToLocalPoint(point) - new Vector3(0, -0.03f, 0.05f);
            return string.Create(System.Globalization.CultureInfo.InvariantCulture, $"[{at.x} {at.y} {at.z}]");
        }
    }
}
