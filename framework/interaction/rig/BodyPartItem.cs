using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>Marks an object as part of a body: a hand, a head, or something held that stands in for the hand.</summary>
[PropertyItemSettings(IsCopied = false)]
public class BodyPartItem : PropertyItem
{
    public enum BodyPartTypes { Unassigned = -1, Head, Hand, HandProxy, HandTrackingBone }

    [Authored] private bool belongsToPlayer = true;
    [Authored] private BodyPartTypes bodyPartType = BodyPartTypes.Unassigned;
    private bool bodyPartTypeOverridden;
    private BodyPartTypes originalBodyPartType = BodyPartTypes.Unassigned;

    /// <summary>The item with its type before and after.</summary>
    public event Action<BodyPartItem, BodyPartTypes, BodyPartTypes> OnChangedBodyPartType;

    public BodyPartTypes BodyPartType => bodyPartType;
    public HeadController HeadController { get; private set; }
    public HandController HandController { get; private set; }
    public HandTrackingBoneCollider BoneCollider { get; private set; }

    /// <summary>As brains know it. What is solid of a hand has no kind of its own.</summary>
    public WorldItemData Kind => HandController is { InteractionHandController.HandWorldItem: { } hand } ? hand.Data : WorldItem.Data;

    private bool IsAnyHand => bodyPartType is BodyPartTypes.Hand or BodyPartTypes.HandProxy;

    private static BodyPartItem Of(WorldItem item) => item.GetPropertyItem<BodyPartItem>();

    /// <summary>A hand with a pointer crosses some shells or stones on its way to another, and is wider than one. So is a mallet in it.</summary>
    public bool OnlyPasses(Body thing) =>
        HandController is { InteractionHandController.Guide: { } guide } && !((guide.IsPressing || guide.IsStriking) && guide.Pointed == thing);

    public static bool IsBodyPart(WorldItem item, BodyPartTypes type) => Of(item) is { } part && part.bodyPartType == type;
    public static bool IsHand(WorldItem item) => Of(item) is { IsAnyHand: true };

    /// <summary>A hand itself with all its fingers, and not what it holds.</summary>
    public static bool IsHand(Collider collider) =>
        collider.Body is { } body && body.TryGet(out BodyPartItem part) && part.bodyPartType is BodyPartTypes.Hand or BodyPartTypes.HandTrackingBone;

    public static bool IsHead(WorldItem item) => IsBodyPart(item, BodyPartTypes.Head);
    public static bool IsHandTrackingBone(WorldItem item) => IsBodyPart(item, BodyPartTypes.HandTrackingBone);
    public static bool IsPlayerBodyPart(WorldItem item, BodyPartTypes type) => IsBodyPart(item, type) && Of(item).belongsToPlayer;
    public static bool IsPlayerHand(WorldItem item) => Of(item) is { IsAnyHand: true, belongsToPlayer: true };
    public static bool IsPlayerHead(WorldItem item) => IsPlayerBodyPart(item, BodyPartTypes.Head);
    public static bool IsPlayerHandTrackingBone(WorldItem item) => IsPlayerBodyPart(item, BodyPartTypes.HandTrackingBone);
    public static bool IsPlayerBodyPart(WorldItem item) => IsPlayerHand(item) || IsPlayerHead(item);

    public void SetAsHeadFollower(HeadController head)
    {
        HeadController = head;
        ChangeType(BodyPartTypes.Head);
    }

    public void SetAsHandFollower(HandController hand)
    {
        HandController = hand;
        ChangeType(BodyPartTypes.Hand);
    }

    public void SetAsHandProxy(HandController hand)
    {
        HandController = hand;
        ChangeType(BodyPartTypes.HandProxy);
    }

    public void RemoveHandProxyInformation()
    {
        var before = bodyPartType;
        bodyPartType = BodyPartTypes.Unassigned;
        OnChangedBodyPartType?.Invoke(this, before, bodyPartType);
        HandController = null; // listeners could still ask whose hand it was
        StateChanged();
    }

    public void ConfigureHandTrackingBone(HandTrackingBoneCollider collider)
    {
        BoneCollider = collider;
        if (collider != null) HandController = collider.HandController;
        ChangeType(BodyPartTypes.HandTrackingBone);
    }

    public void OverrideType(BodyPartTypes type)
    {
        originalBodyPartType = bodyPartType;
        bodyPartTypeOverridden = true;
        bodyPartType = type;
    }

    public void ClearTypeOverride()
    {
        if (!bodyPartTypeOverridden) return;

        bodyPartType = originalBodyPartType;
        bodyPartTypeOverridden = false;
    }

    private void ChangeType(BodyPartTypes type)
    {
        var before = bodyPartType;
        bodyPartType = type;
        OnChangedBodyPartType?.Invoke(this, before, type);
        StateChanged();
    }
}
