namespace QuillfenVR;

/// <summary>The colours that are offered for one part, and what it wears when its own isn't among them.</summary>
public class AvatarColorPaletteCollection : Asset
{
    [Authored] public AvatarColorPaletteData[] Datas = [];
    [Authored] public AvatarColorPaletteData Fallback;

    /// <summary>The one after a colour, going round; the fallback after a stranger.</summary>
    public AvatarColorPaletteData After(AvatarColorPaletteData current, int step = 1)
    {
        int index = Array.IndexOf(Datas, current);
        return index < 0 ? Fallback : Datas[(index + step + Datas.Length) % Datas.Length];
    }
}
