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

    /// <summary>For who mixes a new one: the next hues around the wheel, as strong and as bright. What stands for it stays.</summary>
    public void ShiftHue()
    {
        Shift(ref mainColor);
        Shift(ref eyeBackgroundColor);
        Shift(ref earLightColor);
        Shift(ref earLightEmissionColor);
        Shift(ref glassesFrameColor);

        static void Shift(ref Color color)
        {
            var shifted = new HSBColor(color);
            shifted.h = Maths.Repeat(shifted.h + 0.1f, 1f);
            color = shifted.ToColor();
        }
    }

    protected override void OnLoaded()
    {
        base.OnLoaded();
        if (displayColor.a == 0f) displayColor = MainColor;
        if (eyeBackgroundColor.a == 0f) eyeBackgroundColor = MainColor;
        if (glassesFrameColor.a == 0f) glassesFrameColor = MainColor;
        if (earLightColor.a == 0f) earLightColor = MainColor;
    }
}
