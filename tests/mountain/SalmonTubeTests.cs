/*
 * Plays out three surprises at the hot tub in a running world: what the tube does with things put
 * into it, who turns up in a selfie, and who peeks out while being looked at. xUnit builds the
 * class anew for each test, so the constructor opens the place and lets a second pass before a
 * test searches it. The tests then act, let simulated time run and read the scene, and Dispose
 * ends the world.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Mountain;

/// <summary>What surprises guests at the hot tub.</summary>
public sealed class SalmonTubeTests : IDisposable
{
    private readonly TestWorld world = new();

    public SalmonTubeTests()
    {
        Resort.Open("Mountain/AtTheHotTub");
        world.Run(1f);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void TheTubeTakesAllAndWelcomesFish()
    {
        var tube = world.FindAt<SalmonTube>("HotTub").Single();
        var heard = new List<bool>();
        tube.OnTaggedSalmon += (fish, isFish) => heard.Add(fish is not null && isFish);
        var mouth = tube.GetBelow<AttachPoint>();
        // The duck comes twice because its second trip is interrupted: the player leaves after 0.6
        // s and returns, and it must still end up at the tub.
        foreach (var (kind, isLeft) in new[] { ("Forest/Salmon", false), ("Items/Duck", false), ("Items/Duck", true) })
        {
            var thing = Assets.Load<WorldItem>(kind).Copy(mouth.Transform.Position + Vector3.Up, Quaternion.Identity);
            tube.GetBelow<AttachItemAssimilator>().Assimilate(thing).ForceAttachTo(mouth, playEffects: false, mute: true);
            if (isLeft)
            {
                world.Run(0.6f);
                world.TravelTo("Overlook");
                world.TravelTo("Mountain", Assets.Load<TeleportZoneData>("Mountain/AtTheHotTub"));
            }
            world.Run(2.2f);
            var tub = world.FindAt<HotTubController>("HotTub").Single().Transform;
            // With both heights set to 0, only the horizontal distance to the tub counts.
            Assert.True(Vector3.Distance(MathUtils.SetY(thing.Transform.Position, 0f), MathUtils.SetY(tub.Position, 0f)) < 0.9f);
            Assert.Equal((false, Vector3.One), (thing.Get<Body>().IsKinematic, thing.Transform.LocalScale));
        }
        // The event comes once for each thing, in order, and is true for the salmon alone.
        Assert.Equal([true, false, false], heard);
    }

    [Fact]
    public void WhoSmilesAtTheCameraIsNotAlone()
    {
        var lurker = Find<Transform>("Lurker").SceneObject;
        var camera = Assets.Load<CameraTool>("Photos/CameraTool").Copy(new Vector3(-4.2f, 1.1f, 10.5f), Quaternion.Identity);
        camera.Get<Body>().IsKinematic = true;
        world.Run(0.3f);
        world.Take(camera);
        Assert.False(IsSeenWhile(Key.E)); // the view ahead is nobody's selfie
        // R is pressed between the two shots, and only the second may show the lurker.
        world.Press(Key.R);
        world.Run(1f);
        Assert.True(IsSeenWhile(Key.E));
        Assert.False(lurker.ActiveSelf);

        bool IsSeenWhile(Key key)
        {
            bool isSeen = false;
            world.Press(key);
            for (int i = 0; i < 60; i++)
            {
                // Looks before each of the 60 steps and keeps a hit, since the lurker is gone
                // again by the end.
                isSeen |= lurker.ActiveSelf;
                world.Step();
            }
            return isSeen;
        }
    }

    [Fact]
    public void SomebodyPeeksOutWhileOneLooks()
    {
        var host = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(Assets.Load<UniqueObjectData>("Mountain/ThePeeker")).SceneObject;
        var tree = world.FindAt<FocusEvents>("HotTub").Single().Transform;
        bool looks = true;
        Input.Headset.Mover = h =>
        {
            var eyes = new Vector3(0f, 1.6f, 0f);
            // The tree in rig space less the eyes gives the line of sight, and its negative looks
            // straight away. The lambda captures the variable looks, so changing that turns the
            // head.
            var way = Rig.Origin.ToLocalPoint(tree.Position) - eyes;
            h.Head.Report(eyes, Quaternion.LookRotation(looks ? way : -way, Vector3.Up));
        };
        world.Run(2f);
        Assert.True(host.ActiveInHierarchy);
        looks = false;
        world.Run(2f);
        Assert.False(host.ActiveInHierarchy);

        looks = true;
        world.Run(2f);
        Assert.True(host.ActiveInHierarchy);
        // The head still follows the tree here, so it is leaving the place that must hide the
        // host.
        world.GoTo("Mountain/AtTheIceHole");
        Assert.False(host.ActiveInHierarchy);
    }
}
