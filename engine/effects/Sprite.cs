namespace Tidewick.Engine;

/// <summary>A flat picture: a part of a texture, with its size in the world.</summary>
public sealed class Sprite : Asset
{
    /// <summary>A sprite of so many pixels a metre has one pixel for each point of a panel.</summary>
    internal const float PixelsOfPoint = 100f;

    public Sprite() : this(new Texture(1, 1), new Rect(0, 0, 1, 1)) { }

    /// <param name="texture">May hold other pictures too.</param>
    /// <param name="area">The part of it, in pixels from its lower left corner.</param>
    /// <param name="pivot">The point that stands where the object stands; 0 to 1 from the lower left corner, the middle if left out.</param>
    /// <param name="pixelsPerMetre">Gives the picture its size.</param>
    /// <param name="border">Pixels at the left, bottom, right and top that keep their size when the picture is stretched.</param>
    public Sprite(Texture texture, Rect area, Vector2? pivot = null, float pixelsPerMetre = 100f, Vector4 border = default)
    {
        (this.texture, this.area, PixelsPerMetre, Border) = (texture, area, pixelsPerMetre, border);
        pixels = area.Size;
        Pivot = pivot ?? new Vector2(0.5f, 0.5f);
    }

    public Sprite(Texture texture, float pixelsPerMetre = 100f) : this(texture, new Rect(0, 0, texture.Width, texture.Height), null, pixelsPerMetre) { }

    /// <summary>One that is painted when somebody first looks at it.</summary>
    internal Sprite(Vector2 pixels, Func<(Texture, Rect)> paint, Vector2? pivot, float pixelsPerMetre, Vector4 border)
    {
        (this.pixels, this.paint, PixelsPerMetre, Border, Pivot) = (pixels, paint, pixelsPerMetre, border, pivot ?? new Vector2(0.5f, 0.5f));
    }

    private readonly Vector2 pixels;
    private readonly Func<(Texture, Rect)>? paint;
    private Sprite? newest;
    private bool isPainted;
    private Texture texture = null!;
    private Rect area;

    public Texture Texture { get { Ready(); return texture; } }
    public Rect Area { get { Ready(); return area; } }

    internal void Ready()
    {
        if (paint is null || isPainted) return;

        (texture, area) = paint();
        isPainted = true;
    }

    /// <summary>The same pictures on one texture, to be drawn as one mesh. Whoever shows them already keeps theirs.</summary>
    public static Sprite[] Gather(Sprite[] sprites)
    {
        foreach (var sprite in sprites)
            if (sprite.Texture != sprites[0].Texture) return Array.ConvertAll(sprites, static s => s.Newest);
        return sprites;
    }

    /// <summary>The same picture on the texture that is filled at the moment.</summary>
    internal Sprite Newest
    {
        get
        {
            if (paint is null || Texture == SpriteAtlas.Texture) return this;
            if (newest?.Texture != SpriteAtlas.Texture) newest = new Sprite(pixels, paint, Pivot, PixelsPerMetre, Border);
            return newest!;
        }
    }

    public Vector2 Pivot { get; }
    public float PixelsPerMetre { get; }
    public Vector4 Border { get; }

    /// <summary>Metres.</summary>
    public Vector2 Size => pixels / PixelsPerMetre;

    /// <summary>The box around it when it is drawn as it is; flat.</summary>
    public Bounds Bounds => new(Vector2.Scale(new Vector2(0.5f, 0.5f) - Pivot, Size), Size * 0.5f);

    /// <summary>The part of the texture, 0 to 1.</summary>
    public Rect Uv => new(Area.x / Texture.Width, Area.y / Texture.Height, Area.width / Texture.Width, Area.height / Texture.Height);
}
