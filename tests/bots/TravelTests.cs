/*
 * Checks where a bot ends up and which way it faces when the guest teleports, and when an object
 * carries it. The first two tests move the guest and let the host follow by itself. The last two
 * take Pip out of his ParentInstance, nest him in a bare SceneObject and compare poses while the
 * world runs. That release has to come first, so that nothing else moves him meanwhile.
 */
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Bots;

/// <summary>Hosts on their way.</summary>
public sealed class TravelTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void PipKeepsTheGuestCompany()
    {
        Resort.Open("Resort");
        var pip = Find<Bot>();
        world.Run(1f);
        TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>("Resort/BesideThePalm"), instant: false);
        world.Run(9f);
        var player = Rig.Head.Transform.Position;
        // Near enough to keep company, but not so near that he stands in the guest.
        Assert.InRange(Vector3.Distance(pip.Transform.Position, player), 0.6f, 1.8f);
        Assert.True(Vector3.Angle(pip.Transform.Forward, player - pip.Transform.Position) < 20f, "he looks elsewhere");
        Assert.False(pip.LocomotionController.IsLocomoting);
    }

    [Fact]
    public void AHostWhoComesAlongIsHeardHovering()
    {
        Resort.Open("Geyser");
        world.Run(3f);
        world.GoTo("Geyser/AtTheLava");
        world.Run(4f);
        var ember = Find<Bot>("TheEmber");
        Assert.InRange(Vector3.Distance(ember.Transform.Position, Rig.Head.Transform.Position), 0f, 3f);
        Assert.True(ember.GetBelow<BotHoverEffect>().Get<QuillfenVR.Audio.AudioSourceHelper>().IsPlaying);
    }

    [Fact]
    public void AThingCarriesAHostAndSetsHimDown()
    {
        Resort.Open("Resort");
        var pip = Find<Bot>();
        pip.ParentInstance.UnregisterIfNeeded(); // he has nothing else to do
        world.Run(2f);
        var home = pip.StandingPosition;
        var raft = new SceneObject("Raft").Transform;
        raft.SetPose(home + new Vector3(0.3f, 1.2f, 0f), Quaternion.Euler(0f, 90f, 0f));
        pip.NestWithinObject(raft, 0.5f, Bot.NestTypes.LockPositionAndRotation);
        // Longer than the 0.5 seconds of nesting, so he has arrived before the raft moves on and
        // has to follow it at once.
        world.Run(0.6f);
        raft.Position += Vector3.Right;
        world.Run(0.1f);
        Assert.InRange(Vector3.Distance(raft.Position, pip.Transform.Position), 0f, 0.01f);
        Assert.InRange(Quaternion.Angle(raft.Rotation, pip.Transform.Rotation), 0f, 1f);

        pip.UnNestToPositionBasedOnDistance(null, home, 0.2f, 0.1f);
        world.Run(0.1f);
        // The raft is now 1.3 to the right of home. He must have left it but still be at least 0.1
        // from home, which rules out a jump.
        Assert.InRange(pip.Transform.Position.x, home.x + 0.1f, raft.Position.x - 0.01f); // on his way
        world.Run(0.6f);
        Assert.InRange(MathF.Abs(pip.Transform.Position.x - home.x), 0f, 0.02f);
    }

    [Fact]
    public void WhoIsCarriedMayLookAround()
    {
        Resort.Open("Resort");
        var pip = Find<Bot>();
        pip.ParentInstance.UnregisterIfNeeded();
        world.Run(2f);
        var (place, turn) = (pip.Transform.Position, pip.Transform.Rotation);
        var tray = new SceneObject("Tray").Transform;
        // Turned half round from him: if he took over the tray's rotation, the angle would reach
        // 180 and break the limit of 60 below.
        tray.SetPose(place + new Vector3(0.5f, 0f, 0f), Quaternion.Euler(0f, 180f, 0f) * turn);
        pip.NestWithinObject(tray, 0.5f, Bot.NestTypes.LockPositionOnly);
        for (int i = 0; i < 120; i++)
        {
            // Let go halfway through. For the other 60 steps he has to stay at the tray's place,
            // neither falling nor going back.
            if (i == 60) pip.UnNest(null);
            world.Step();
            Assert.InRange(pip.Transform.Position.y, place.y - 0.1f, place.y + 0.1f);
            Assert.InRange(Quaternion.Angle(pip.Transform.Rotation, turn), 0f, 60f);
        }
        Assert.InRange(Vector3.Distance(pip.Transform.Position, tray.Position), 0f, 0.1f);
    }
}
