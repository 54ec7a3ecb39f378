using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>A click takes what hangs in the air, as what the player held when they last left, and the next one
/// puts it down: there is nothing below it. So it is with what is handed out, or worn, or in the open backpack.</summary>
internal sealed class Hanging(DesktopPlayer player)
{
    private readonly Collider[] inTheWay = new Collider[32];

    private bool isClicked; // such a thing, or what may hand one out, when the button went down

    /// <summary>What the hand holds hung there.</summary>
    public bool HungInAir { get; private set; }

    /// <summary>A click has just taken it, and doesn't let go of it.</summary>
    public bool IsTaken => IsMeant(player.Hand.Held) && IsClick;

    /// <summary>The button is up already, and the hand has yet to get there.</summary>
    public bool IsReaching => isClicked
        && !player.Controls.grab.IsDown
        && player.Clicks.IsRecent
        && !player.Clicks.HasTaken
        && player.Hand.Guide.Wanted == player.Clicks.Item;

    private bool IsClick
    {
        get
        {
            float pressedFor = Time.RealNow - player.Levers.ClosedAt;
            return pressedFor < Levers.LongestClick
                || (player.Hand.Held != null && !player.Taken.WasMoved && (pressedFor < MostSecondsOnTheWay || !IsOnPile));
        }
    }

    /// <summary>Whoever holds it there for longer has thought better of it.</summary>
    private bool IsOnPile => player.Hand.Held.WorldItem.GetPropertyItem<AttachItem>() is { HasParent: true, ParentPoint: var slot } item && Slots.LiesOnPile(slot, item);

    public void Click(GrabbableItem item) => isClicked = item && (item is not PickupableItem thing || HangsInAir(thing));

    public void Take(GrabbableItem held) => HungInAir = IsMeant(held);

    public void KeepFromFalling()
    {
        if (player.Controls.grab.WentUp) isClicked &= !player.PuttingDown.IsOnItsWay && IsClick;
        if (!isClicked || player.Controls.grab.IsDown || player.Hand.Held == null) return;

        if (IsMeant(player.Hand.Held)) player.Hand.HoldOn("a click took this, and the next one lets go of it");
        isClicked = false;
    }

    private bool IsMeant(GrabbableItem held) => isClicked && held is PickupableItem && player.Clicks.HasBrought(held);

    private bool HangsInAir(PickupableItem thing)
    {
        var hung = thing.WorldItem.GetPropertyItem<AttachItem>();
        bool hangs = hung is { HasParent: true };
        if (thing.IsOffered || hung is { IsTakenByClick: true } || (hangs && player.Wearing.IsOnHead(hung.ParentPoint))) return true;
        if (thing is not { Rigidbody: { IsAsleep: true, IsKinematic: false, UseGravity: true } body, PhysicsItem: { } item }
            || IsTethered(thing)
            || hangs)
        {
            return false;
        }

        var around = item.LocalBounds.Grown(Clearance);
        int count = Physics.OverlapBox(item.Transform.ToWorldPoint(around.center), around.extents * item.Transform.WorldScale.x, item.Transform.Rotation, inTheWay, Touchable);
        for (int i = 0; i < count; i++)
            if (inTheWay[i].Body != body) return false;
        return true;
    }
}
