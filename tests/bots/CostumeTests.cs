using QuillfenVR;

namespace Tidewick.Tests.Bots;

/// <summary>What hosts wear.</summary>
public sealed class CostumeTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void StrollersAreCopiesInTheirCostumes()
    {
        Resort.Open("Square");
        world.Step(5);
        var strollers = World.Current.Scenes.FindAll<BackgroundBot>();
        Assert.Equal(3, strollers.Length);
        foreach (var stroller in strollers)
        {
            Assert.Null(stroller.GetBelow<WorldItem>());
            string[] looks = [.. stroller.AllBelow<MeshRenderer>().Select(static r => r.Mesh.Name)];
            Assert.Contains(looks, static l => l.EndsWith("ring"));
            Assert.Contains(looks, static l => l.EndsWith("hat") || l.EndsWith("cap"));
        }
    }
}
