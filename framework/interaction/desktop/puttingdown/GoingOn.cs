using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>Whoever clicks is faster than the hand. What was clicked while that still puts something down comes next;
/// and a click on a lever or a button counts wherever the pointer is by the time the hand has come.</summary>
internal sealed class GoingOn(DesktopPlayer player)
{
    private const float SamePlace = 1f, SecondsToClickAgain = 1f, BelowSurface = 0.004f; // degrees; metres

    private Vector3 spot; // on the next thing, where the pointer was
    private Aim seen; // when it last was
    private (Component Thing, Vector3 Place) clicked; // in the play space, where the pointer was

    /// <summary>Clicked already, while the hand is still busy with the first.</summary>
    public Component Next { get; private set; }

    /// <summary>What was clicked, once the hand is free for it.</summary>
    public Component ReachedFor { get; private set; }

    /// <summary>Something to take has come under the pointer, as behind a door: a short click there closes that again,
    /// and who stays on the button, or leads it away, takes the thing.</summary>
    public bool MayMeanLever
    {
        get => field && Time.RealNow - player.Levers.ClosedAt < Levers.LongestClick;
        private set;
    }

    /// <summary>The last click was for the lever that the one before has led away from the pointer, and not for what is to be seen there now.</summary>
    public bool IsForLeverAgain { get; private set; }

    public void Click(in Aim aim) => Next = player.PuttingDown.HasLetGo && !player.Hand.KeepsHold ? FindNext(aim) : null;

    public void CallOff() => Next = null;

    /// <summary>The hand is free for it.</summary>
    public void Begin()
    {
        if (Next == null) return;

        (ReachedFor, Next) = (Next, null);
        player.Clicks.BeginAnew();
        player.Buttons.Click(ReachedFor as PushableButton);
    }

    /// <summary>Whoever has gone on to the next thing may move the mouse before the hand is there: it goes for that
    /// thing all the same, and after a short click, too, if that is enough for it.</summary>
    public Aim Lead(in Aim aim)
    {
        var grab = player.Controls.grab;
        if (player.Hand.Held == null && grab.WentDown) return Reach(aim);

        if (MayMeanLever && grab.WentUp)
        {
            ReachedFor = clicked.Thing;
            player.Clicks.Mean(clicked.Thing as GrabbableItem);
        }
        MayMeanLever &= grab.IsDown && IsWhereItWas(aim);
        bool isMeant = ReachedFor is PushableButton ? player.Buttons.IsAwaited || (!grab.IsDown && player.Buttons.IsPressing) // from there, one may slide on to the next
            : grab.IsDown || grab.WentUp || player.Levers.IsClicked || player.Buttons.IsPressing;
        if (player.Hand.Held != null || !isMeant || !ReachedFor || !player.Clicks.IsRecent)
        {
            ReachedFor = null;
            return aim;
        }
        return SeeAgain(ReachedFor, aim);
    }

    /// <summary>For a lever also if the last click has led it away from the pointer, which rests where it was.</summary>
    private Aim Reach(in Aim aim)
    {
        var pointed = aim.Touches ? WorkedThrough(aim.Hit) : null;
        bool isWhereItWas = (pointed == null || pointed is PickupableItem || pointed == clicked.Thing) && IsWhereItWas(aim);
        var again = isWhereItWas ? SeeAgain(clicked.Thing, aim) : aim;
        IsForLeverAgain = again != aim;
        MayMeanLever = IsForLeverAgain && pointed is PickupableItem;
        ReachedFor = pointed is PickupableItem ? null : IsForLeverAgain ? clicked.Thing : pointed;
        if (!IsForLeverAgain) clicked = default; // who has clicked elsewhere is done with it
        if (ReachedFor == null) return aim;
        if (IsForLeverAgain) return again;

        if (ReachedFor is PushableButton button) player.Buttons.Click(button);
        (clicked, seen) = ((ReachedFor, aim.Eye + (aim.Way * Vector3.Distance(aim.Eye, aim.Hit.Point))), aim);
        spot = ReachedFor.Transform.ToLocalPoint(player.Origin.ToWorldPoint(aim.Hit.Point - (aim.Hit.Normal * BelowSurface)));
        return aim;
    }

    /// <summary>The pointer rests where the last click has moved a lever, though the player may have straightened up since.
    /// After a while that is meant only by who has left the mouse alone, and where there is nothing else to click.</summary>
    private bool IsWhereItWas(in Aim aim)
    {
        if (clicked.Thing is not GrabbableItem lever || !lever) return false;

        bool isSamePlace = Vector3.Angle(aim.Way, clicked.Place - aim.Eye) < SamePlace;
        return Time.Now < lever.TimeOfLastRelease + SecondsToClickAgain ? player.Clicks.IsStill || isSamePlace
            : player.Clicks.IsStill && isSamePlace && IsAtNothing(aim);
    }

    private bool IsAtNothing(in Aim aim) => !(aim.Touches && (aim.Hit.Body is not null || aim.Hit.Collider.GetAbove<ITakesClicks>() is not null))
        && !player.Travelling.IsChoosing
        && player.Greeting.FindHostBefore(aim) is null
        && player.Signposts.FindSign() is null;

    /// <summary>For what the hand has just taken: the pointer may have led it on meanwhile.</summary>
    public Aim SeeAsClicked(in Aim aim) => ReachedFor != null && ReachedFor == clicked.Thing && ReachedFor == player.Hand.Held
        ? aim with { Way = (clicked.Place - aim.Eye).Normalized } : aim;

    /// <summary>A button may sink out of sight while it is pressed.</summary>
    private Aim SeeAgain(Component thing, in Aim aim)
    {
        var way = (player.Origin.ToLocalPoint(thing.Transform.ToWorldPoint(spot)) - aim.Eye).Normalized;
        if (player.FindSurface(aim.Eye, way, out var hit) && WorkedThrough(hit) == thing) return seen = new Aim(aim.Eye, way, true, hit);

        return thing is PushableButton && WorkedThrough(seen.Hit) == thing ? seen : aim;
    }

    /// <summary>What the pointer is on, unless it still is on what the hand holds.</summary>
    private Component FindNext(in Aim aim)
    {
        if (player.Hand.Held is not PickupableItem { PhysicsItem: { } held }) return null;

        var sight = new Ray(held.Transform.ToLocalPoint(player.Origin.ToWorldPoint(aim.Eye)), held.Transform.ToLocalDirection(player.Origin.ToWorldDirection(aim.Way)));
        if (held.LocalBounds.Grown(Clearance).Intersects(sight, out _)) return null;

        var meant = aim.Touches && WorkedThrough(aim.Hit) != null ? aim : player.Pointing.FindSmall(aim);
        if (!meant.Touches || WorkedThrough(meant.Hit) is not { } item) return null;

        spot = item.Transform.ToLocalPoint(player.Origin.ToWorldPoint(meant.Hit.Point));
        return item;
    }

    private static Component WorkedThrough(in RayHit hit) => hit.Collider is null ? null : ItemAt(hit)?.GrabbedInstead ?? (Component)hit.Body?.Get<PushableButton>();
}
