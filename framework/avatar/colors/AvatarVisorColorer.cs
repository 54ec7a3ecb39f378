/*
 * Pairs each colour of a visor palette with the renderer and material property that wear it,
 * between a Begin and an Apply that frame the whole batch. A palette of another kind, or null,
 * goes to RefuseKind instead, and the method ends before any Set or Apply.
 */
namespace QuillfenVR;

/// <summary>Colours the visor, the eyes on its screen, and the lights at the ears.</summary>
public class AvatarVisorColorer : AvatarPartColorer
{
    [Authored] private Renderer visorRenderer, screenRenderer, eyeRenderer, pupilRenderer, earLightRenderer, glowRenderer;

    public override void SetPartColors(AvatarColorPaletteData avatarPartColors, float duration)
    {
        Begin();
        if (avatarPartColors is not AvatarVisorColorPaletteData visor)
        {
            RefuseKind();
            return;
        }
        Set(visorRenderer, ColorName, visor.VisorMeshColor);
        Set(visorRenderer, RimColor, visor.VisorMeshRimColor);
        Set(visorRenderer, Ambient, visor.VisorMeshAmbientColor);
        // The palette's MainColor goes to the screen, while the visor's shell has VisorMeshColor
        // of its own.
        Set(screenRenderer, ColorName, visor.MainColor);
        Set(screenRenderer, RimColor, visor.ScreenRimColor);
        Set(eyeRenderer, ColorName, visor.EyeBackgroundColor);
        Set(pupilRenderer, ColorName, visor.PupilColor);
        Set(earLightRenderer, ColorName, visor.EarLightColor);
        Set(earLightRenderer, Emission, visor.EarLightEmissionColor);
        Set(glowRenderer, ColorName, visor.VisorGlowColor);
        Apply(duration);
    }
}
