/*
 * Holds the colours of the visor, its screen, the eyes, the ear lights and the frames of glasses.
 * OnLoaded fills those of them that may be missing, which it tells by an alpha of zero, from the
 * main colour or from ones filled in just before. ShiftHue turns the colours of this asset itself
 * a step around the wheel.
 */
using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>The visor, the eyes on its screen and the lights at the ears; and the frames of glasses.</summary>
[CreateAssetPathDataLookup]
public class AvatarVisorColorPaletteData : AvatarColorPaletteData
{
    private const float EarGlow = 0.5f;

    [Authored] private Color displayColor;

    // The main colour is the screen's.
    [Authored] private Color screenRimColor = new(0.374466f, 0.4096687f, 0.4245283f), eyeBackgroundColor, pupilColor;

    [Authored] private Color visorMeshColor = new(0.375f, 0.375f, 0.375f);
    [Authored] private Color visorMeshRimColor = new(0.0735294f, 0.0735294f, 0.0735294f);
    [Authored] private Color visorMeshAmbientColor = new(0.0441176f, 0.0441176f, 0.0441176f);
    [Authored] private Color visorGlowColor, earLightColor, earLightEmissionColor, glassesFrameColor;

    public override Color DisplayColor => displayColor;
    public Color ScreenRimColor => screenRimColor;
    public Color EyeBackgroundColor => eyeBackgroundColor;
    public Color PupilColor => pupilColor;
    public Color VisorMeshColor => visorMeshColor;
    public Color VisorMeshRimColor => visorMeshRimColor;
    public Color VisorMeshAmbientColor => visorMeshAmbientColor;
    public Color VisorGlowColor => visorGlowColor;
    public Color EarLightColor => earLightColor;
    public Color EarLightEmissionColor => earLightEmissionColor;
    public Color GlassesFrameColor => glassesFrameColor;

    /// <summary>For who mixes a new one: the next hues around the wheel, as strong and as bright. What stands for it stays.</summary>
    public void ShiftHue()
    {
        // Colours that OnLoaded has filled in are turned as well, as values of their own; they
        // aren't derived again from the new main colour.
        Shift(ref mainColor);
        Shift(ref screenRimColor);
        Shift(ref eyeBackgroundColor);
        Shift(ref pupilColor);
        Shift(ref visorMeshColor);
        Shift(ref visorMeshRimColor);
        Shift(ref visorMeshAmbientColor);
        Shift(ref visorGlowColor);
        Shift(ref earLightColor);
        Shift(ref earLightEmissionColor);
        Shift(ref glassesFrameColor);

        static void Shift(ref Color color)
        {
            var shifted = new HSBColor(color);
            // Hue runs from 0 to 1 and wraps: 0.95 becomes 1.05 and then 0.05, and ten steps lead
            // round the wheel. A grey with three equal channels, like the default visor mesh, has
            // no saturation and so looks the same afterwards.
            shifted.h = Maths.Repeat(shifted.h + 0.1f, 1f);
            color = shifted.ToColor();
        }
    }

    protected override void OnLoaded()
    {
        base.OnLoaded();
        // Has to come first, because the pupils and the frames of glasses below take DisplayColor,
        // which reads this field.
        if (displayColor.a == 0f) displayColor = MainColor;
        if (eyeBackgroundColor.a == 0f) eyeBackgroundColor = MainColor;
        if (pupilColor.a == 0f) pupilColor = DisplayColor;
        if (visorGlowColor.a == 0f) visorGlowColor = MainColor;
        if (earLightColor.a == 0f) earLightColor = MainColor;
        // Needs the ear light's colour from the line before. The glow is halfway between black and
        // that colour: (0.8, 0.4, 0) gives (0.4, 0.2, 0).
        if (earLightEmissionColor.a == 0f) earLightEmissionColor = Color.Lerp(Color.Black, EarLightColor, EarGlow);
        if (glassesFrameColor.a == 0f) glassesFrameColor = DisplayColor;
    }
}
