using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>Whoever has let go may click on the next thing before the hand is there: it takes or presses that once it has put down the first.</summary>
internal sealed class GoingOn(DesktopPlayer player)
{
    private Vector3 spot; // on the next thing, where the pointer was

    /// <summary>Clicked already, while the hand is still busy with the first.</summary>
    public Component Next { get; private set; }

    /// <summary>What was clicked, once the hand is free for it.</summary>
    public Component ReachedFor { get; private set; }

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
        if (player.Hand.Held != null
            || !(player.Controls.grab.IsDown || player.Levers.IsClicked || player.Buttons.IsPressing)
            || !ReachedFor
            || !player.Clicks.IsRecent)
        {
            ReachedFor = null;
            return aim;
        }
        var way = (player.Origin.ToLocalPoint(ReachedFor.Transform.ToWorldPoint(spot)) - aim.Eye).Normalized;
        return player.FindSurface(aim.Eye, way, out var hit) && WorkedThrough(hit) == ReachedFor ? new Aim(aim.Eye, way, true, hit) : aim;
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

    private static Component WorkedThrough(in RayHit hit) => ItemAt(hit)?.GrabbedInstead ?? (Component)hit.Body?.Get<PushableButton>();
}
