/*
 * Measures and draws one picture for a panel, preferring the sprite when a texture is set as well;
 * with neither it has no size and draws only its parts.
 */
namespace Tidewick.Engine;

/// <summary>A picture on a panel: a sprite, or a whole texture such as a camera's.</summary>
public sealed class PanelImage : Element
{
    // Set in the template.
    [Authored] private Sprite? sprite;
    [Authored] private Texture? texture;
    [Authored] private Color color = Color.White;
    [Authored] private SpriteFill fill;
    [Authored] private bool keepsShape = true;

    public Sprite? Sprite { get => sprite; set => Change(ref sprite, value); }

    /// <summary>Shown when there is no sprite.</summary>
    public Texture? Texture { get => texture; set => Change(ref texture, value); }
    public Color Color { get => color; set => Change(ref color, value); }
    public SpriteFill Fill { get => fill; set => Change(ref fill, value); }

    private Vector2 OwnSize => sprite != null ? sprite.Size * Engine.Sprite.PixelsOfPoint : texture != null ? new(texture.Width, texture.Height) : Vector2.Zero;

    internal override Vector2 MeasureContent(float width) => OwnSize;

    internal override void Draw(PanelPainter painter)
    {
        var (place, own) = (Place, OwnSize);
        // A simple picture is scaled evenly and centred: one of 200 by 100 in a place of 100 by
        // 100 takes the factor 0.5 and becomes 100 by 50. Other fills get the whole place, and a
        // size of zero is kept out of the division.
        if (keepsShape && fill == SpriteFill.Simple && own.x > 0 && own.y > 0)
        {
            var fitting = own * MathF.Min(place.width / own.x, place.height / own.y);
            place = new Rect(place.Center - (fitting * 0.5f), fitting);
        }
        if (sprite != null) painter.Picture(place, sprite, color, fill);
        else if (texture != null) painter.Picture(place, texture, color);
        DrawParts(painter);
    }
}
