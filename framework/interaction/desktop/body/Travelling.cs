using QuillfenVR.Teleportation;

namespace QuillfenVR.Desktop;

/// <summary>Going to another place: the player points at it, as at all else.</summary>
internal sealed class Travelling(DesktopPlayer player) : ITeleportAim
{
    private const float SecondsFromPointingToKey = 1f;

    private bool isWayPointedAt, isCalledOff;

    /// <summary>The player has just come, or has been shown something, and looks at it before the mouse is touched: the pointer means nothing yet.</summary>
    public bool HasJustArrived { get; private set; }

    /// <summary>The mouse was moved since: only then a click on a gate is meant for it, and not for what was there before.</summary>
    public bool HasLookedAround { get; private set; }

    public void BeShown() => (HasJustArrived, HasLookedAround) = (true, false);

    public void LookAround(bool isMoving) => (HasJustArrived, HasLookedAround) = (false, HasLookedAround || isMoving);

    Ray ITeleportAim.Ray => player.LineOfSight;
    Vector2 ITeleportAim.Spot => player.View.Pointer;
    float ITeleportAim.Tolerance => 25f;
    Vector3 ITeleportAim.Standing => Vector3.Zero;
    bool ITeleportAim.IsMeant => isWayPointedAt;

    public void Report(TrackedHand device)
    {
        if (player.Controls.teleport.WentDown)
        {
            TeleportManager.Instance.Aim = this;
            isWayPointedAt = isCalledOff = false;
        }
        isWayPointedAt |= Time.RealNow < player.View.LastPush + SecondsFromPointingToKey;
        if (player.Controls.teleport.IsDown && player.Controls.options.WentDown)
        {
            isCalledOff = true;
            TeleportManager.Instance.CallOff();
        }
        device.Controls.Report(HandControl.Primary, player.Controls.teleport.IsDown && !isCalledOff);
    }

    /// <summary>Whoever takes a thing off its shelf and walks on in the same moment means to have it.</summary>
    public void PullOffWhatIsHeld(TeleportZone to, TeleportZone from, float darkSeconds)
    {
        if (player.IsPlaying) TakeOffShelf(player.Hand.Held);
    }

    public void TakeOffShelf(GrabbableItem thing)
    {
        if (thing is PickupableItem { WorldItem.StaysInPlace: false } held
            && held.WorldItem.GetPropertyItem<AttachItem>() is { HasParent: true } item
            && IsOfPlace(item.ParentItem))
        {
            item.PullOff();
        }
    }

    /// <summary>It belongs to the place: it is neither the player's own body nor carried.</summary>
    private bool IsOfPlace(AttachItem shelf) => !shelf.TryGet<PickupableItem>(out _) && !shelf.Transform.IsBelow(player.Transform)
        && shelf.GetAbove<HandFollower>() is null && shelf.GetAbove<HeadFollower>() is null;

    /// <summary>
    /// A walk about the room doesn't carry over: the player arrives in the middle of a place, and looks at what it has to show.
    /// The hands are at rest: where they were before, there may be a counter here.
    /// </summary>
    public void Arrive(TeleportZone to, TeleportZone from)
    {
        if (!player.IsPlaying) return;

        var turn = player.Heading.Inverse;
        BeShown();
        player.Walking.Arrive();
        player.Wrist.Arrive();
        player.View.Arrive(to.FirstLookDown);
        player.Taken.Forget();
        player.Greeting.MeanNobody();
        foreach (var hand in player.Hands)
        {
            hand.Jump(player.HeadPosition + hand.Rest, turn * hand.Rotation);
            hand.TakenFrom = null;
        }
    }
}
