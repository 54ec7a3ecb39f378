using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>A hand that isn't needed waits where it hides nothing, with what it holds.</summary>
internal sealed class Waiting(DesktopPlayer player)
{
    private const float LargeItem = 0.32f; // metres
    private const float ForBothHands = 0.35f; // kilograms of something large; a hat needs only one
    private const float LeastAcross = 0.1f; // metres to its own side: beyond a pan that is held by its handle, the arms would cross

    /// <summary>Where a camera waits for the hand that takes its photo, and a bottle for the one that pulls its cork.</summary>
    private static readonly Vector3 HeldOutToOther = new(0.4f, -0.24f, 0.55f);

    /// <summary>From the head, where the pointer gets without turning the view.</summary>
    private static readonly Vector3 BelowBottle = new(0.36f, -0.42f, 0.45f);

    private const float PointedAtOther = 15f, FilledByOther = 25f; // degrees
    private const float BelowView = 44f; // degrees from its middle
    private const float DeepestLowHand = 45f; // degrees that the player looks down

    private GrabbableItem heldOut;

    /// <summary>How far the player looks down, or bends over something: from 0 to 1.</summary>
    private float LooksDown => Maths.Clamp01(MathF.Max((player.View.Pitch - View.UsualPitch) / 20f, player.Posture.Lean.Length / DeepLean));

    /// <summary>What can be taken off, turned or pressed on a thing is there for the other hand: a photo at once, the rest
    /// for who points at the thing, or rests beside it on nothing else. Whoever only comes past is on the way to what it would hide.</summary>
    private bool IsHeldOut(DesktopHand hand)
    {
        if (hand.Held.Get<ITakesPhotos>() is { HasPhoto: true }) return true;
        if (hand == player.Hand || hand.Held is not PickupableItem held) return false;

        var meant = player.Hand.Held != null ? player.Hand.Held : player.Hand.Guide.Wanted; // also a cork that is not out yet
        bool isMeant = meant != null ? meant.Transform.IsBelow(held.Transform)
            : !player.Hand.Guide.Presses
                && (heldOut == held || player.View.IsAtRest)
                && Vector3.Angle(player.Sight(player.View.Pointer), player.HeadRotation * hand.OnItsSide(HeldOutToOther)) < PointedAtOther;
        bool isHeldOut = isMeant
            && (held.GetBelow<PushableButton>() is not null || Array.Exists(held.AllBelow<GrabbableItem>(), part => part != held && part.Enabled));
        heldOut = isHeldOut ? held : null;
        return isHeldOut;
    }

    /// <summary>Whoever looks down at a cone to put snow into it, or pour syrup on that, would never get there if it made way.
    /// If it already has, the pointer is on what it would hide.</summary>
    private bool IsFilled(DesktopHand hand) =>
        IsPointedAt(hand.Position)
        && IsPointedAt(player.HeadPosition + (player.Heading * hand.OnItsSide(BelowBottle)))
        && (player.Pouring.CanPourOnto(hand.Held) || player.Slots.CanHangOn(hand.Held));

    private bool IsPointedAt(Vector3 place) => Vector3.Angle(player.Sight(player.View.Pointer), place - player.Eyes) < FilledByOther;

    /// <summary>Out of the way of what the player looks at. A dot shows the pointer instead.</summary>
    public void KeepLow(DesktopHand hand, in Aim aim, Quaternion rotation, float seconds)
    {
        var (eye, way) = aim;
        var gaze = Quaternion.Euler(Math.Clamp(player.View.Pitch, View.MostUp, DeepestLowHand), player.View.Yaw, 0f);
        hand.Follow(eye + (gaze * new Vector3(0.26f * hand.SideSign, -0.31f, 0.42f)) + (way * 0.04f), rotation, seconds);
        hand.Guide.IsSoft = hand.Guide.IsIdle = true;
        player.Pointing.NeedDot();
    }

    public void WaitAside(DesktopHand hand, float seconds)
    {
        var before = hand.Position;
        player.Obstacles.TakeAlong(hand, seconds);
        var aside = IsFilled(hand) ? hand.OnItsSide(BelowBottle)
            : Vector3.Lerp(new(0.42f * hand.SideSign, -0.42f, 0.43f), new(0.52f * hand.SideSign, -0.58f, 0.1f), LooksDown);
        var place = IsHeldOut(hand) ? player.Eyes + (player.HeadRotation * hand.OnItsSide(HeldOutToOther)) : player.HeadPosition + (player.Heading * aside);
        hand.Follow(hand.AcrossThenDown(place), player.TurnOf(hand, player.Heading * Vector3.Forward), seconds, CalmHand);
        player.Obstacles.LeadPast(hand, before, seconds);
    }

    /// <summary>The other hand waits in a corner of the view with what it holds, joins in on a large thing, and otherwise hangs at the player's side.</summary>
    public void RestOrHelp(DesktopHand hand, float seconds)
    {
        if (player.Shooting.Draw(hand, seconds) || player.Instruments.Strum(hand, seconds)) return;
        if (hand.KeepsHold && hand.Held != null)
        {
            if (hand.StaysInPlace || player.Angling.HoldRod(hand, seconds)) return;

            WaitAside(hand, seconds);
            return;
        }
        // On its way it must not press what stands before the player, least of all the button that ends the game.
        (hand.Guide.IsSoft, hand.Guide.Presses, hand.Guide.IsIdle) = (true, false, true);
        if (player.Wrist.Lift(hand, default, seconds)) return;

        if (player.Hand.Held is PickupableItem { Rigidbody.Mass: >= ForBothHands } item
            && item
            && item.PhysicsItem != null
            && item.PhysicsItem.LocalBounds.Size.Length * item.Transform.WorldScale.x > LargeItem * 1.7f
            && !IsStick(item.PhysicsItem.LocalBounds.Size)
            && 2f * (player.Origin.ToLocalPoint(item.PhysicsItem.Middle) - player.Hand.Position) is var across
            && Vector3.Dot(across, player.Heading * Vector3.Right) * hand.SideSign > LeastAcross)
        {
            hand.Guide.Presses = true;
            hand.Follow(player.Hand.Position + across, player.Heading * Quaternion.Euler(0f, 0f, -80f * hand.SideSign), seconds);
            return;
        }
        // Out of the way of who bends over something or looks down at it: beside the hip, or behind it if that is in view.
        float ahead = MathF.Min(0.04f, 0.62f / MathF.Tan((player.View.Pitch + BelowView) * Maths.ToRadians));
        var rest = Vector3.Lerp(hand.Rest, new Vector3(0.34f * hand.SideSign, -0.62f, ahead), LooksDown);
        hand.Follow(player.Eyes + (player.Heading * rest), player.Heading * Quaternion.Euler(25f, -10f * hand.SideSign, -30f * hand.SideSign), seconds);
    }
}
