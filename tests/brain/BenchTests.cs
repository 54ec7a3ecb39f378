/*
 * Presses the keys of the bench in "DevTools" and checks what the brains there do in answer. Press
 * sends a key together with Control and gives the brains a moment, after which a test looks at
 * parents, objects or teleport links. Most keys are pressed more than once, because the same key
 * does and undoes a thing, so the order of the presses matters.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Brain;

/// <summary>What brains do with things and ways, by the keys of the developers' bench.</summary>
public sealed class BenchTests : IDisposable
{
    private readonly TestWorld world = new();

    public BenchTests()
    {
        Resort.Open("DevTools");
        world.Run(1f);
    }

    public void Dispose() => world.Dispose();

    private static Transform Bench => Find<Transform>("Bench");
    /// <summary>
    /// The name alone isn't enough to go by, so the star must also have a brain.
    /// </summary>
    private static Transform Star =>
        World.Current.Scenes.FindAll<Transform>().Single(static t => t.Name == "Star" && t.TryGet<QuillfenVR.Brain.BrainControlledObjectInstance>(out _));
    /// <summary>
    /// Looked up anew at each use, so after a renewal it gives the new duck. A test that needs the
    /// old one must keep it beforehand.
    /// </summary>
    private static SceneObject Duck =>
        UniqueObjectManager.Instance.GetObjectByUniqueObjectData(Assets.Load<UniqueObjectData>("DevTools/BenchDuck")).SceneObject;

    private void Press(Key key)
    {
        Input.Keys.Report(Key.LeftControl, true);
        Input.Keys.Report(key, true);
        // The key has to be down during a step to be noticed. It is let go before Control, so it
        // never counts as pressed alone.
        world.Step();
        Input.Keys.Report(key, false);
        Input.Keys.Report(Key.LeftControl, false);
        world.Run(0.2f);
    }

    [Fact]
    public void ThingsRideOnOthersAndAreRenewed()
    {
        var wheel = Bench.Find("Wheel");
        Press(Key.Digit1);
        Assert.Equal(wheel, Star.Parent);
        Press(Key.Digit1);
        Assert.NotEqual(wheel, Star.Parent);

        var old = Duck;
        Press(Key.Digit2);
        Assert.Equal((wheel, Vector3.Zero), (old.Transform.Parent, old.Transform.LocalPosition));
        Press(Key.Digit3);
        world.Run(1f);
        // A destroyed object compares equal to null although the reference is still held.
        Assert.True(old == null);
        Assert.True(Duck);
    }

    [Fact]
    public void WaysAreTakenClosedAndCut()
    {
        var ways = TeleportManager.Instance;
        Press(Key.G);
        world.Run(1.5f);
        Assert.Equal("AtTheMaps", ways.CurrentZoneData.Name.Split('/')[^1]);
        Press(Key.G);
        Assert.Equal("AtTheWorkbench", ways.CurrentZoneData.Name.Split('/')[^1]);

        var (here, maps) = (Assets.Load<TeleportZoneData>("DevTools/AtTheWorkbench"), Assets.Load<TeleportZoneData>("DevTools/AtTheMaps"));
        // The first press closes the way and the second opens it again. X goes further, and
        // removes the link itself.
        Press(Key.L);
        Assert.False(ways.IsLinkBetweenZonesActive(here, maps));
        Press(Key.L);
        Assert.True(ways.IsLinkBetweenZonesActive(here, maps));
        Press(Key.X);
        Assert.False(ways.DoesLinkExistBetweenZones(ways.GetZoneByData(here), ways.GetZoneByData(maps)));
    }
}
