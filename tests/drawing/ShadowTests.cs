/*
 * Tests shadows in two ways: by counting the draws of a frame, and by comparing how dark the
 * ground is near a thing and away from it.
 */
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
        // With a reach of 0 no shadows are drawn, which gives the bare count for one camera;
        // whatever comes on top with a reach of 1 is the cost of shadows.
        picture.Drawing.ShadowReach = 0f;
        picture.World.Step(3);
        int bare = Draws();
        picture.Drawing.ShadowReach = 1f;
        int usual = Draws();
        Assert.True(usual > bare);

        var finger = picture.World.Make<Finger>("Finger");
        finger.Shutter = photographer.Render;
        // Two pictures in one frame cost twice the bare count and nothing more, so neither draws
        // shadows anew. The frame after it does again.
        Assert.Equal(bare * 2, Draws());
        finger.Shutter = null;
        Assert.Equal(usual, Draws());

        int Draws()
        {
            // The device's counter keeps running, so one frame's share is the difference across a
            // step.
            int before = picture.Drawing.Device.Drawn.Draws;
            picture.World.Step();
            return picture.Drawing.Device.Drawn.Draws - before;
        }
    }

    [DrawingTheory] // degrees
    [InlineData(0f)]
    [InlineData(25f)] // as a hat on the head of who bows
    public void AThingDarkensWhatItStandsOnAlongItsWholeFoot(float tilt)
    {
        using var picture = new Picture();
        // Looks straight down from 3 m, so up in the picture is z in the world.
        var camera = picture.Camera();
        (camera.Transform.Position, camera.Transform.Rotation) = (3f * Vector3.Up, Quaternion.Euler(90f, 0f, 0f));
        var slope = Quaternion.Euler(0f, 0f, tilt);
        var ground = picture.Square(Picture.Red, z: 0f);
        (ground.Transform.Rotation, ground.Transform.LocalScale) = (slope * camera.Transform.Rotation, 3f * Vector3.One);
        var thing = picture.World.Make<MeshRenderer>("Thing");
        thing.Transform.Rotation = slope;
        // The last corner belongs to no face; it only makes the mesh 0.3 m tall. The one face is
        // the foot, which looks downwards.
        thing.Mesh = new Mesh { Positions = [new(-0.4f, 0f, -0.2f), new(-0.4f, 0f, 0.2f), new(0.4f, 0f, 0.2f), new(0.4f, 0f, -0.2f), new(0f, 0.3f, 0f)] };
        thing.Mesh.SetQuads([3, 2, 1, 0]);
        thing.SharedMaterial = ground.SharedMaterial;

        float bare = picture.Draw(0f, 0.8f).r;
        // The foot ends at z = 0.2, so 0.22 is just beyond its edge. All three spots along it must
        // be darker than the open ground at 0.8, which was read from the same picture.
        foreach (float along in (float[])[-0.3f, 0f, 0.3f])
            Assert.InRange(picture.Seen(along, 0.22f).r, 0f, bare - 0.05f);
    }

    private sealed class Finger : Component
    {
        public Action Shutter { get; set; }

        protected internal override void OnFrame() => Shutter?.Invoke();
    }
}
