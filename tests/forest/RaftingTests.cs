/*
 * Rides the canoe with a simulated mouse and checks the score, the sign, the music and above all
 * that the paddle is home again after each way of ending a ride. Most tests open the canoe's zone,
 * let it settle and call TakePaddle, which starts the ride and itself asserts that both hands hold
 * the paddle; Paddle then plays it frame by frame. Because of those assertions, several tests
 * simply end with TakePaddle as their proof. The last test needs no ride and reads a small script
 * of its own.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Forest;

/// <summary>The ride in the canoe, and the script that it keeps to.</summary>
public sealed class RaftingTests : IDisposable
{
    private readonly TestWorld world = new();
    /// <summary>
    /// Set by TakePaddle, or by the test itself where it needs the station earlier; it is null
    /// until then.
    /// </summary>
    private RaftingStationController station;

    public void Dispose() => world.Dispose();

    private static RaftingPaddleController ThePaddle => Find<RaftingPaddleController>();
    /// <summary>
    /// Home means attached to something, so this is false while the paddle is held or falling.
    /// </summary>
    private static bool IsPaddleHome => ThePaddle.AttachItem.HasParent;

    private void TakePaddle()
    {
        station = Find<RaftingStationController>();
        // Takes the grip furthest to the station's right, measured in the station's own space so
        // that the canoe's heading doesn't matter.
        world.Take(World.Current.Scenes.FindAll<RaftingPaddleGrip>().MaxBy(g => station.Transform.ToLocalPoint(g.Transform.Position).x).Get<PickupableItem>());
        world.Run(1f);
        // The mouse button goes up, and the paddle must stay in both hands all the same.
        world.HoldButton(false);
        Assert.True(station.IsRideInProgress);
        Assert.True(ThePaddle.IsHeldWithBothHands);
    }

    /// <summary>Each button strikes on its side, when a target is about to be there.</summary>
    private void Paddle()
    {
        var (left, right) = (false, false);
        foreach (var target in World.Current.Scenes.FindAll<RaftingTargetController>())
        {
            // Passes over obstacles, broken targets and those outside the stretch from 9.9 to
            // 10.6. A target at z 10.2 and x -0.5 presses the right button, one at x 0.5 the left.
            if (!target.IsActive || target.IsObstacle || target.IsBroken || target.Transform.LocalPosition.z is < 9.9f or > 10.6f) continue;

            if (target.Transform.LocalPosition.x > 0f) left = true;
            else right = true;
        }
        // Reported each frame, also when false: the button has to come up between two targets, or
        // the second would get no new press.
        Input.Mouse.Report(MouseControl.Left, left);
        Input.Mouse.Report(MouseControl.Right, right);
        world.Step();
    }

    [Fact]
    public void WhoStrikesOnTheBeatGetsDownTheWildRiver()
    {
        Resort.Open("Forest/InTheCanoe");
        world.Run(3f);
        // Chooses the second ride, whose score is at index 1. Events stay on so that the station
        // hears of the choice.
        Find<RaftingStationController>().GetBelow<GrabbableSlider>().SetSnapIndex(1, suppressEvents: false);
        TakePaddle();
        // Ends after 7200 frames at the latest, so a ride that doesn't finish fails below and
        // doesn't hang.
        for (int i = 0; i < 90 * 80 && station.IsRideInProgress; i++) Paddle();

        Assert.True(RaftingStationController.IsAtCompletionState(station.WorldItem, RaftingCompletionState.FinishedSuccess), $"{station.HighScores[1]} %");
        // Compares with a count worked out afresh from the level's script, so the test holds when
        // the script is changed.
        Assert.Equal(new RideScript(Assets.Load<RaftingLevelData>("Forest/WildWater")).TotalTargets, station.TargetsBroken);
        // The other ride's score must stay untouched at 0.
        Assert.Equal([0, 100], station.HighScores);
        Assert.True(IsPaddleHome);
        Assert.True(IsDone("WildWater"));
        world.Run(1f);
        Assert.True(IsDone("WhiteWater"), "One ride is enough for the memory");
        Assert.Contains("You tamed the river!", station.Transform.Find("Sign/Words").Get<Engine.Text>().Value);
    }

    [Fact]
    public void WhoComesBackToTheCanoeFindsThePaddleAgain()
    {
        Resort.Open("Forest/InTheCanoe");
        world.Run(3f);
        world.GoTo("Forest/AtTheRiver");
        world.Run(3f);
        world.GoTo("Forest/InTheCanoe");
        world.Run(3f);
        TakePaddle();
    }

    [Fact]
    public void WhatFallsOverboardFloatsWithinReach()
    {
        Resort.Open("Forest/InTheCanoe");
        world.Run(1f);
        var canoe = TeleportManager.Instance.CurrentZone;
        // Dropped from half a metre up, one metre to the side, which is clear of the canoe.
        var lemon = Assets.Load<WorldItem>("Items/Lemon").Copy(canoe.Position + new Vector3(-1f, 0.5f, -0.5f), Quaternion.Identity, canoe.GetTransientSceneRoot());
        world.Run(20f);
        Assert.InRange((lemon.Transform.Position - canoe.Position).Length, 0f, 1.5f);
        // Up to 0.2 below the zone's height: it neither sinks nor comes to lie in the canoe.
        Assert.InRange(lemon.Transform.Position.y - canoe.Position.y, -0.2f, 0f);
    }

    [Theory]
    [InlineData(-0.31f, 1.45f, 0f)] // beside the bow
    [InlineData(-0.31f, 1.05f, 0f)] // where the hull grows narrow
    [InlineData(0.6f, 0f, 0f)]
    [InlineData(0f, 0.4f, 1.5f)] // thrown towards the bow, inside
    [InlineData(0f, -0.4f, -1.5f)]
    public void WhatTheCanoesSideHidesComesBackAboard(float right, float ahead, float speedAhead)
    {
        Resort.Open("Forest/InTheCanoe");
        world.Run(1f);
        var canoe = TeleportManager.Instance.CurrentZone;
        // The start is given in the canoe's own space. In the first row 1.45 ahead is beyond the
        // 1.4 allowed at the end, and in the third 0.6 to the right is beyond the 0.3, so both
        // balls have to be brought back.
        var ball = Assets.Load<WorldItem>("Playground/BouncyBall").Copy(canoe.Transform.ToWorldPoint(new Vector3(right, 0.3f, ahead)), Quaternion.Identity, canoe.GetTransientSceneRoot());
        // A negative speed sends the ball towards the stern.
        ball.PickupableItem.Rigidbody.Velocity = canoe.Transform.Forward * speedAhead;
        world.Run(15f);
        var place = canoe.Transform.ToLocalPoint(ball.Transform.Position);
        Assert.True(MathF.Abs(place.x) < 0.3f && MathF.Abs(place.z) < 1.4f && place.y > 0f, $"{place}");
    }

    [Theory]
    [InlineData(0f, false)]
    [InlineData(0f, true)]
    [InlineData(0.38f, true)]
    public void AClickAnywhereOnThePaddleTakesItInBothHandsAgainAndAgain(float toTheRight, bool isLeftHandLeading)
    {
        Resort.Open("Forest/InTheCanoe");
        world.Run(3f);
        station = Find<RaftingStationController>();
        // A press of the right button before the click makes the left hand lead. In the rows with
        // false nothing is pressed, and the step passes without effect.
        Input.Mouse.Report(MouseControl.Right, isLeftHandLeading);
        world.Step();
        Input.Mouse.Report(MouseControl.Right, false);
        // The second round shows that the paddle can be taken again after it was let go.
        for (int ride = 0; ride < 2; ride++)
        {
            world.Click(ThePaddle.Transform.ToWorldPoint(new(toTheRight, 0f, 0f)));
            world.Run(2f);
            Assert.True(ThePaddle.IsHeldWithBothHands);
            // Near 1 when the paddle lies across the canoe the right way round; held the other way
            // it would be near -1.
            Assert.InRange(station.Transform.ToLocalDirection(ThePaddle.Transform.Right).x, 0.9f, 1f);

            ThePaddle.ForceReleaseFromHands();
            world.Run(5f);
            Assert.True(IsPaddleHome);
        }
    }

    [Theory] // seconds at the options
    [InlineData(0.1f)]
    [InlineData(20f)]
    public void WhoLooksAtTheOptionsOnTheWayPaddlesOnFromThere(float seconds)
    {
        Resort.Open("Forest/InTheCanoe");
        world.Run(3f);
        TakePaddle();
        world.Run(4f);
        world.Press(Key.Escape);
        world.Run(0.1f);
        // Read while the options are open, as the beat at which the ride must stand still.
        float beats = station.RhythmicTime;
        Assert.False(ThePaddle.IsHeldWithAtLeastOneHand);
        world.Run(seconds);
        world.Press(Key.Escape);
        // However long the options were open, 0.1 or 20 seconds, the song may not have moved by
        // more than a tenth of a beat.
        Assert.Equal(beats, station.RhythmicTime, 0.1f);

        // The hands take the paddle again by themselves, within 90 frames.
        for (int i = 0; i < 90 && !ThePaddle.IsHeldWithBothHands; i++) world.Step();
        Assert.True(ThePaddle.IsHeldWithBothHands);
        // The song waits for the hands, too: it goes on only when both have the paddle.
        Assert.Equal(beats, station.RhythmicTime, 0.1f);
        world.Run(1f);
        // One second is 4 beats, so the ride has gone on at its usual pace and has not jumped
        // ahead to catch up.
        Assert.Equal(beats + 4f, station.RhythmicTime, 0.2f);
    }

    [Fact]
    public void WhoMissesTooMuchKeepsTheBestAndFindsThePaddleAgain()
    {
        Resort.Open("Forest/InTheCanoe");
        world.Run(3f);
        TakePaddle();
        // Nobody paddles here, and the ride must end by itself within 40 seconds.
        for (int i = 0; i < 40 && station.IsRideInProgress; i++) world.Run(1f);
        Assert.True(RaftingStationController.IsAtCompletionState(station.WorldItem, RaftingCompletionState.StruckOutByMiss));
        int best = station.HighScores[0];
        // The score is above zero, which gives the last line something to lose.
        Assert.InRange(best, 10, 60);
        Assert.True(IsPaddleHome);

        var sign = station.Transform.Find("Sign/Words").Get<Engine.Text>();
        world.Run(5f);
        Assert.Contains("The river won!", sign.Value);
        TakePaddle();
        Assert.Contains("both hands", sign.Value);
        // Travelling away in the middle of the second ride must end it, name its own reason and
        // send the paddle home.
        world.GoTo("Forest/AtTheFire");
        Assert.False(station.IsRideInProgress);
        Assert.True(RaftingStationController.IsAtCompletionState(station.WorldItem, RaftingCompletionState.LeftZoneHoldingPaddle));
        Assert.True(IsPaddleHome);
        // The broken-off ride may not overwrite the better score of the first.
        Assert.Equal(best, station.HighScores[0]);
    }

    [Fact]
    public void WhoLeavesARideFindsThePaddleOnReturnThoughTheRiverSleptMeanwhile()
    {
        Resort.Open("Forest/InTheCanoe");
        world.Run(3f);
        TakePaddle();
        world.GoTo("Forest/InTheGlade");
        // The station is inactive from here on, so it can't tidy up frame by frame while the guest
        // is away.
        Assert.False(station.IsActive);

        world.Run(1f);
        world.GoTo("Forest/InTheCanoe");
        world.Run(4f);
        TakePaddle();
    }

    [Fact]
    public void WhoLetsGoBeforeTheSongIsReadyHearsTheForestAgain()
    {
        Resort.Open("Forest/InTheCanoe");
        world.Run(3f);
        Assert.True(MusicManager.Instance.IsPlaying);
        station = Find<RaftingStationController>();
        // Started and stopped with no frame in between, so the song has had no time to begin. The
        // forest's music must come back even so.
        station.StartRide();
        station.StopRide(cancelled: true);
        world.Run(3f);
        Assert.True(MusicManager.Instance.IsPlaying);
    }

    [Theory]
    [InlineData(1, "Overlook")]
    [InlineData(2, "Beach")]
    public void WhoTravelsOnWithAPaddleInHandFindsItWholeOnReturn(int hands, string elsewhere)
    {
        Resort.Open("Forest/InTheCanoe");
        world.Run(3f);
        var paddle = ThePaddle;
        var grips = paddle.AllBelow<RaftingPaddleGrip>();
        // Grips are grabbed straight through the hand controllers, the first hand alone or both,
        // without the mouse.
        for (int i = 0; i < hands; i++) Rig.Hands[i].InteractionHandController.GrabGrabbable(grips[i].Get<PickupableItem>());
        world.Run(0.3f);
        Assert.True(paddle.IsHeldWithAtLeastOneHand);
        foreach (string place in new[] { elsewhere, "Forest" })
        {
            // Only the way back names a zone, as the canoe belongs to the forest.
            MultiSceneController.Instance.DoSceneGroupTransition(place, optionalLinkedZoneData: place == "Forest" ? Assets.Load<TeleportZoneData>("Forest/InTheCanoe") : null);
            // Waits for both: right after the call the resort may still be open with the old
            // group.
            world.RunUntil(() => Resort.IsOpen && MultiSceneController.Instance.CurrentSceneGroup.Name == place);
            world.Run(1f);
        }
        // These are the references from before the journey, so the grips must have outlived two
        // changes of scene and still belong to the same paddle.
        Assert.All(grips, g => Assert.True(g && g.Transform.IsBelow(paddle.Transform)));
        world.Run(2f);
        TakePaddle();
    }

    [Fact]
    public void AScriptSaysWhatComesAndWhichMusicPlays()
    {
        // The content has to be written before the level that names it is loaded.
        world.WriteContent("Tune.sounds", "a: { kind: note Note: { instrument: xylophone pitch: g5 length: .3 } }");
        world.WriteContent("Ride.asset", """
            RaftingLevelData: { rideScript: "1-/-=-a-s- 2-z-x-f" musicSectionClips: [{ musicClips: a } { musicClips: a } { musicClips: a }] }
            """);
        // The digits and the space take up no beat and each other sign takes one, so "/" is beat
        // 1, "a" beat 5, "z" beat 10 and "x" beat 12. The closing "f" stands at 14, which is the
        // number of beats.
        var script = new RideScript(Assets.Load<RaftingLevelData>("Ride"));

        // Seven targets come from six events, so an event can bring more than one.
        Assert.Equal((14, 7), (script.Beats, script.TotalTargets));
        Assert.Equal([1, 3, 5, 7, 10, 12], script.RideEvents.Select(static e => e.BeatIndex));
        Assert.Equal(new SingleRideEvent(5, 1, SingleEventType.NoObstacle), script.RideEvents[2]);
        Assert.Equal(new SingleRideEvent(12, 0, SingleEventType.HasObstacle), script.RideEvents[5]);
        // Each digit begins a section at a quarter of a second per beat: beats 0 to 8 last 9 ×
        // 0.25 = 2.25, beats 9 to 13 last 1.25. The end has no beats of its own and lasts as long
        // as its clip.
        Assert.Equal(
            [(0, 2.25f, false), (9, 1.25f, false), (14, script.MusicEvents[2].MusicPairClip.MusicClips[0].Length, true)],
            script.MusicEvents.Select(static m => (m.BeatIndex, m.Length, m.IsEnd)));
    }
}
