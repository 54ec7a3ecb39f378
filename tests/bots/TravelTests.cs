using QuillfenVR;
using QuillfenVR.Teleportation;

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
        var pip = World.Current.Scenes.FindAll<Bot>().Single();
        world.Run(1f);
        TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>("Resort/BesideThePalm"), instant: false);
        world.Run(9f);
        var player = QuillfenVRStorage.Instance.MasterHMDAndInputController.Head.Transform.Position;
        Assert.InRange(Vector3.Distance(pip.Transform.Position, player), 0.6f, 1.8f);
        Assert.True(Vector3.Angle(pip.Transform.Forward, player - pip.Transform.Position) < 20f, "he looks elsewhere");
        Assert.False(pip.LocomotionController.IsLocomoting);
    }
}
