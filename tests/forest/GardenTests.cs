using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Forest;

/// <summary>The flower box and what stands around it.</summary>
public sealed class GardenTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly PlantPatchController soil;

    public GardenTests()
    {
        Resort.Open("Forest/Garden");
        world.Run(3f);
        soil = world.FindAt<PlantPatchController>("Garden").Single();
    }

    public void Dispose() => world.Dispose();

    private T At<T>(string name) where T : Component => world.FindAt<T>("Garden").First(c => c.Name == name);

    [Fact]
    public void TheMousePlantsAFlowerAndWatersIt()
    {
        var daisy = At<PlantableItem>("Daisy");
        world.Take(daisy);
        world.PutOn(soil.Transform.ToWorldPoint(new(-0.25f, 0.8f, -0.05f)));
        Assert.Contains(daisy, soil.Plants);

        float before = daisy.CurrentRadius;
        world.Take(At<GravityDispensingItem>("WateringCan"));
        world.PointAt(daisy.Transform.Position, 120);
        Input.Keys.Report(Key.E, true);
        for (int i = 0; i < 360; i++) world.PointAt(daisy.Transform.Position, 1);
        Input.Keys.Report(Key.E, false);
        Assert.InRange(daisy.CurrentRadius, before + 0.01f, daisy.MaxRadius);
    }
}
