using QuillfenVR.Saving;
using QuillfenVR.Teleportation;

namespace QuillfenVR.SceneManagement;

/// <summary>What one hand takes along into another group of scenes. Most things end here and are made anew on the other side.</summary>
internal sealed class HandLuggage
{
    private readonly HandController hand;
    private readonly InteractionHandController interaction;
    private readonly HeldPose pose;
    private readonly WorldItemState state;
    private readonly GrabbableItem keptAlive;
    private readonly HandTool tool;
    private readonly Quaternion carried; // how the thing was turned in the play space
    private readonly Transform stay = TeleportManager.Instance.LatestStay.Alive?.Transform;
    private readonly (Vector3 Position, Quaternion Rotation) leftBehind; // seen from there

    public HandLuggage(HandController hand, bool allowHeldItemsToBeKept)
    {
        (this.hand, interaction) = (hand, hand.InteractionHandController);
        interaction.ForceSnappingToComplete();
        tool = TakeOffTool();
        var player = interaction.IsLedByPointer && Rig.TryGet(out DesktopPlayer mousePlayer) ? mousePlayer : null;
        player?.PuttingDown.Finish();
        if (interaction.CurrGrabbedItem.Alive is not { } held) return;

        if (allowHeldItemsToBeKept) player?.Travelling.TakeOffShelf(held);
        pose = new HeldPose(interaction);
        carried = Rig.Origin.Rotation.Inverse * held.Transform.Rotation;
        leftBehind = FindPlaceBehind(held.Transform);
        var item = held.WorldItem;
        if (held is not PickupableItem)
        {
            if (!allowHeldItemsToBeKept) interaction.TryRelease(applyReleaseForces: true, forced: true);
        }
        else if (item.StaysInPlace) interaction.TryRelease(applyReleaseForces: true, forced: true);
        else if (TeleportSettingsForItem.IsSafeToDestroyWhenCrossingSceneGroups(item) && !(allowHeldItemsToBeKept && IsMoreThanItsState(held)))
        {
            if (!allowHeldItemsToBeKept)
            {
                interaction.TryRelease(applyReleaseForces: false, forced: true);
                if (!AttachItem.IsItemAttachedToParent(item)) LeaveBehind(held);
                return;
            }
            item.GetPropertyItem<AttachItem>()?.PullOff(); // or its holder would lose it without its being taken
            state = item.BuildWorldItemState(representsInstance: true);
            EngineObject.Destroy(item.SceneObject);
        }
        else if (!allowHeldItemsToBeKept && TeleportSettingsForItem.AllowReleaseAsFallbackBehaviour(item))
            interaction.TryRelease(applyReleaseForces: false, forced: true);
        else if (AttachItem.IsItemAttachedToParent(item)) interaction.TryRelease(applyReleaseForces: true, forced: true);
        else
        {
            keptAlive = held;
            held.Transform.SetParent(null);
            World.Current.Scenes.Keep(held.SceneObject);
            if (held.Rigidbody != null) held.Rigidbody.IsKinematic = true;
        }
    }

    /// <summary>What one hand has taken hold of, but not yet pulled off the thing in the other, goes along with that: packed by both, it would be there twice.</summary>
    public static void LeaveOnOtherHand()
    {
        foreach (var hand in Rig.Hands)
        {
            var pulling = hand.InteractionHandController;
            if (pulling.CurrGrabbedItem.Alive is { } part
                && AttachItem.IsItemAttachedToParent(part.WorldItem)
                && pulling.OtherHandInteractionHandController?.CurrGrabbedItem.Alive is { } whole
                && part.Transform.IsBelow(whole.Transform))
            {
                pulling.TryRelease(applyReleaseForces: false, forced: true);
            }
        }
    }

