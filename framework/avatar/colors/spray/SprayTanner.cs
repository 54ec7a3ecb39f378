namespace QuillfenVR;

/// <summary>Sprays the player.</summary>
public class SprayTanner : SprayColorizerBase
{
    private static HeadController Head => Rig.Head;

    protected override ColorableItem GetColorable() => Head.WorldItem.GetPropertyItem<ColorableAvatar>();

    /// <summary>From the skin of the palette, if nobody has painted it yet.</summary>
    protected override Color GetStartColor(ColorableItem item) =>
        item.CurrentColor == Color.White && Head.Avatar.CustomizationData.SkinColorPalette is { } skin ? skin.MainColor : item.CurrentColor;

    public void SetTest(bool isWanted)
    {
        if (isWanted == IsSpraying) return;

        if (isWanted) BeginSpray();
        else EndSpraying();
    }
}
