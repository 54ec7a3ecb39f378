/*
 * Goes through the authored list of paints and gives the renderers that belong to a part their new
 * colour, at once or as a tween. The colour is written to a property block on the renderer, and a
 * tween reads its starting colour back from there.
 */
namespace QuillfenVR;

/// <summary>Paints parts of an avatar in the colours that are chosen for it.</summary>
public class AvatarPartColorer : Component
{
    private static readonly PropertyName ColorName = new("_Color");

    public class Paint
    {
        public Renderer Renderer;
        public PlayerAvatarController.ColorableAvatarPart Part;
        public bool IsSecondary;
    }

    [Authored] private Paint[] paints = [];

    private readonly PropertyBlock block = new();

    /// <param name="duration">Seconds for the change from one colour to the other.</param>
    public void SetPartColors(PlayerAvatarController.ColorableAvatarPart part, AvatarColorPaletteData palette, float duration)
    {
        foreach (var paint in paints)
        {
            if (paint.Part != part) continue;

            var (renderer, color) = (paint.Renderer, paint.IsSecondary ? palette.SecondaryColor : palette.MainColor);
            // An earlier tween that still ran would go on writing its own colour over the new one.
            renderer.StopTweens();
            // Without a positive duration, or while this component is inactive, the colour is set
            // in one step.
            if (duration > 0f && IsActive) Tweens.Color(renderer, ColorOf(renderer), color, duration, c => Set(renderer, c));
            else Set(renderer, color);
        }
    }

    private Color ColorOf(Renderer renderer)
    {
        renderer.GetPropertyBlock(block);
        return block.GetColor(ColorName);
    }

    private void Set(Renderer renderer, Color color)
    {
        block.SetColor(ColorName, color);
        renderer.SetPropertyBlock(block);
    }
}
