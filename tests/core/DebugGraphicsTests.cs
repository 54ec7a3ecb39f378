using QuillfenVR;

namespace Tidewick.Tests.Core;

public sealed class DebugGraphicsTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    private int Shown => world.Scenes.FindAll<DebugGraphicElement>().Length;

    [Fact]
    public void ShapesLastTheirTime()
    {
        DebugGraphics.DrawLine(Vector3.Zero, Vector3.One);
        Assert.Equal(0, Shown); // nobody draws here

        Assets.Load<DebugGraphics>("DevTools/DebugGraphics").Copy();
        DebugGraphics.SetMatrix(Matrix4x4.PositionRotationScale(Vector3.Up, Quaternion.Identity, Vector3.One));
        DebugGraphics.DrawAxes(Vector3.Zero, Quaternion.Identity);
        DebugGraphics.DrawLabel(Vector3.Zero, "here", duration: 0.1f);
        Assert.Equal(5, Shown);
        Assert.Equal(new Vector3(0.05f, 1, 0), world.Scenes.FindAll<DebugGraphicElement_Line>()[0].Get<Line>()[1]);

        world.Step(2);
        Assert.Equal(1, Shown);
        Time.Scale = 0f;
        world.Step(10);
        Assert.Equal(0, Shown);
        DebugGraphics.DrawBox(Vector3.Zero, Vector3.One, Quaternion.Identity);
        DebugGraphics.DrawSphere(Vector3.Zero, 1f, Quaternion.Identity);
        Assert.Equal(15, Shown);
    }
}
