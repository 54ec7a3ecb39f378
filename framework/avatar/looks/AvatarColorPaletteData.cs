namespace QuillfenVR;

/// <summary>Colours that go together, for one kind of part.</summary>
public abstract class AvatarColorPaletteData : Asset
{
    [Authored] private protected Color mainColor;

    public Color MainColor => mainColor;

    /// <summary>What stands for it where one chooses.</summary>
    public virtual Color DisplayColor => mainColor;

    /// <summary>Shades that nobody has mixed by hand follow from the main colour.</summary>
    protected void MixMissing(ref Color rim, ref Color fold)
    {
        var shades = HSBColor.ShadesOf(mainColor);
        if (rim.a == 0f) rim = shades.Rim;
        if (fold.a == 0f) fold = shades.Fold;
    }
}
