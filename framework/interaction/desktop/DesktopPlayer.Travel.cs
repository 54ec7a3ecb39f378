using QuillfenVR.Teleportation;

namespace QuillfenVR;

// Going to another place: the player points at it, as at all else.
public partial class DesktopPlayer : ITeleportAim
{
    private const float FarthestSign = 20f, SignToZone = 1.1f;
    private const float SecondsFromPointingToKey = 1f;
    private const float DeepestLowHand = 45f; // degrees that the player looks down

    private bool isWayPointedAt, isTravelCalledOff;
    private bool hasJustArrived; // and looks around before the mouse is touched

    private (Collider Look, TeleportZone Zone) sign;

    Ray ITeleportAim.Ray => LineOfSight;
    Vector2 ITeleportAim.Spot => view.Pointer;
    float ITeleportAim.Tolerance => 25f;
    Vector3 ITeleportAim.Standing => Vector3.Zero;
    bool ITeleportAim.IsMeant => isWayPointedAt;

    private void ReportTravel(TrackedHand device)
    {
        if (controls.teleport.WentDown)
        {
            TeleportManager.Instance.Aim = this;
            isWayPointedAt = isTravelCalledOff = false;
        }
        isWayPointedAt |= Time.RealNow < view.LastPush + SecondsFromPointingToKey;
        if (controls.teleport.IsDown && controls.options.WentDown)
        {
            isTravelCalledOff = true;
            TeleportManager.Instance.CallOff();
        }
        device.Controls.Report(HandControl.Primary, controls.teleport.IsDown && !isTravelCalledOff);
    }

    /// <summary>Out of the way of what the player looks at. A dot shows the pointer instead.</summary>
    private void KeepLow(DesktopHand hand, in Aim aim, Quaternion rotation, float seconds)
    {
        var (eye, way) = aim;
        var gaze = Quaternion.Euler(Math.Clamp(view.Pitch, View.MostUp, DeepestLowHand), view.Yaw, 0f);
        hand.Follow(eye + (gaze * new Vector3(0.26f * hand.SideSign, -0.31f, 0.42f)) + (way * 0.04f), rotation, seconds);
        hand.Guide.IsSoft = true;
        pointing.NeedDot();
    }

    /// <summary>Signposts and gates are ways too: a click leads there, unless somebody stands before them, and is no wave to who stands beside them.</summary>
    private void PointAtSign()
    {
        var found = Hand.Held == null && !Hand.Interaction.IsCurrClosestGrabbleItem && !controls.teleport.IsDown ? FindSign() : null;
        if (found != sign.Zone)
        {
            if (sign.Zone) sign.Zone.StopFocus();
            if (found) found.StartFocus(activeLink: true);
            sign.Zone = found;
        }
        if (found && controls.grab.WentDown && !Panel.HasMouse) TeleportManager.Instance.Teleport(found, instant: false);
    }

    private TeleportZone FindSign()
    {
        var ray = ((ITeleportAim)this).Ray;
        if (!Physics.Raycast(ray.origin, ray.direction, out var hit, FarthestSign, Hittable) || hit.Collider.GetAbove<HighlightModel>() is null) return null;

        var scenery = hit.Collider.GetAbove<TeleportScenery>();
        if (scenery == null && !hit.Collider.SceneObject.IsStatic) return null;
        if (hit.Collider == sign.Look && sign.Zone) return sign.Zone;

        sign.Look = hit.Collider;
        return scenery is { Target: { } target } && TeleportManager.Instance.CanReach(target) ? target : TeleportManager.Instance.FindWayOutAt(hit.Point, SignToZone);
    }

    /// <summary>Whoever takes a thing off its shelf and walks on in the same moment means to have it.</summary>
    private void PullOffWhatIsHeld(TeleportZone to, TeleportZone from, float darkSeconds)
    {
        if (Input.Headset.Mover == Mover) TakeOffShelf(Hand.Held);
    }

    private void TakeOffShelf(GrabbableItem thing)
    {
        if (thing is PickupableItem { WorldItem.StaysInPlace: false } held && held.WorldItem.GetPropertyItem<AttachItem>() is { HasParent: true } item && IsOfPlace(item.ParentItem)) item.PullOff();
    }

    /// <summary>Neither the player's own body nor what is carried.</summary>
    private bool IsOfPlace(AttachItem shelf) => !shelf.TryGet<PickupableItem>(out _) && !shelf.Transform.IsBelow(rig.Transform)
        && shelf.GetAbove<HandFollower>() is null && shelf.GetAbove<HeadFollower>() is null;

    /// <summary>
    /// A walk about the room doesn't carry over: the player arrives in the middle of a place, and looks at what it has to show.
    /// The hands are at rest: where they were before, there may be a counter here.
    /// </summary>
    private void Arrive(TeleportZone to, TeleportZone from)
    {
        if (Input.Headset.Mover != Mover) return;

        var turn = Heading.Inverse;
        hasJustArrived = true;
        walking.Arrive();
        view.Arrive(to.FirstLookDown);
        taken.Forget();
        greeting.MeanNobody();
        foreach (var hand in hands)
        {
            hand.Jump(HeadPosition + hand.Rest, turn * hand.Rotation);
            hand.TakenFrom = null;
        }
    }
}
