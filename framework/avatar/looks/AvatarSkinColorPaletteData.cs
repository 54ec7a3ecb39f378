/*
 * Describes how skin and lips are shaded, and fills in what the designer left out. An alpha of
 * zero marks a colour as not given. OnLoaded calls GenerateColorsOffOfMainColor, which derives the
 * missing shades from the main colour and leaves given ones alone; the emission colours are not
 * filled in.
 */
using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>Skin and lips.</summary>
[CreateAssetPathDataLookup]
public class AvatarSkinColorPaletteData : AvatarColorPaletteData
{
    private const float Warmth = 0.05f, LipsDarker = 0.01f;
    private static readonly Color InFoldsOfLips = new(0.01f, 0.01f, 0.01f);

    [Authored] private Color mainRimColor, mainOcclusionColor, mainEmissionColor;
    [Authored] private float mainRimMinValue = 0.144f, mainRimMaxValue = 0.7f;

    /// <summary>What the sun's reflection on it looks like, and how much it shines.</summary>
    [Authored] private Color specularColor = Color.White;
    [Authored] private float smoothness = 0.093f;

    [Authored] private Color lipColor, lipRimColor, lipOcclusionColor, lipEmissionColor;
    [Authored] private float lipRimMinValue = 0.1f, lipRimMaxValue = 1f;

    /// <summary>The tint of sunlight on it: where it grazes, below, to where it falls straight, above.</summary>
    [Authored] private Texture mainToonRamp, lipToonRamp;

    public Color MainRimColor => mainRimColor;
    public Color MainOcclusionColor => mainOcclusionColor;
    public Color MainEmissionColor => mainEmissionColor;
    public float MainRimMinValue => mainRimMinValue;
    public float MainRimMaxValue => mainRimMaxValue;
    public Color SpecularColor => specularColor;
    public float Smoothness => smoothness;
    public Texture MainToonRamp => mainToonRamp;
    public Color LipColor => lipColor;
    public Color LipRimColor => lipRimColor;
    public Color LipOcclusionColor => lipOcclusionColor;
    public Color LipEmissionColor => lipEmissionColor;
    public float LipRimMinValue => lipRimMinValue;
    public float LipRimMaxValue => lipRimMaxValue;
    public Texture LipToonRamp => lipToonRamp;

    protected override void OnLoaded()
    {
        base.OnLoaded();
        GenerateColorsOffOfMainColor();
    }

    /// <summary>Mixes what wasn't given, a little warmer than the skin itself.</summary>
    public void GenerateColorsOffOfMainColor()
    {
        // Moves each channel 5% of the way to red: a skin of (0.8, 0.6, 0.5) becomes (0.81, 0.57,
        // 0.475). The main colour itself isn't changed.
        var warm = Color.Lerp(MainColor, Color.Red, Warmth);
        var shades = HSBColor.ShadesOf(warm);
        // A shade that was filled in with some alpha counts as given from then on, so calling this
        // again after a new main colour doesn't mix it anew.
        if (mainRimColor.a == 0f) mainRimColor = shades.Rim;
        if (mainOcclusionColor.a == 0f) mainOcclusionColor = shades.Fold;
        if (lipRimColor.a == 0f) lipRimColor = Color.Black;
        if (lipOcclusionColor.a == 0f) lipOcclusionColor = InFoldsOfLips;
        // Ends the method for lips with a colour of their own, so anything that must happen for
        // them too belongs above this line.
        if (lipColor.a != 0f) return;

        var lips = new HSBColor(warm);
        // Lips start from the warmed colour, not from the main one, and are then darkened
        // slightly.
        lips.b -= LipsDarker;
        lipColor = lips.ToColor();
    }
}
