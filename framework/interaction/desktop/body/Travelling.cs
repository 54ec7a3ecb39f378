using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using static QuillfenVR.Desktop.Measures;

namespace QuillfenVR.Desktop;

/// <summary>Going to another place: the player points at it, as at all else.</summary>
internal sealed class Travelling(DesktopPlayer player) : ITeleportAim
{
    private const float SecondsFromPointingToKey = 1f, LongestTap = 0.3f;
    private const float LeastMove = 0.08f; // half pictures: a hand that lets go of the button moves the mouse a little

    private bool isWayPointedAt, hasChosen, staysOpen, canStayOpen;
    private float pressedAt;
    private Vector2 moved, movedSinceKey; // how far the mouse was pushed since the player came here, and since the key
    private TeleportZone wayAtKey;

    /// <summary>The names of all places are there: while the key is held, or from a short press until the next click.</summary>
    public bool IsChoosing => player.Controls.teleport.IsDown || staysOpen;

    /// <summary>The player has just come, or has been shown something, and looks at it before the mouse is touched: the pointer means nothing yet.</summary>
    public bool HasJustArrived { get; private set; }

    /// <summary>The mouse was moved since: only then a click on a gate is meant for it, and not for what was there before.</summary>
    public bool HasLookedAround { get; private set; }

    /// <summary>The pointer was led somewhere since the player came here: before that, it is on what happens to be ahead.</summary>
    public bool HasPointed { get; private set; } = true;

    public void BeShown() => (HasJustArrived, HasLookedAround) = (true, false);

    public void LookAround(Vector2 push)
    {
        moved += push;
        movedSinceKey += push;
        (HasJustArrived, HasLookedAround, HasPointed) = (false, HasLookedAround || push != Vector2.Zero, HasPointed || moved.Length > LeastMove);
    }

    Ray ITeleportAim.Ray => player.LineOfSight;
    Vector2 ITeleportAim.Spot => player.View.Pointer;
    float ITeleportAim.Tolerance => 25f;
    Vector3 ITeleportAim.Standing => Vector3.Zero;
    bool ITeleportAim.IsMeant => isWayPointedAt;
    TeleportZone ITeleportAim.Way => movedSinceKey.Length < LeastMove ? wayAtKey : null;

    public void Report(TrackedHand device)
    {
        var (key, click, options) = (player.Controls.teleport, player.Controls.grab, player.Controls.options);
        if (key.WentDown)
        {
            TeleportManager.Instance.Aim = this;
            (wayAtKey, movedSinceKey) = (player.Signposts.FindSign(), Vector2.Zero);
            (canStayOpen, pressedAt) = (!staysOpen, Time.RealNow);
            isWayPointedAt = (isWayPointedAt && staysOpen) || (wayAtKey && HasLookedAround); // also for whoever has rested the pointer there
            staysOpen = hasChosen = false;
        }
        if (key.WentUp) staysOpen = canStayOpen && !hasChosen && Time.RealNow < pressedAt + LongestTap;
        isWayPointedAt |= Time.RealNow < player.View.LastPush + SecondsFromPointingToKey;
        if (IsChoosing && options.WentDown)
        {
            hasChosen = true;
            TeleportManager.Instance.CallOff();
        }
        hasChosen |= staysOpen && click.WentDown;
        device.Controls.Report(HandControl.Primary, IsChoosing && !hasChosen);
        staysOpen &= !hasChosen || click.IsDown || options.IsDown; // neither takes a thing nor opens the options
    }

    /// <summary>Whoever takes a thing off its shelf and walks on in the same moment means to have it.</summary>
    public void PullOffWhatIsHeld(TeleportZone to, TeleportZone from, float darkSeconds)
    {
        if (player.IsPlaying && !player.PuttingDown.IsOnItsWay) TakeOffShelf(player.Hand.Held);
    }

    /// <summary>The hand may be on its way until the last moment here.</summary>
    public void Leave(TeleportZone to, TeleportZone from)
    {
        if (!player.IsPlaying) return;

        player.PuttingDown.Finish();
        player.Levers.Finish();
    }

    /// <summary>Not all journeys lead through a gate, as that of a balloon. Behind one, the hand has left already, and what it lets go of there comes along.</summary>
    public void Depart(SceneGroupDefinition from, SceneGroupDefinition to)
    {
        var here = TeleportManager.Instance.CurrentZone;
        if (here == TeleportManager.Instance.LatestStay) Leave(null, here);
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

    /// <summary>It stays with the place, as a camera that waits in the air: it is neither the player's own body nor in the other hand.</summary>
    private bool IsOfPlace(AttachItem shelf) => !Array.Exists(player.Hands, h => h.Held.Alive is { } carried && shelf.Transform.IsBelow(carried.Transform))
        && !shelf.Transform.IsBelow(player.Transform)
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
        (HasPointed, moved) = (false, Vector2.Zero);
        staysOpen = false;
        player.Posing.PoseFor(null); // whoever leaves a class no longer looks at its teacher
        player.Walking.Arrive();
        player.Wrist.Arrive();
        player.View.Arrive(to.FirstLookDown);
        player.HoldDistance = UsualHold;
        foreach (var taken in player.TakenByHand) taken.Forget();
        player.Greeting.MeanNobody();
        foreach (var hand in player.Hands) hand.Jump(player.HeadPosition + hand.Rest, turn * hand.Rotation);
    }
}
