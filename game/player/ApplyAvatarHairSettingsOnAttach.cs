/*
 * Writes clipping keywords and flattening values into the materials of the player's hair while
 * this hat is worn, and writes neutral ones when it comes off. Attaching, releasing and being
 * enabled on the head lead to PutOn; detaching, grabbing and being disabled lead to TakeOff. Both
 * go through Write, the one place that touches the materials. The flag areSettingsAppliedToAvatar
 * says whether this hat counts as worn, and a change of hair is answered only while it is set.
 */
using QuillfenVR;

/// <summary>A hat that presses the player's hair flat, so that none pokes through it: each hair in its own way.</summary>
public class ApplyAvatarHairSettingsOnAttach : Component
{
    /// <summary>
    /// YAxis turns on the keyword ClipsTop, NegZAxis turns on ClipsBack, and None leaves both off.
    /// </summary>
    public enum HairClippingMode { None = 0, YAxis = 1, NegZAxis = 2 }

    /// <summary>From which height on hair is flat, how much that plane is tilted, and how far hair is drawn in from how far below it.</summary>
    public class HairSettings
    {
        public HairClippingMode HairClippingMode;
        public float FlattenHeight, FlattenTilt, PinchAmount, PinchDistance;
    }

    public class HairSettingsMapping
    {
        public AvatarPartData HairPart;
        public HairSettings Settings;
    }

    private static readonly PropertyName ClipsTop = new("HAT_CLIPPING_DEFAULT"), ClipsBack = new("HAT_CLIPPING_NEGZUP");
    private static readonly PropertyName Height = new("_FlattenHeight"), Tilt = new("_FlattenTilt"), Pinch = new("_PinchAmount"), Distance = new("_PinchDistance");

    /// <summary>Hair without a hat.</summary>
    private static readonly HairSettings DEFAULT_HAIR_SETTINGS = new();

    [Authored] private AttachItem attachItem;
    [Authored] private HairSettingsMapping[] hairSettingsMappings = [];

    /// <summary>For all hair that has none of its own: right over the rim of most hats.</summary>
    [Authored] private HairSettings otherHair = new() { HairClippingMode = HairClippingMode.YAxis, FlattenHeight = 0.088f, FlattenTilt = 0.08f, PinchAmount = 0.12f, PinchDistance = 0.03f };

    /// <summary>
    /// Taken from the head on enabling and kept, so that OnDisabled unsubscribes from the same
    /// avatar that OnEnabled subscribed to.
    /// </summary>
    private PlayerAvatarController avatar;
    private bool areSettingsAppliedToAvatar;

    private static HeadController Head => Rig.Alive is { } rig ? rig.Head : null;

    public bool IsAttachedToPlayerHead => attachItem.HasParent && IsHead(attachItem.ParentItem);

    private static bool IsHead(AttachItem item) => Head.Alive is { } head && item.SceneObject == head.SceneObject;

    /// <summary>
    /// If a hair part is listed twice, the last entry wins. An entry without settings falls back to
    /// otherHair, just like hair that is not listed.
    /// </summary>
    public HairSettings GetHairSettingsByHairPart(AvatarPartData hair) => Array.FindLast(hairSettingsMappings, m => m.HairPart == hair)?.Settings ?? otherHair;

    protected override void OnEnabled()
    {
        avatar = Head.Alive is { } head ? head.Avatar : null;
        attachItem.OnAttachedToParent += AttachedToParent;
        attachItem.OnDetachedFromParent += DetachedFromParent;
        if (avatar == null) return;

        avatar.PartChanged += Avatar_PartChanged;
        // A hat that is already on the head raises no new attach event, so it is put on here.
        if (!IsAttachedToPlayerHead) return;

        PutOn();
        ListenToHands(true);
    }

    protected override void OnDisabled()
    {
        attachItem.OnAttachedToParent -= AttachedToParent;
        attachItem.OnDetachedFromParent -= DetachedFromParent;
        ListenToHands(false);
        // Tests the bare reference, so the handler is removed even from a destroyed avatar; the
        // next line needs a living one, because TakeOff reaches into its materials.
        if (avatar is not null) avatar.PartChanged -= Avatar_PartChanged;
        if (areSettingsAppliedToAvatar && avatar) TakeOff();
    }

    private void AttachedToParent(AttachItem item, Attachment attachment)
    {
        if (!IsHead(attachment.ParentItem)) return;

        PutOn();
        ListenToHands(true);
    }

    /// <summary>Another hat may still be on the head.</summary>
    private void DetachedFromParent(AttachItem item, Attachment attachment)
    {
        if (!IsHead(attachment.ParentItem)) return;

        ListenToHands(false);
        // With another hat on the same point, the materials are left as they are and only this
        // hat's flag falls, so it stops answering changes of hair.
        if (attachment.ParentPoint.HasChildren) areSettingsAppliedToAvatar = false;
        else TakeOff();
    }

    private void ListenToHands(bool listens)
    {
        if (attachItem.WorldItem.GrabbableItem.Alive is not { } grabbable) return;

        // Removing before adding keeps each handler subscribed once, even if the hat is attached
        // again without having been detached in between.
        grabbable.OnGrabbedWasNotSwappedBetweenHands -= Grabbed;
        grabbable.OnReleasedWasNotSwappedBetweenHands -= Released;
        if (!listens) return;

        grabbable.OnGrabbedWasNotSwappedBetweenHands += Grabbed;
        grabbable.OnReleasedWasNotSwappedBetweenHands += Released;
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand) => TakeOff();
    private void Released(GrabbableItem item, InteractionHandController hand) => PutOn();

    private void Avatar_PartChanged(AvatarPartData part, SceneObject partObject)
    {
        if (areSettingsAppliedToAvatar && part.AvatarPart == PlayerAvatarController.AvatarPart.Hair) ApplyHairSettings(part);
    }

    private void PutOn()
    {
        // Set even if Write finds no hair to colour: the next change of hair then brings the
        // settings with it.
        areSettingsAppliedToAvatar = true;
        ApplyHairSettings(avatar.CustomizationData.HairPartDefinition);
    }

    private void TakeOff()
    {
        areSettingsAppliedToAvatar = false;
        Write(DEFAULT_HAIR_SETTINGS);
    }

    /// <summary>
    /// Leaves areSettingsAppliedToAvatar alone, so OnDisabled does not undo what an outside caller
    /// writes while the hat is not worn.
    /// </summary>
    public void ApplyHairSettings(AvatarPartData hair) => Write(GetHairSettingsByHairPart(hair));

    private void Write(HairSettings settings)
    {
        if (avatar.HairColorer.Alive is not { } colorer) return;

        foreach (var material in colorer.ClonedMaterials)
        {
            // Both keywords are written each time, on or off, so going from one mode to the other
            // cannot leave the old one on.
            material.SetKeyword(ClipsTop, settings.HairClippingMode == HairClippingMode.YAxis);
            material.SetKeyword(ClipsBack, settings.HairClippingMode == HairClippingMode.NegZAxis);
            SetIfRead(material, Height, settings.FlattenHeight);
            SetIfRead(material, Tilt, settings.FlattenTilt);
            SetIfRead(material, Pinch, settings.PinchAmount);
            SetIfRead(material, Distance, settings.PinchDistance);
        }
    }

    private static void SetIfRead(Material material, PropertyName name, float value)
    {
        // Skips a material whose shader has no such property.
        if (material.Has(name)) material.SetFloat(name, value);
    }
}
