/*
 * Checks that a graphics view draws overlapping graphics in the right order and that looking up a
 * graphic by point agrees with the picture.
 */
using QuillfenVR.Computer;

namespace Tidewick.Tests.Computer;

public class SurfaceTests
{
    [DrawingFact]
    public void ShowsAndFindsWhatIsInFront()
    {
        using var picture = new Picture();
        var surface = picture.World.Make<ComputerGraphicsSurface>("Surface");
        // Each sprite is 0.2 m wide and a metre spans 64 pixels. Near covers about x 26 to 38 and
        // far about 32 to 45, so they overlap at 32 and 43 belongs to far alone.
        ComputerGraphic near = Graphic("Near", Color.White, new Vector3(0, 0, 0.1f)),
            far = Graphic("Far", Picture.Red, new Vector3(0.1f, 0, 0.2f));
        foreach (var graphic in new[] { near, far }) surface.AddGraphic(graphic);

        var view = new ComputerGraphicsView(64, 48);
        view.Initialize();
        view.AddSurface(surface);
        // Adding the same surface again must log an error and leave the drawing as it was.
        view.AddSurface(surface);
        picture.World.ExpectError("more than once");
        view.RenderOneFrame();
        // The drawn texture has to be read back before GetPixel can tell its colours.
        view.Texture.Read();
        Assert.Equal((Color.White, Picture.Red, Color.Black), (view.Texture.GetPixel(32, 24), view.Texture.GetPixel(43, 24), view.Texture.GetPixel(2, 2)));
        Assert.Equal(
            (near, far, null),
            (
                view.GetGraphicUnderPoint(new Vector2(0.5f, 0.5f)),
                view.GetGraphicUnderPoint(new Vector2(0.67f, 0.5f)),
                view.GetGraphicUnderPoint(Vector2.Zero)));
        view.Release();

        ComputerGraphic Graphic(string name, Color color, Vector3 at)
        {
            var white = new Texture(4, 4);
            white.Bytes.Fill(255);
            var shown = picture.World.Make<SpriteRenderer>(name, at);
            (shown.Sprite, shown.Color) = (new Sprite(white, pixelsPerMetre: 20f), color); // 20 by 20 cm on a surface of 100 by 75
            return shown.SceneObject.Add<ComputerGraphic>();
        }
    }
}