    /// <summary>Gives the hand back what it brought. One that has opened meanwhile puts it down.</summary>
    public void PickUp()
    {
        if (tool != null)
        {
            tool.Transform.SetParent(hand.SceneObject.GetTransientSceneRoot());
            ToolUser.SetTool(tool);
        }
        // Who quits on the way comes back to where they were; over there, nothing may be in a save yet.
        bool isLeftBehind = World.Current.IsQuitting && stay.Alive is { SceneObject.ActiveInHierarchy: false };
        var home = isLeftBehind ? stay.GetTransientSceneRoot() : hand.SceneObject.GetTransientSceneRoot();
        var item = keptAlive;
        if (state is not null)
        {
            EndStandIn();
            var made = state.InstantiateItemFromSerializedInfo(pose.Position, pose.Rotation, home);
            if (made == null) return;

            item = made.GrabbableItem;
        }
        if (item == null) return;

        if (item == keptAlive)
        {
            item.Transform.SetParent(home);
            item.Transform.SetPose(pose.Position, pose.Rotation); // a hand that opened on the way left it between the places
        }
        if (item.Rigidbody != null) item.Rigidbody.IsKinematic = false;
        if (isLeftBehind)
        {
            LeaveBehind(item);
            return;
        }
        if (!interaction.IsGrabbableCurrInHand) interaction.ReGrabGrabbable(item);
        Reorient();
        if (!item.IsCurrInHand || item.Rigidbody.Alive is not { } body) return;

        body.Halt();
        if (IsClosedAround(item)) body.Sleep();
        else PutDown(body);
    }

    /// <summary>Asleep where the open hand is, it would hang in the air. And one that a mouse leads may be over anything by now,
    /// and turned anyhow: it finds a place in view, where the thing stands as it was carried.</summary>
    private void PutDown(Body body)
    {
        body.SetPose(body.Position, Rig.Origin.Rotation * carried);
        var place = interaction.IsLedByPointer && Rig.TryGet(out DesktopPlayer player) ? player.FindPlaceToLeave(interaction) : null;
        interaction.TryRelease(applyReleaseForces: false, forced: true);
        if (place is var (position, rotation)) body.SetPose(position, rotation);
    }

    private void LeaveBehind(GrabbableItem item)
    {
        if (stay != null) item.Transform.SetPose(stay.ToWorldPoint(leftBehind.Position), stay.Rotation * leftBehind.Rotation);
    }

    /// <summary>For who quits on the way, or may take nothing along: once the place they come from sleeps, nobody can tell any more what stands there.</summary>
    private (Vector3, Quaternion) FindPlaceBehind(Transform held)
    {
        if (stay != null && interaction.IsLedByPointer && Rig.TryGet(out DesktopPlayer player) && player.FindPlaceToLeave(interaction) is var (position, rotation))
            return (stay.ToLocalPoint(position), stay.Rotation.Inverse * rotation);

        return (Rig.Origin.ToLocalPoint(held.Position), carried);
    }

    /// <summary>Of some things there is only one: while it was on its way, its stand over there may have got another.</summary>
    private void EndStandIn()
    {
        if (!state.IsUnique) return;

        foreach (var (identity, standIn) in UniqueObjectManager.Instance.UniqueObjects.ToArray())
            if (standIn && identity.UniqueName == state.UniqueName) EngineObject.DestroyNow(standIn.SceneObject);
    }

    /// <summary>Puts the held thing back where it was in the hand, wherever settling down has moved it.</summary>
    public void Reorient()
    {
        if (state is not null || keptAlive != null) pose.Restore();
    }

    /// <summary>Loose things lie in it, which are no part of its own state, or it owns a picture, which would end with it.</summary>
    private static bool IsMoreThanItsState(GrabbableItem held)
    {
        foreach (var item in held.AllBelow<WorldItem>())
        {
            if (item.PickupableItem != null && item.PickupableItem != held && !AttachItem.IsItemAttachedToParent(item)) return true;
            if (HoldsPicture(item.BuildWorldItemState())) return true;
        }
        return false;
    }

    private static bool HoldsPicture(object value) => value switch
    {
        SaveableTexture => true,
        WorldItemState item => item.PropertyItemStates.Any(static p => p.Properties.Concat(p.Fields).Any(static e => HoldsPicture(e.Object))),
        Array list => list.Cast<object>().Any(HoldsPicture),
        _ => false,
    };

    private ToolUser ToolUser => interaction.HandWorldItem == null ? null : interaction.HandWorldItem.GetPropertyItem<ToolUser>();

    /// <summary>What the hand wears instead of itself is put on again on the other side.</summary>
    private HandTool TakeOffTool()
    {
        if (ToolUser is not { CurrentTool: { } worn } || !worn) return null;

        worn.UnassignFromHand();
        worn.Transform.SetParent(null);
        World.Current.Scenes.Keep(worn.SceneObject);
        return worn;
    }

    private bool IsClosedAround(GrabbableItem item) =>
        interaction.IsGrabInputButton() || (hand.IsUsingHandTracking(out var trackedHand) && !trackedHand.ShouldRelease(item));
}
