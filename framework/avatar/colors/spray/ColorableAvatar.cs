using static QuillfenVR.PlayerAvatarController;

namespace QuillfenVR;

/// <summary>Skin or hair that takes on any colour, over that of its palette. All pieces of a
/// kind share it: who paints the face finds it on the hands.</summary>
public class ColorableAvatar : ColorableItem
{
    public enum ElementType { Skin, Hair }

    private static readonly PropertyName RimColor = new("_RimColor"), Ambient = new("_Ambient");
    private static readonly PerWorld<List<ColorableAvatar>> Elements = new(static () => []);

    [Authored] private ElementType avatarElementType;

    private Color rimColor, ambColor;
    private PlayerAvatarController avatar;

    protected override void FlexibleAwake()
    {
        Elements.Value.Add(this);
        base.FlexibleAwake();
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        avatar = GetBelow<PlayerAvatarController>();
        if (avatar == null) return;

        avatar.ColorChanged += Avatar_ColorChanged;
        avatar.PartChanged += Avatar_PartChanged;
    }

    protected override void OnDestroyed()
    {
        Elements.Value.Remove(this);
        if (avatar is not null)
        {
            avatar.ColorChanged -= Avatar_ColorChanged;
            avatar.PartChanged -= Avatar_PartChanged;
        }
        base.OnDestroyed();
    }

    protected override ColorableItem Animated => Elements.Value.Find(e => e.avatarElementType == avatarElementType && e.IsActive) ?? this;

    /// <summary>White shows the palette again.</summary>
    public override void ChangeColor(Color color)
    {
        foreach (var element in Elements.Value)
            if (element.avatarElementType == avatarElementType) element.Take(color);
    }

    private void Take(Color color)
    {
        SetDefaultColor(color);
        (rimColor, ambColor) = HSBColor.ShadesOf(color);
        base.ChangeColor(color);
        if (avatar != null && avatar.BareSkin.Alive is { } bare) Tint(bare, color);
    }

    protected override void AssignColorsToPropertyBlock(Renderer renderer, Color color)
    {
        propertyBlock.SetColor(PropertyName.Color, color);
        propertyBlock.SetColor(RimColor, rimColor);
        propertyBlock.SetColor(Ambient, ambColor);
    }

    /// <summary>A colour that is chosen, little by little, takes the place of paint. One that is loaded doesn't.</summary>
    private void Avatar_ColorChanged(AvatarColorPaletteData palette, ColorableAvatarPart part, float duration)
    {
        if (duration > 0f && part == (avatarElementType == ElementType.Skin ? ColorableAvatarPart.Skin : ColorableAvatarPart.Hair)) ChangeColor(Color.White);
    }

    private void Avatar_PartChanged(AvatarPartData part, SceneObject partObject)
    {
        if (part.AvatarPart == AvatarPart.Bust) Take(CurrentColor);
    }
}
