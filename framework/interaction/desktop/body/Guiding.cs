using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>Tells the hand what the player means.</summary>
internal sealed class Guiding(DesktopPlayer player)
{
    private const float LargestHand = 0.2f; // metres
    private const float BroughtFrom = 5f; // degrees
    private const float SecondsLed = 0.5f;

    private readonly Collider[] aroundPointer = new Collider[32];
    private GrabbableItem putDown; // by the hand that is empty since

    /// <summary>What the hand has just let go of; null once it holds something.</summary>
    public void NotePutDown(GrabbableItem thing) => putDown = thing;

    public void Guide(DesktopHand hand, in Aim aim)
    {
        var (_, way, touches, hit) = aim;
        var guide = hand.Guide;
        guide.Wanted = player.Wearing.FindFor(way) is { } worn ? worn.FirstAttachedItem.GrabbableItem
            : touches && TopOfPile(ItemAt(hit))?.GrabbedInstead is { Enabled: true } item ? item
            : touches && hit.Body?.Get<PickupableItem>() is { Enabled: true } whole ? whole : null; // its part doesn't move now, as the cover of a closed book
        guide.Presses = touches && guide.Wanted == null && IsButton(hit.Body);
        guide.IsPressing = player.Buttons.IsPressing || player.Buttons.HasJustTapped;
        // What the other hand holds has yet to go aside.
        bool isCovered = touches && player.OtherHand.Held is { } aside && ItemAt(hit) == aside && player.Buttons.IsOnWayTo(player.Buttons.Pointed);
        if (!isCovered) player.Buttons.Pointed = touches ? hit.Body?.Get<PushableButton>() : null;
        if (!guide.IsPressing
            || player.Controls.grab.IsDown
            || player.Controls.grab.WentDown
            || player.Controls.switchHands.WentDown
            || player.GoingOn.ReachedFor)
        {
            guide.Pointed = touches ? hit.Body : null;
        }
        guide.IsSoft = (touches && OnlyRestsOn(hit)) || (!(touches && IsButton(hit.Body)) && (IsBesidePutDown(hand) || IsBesideButton(hand)));
        guide.IsStriking = false;
        guide.IsIdle = touches && ItemAt(hit)?.Get<LimitedIndirectGrabbableController>() is { IsTweening: true }; // nobody means what is beside that
        guide.IsLed = Time.RealNow < player.View.LastPush + SecondsLed;
        guide.IsDrawing = player.PuttingDown.Goal is null && IWorksAtTip.IsBrush(hand.Held);
        guide.PutsDown = player.PuttingDown.Goal is not null || player.Slots.Receiver != null;
        var room = player.Slots.Receiver == null && hand.Held is PickupableItem { PhysicsItem: { } held } ? player.Slots.FindRoom(aim, held) : null;
        (guide.Slot, guide.Place) = (room?.Bed ?? player.Slots.Receiver, room?.Place);
        guide.Throw = player.Throwing.FindThrow(hand, aim);
        bool isCast = hand.Held != null && (player.Controls.use.IsDown || player.Controls.use.WentUp) && hand.Held.Get<ICastsFar>() is not null;
        guide.Mark = isCast ? player.Throwing.FindFarMark(player.LineOfSight) : null;
        bool isUsed = hand.Held == null || player.Controls.use.IsDown || player.AtFace.Key.IsDown;
        if (isUsed) (hand.WayWhenUsed, hand.IsBrought) = (way, false);
        if (hand.Held != null && player.AtFace.Key.IsDown && !IsAimed(hand.Held)) player.Taken.NoteAtFace(); // cameras stay where they are let go
        // Who has taken or drunk something, and leaves the mouse where it is, means nobody.
        hand.IsBrought |= Vector3.Angle(way, hand.WayWhenUsed) > BroughtFrom;
        guide.HasArrived = (hand.IsBrought || player.Controls.use.IsDown) && player.View.Speed.Length < OnTheWay;
        var host = player.Greeting.FindHostBefore(aim);
        bool isMeant = player.Greeting.MeansHost(aim);
        guide.Offer = isUsed || !hand.IsBrought || host is null ? null : (host.Transform, isMeant, player.Greeting.IsPassing);
    }

    /// <summary>Whoever points at a slice further down in a pile gets the one that can be taken.</summary>
    private static GrabbableItem TopOfPile(GrabbableItem item)
    {
        if (item?.GrabbedInstead is not PickupableItem { Enabled: false } below) return item;

        var pile = below.WorldItem.GetPropertyItem<AttachItem>()?.ParentPoint;
        return pile?.ParentModifier is AttachPointStackModifier
            ? pile.AttachedPoints.Find(static p => p.AttachItem.GrabbableItem is { Enabled: true })?.AttachItem.GrabbableItem : null;
    }

    /// <summary>A fist knocks; an open hand on a table only rests there, and pushes nothing over.</summary>
    private bool OnlyRestsOn(in RayHit hit) => IsFurniture(hit)
        ? !player.Controls.grab.IsDown && !player.Reaching.FeelsTouch(hit.Point)
        : IsLoose(hit.Body) || IsFixedUntilTaken(hit) || IsOnLooseThing(hit);

    /// <summary>On its way back to the pointer the hand would push off its place what it has just put there.</summary>
    private bool IsBesidePutDown(DesktopHand hand) =>
        !player.Controls.grab.IsDown
        && hand.Held == null
        && putDown
        && putDown.PhysicsItem is { } left
        && Vector3.Distance(hand.Position, player.MiddleOf(left)) < left.LocalBounds.extents.Length + LargestHand;

    /// <summary>On its way elsewhere the hand would push it.</summary>
    private bool IsBesideButton(DesktopHand hand)
    {
        if (player.Controls.grab.IsDown || hand.Held != null) return false;

        int count = Physics.OverlapSphere(player.Origin.ToWorldPoint(hand.Position), LargestHand, aroundPointer, Touchable);
        for (int i = 0; i < count; i++)
            if (IsButton(aroundPointer[i].Body)) return true;
        return false;
    }
}
