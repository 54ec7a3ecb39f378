namespace Tidewick.Engine;

public enum SpriteFill
{
    /// <summary>The picture in its own size.</summary>
    Simple,

    /// <summary>Stretched to a size; the border keeps its own.</summary>
    Sliced,

    /// <summary>Repeated over a size, within the border.</summary>
    Tiled,
}

/// <summary>Shows a sprite in its object's xy plane, to be seen from where z is negative.</summary>
public sealed class SpriteRenderer : FlatRenderer
{
    // Set in the template.
    [Authored] private Sprite? sprite;
    [Authored] private Color color = Color.White;
    [Authored] private SpriteFill fill;
    [Authored] private Vector2 size;
    [Authored] private bool isFlippedX, isFlippedY;

    public SpriteRenderer() => Flat.Mesh.CanBeJoined = true;

    public Sprite? Sprite
    {
        get => sprite;
        set => Change(ref sprite, value);
    }

    public Color Color
    {
        get => color;
        set => Change(ref color, value);
    }

    public SpriteFill Fill
    {
        get => fill;
        set => Change(ref fill, value);
    }

    /// <summary>Metres that a sliced or tiled picture fills; until it is set, the sprite's own size.</summary>
    public Vector2 Size
    {
        get => size == Vector2.Zero && sprite != null ? sprite.Size : size;
        set => Change(ref size, value);
    }

    public bool IsFlippedX
    {
        get => isFlippedX;
        set => Change(ref isFlippedX, value);
    }

    protected internal override Bounds LocalBounds
    {
        get
        {
            if (sprite == null) return default;

            var extent = fill == SpriteFill.Simple ? sprite.Size : Size;
            return new(Vector2.Scale(new Vector2(0.5f, 0.5f) - sprite.Pivot, extent), extent * 0.5f);
        }
    }

    protected internal override void Emit(DrawList list, Material? replacement = null, int subMesh = -1)
    {
        if (sprite == null) return;

        if (IsStale) Build(sprite!);
        Show(list, replacement, sprite!.Texture, Transform.ToWorld);
    }

    private void Build(Sprite picture)
    {
        IsStale = false;
        Flat.Clear();
        var bounds = LocalBounds;
        Flat.Sprite(picture, Rect.FromMinMax((Vector2)bounds.Min, (Vector2)bounds.Max), color, fill, 1f / picture.PixelsPerMetre);
        foreach (ref var p in Flat.Positions) p = new(isFlippedX ? -p.x : p.x, isFlippedY ? -p.y : p.y, p.z);
        Flat.ClosePart(0);
        Flat.Finish(bounds);
    }
}
