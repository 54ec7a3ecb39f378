using System.Collections;
using QuillfenVR;

/// <summary>The player's own head: something new on it pushes the old off, settles for a moment, and then leaves the player's sight.</summary>
/// <remarks>Others go on seeing it, and a hand still finds it.</remarks>
[Needs(typeof(SetShadowCastingModeOnPreCull))]
public class AttachPointPlayerHeadgearModifier : AttachPointParentModifier
{
    // Seconds until it begins to fade, and that it takes. At 0 it stays in sight.
    [Authored] private float fadeDelay = 3f, fadingDuration = 0.5f;
    [Authored] private Material ghostMaterial;

    /// <summary>Where the ghost goes as it fades, seen from this point.</summary>
    [Authored] private Vector3 retractOffset;

    /// <summary>Metres that something pushed off is moved out of the way.</summary>
    [Authored] private float replacedItemDropOffset = 0.1f;

    /// <summary>Points of the head that have to be free for what is worn here.</summary>
    [Authored] private AttachPoint[] conflictingAttachPoints = [];

    // Metres that the grips of what is worn come nearer to a reaching hand; less for tracked hands.
    [Authored] private float interactableOffsetOnAttach, diffInteractableOffsetOnAttachForHandTracking;

    // What lights up in place of something unseen when a hand reaches for it.
    [Authored] private bool overrideGrabHighlights;
    [Authored] private MeshRenderer[] overrideGrabHighlightMeshFilters = [];
    [Authored] private SkinnedMeshRenderer[] overrideGrabHighlightSkinnedMeshRenderers = [];
    [Authored] private Material overrideGrabHighlightMaterial;

    private readonly WornGrips grips = new();
    private SetShadowCastingModeOnPreCull ownSight;
    private Material ownGhostMaterial;
    private AttachItem worn;
    private (MeshRenderer[] Plain, SkinnedMeshRenderer[] Skinned)? ownHighlight;
    private Routine fading;
    private HighlightController ghost;

    // ---- life ----
    public override void Initialize(AttachPoint attachPoint)
    {
        ownSight = Get<SetShadowCastingModeOnPreCull>();
        base.Initialize(attachPoint);
        attachPoint.MaxChildCount = 2; // the old one is still there when the new one comes
    }

    protected override void OnStarted()
    {
        if (Rig is not { } rig) return;

        rig.OnUniformScaleChanged += Rig_OnUniformScaleChanged;
        rig.OnHandTrackingUseChanged += Rig_OnHandTrackingUseChanged;
    }

    protected override void OnDestroyed()
    {
        if (ownGhostMaterial != null) Destroy(ownGhostMaterial);
        if (Rig is not { } rig) return;

        rig.OnUniformScaleChanged -= Rig_OnUniformScaleChanged;
        rig.OnHandTrackingUseChanged -= Rig_OnHandTrackingUseChanged;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        MoveGrips();
    }

    /// <summary>Nothing may stay half faded, with no hand able to take it.</summary>
    protected override void OnDisabled()
    {
        if (fading is { IsRunning: true }) FinishFading();
    }

    // ---- putting on and taking off ----
    public override bool GetChildGrabbability(int childIndex, AttachPoint childPoint) => fading == null || childPoint.AttachItem != worn;

    /// <summary>What has just made room for another doesn't push it off again when it is let go beside the head.</summary>
    public override bool CanAcceptChild(AttachPoint childPoint) => !AttachPoint.HasChildren || childPoint._LastAttachedParentPointStillInRange != AttachPoint;

    public override void OnChildAttached(Attachment attachment)
    {
        var scale = Transform.LocalScale;
        if (AttachPoint.NumAttachments == 2) Eject(AttachPoint);
        Transform.LocalScale = scale; // the old one may have had its own

        foreach (var point in conflictingAttachPoints)
            if (point.HasChildren) Eject(point);
        if (PlayerHeadgearSettingsItem.ShouldFadeWhenAttached(attachment.ChildItem.WorldItem)) Wear(attachment.ChildItem, isBack: !attachment.WereEffectsPlayedOnAttach);
        AnalyticsManager.CustomEvent(AnalyticsEvents.EVENT_WORE_HAT, "Item_Name", attachment.ChildItem.WorldItem.ItemName);
    }

    public override void OnChildDetached(Attachment attachment)
    {
        if (attachment.ChildItem == worn) TakeOff();
    }

    private void Eject(AttachPoint point)
    {
        var item = point.FirstAttachedItem;
        var way = (point.Transform.Forward + point.Transform.Up).Normalized;
        item.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        item.Transform.Position += way * replacedItemDropOffset;
    }

