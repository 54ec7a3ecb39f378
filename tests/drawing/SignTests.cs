/*
 * Draws sprites into a small picture and compares the colors read back at chosen points. Draw
 * renders and returns one point's color, while Seen reads another point of the same rendering.
 * Both tests change a sign or its texture between draws, so they also check that changes reach the
 * screen.
 */
using System.Runtime.InteropServices;

namespace Tidewick.Tests;

public class SignTests
{
    [DrawingFact]
    public void SignsShareADrawAndStayWhereTheyAre()
    {
        using var picture = new Picture();
        picture.Camera();
        var white = new Texture(4, 4);
        white.Bytes.Fill(255);
        var (left, right) = (Sign(-0.7f, 5f, Picture.Red), Sign(0.7f, 4f, Picture.Green));
        picture.World.Step(2);
        // Seen adds no draw of its own, so a difference of 1 below means that both signs went out
        // in a single call.
        int before = picture.Drawing.Device.Drawn.Draws;
        Assert.Equal(Picture.Red, picture.Draw(-0.7f));
        Assert.Equal(Picture.Green, picture.Seen(0.7f));
        Assert.Equal(1, picture.Drawing.Device.Drawn.Draws - before);

        // The nearer one covers the other, wherever it moves and whatever it becomes.
        right.Transform.Position = new Vector3(-0.7f, 0, 4f);
        right.Color = Picture.Blue;
        Assert.Equal(Picture.Blue, picture.Draw(-0.7f));
        Assert.Equal(Color.Black, picture.Seen(0.7f));
        left.Transform.Position = new Vector3(-0.7f, 0, 3f);
        Assert.Equal(Picture.Red, picture.Draw(-0.7f));

        SpriteRenderer Sign(float x, float z, Color color)
        {
            var sign = picture.World.Make<SpriteRenderer>("Sign", new Vector3(x, 0, z));
            (sign.Sprite, sign.Color) = (new Sprite(white, pixelsPerMetre: 6f), color);
            return sign;
        }
    }

    [DrawingFact]
    public void NarrowPicturesAreSeenFromAfar()
    {
        using var picture = new Picture();
        picture.Camera();
        var texture = new Texture(8, 40);
        var sign = picture.World.Make<SpriteRenderer>("Sign", new Vector3(0, 0, 5f));
        sign.Sprite = new Sprite(texture, pixelsPerMetre: 40f); // smaller than it is painted
        foreach (var (pixel, color) in new[] { (0xFF0000FFu, Picture.Red), (0xFF00FF00u, Picture.Green) })
        {
            MemoryMarshal.Cast<byte, uint>(texture.Bytes).Fill(pixel);
            // Seven of the eight columns are uploaded. The second round repaints a texture that
            // has already been drawn, so green shows that Apply reaches what is seen from afar.
            texture.Apply(0, 0, 7, 40); // only a part
            Assert.Equal(color, picture.Draw());
        }
    }
}
