namespace QuillfenVR;

/// <summary>Colours the eyes, and the studs in the ears.</summary>
public class AvatarVisorColorer : AvatarPartColorer
{
    [Authored] private Renderer eyeRenderer, earLightRenderer;

    public override void SetPartColors(AvatarColorPaletteData avatarPartColors, float duration)
    {
        Begin();
        if (avatarPartColors is not AvatarVisorColorPaletteData visor)
        {
            RefuseKind();
            return;
        }
        Set(eyeRenderer, ColorName, visor.EyeBackgroundColor);
        Set(earLightRenderer, ColorName, visor.EarLightColor);
        Set(earLightRenderer, Emission, visor.EarLightEmissionColor);
        Apply(duration);
    }
}
