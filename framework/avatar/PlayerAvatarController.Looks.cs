/*
 * Keeps what the avatar wears twice: as definitions in look, and as objects under one slot
 * transform for each kind of part. ApplyCustomizationData sends the pieces of a look through
 * ChangePart, which records the definition, empties the slot, hangs up the new object, paints it
 * and then raises PartChanged. Palettes follow the parts, because colorers are looked up among
 * what hangs in the slots. Save passes a change on to playerPropertyItem, which OnCreated finds.
 */
using QuillfenVR.SceneManagement;

namespace QuillfenVR;

// Hair, beard, shirt, glasses: what the avatar wears. Beside this: the colours of it all.
public partial class PlayerAvatarController
{
    /// <summary>
    /// Not the numbers of ColorableAvatarPart: Beard is 2 here and 5 there, so convert by ColorsOf
    /// and never by a cast.
    /// </summary>
    public enum AvatarPart { Head = 0, Hair = 1, Beard = 2, Bust = 3, Glasses = 4, Visor = 6 }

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

    /// <summary>What the data leave out stays as it is.</summary>
    public void ApplyCustomizationData(AvatarCustomizationData data, bool saveChange)
    {
        // Once true it stays so. OnCreated asks it before dressing the avatar in the default, so a
        // look tried on earlier isn't overwritten.
        HasEverAppliedCustomizationData |= !saveChange;
        foreach (var part in (AvatarPartData[])[data.BustPartDefinition, data.HairPartDefinition, data.BeardPartDefinition, data.GlassesPartDefinition])
            if (part != null) ChangePart(part, destroyOldPart: true, saveChange);
        foreach (var part in Enum.GetValues<ColorableAvatarPart>())
            if (data.PaletteOf(part) is { } palette && (part != ColorableAvatarPart.Glasses || data.GlassesPartDefinition != null)) // a frame brings its colour
                UpdatePartColor(palette, part, 0f, saveChange);
        SetHairFlipped(data.HairFlipped, saveChange: true);
        Save(saveChange);
    }

    public void ChangePart(AvatarPartData part, bool destroyOldPart, bool saveChange)
    {
        // The slot is checked before spawning, since a part without one would leave a new object
        // that hangs nowhere.
        if (part.Template == null) Log.Error($"{part.Name} has no template: the avatar keeps what it wears", this);
        else if (IsChangeable(part)) ChangePart(part, SpawnUtils.SpawnFromTemplate(part.Template), destroyOldPart, saveChange);
    }

    /// <param name="destroyOldPart">Otherwise it is only taken off, for who may want it back.</param>
    public void ChangePart(AvatarPartData part, SceneObject partObject, bool destroyOldPart, bool saveChange)
    {
        if (!IsChangeable(part)) return;

        var slot = SlotOf(part.AvatarPart);
        // Comes before TeachBeard, which reads the beard's definition from look.
        Remember(part);
        // Copied first, because TakeOff moves the children out of the slot being walked.
        foreach (var old in slot.Children.ToArray()) TakeOff(old, destroyOldPart);
        partObject.Transform.SetParent(slot, keepWorldPose: false);
        partObject.Transform.SetToDefaultPosRotScale();
        foreach (var piece in partObject.AllBelow<Renderer>(includeInactive: true)) piece.SceneObject.Layer = SceneObject.Layer;
        partObject.SetActive(true);
        if (part.AvatarPart == AvatarPart.Beard) TeachBeard();
        // Null means the palette already in look, so new hair takes the colour of the old at once.
        foreach (var colorable in ColorsOf(part.AvatarPart)) UpdatePartColor(null, colorable, 0f, saveChange);
        Save(saveChange);
        // Last, so that listeners find the new object in its slot and painted.
        PartChanged(part, partObject);
    }

    private bool IsChangeable(AvatarPartData part)
    {
        if (part.AvatarPart == AvatarPart.Head) Log.Warning("Head part mesh changing has not been implemented yet.", this);
        return SlotOf(part.AvatarPart) is not null;
    }

    private Transform SlotOf(AvatarPart part) => part switch
    {
        AvatarPart.Hair => hairTransformParent,
        AvatarPart.Beard => beardTransformParent,
        AvatarPart.Bust => bustTransformParent,
        AvatarPart.Glasses => glassesTransformParent,
        _ => null,
    };

    /// <summary>Null where nothing is worn.</summary>
    public SceneObject GetPartObject(AvatarPart part) => SlotOf(part) is { Children: [var worn, ..] } ? worn.SceneObject : null;

    /// <summary>
    /// The last branch may take everything else for glasses only because ChangePart has turned away
    /// parts without a slot.
    /// </summary>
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
        // Out of the slot at once, so GetPartObject and ColorerIn don't come upon the old piece
        // instead of the new.
        old.SetParent(this.GetTransientSceneRoot(), keepWorldPose: false);
        if (destroys) Destroy(old.SceneObject);
    }

    /// <summary>
    /// Empties the slot only: look goes on naming the part, and PartChanged isn't raised.
    /// </summary>
    public void ForceRemovePart(AvatarPart part)
    {
        if (part == AvatarPart.Head) Log.Warning("Head part mesh changing has not been implemented yet.", this);
        if (SlotOf(part) is not { } slot) return;

        foreach (var old in slot.Children.ToArray()) TakeOff(old, destroys: true);
    }

    public bool GetHairFlipped() => look.HairFlipped;

    public void SetHairFlipped(bool flip, bool saveChange)
    {
        if (flip == look.HairFlipped) return;

        look.HairFlipped = flip;
        // A negative x mirrors the slot with whatever haircut hangs there, now or later; HairSwing
        // reads that sign to swap its limits.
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
