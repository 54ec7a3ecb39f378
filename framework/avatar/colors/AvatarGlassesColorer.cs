namespace QuillfenVR;

/// <summary>Colours the frame of a pair of glasses, always at once.</summary>
public class AvatarGlassesColorer : AvatarPartColorer
{
    [Authored] private Renderer glassesFrameRenderer;

    public override void SetPartColors(AvatarColorPaletteData avatarPartColors, float duration)
    {
        if (avatarPartColors is not AvatarVisorColorPaletteData frame)
        {
            RefuseKind();
            return;
        }
        Begin();
        Set(glassesFrameRenderer, ColorName, frame.GlassesFrameColor);
        Apply(0f);
    }
}
