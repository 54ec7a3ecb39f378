using QuillfenVR;
using QuillfenVR.Teleportation;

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

    [Fact]
    public void Look()
    {
        for (int i = 0; i < 30; i++)
        {
            world.Run(seconds: 0.5f);
            foreach (var f in World.Current.Scenes.FindAll<FishController>().Where(f => f.IsActive))
                Console.WriteLine($"{i / 2f} {f.Name} {f.State} {f.Transform.Position} v {f.Get<Body>().Velocity} up {f.Transform.Up.y:f2} fw {f.Transform.Forward} wet {f.Get<BuoyancyBodyController>().PercentageUnderwater:f2}");
        }
    }
}