    /// <summary>What comes back with a saved game has left the player's sight long ago.</summary>
    private void Wear(AttachItem item, bool isBack)
    {
        if (worn != null) TakeOff();
        worn = item;
        item.GrabbableItem.OnGrabbed += Worn_OnGrabbed;
        item.GrabbableItem.OnReleased += Worn_OnReleased;
        if (interactableOffsetOnAttach != 0f && interactableOffsetOnAttach != diffInteractableOffsetOnAttachForHandTracking) grips.Take(item.PhysicsItem);
        MoveGrips();
        if (fadingDuration <= 0f) return;

        fading = Start(isBack ? Vanish() : Fade());
        AttachPoint.RefreshChildrenGrabbabilities();
    }

    private void TakeOff()
    {
        var item = worn;
        if (fading is { IsRunning: true }) FinishFading();
        worn = null;
        ownSight.Clear();
        grips.GiveBack();
        if (item == null) return;

        item.GrabbableItem.OnGrabbed -= Worn_OnGrabbed;
        item.GrabbableItem.OnReleased -= Worn_OnReleased;
        SetHighlight(item.GrabbableItem, isOwn: true);
    }

    // Pulled off, it is in sight before it is free.
    private void Worn_OnGrabbed(GrabbableItem item, InteractionHandController hand) => ownSight.Clear();

    private void Worn_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        if (worn != null && worn.HasParent) Hide(worn);
    }

    /// <summary>Its shadow, too: it would float over the ground without a head.</summary>
    private void Hide(AttachItem item) => ownSight.Configure(ShadowMode.Unseen, item, includeHmdAndSpectatorCameras: true);

    // ---- fading ----
    private IEnumerator Fade()
    {
        yield return Wait.Seconds(fadeDelay);

        Hide(worn);
        var (position, rotation) = (worn.Transform.LocalPosition, worn.Transform.LocalRotation);
        if (ownGhostMaterial == null) ownGhostMaterial = new Material(ghostMaterial);
        var color = ghostMaterial.Color;
        ghost = HighlightManager.Instance.ShowUnboundHighlight(worn.HighlightModel, ownGhostMaterial, Transform);
        ghost.SetUnboundLocalRotation(rotation);
        yield return Wait.Over(fadingDuration, gone =>
        {
            ghost.SetUnboundLocalPosition(position + (retractOffset * gone));
            ownGhostMaterial.Color = color.WithAlpha(color.a * (1f - gone));
        });
        FinishFading();
    }

    /// <summary>Once all of it has woken.</summary>
    private IEnumerator Vanish()
    {
        yield return null;
        FinishFading();
    }

    private void FinishFading()
    {
        Stop(fading);
        fading = null;
        if (ghost != null) HighlightManager.Instance?.HideHighlight(ghost);
        ghost = null;
        if (worn == null || !worn.HasParent) return;

        Hide(worn);
        // Not while a hand sees it light up.
        if (worn.PickupableItem.InteractableItem is { IsSelected: true } touched) touched.OnDeselected += Worn_OnDeselected;
        else SetHighlight(worn.GrabbableItem, isOwn: false);
        AttachPoint.RefreshChildrenGrabbabilities();
    }

    private void Worn_OnDeselected(InteractableItem item)
    {
        item.OnDeselected -= Worn_OnDeselected;
        if (worn != null && worn.PickupableItem.InteractableItem == item) SetHighlight(worn.GrabbableItem, isOwn: false);
    }

    private void SetHighlight(GrabbableItem item, bool isOwn)
    {
        if (!overrideGrabHighlights || item.HighlightModel is not { } model || isOwn == ownHighlight is null) return;

        var (plain, skinned) = ownHighlight ?? (overrideGrabHighlightMeshFilters, overrideGrabHighlightSkinnedMeshRenderers);
        ownHighlight = isOwn ? null : (model.MeshFilters, model.SkinnedMeshRenderers);
        model.SetMeshFilters(plain);
        model.SetSkinnedMeshRenderers(skinned);
        model.Refresh();
        item.SetGrabHighlightOverrideMaterial(isOwn ? null : overrideGrabHighlightMaterial);
    }

    // ---- grips ----
    private static MasterHMDAndInputController Rig => QuillfenVRStorage.Instance?.MasterHMDAndInputController.Alive;

    private void Rig_OnUniformScaleChanged(MasterHMDAndInputController rig, float scale) => MoveGrips();
    private void Rig_OnHandTrackingUseChanged(bool isUsed) => MoveGrips();

    private void MoveGrips()
    {
        if (Rig is { } rig)
            grips.Move(Transform, rig, interactableOffsetOnAttach - (rig.IsUsingHandTracking ? diffInteractableOffsetOnAttachForHandTracking : 0f));
    }
}

/// <summary>Says of something worn on the head whether it stays in the player's sight, as a pipe does.</summary>
public class PlayerHeadgearSettingsItem : PropertyItem
{
    [Authored] private bool fadeWhenAttached = true;

    public static bool ShouldFadeWhenAttached(WorldItem item) => item.GetPropertyItem<PlayerHeadgearSettingsItem>() is not { fadeWhenAttached: false };
}
