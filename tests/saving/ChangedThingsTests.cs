using Painting;
using QuillfenVR;

namespace Tidewick.Tests.Saving;

/// <summary>A saved game makes things anew, and they are as the guest left them.</summary>
public sealed class ChangedThingsTests : IDisposable
{
    private readonly TestWorld world = new();

    public ChangedThingsTests() => Resort.Open("Void");

    public void Dispose() => world.Dispose();

    [Fact]
    public void AGloveStillFitsTheHandThatWoreIt()
    {
        var glove = Make<BoxingGlove>("SmugglersRock/BoxingGlove");
        glove.SetHandedness(Handedness.Right);
        Assert.True(MakeAnew(glove).Transform.Find("Look").LocalScale.x < 0f);
    }

    [Fact]
    public void ABottleKeepsTheColourWithWhichItWasTaken()
    {
        var bottle = Make<IceSculptingColorBottle>("Mountain/ColorBottle");
        bottle.SetColorIndex(2);
        Assert.Contains(MakeAnew(bottle).AllBelow<MeshRenderer>(), static r => r.SharedMaterial?.Name == "GreenIce");
    }

    [Fact]
    public void ABrushHasTheSamePaintOnIt()
    {
        var brush = Make<PaintingBrushController>("Studio/PaintBrush");
        brush.PaintingBrushes[0].SetSimpleColorToUseForBrush(Color.Green, colorBrushTipToMatch: true);
        brush.StateChanged(); // as each save has it
        Assert.Equal(Color.Green, MakeAnew(brush).Get<PaintingBrushController>().PaintingBrushes[0].CurrentSimpleColor);
    }

    private T Make<T>(string template) where T : PropertyItem
    {
        var thing = Assets.Load<SceneObject>(template).Copy(Vector3.Up, Quaternion.Identity).Get<T>();
        world.Step();
        return thing;
    }

    private static WorldItem MakeAnew(PropertyItem thing) =>
        thing.WorldItem.InstantiateCopy(Vector3.Up, Quaternion.Identity, parent: null, includeState: true);
}
