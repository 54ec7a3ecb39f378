/*
 * Checks the things in the lodge's games room: the cuckoo clock, the warmth, the creaking door,
 * the fires and a clown's nose. The constructor opens the mountain and goes to that room before
 * each test. Several tests leave and return, or switch an object off and on, because the clock,
 * the door and the thaw must come out right after an interruption too.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Mountain;

/// <summary>What hangs and lies about in the lodge's games room.</summary>
public sealed class LodgePropTests : IDisposable
{
    private readonly TestWorld world = new();

    public LodgePropTests()
    {
        Resort.Open("Mountain");
        world.GoTo("Mountain/Mountain_GamesRoom");
        world.Run(0.5f);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void TheBirdComesOutForWhoeverHitsTheClock()
    {
        var clock = Find<CuckooClockController>("Clock").Transform;
        var now = DateTime.UtcNow.ToLocalTime();
        // The hand is compared with the full hour at 30 degrees each, so at 15 o'clock with 450,
        // which is 90. The 31 degrees leave room for the way to the next hour and for a little
        // inaccuracy.
        Assert.InRange(Quaternion.Angle(clock.Find("Hands/Hour").LocalRotation, Quaternion.Euler(0f, 0f, now.Hour * 30f)), 0f, 31f);
        // Within 2 seconds after or 10 seconds before a full hour the clock may call unasked and
        // spoil the checks below. At 14:59:55 the two hours are 14 and 15, so the test first waits
        // until the call is over.
        if (now.AddSeconds(-2).Hour != now.AddSeconds(10).Hour) world.Run(45f); // it calls the hour by itself
        var post = clock.Find("Post").SceneObject;
        var ball = SpawnUtils.SpawnFromTemplate<WorldItem>(Assets.Load<SceneObject>("Items/Apple"), clock.ToWorldPoint(new Vector3(0f, 0f, -0.6f))).Get<Body>();
        // At this speed the apple is too slow to bring out the bird; the second throw, from the
        // same spot at 9, is fast enough.
        ball.Velocity = clock.Forward * 4f;
        world.Run(0.3f);
        Assert.False(post.ActiveInHierarchy);
        ball.SetPose(clock.ToWorldPoint(new Vector3(0f, 0f, -0.6f)), Quaternion.Identity);
        ball.Velocity = clock.Forward * 9f;
        world.Run(0.6f);
        Assert.True(post.ActiveInHierarchy);
        // The bird goes in again by itself.
        world.Run(4f);
        Assert.False(post.ActiveInHierarchy);
    }

    [Fact]
    public void ItsDoorIsShutForWhoLeftWhileItCalled()
    {
        var clock = Find<CuckooClockController>("Clock");
        clock.PlayClockAnimation();
        // Leaves in the middle of the call, while the door is open.
        world.Run(0.6f);
        world.TravelTo("Resort");
        world.TravelTo("Mountain", Assets.Load<TeleportZoneData>("Mountain/Mountain_GamesRoom"));
        // The last number is a tolerance of one degree.
        Assert.Equal(0f, Quaternion.Angle(clock.Transform.Find("Door").LocalRotation, Quaternion.Identity), 1f);
    }

    [Fact]
    public void ThePendulumSwingsAlsoForWhoComesBackFromFarAway()
    {
        world.GoTo("Mountain/AtTheSnowShop");
        world.TravelTo("Beach");
        world.TravelTo("Mountain");
        var pendulum = Find<CuckooClockController>("Clock").Transform.Find("Hinge/Pendulum");
        // Both waits are needed: the first shows that the pendulum swings out, the second that it
        // comes back and doesn't hang there at an angle.
        world.RunUntil(() => Quaternion.Angle(pendulum.LocalRotation, Quaternion.Identity) > 10f, seconds: 1f);
        world.RunUntil(() => Quaternion.Angle(pendulum.LocalRotation, Quaternion.Identity) < 5f, seconds: 1f);
    }

    [Fact]
    public void ADrinkStaysWarmInHere()
    {
        var clock = Find<CuckooClockController>("Clock").Transform.Position;
        var drink = World.Current.Scenes.FindAll<TemperatureItem>().MinBy(d => Vector3.Distance(d.Transform.Position, clock));
        Assert.Equal(22f, drink.GetCurrentTemperatureArea().TemperatureCelsius);
    }

    [Fact]
    public void TheDoorCreaksUntilItIsWarm()
    {
        // Asks for the link at each call, so the second check sees what the door has changed in
        // it.
        TeleportLink Way() =>
            TeleportManager.Instance.GetLinkByDatas(
                Assets.Load<TeleportZoneData>("Mountain/Mountain_GamesRoom"), Assets.Load<TeleportZoneData>("Mountain/Mountain_LodgeFireplace"));
        Assert.Equal((0.5f, "frozen_door"), (Way().BlackScreenTime, Way().TraversalSound.Single().Name));
        Complete("WarmLodge");
        var door = Find<ChangeZoneLinkAudioDataOnGoal>("Door");
        // Reaching the goal isn't enough for this check: the component is switched off and on so
        // that it looks at the goal again.
        door.Enabled = false;
        door.Enabled = true;
        Assert.Equal((0f, "warm_door"), (Way().BlackScreenTime, Way().TraversalSound.Single().Name));
    }

    /// <summary>
    /// Either fire must do. The log burns for a second, then the thaw's surroundings are switched
    /// off, as when the player goes away, and on again. The goal must be reached in spite of the
    /// break.
    /// </summary>
    [Theory]
    [InlineData("Stove")]
    [InlineData("Fireplace")]
    public void WhoLeavesTheThawHasWarmedTheRoomAllTheSame(string fire)
    {
        var log = SpawnUtils.SpawnFromTemplate<AttachItem>(Assets.Load<SceneObject>("Forest/FireLog"), Vector3.Up);
        log.ForceAttachTo(Find<AttachItem>(fire).AttachPoints.First(static p => p.IsFreeToBeParent), playEffects: false, mute: true);
        world.Run(1f);
        var place = Find<Transform>("Thaw").Parent.SceneObject;
        place.SetActive(false);
        world.Run(1f);
        place.SetActive(true);
        world.Run(2f);
        Assert.True(IsDone("WarmLodge"));
    }

    [Fact]
    public void ALogHeldDeepIntoTheFireplaceGoesOntoItsGrate()
    {
        world.GoTo("Mountain/Mountain_LodgeFireplace");
        var fireplace = Find<AttachItem>("Fireplace");
        // There may be several logs, so the one nearest to the fireplace is taken.
        world.Take(World.Current.Scenes.FindAll<PickupableItem>().Where(static i => i.Name == "Log").MinBy(i => Vector3.Distance(i.Transform.Position, fireplace.Transform.Position)));
        // The point is given in the fireplace's own space and lies deep inside it. Letting go
        // there must put the log onto the grate, and the goal that follows is the only sign the
        // test waits for.
        world.PointAt(fireplace.Transform.ToWorldPoint(new(-0.45f, 0.12f, 0.28f)), 100);
        world.HoldButton(false);
        world.RunUntil(static () => IsDone("WarmLodge"));
    }

    [Fact]
    public void ANoseGivesWay()
    {
        var nose = Find<ClownNoseSquish>("Nose");
        var ball = nose.Transform.Find("Ball");
        world.Take(nose);
        world.Run(0.5f);
        // The 2 is a number of decimals here, not a tolerance: 0.70 must come out after rounding.
        Assert.Equal(0.7f, ball.LocalScale.z, 2);
        world.HoldButton(false);
        world.Run(2f);
        Assert.Equal(1f, ball.LocalScale.z, 2);
    }
}
