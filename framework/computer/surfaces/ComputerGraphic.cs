/*
 * Makes a renderer something that a surface can draw in order and find under a point. The surface
 * fills in the back link and the depth when it takes the graphic in, and listens to the enabled
 * and disabled events to know when its picture changes. SetDirty goes up through that surface to
 * its view, and does nothing without one.
 */
namespace QuillfenVR.Computer;

public enum ComputerGraphicHitShape { None, Box, Ellipse }

/// <summary>A picture on a surface, which may be clicked.</summary>
[OnePerObject]
public class ComputerGraphic : Component
{
    public delegate void ClickedEventHandler(ComputerGraphic graphic);

    [Authored] private bool isHighlightable;
    [Authored] private ComputerGraphicHitShape hitShape = ComputerGraphicHitShape.Box;

    /// <summary>Left out, it is the one on the same object.</summary>
    [Authored] private Renderer targetRenderer;
    [Authored] private string metadata = "";

    public event ClickedEventHandler OnClicked;
    public event Action<ComputerGraphic> OnGraphicEnabled;
    public event Action<ComputerGraphic> OnGraphicDisabled;

    public bool IsHighlightable => isHighlightable;
    public ComputerGraphicHitShape HitShape => hitShape;
    /// <summary>
    /// Searched for at the first read and then kept.
    /// </summary>
    public Renderer Renderer => targetRenderer != null ? targetRenderer : targetRenderer = Get<Renderer>();
    public SpriteRenderer SpriteRenderer => Renderer as SpriteRenderer;
    public string Metadata => metadata;
    public ComputerGraphicsSurface Surface { get; private set; }

    /// <summary>Along the surface's forward axis: what is nearer covers what is farther.</summary>
    public float _SurfaceSpaceZ { get; set; }

    public void SetMetadata(string text) => metadata = text;
    public void _SetSurface(ComputerGraphicsSurface owner) => Surface = owner;
    public void _NotifyClicked() => OnClicked?.Invoke(this);

    public void SetDirty()
    {
        if (Surface != null) Surface.SetDirty();
    }

    public bool ContainsPoint(Vector3 worldPoint)
    {
        // The test needs a sprite's size, so another kind of renderer, or one without a sprite, is
        // never hit.
        if (hitShape == ComputerGraphicHitShape.None || SpriteRenderer is not { Sprite: not null } picture) return false;

        var local = (Vector2)Transform.ToLocalPoint(worldPoint);
        // A simple sprite's bounds may lie off the object's origin; other fills are measured
        // around it.
        var (middle, half) = picture.Fill == SpriteFill.Simple
            ? ((Vector2)picture.Sprite.Bounds.center, (Vector2)picture.Sprite.Bounds.extents)
            : (Vector2.Zero, picture.Size * 0.5f);
        // Scales the edges to -1 and 1. With half sizes 2 and 1, an offset of 1.5, 0.8 becomes
        // 0.75, 0.8: inside the box, but outside the ellipse, as 0.5625 + 0.64 is over 1.
        float x = (local.x - middle.x) / half.x, y = (local.y - middle.y) / half.y;
        return hitShape == ComputerGraphicHitShape.Box ? MathF.Abs(x) <= 1f && MathF.Abs(y) <= 1f : (x * x) + (y * y) <= 1f;
    }

    protected override void OnEnabled() => OnGraphicEnabled?.Invoke(this);
    protected override void OnDisabled() => OnGraphicDisabled?.Invoke(this);
}
