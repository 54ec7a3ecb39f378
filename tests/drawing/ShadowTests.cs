namespace Tidewick.Tests;

public class ShadowTests
{
    [DrawingFact]
    public void APhotoBorrowsTheLastShadowsForItsFrame()
    {
        using var picture = new Picture();
        picture.Camera();
        var ground = picture.Square(Picture.Red);
        ground.SharedMaterial.Shader = Shader.Lit;
        var photographer = picture.Camera(new RenderTarget(16, 8));
        photographer.Enabled = false;
        picture.Drawing.ShadowReach = 0f;
        picture.World.Step(3);
        int bare = Draws();
        picture.Drawing.ShadowReach = 1f;
        int usual = Draws();
        Assert.True(usual > bare);

        var finger = picture.World.Make<Finger>("Finger");
        finger.Shutter = photographer.Render;
        Assert.Equal(bare * 2, Draws());
        finger.Shutter = null;
        Assert.Equal(usual, Draws());

        int Draws()
        {
            int before = picture.Drawing.Device.Drawn.Draws;
            picture.World.Step();
            return picture.Drawing.Device.Drawn.Draws - before;
        }
    }

    private sealed class Finger : Component
    {
        public Action Shutter { get; set; }

        protected internal override void OnFrame() => Shutter?.Invoke();
    }
}
