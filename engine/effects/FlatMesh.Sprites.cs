namespace Tidewick.Engine;

// Stretched and repeated pictures.
internal sealed partial class FlatMesh
{
    // A picture of a few pixels over a whole beach would fill the memory.
    private const int MostTiles = 64;

    /// <summary>Fills a rectangle with a sprite.</summary>
    /// <param name="unit">The length of one of the sprite's pixels, for its border and its repeats.</param>
    public void Sprite(Sprite sprite, Rect place, Color color, SpriteFill fill, float unit)
    {
        var uv = sprite.Uv;
        var border = sprite.Border;
        if (fill == SpriteFill.Simple || (fill == SpriteFill.Sliced && border == Vector4.Zero))
        {
            Quad(place, uv, color);
            return;
        }

        // Borders that don't fit shrink together.
        float fit = MathF.Min(1f, MathF.Min(Fit(place.width, border.x + border.z), Fit(place.height, border.y + border.w)));
        Span<float> x = [place.x, place.x + (border.x * unit * fit), place.x + place.width - (border.z * unit * fit), place.x + place.width];
        Span<float> y = [place.y, place.y + (border.y * unit * fit), place.y + place.height - (border.w * unit * fit), place.y + place.height];
        var pixel = new Vector2(1f / sprite.Texture.Width, 1f / sprite.Texture.Height);
        Span<float> u = [uv.x, uv.x + (border.x * pixel.x), uv.x + uv.width - (border.z * pixel.x), uv.x + uv.width];
        Span<float> v = [uv.y, uv.y + (border.y * pixel.y), uv.y + uv.height - (border.w * pixel.y), uv.y + uv.height];
        for (int row = 0; row < 3; row++)
        {
            for (int column = 0; column < 3; column++)
            {
                var part = new Rect(x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]);
                if (part.width <= 0 || part.height <= 0) continue;

                var picture = new Rect(u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]);
                if (fill == SpriteFill.Sliced)
                {
                    // Squeezed, the middle would come from a small copy of the picture, where the border runs into it.
                    if (column == 1) (picture.x, picture.width) = Middle(picture.x, picture.width, part.width / unit * pixel.x);
                    if (row == 1) (picture.y, picture.height) = Middle(picture.y, picture.height, part.height / unit * pixel.y);
                    Quad(part, picture, color);
                }
                else
                {
                    // Corners stand once, edges repeat along their way, the middle both ways.
                    Tile(part, picture, color,
                        column == 1 ? picture.width / pixel.x * unit : part.width, row == 1 ? picture.height / pixel.y * unit : part.height);
                }
            }
        }

        static (float Start, float Length) Middle(float start, float length, float most) =>
            length <= most ? (start, length) : (start + ((length - most) * 0.5f), most);

        float Fit(float length, float borders) => borders <= 0 ? 1f : MathF.Max(length, 0) / (borders * unit);
    }

    private void Tile(Rect place, Rect picture, Color color, float width, float height)
    {
        width = MathF.Max(width, place.width / MostTiles);
        height = MathF.Max(height, place.height / MostTiles);
        if (width <= 0 || height <= 0) return;

        for (float y = 0; y < place.height - (height * 1e-3f); y += height)
        {
            for (float x = 0; x < place.width - (width * 1e-3f); x += width)
            {
                // The last ones are cut.
                float w = MathF.Min(width, place.width - x), h = MathF.Min(height, place.height - y);
                Quad(new Rect(place.x + x, place.y + y, w, h), new Rect(picture.x, picture.y, picture.width * w / width, picture.height * h / height), color);
            }
        }
    }
}
