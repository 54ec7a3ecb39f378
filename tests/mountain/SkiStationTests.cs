using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Mountain;

/// <summary>The slope that comes to the player.</summary>
public sealed class SkiStationTests : IDisposable
{
    private readonly TestWorld world = new();
    private SkeeStationController station;

    public void Dispose() => world.Dispose();

    private SkeePoleController[] Poles => [.. World.Current.Scenes.FindAll<SkeePoleController>().Where(static p => p.IsActive)];
    private string Distance => station.Transform.Find("Arch/Distance").Get<Engine.Text>().Value;
    private float Lane => AngleUtils.NormalizedAngle(station.Transform.Find("Rig/Drum").LocalRotation.EulerAngles.z);

    private void TakePoles()
    {
        Resort.Open("Summit");
        world.Run(1f);
        world.GoTo("Summit/OnTheSkis");
        station = World.Current.Scenes.FindAll<SkeeStationController>().Single();
        world.Take(Poles.MaxBy(p => station.Transform.ToLocalPoint(p.Transform.Position).x).GrabbableItem);
        world.Run(1f);
        world.HoldButton(false);
        Assert.True(station.IsRideInProgress);
        Assert.All(Poles, static p => Assert.True(p.IsInHand));
    }

    [Fact]
    public void AMouseTakesBothPolesAndTheKeysChangeLanes()
    {
        TakePoles();
        world.Run(5f);
        Assert.NotEqual("0", Distance);
        foreach (var (key, lane) in new[] { (Key.D, 15f), (Key.A, 0f), (Key.A, -15f) })
        {
            Input.Keys.Report(key, true);
            world.Run(0.3f);
            Input.Keys.Report(key, false);
            world.Run(1.2f);
            Assert.Equal(lane, Lane, 1f);
        }
    }

    [Fact]
    public void WhoNeverLeansHitsThreeThingsAndFindsThePolesAtTheGateAgain()
    {
        TakePoles();
        for (int i = 0; i < 120 && station.IsRideInProgress; i++) world.Run(1f);
        Assert.False(station.IsRideInProgress);
        Assert.True(int.Parse(Distance) > 20, Distance);
        Assert.Empty(Poles);

        world.Run(7f);
        Assert.Equal(2, Poles.Length);
        Assert.All(Poles, static p => Assert.False(p.IsInHand));
        Assert.False(station.IsRideInProgress);
        Assert.Equal(0f, Lane, 1f);
    }

    [Fact]
    public void WhoLeavesARideFindsBothPolesAtTheGateWhereverTheyWereLeft()
    {
        TakePoles();
        world.GoTo("Summit/AtTheSkiRun");
        Assert.False(station.IsRideInProgress);
        world.Run(5f);
        var lost = Poles[0];
        lost.WorldItem.GetPropertyItem<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        lost.Transform.Position += Vector3.Up * 40f;

        world.GoTo("Summit/OnTheSkis");
        Assert.Equal(2, Poles.Length);
        Assert.All(Poles, static p => Assert.True(p.WorldItem.GetPropertyItem<AttachItem>().HasParent));
    }
}
