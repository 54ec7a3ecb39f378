using QuillfenVR.SceneManagement;

namespace QuillfenVR;

// Hair, beard, shirt, glasses, and the colours of them all.
public partial class PlayerAvatarController
{
    public enum AvatarPart { Head = 0, Hair = 1, Beard = 2, Bust = 3, Glasses = 4, Visor = 6 }
    public enum ColorableAvatarPart { Skin = 0, Hair = 1, Shirt = 2, Beard = 5, Visor = 6, Hair2 = 7, Glasses = 8 }

    // Where the parts hang.
    [Authored] private Transform hairTransformParent, beardTransformParent, bustTransformParent, glassesTransformParent;
    [Authored] private AvatarCustomization defaultCustomizationData;

    private readonly AvatarCustomizationData look = new();
    private PlayerPropertyItem playerPropertyItem;

    /// <summary>With the object that now fills the place.</summary>
    public event Action<AvatarPartData, SceneObject> PartChanged = delegate { };

    public Transform BustTransformParent => bustTransformParent;

    /// <summary>What the avatar looks like now.</summary>
    public AvatarCustomizationData CustomizationData => look;

    /// <summary>Somebody chose a look for it that isn't saved.</summary>
    public bool HasEverAppliedCustomizationData { get; private set; }

    public void ReapplyDefaultCustomizationData() => ApplyCustomizationData(defaultCustomizationData.Data, saveChange: true);

    public void ApplyCustomizationData(AvatarCustomizationData data, bool saveChange)
    {
        HasEverAppliedCustomizationData |= !saveChange;
        foreach (var part in (AvatarPartData[])[data.BustPartDefinition, data.HairPartDefinition, data.BeardPartDefinition, data.GlassesPartDefinition])
            if (part != null) ChangePart(part, destroyOldPart: true, saveChange);
        foreach (var part in Enum.GetValues<ColorableAvatarPart>())
            if (PaletteOf(data, part) is { } palette) UpdatePartColor(palette, part, 0f, saveChange);
        SetHairFlipped(data.HairFlipped, saveChange);
    }

    private static ref AvatarColorPaletteData PaletteOf(AvatarCustomizationData data, ColorableAvatarPart part)
    {
        switch (part)
        {
            case ColorableAvatarPart.Skin: return ref data.SkinColorPalette;
            case ColorableAvatarPart.Hair: return ref data.HairColorPalette;
            case ColorableAvatarPart.Hair2: return ref data.HairColor2Palette;
            case ColorableAvatarPart.Beard: return ref data.BeardColorPalette;
            case ColorableAvatarPart.Shirt: return ref data.ShirtColorPalette;
            case ColorableAvatarPart.Glasses: return ref data.GlassesColorPalette;
            default: return ref data.VisorColorPalette;
        }
    }

    public void ChangePart(AvatarPartData part, bool destroyOldPart, bool saveChange)
    {
        if (part.Template == null) Log.Error($"{part.Name} has no template: the avatar keeps what it wears", this);
        else ChangePart(part, SpawnUtils.SpawnFromTemplate(part.Template), destroyOldPart, saveChange);
    }

    /// <param name="destroyOldPart">Otherwise it is only taken off, for who may want it back.</param>
    public void ChangePart(AvatarPartData part, SceneObject partObject, bool destroyOldPart, bool saveChange)
    {
        if (SlotOf(part.AvatarPart) is not { } slot)
        {
            Log.Warning($"{part.AvatarPart} part mesh changing has not been implemented yet.", this);
            return;
        }
        Remember(part);
        foreach (var old in slot.Children.ToArray()) TakeOff(old, destroyOldPart);
        partObject.Transform.SetParent(slot, keepWorldPose: false);
        partObject.Transform.SetToDefaultPosRotScale();
        foreach (var piece in partObject.AllBelow<Renderer>(includeInactive: true)) piece.SceneObject.Layer = SceneObject.Layer;
        partObject.SetActive(true);
        foreach (var colorable in Enum.GetValues<ColorableAvatarPart>()) UpdatePartColor(null, colorable, 0f, saveChange: false);
        Save(saveChange);
        PartChanged(part, partObject);
    }

    private Transform SlotOf(AvatarPart part) => part switch
    {
        AvatarPart.Hair => hairTransformParent,
        AvatarPart.Beard => beardTransformParent,
        AvatarPart.Bust => bustTransformParent,
        AvatarPart.Glasses => glassesTransformParent,
        _ => null,
    };

    private void Remember(AvatarPartData part)
    {
        if (part.AvatarPart == AvatarPart.Hair) look.HairPartDefinition = part;
        else if (part.AvatarPart == AvatarPart.Beard) look.BeardPartDefinition = part;
        else if (part.AvatarPart == AvatarPart.Bust) look.BustPartDefinition = part;
        else look.GlassesPartDefinition = part;
    }

    private void TakeOff(Transform old, bool destroys)
    {
        old.SceneObject.SetActive(false);
        if (destroys) Destroy(old.SceneObject);
        else old.SetParent(this.GetTransientSceneRoot(), keepWorldPose: false);
    }

    /// <param name="palette">None paints the part anew in its own colours.</param>
    /// <param name="fadeDuration">Seconds.</param>
    public void UpdatePartColor(AvatarColorPaletteData palette, ColorableAvatarPart part, float fadeDuration, bool saveChange)
    {
        ref var current = ref PaletteOf(look, part);
        if (palette != null) current = palette;
        if (current == null) return;

        foreach (var colorer in AllBelow<AvatarPartColorer>(includeInactive: true)) colorer.SetPartColors(part, current, fadeDuration);
        Save(saveChange);
    }

    public void ForceRemovePart(AvatarPart part)
    {
        if (SlotOf(part) is not { } slot) return;
        foreach (var old in slot.Children.ToArray()) TakeOff(old, destroys: true);
    }

    public bool GetHairFlipped() => look.HairFlipped;

    public void SetHairFlipped(bool flip, bool saveChange)
    {
        if (flip == look.HairFlipped) return;

        look.HairFlipped = flip;
        hairTransformParent.LocalScale = MathUtils.SetX(hairTransformParent.LocalScale, flip ? -1f : 1f);
        Save(saveChange);
    }

    public void SetGlassesVisible(bool isVisible) => glassesTransformParent.SceneObject.SetActive(isVisible);

    /// <summary>Only the player's own look is kept.</summary>
    private void Save(bool saveChange)
    {
        if (saveChange && playerPropertyItem != null) playerPropertyItem.ForceStateChanged();
    }
}
