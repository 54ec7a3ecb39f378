using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>Eyes, the studs in the ears, and the frames of glasses.</summary>
[CreateAssetPathDataLookup]
public class AvatarVisorColorPaletteData : AvatarColorPaletteData
{
    [Authored] private Color displayColor, eyeBackgroundColor, earLightColor, earLightEmissionColor, glassesFrameColor;

    public override Color DisplayColor => displayColor;
    public Color EyeBackgroundColor => eyeBackgroundColor;
    public Color EarLightColor => earLightColor;
    public Color EarLightEmissionColor => earLightEmissionColor;
    public Color GlassesFrameColor => glassesFrameColor;

    protected override void OnLoaded()
    {
        base.OnLoaded();
        if (displayColor.a == 0f) displayColor = MainColor;
        if (eyeBackgroundColor.a == 0f) eyeBackgroundColor = MainColor;
        if (glassesFrameColor.a == 0f) glassesFrameColor = MainColor;
        if (earLightColor.a == 0f) earLightColor = MainColor;
    }
}
