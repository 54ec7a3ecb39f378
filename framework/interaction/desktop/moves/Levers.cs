using static QuillfenVR.Desktop.Measures;

namespace QuillfenVR.Desktop;

/// <summary>What only turns, slides or clicks in its place: a handle stays under the pointer, a dial turns with it.</summary>
internal sealed partial class Levers(DesktopPlayer player)
{
    private const int Looks = 24;
    private const float FarthestLead = 0.1f;                            // metres
    private const float TurnPerPush = 200f, FarthestLeadOfTurn = 60f;   // degrees
    private const float RangesPerPush = 3.5f, FarthestCloserLook = 2f; // metres
    private const float LeastPush = 0.3f; // of a full step
    private const float CloserLook = 0.27f; // of the way
    private const float FarthestWheel = 4f, HubOfWheel = 0.03f, HubOfSteering = 0.08f;

    /// <summary>Between the line of sight and the axis, as a cosine. Below it a hand on a wheel
    /// goes to and fro, and the far side looks like the near one.</summary>
    private const float EdgeOn = 0.4f;

    private LimitedIndirectGrabbableController lever;
    private float leverValue, leverValueAtGrab, leverValueAtPress;
    private bool isDial; // turns by as much as the mouse is pushed, wherever it points
    private bool isFromEdge; // a wheel of which one sees the rim alone
    private bool isPushed; // by the keys that walk
    private ITurnsRound wheel;
    private EyesOn eyesOn;
    private Vector3 holdAtGrab, heldSpot, ledSpot; // the first in the play space, the others in the lever's own: where the fist is, and what stays under the pointer
    private Quaternion rotationAtGrab;
    private float distanceAtGrab;  // from the eyes
    private Vector3 besidePointer; // from the pointer's direction to the hold's, as the head is turned
    private float? aheadOfPointer; // degrees, for what goes round, once the pointer was off its hub

    /// <summary>The hand holds one.</summary>
    public bool IsHeld => lever != null;

    /// <summary>Notes how the hand has just taken hold of something.</summary>
    public void Take(DesktopHand hand, in Aim aim)
    {
        lever = hand.Held == null ? null : LeverOf(hand.Held);
        if (hand.Held == null) return;

        var (eye, way) = aim;
        rotationAtGrab = hand.Rotation;
        player.Posture.Note();
        eyesOn = lever is { GoesRound: false } ? lever.Get<EyesOn>() : null;
        var hold = player.Origin.ToLocalPoint(hand.Interaction.GetGrabPointPos()) - eye;
        (distanceAtGrab, holdAtGrab, wheel) = (hold.Length, eye + hold, hand.Held.Get<ITurnsRound>());
        besidePointer = player.HeadRotation.Inverse * (hold.Normalized - way);
        if (lever == null) return;

        heldSpot = ledSpot = lever.Transform.ToLocalPoint(hand.Interaction.GetGrabPointPos());
        if (lever.Grabbable == hand.Held) (heldSpot, ledSpot) = (lever.Grip, lever.HeldSpot);
        (leverValue, aheadOfPointer) = (leverValueAtGrab = leverValueAtPress = lever.CurrentAxisValue, null);
        if (ledSpot != heldSpot) besidePointer = player.HeadRotation.Inverse * ((SpotOfLever(leverValue, ledSpot) - eye).Normalized - way);
        isFromEdge = lever.GoesRound && MathF.Abs(Vector3.Dot(hold.Normalized, player.Origin.ToLocalDirection(lever.GetAxisVector()))) < EdgeOn;
        isDial = isFromEdge
            || eyesOn != null
            || lever.HandInputType == IndirectGrabbableController.GrabbableInputTypes.RotationOnly
            || (lever.Get<ILeansWithSteps>() is not null && IsHeldByHub());
    }

    /// <summary>From now on the pointer leads it from where it is.</summary>
    private void HoldHere()
    {
        (leverValue, aheadOfPointer) = (leverValueAtPress = lever.CurrentAxisValue, null);
        besidePointer = player.HeadRotation.Inverse * ((SpotOfLever(leverValue, ledSpot) - player.Pointing.Ray.origin).Normalized - player.Pointing.Ray.direction);
    }

    /// <summary>What a hand moves that holds this.</summary>
    private static LimitedIndirectGrabbableController LeverOf(GrabbableItem item) =>
        item.GetAbove<IPulledByHandle>() is { } pulled && pulled.Handle == item ? pulled.Pulled : item.Get<LimitedIndirectGrabbableController>();

    /// <summary>The hold stays under the pointer: on its circle, or as far away as it was.</summary>
    public void Sweep(DesktopHand hand, in Aim aim, float seconds)
    {
        var (eye, way) = aim;
        way = (way + (player.HeadRotation * besidePointer)).Normalized;
        var hold = cord != null ? player.Origin.ToLocalPoint(cord.PulledOut) : wheel is null ? eye + (way * distanceAtGrab) : HoldOnWheel(eye, way);
        // Without the button, a computer's mouse stays in the hand until the player means something else.
        bool meansOther = !player.Controls.grab.IsDown && (hand.Guide.Presses || hand.Guide.Wanted != null);
        if (!meansOther && hand.Held.Get<ILeadsPointer>() is { } leader)
        {
            var sight = new Ray(player.Origin.ToWorldPoint(player.Pointing.Ray.origin), player.Origin.ToWorldDirection(player.Pointing.Ray.direction));
            if (leader.TryFindWay(sight, out var there)) hold = player.Origin.ToLocalPoint(hand.Interaction.GetGrabPointPos() + there);
            Watch(leader.FindWatched(sight));
        }
        hand.Follow(hold - (rotationAtGrab * hand.GrabPoint), rotationAtGrab, seconds);
    }

    /// <summary>The spot of the circle to which a line of sight leads, in the play space.</summary>
    private Vector3 HoldOnWheel(Vector3 eye, Vector3 way)
    {
        Vector3 center = player.Origin.ToLocalPoint(wheel.AxisCenter), axis = player.Origin.ToLocalDirection(wheel.AxisDirection);
        center += Vector3.Project(holdAtGrab - center, axis);
        float approach = Vector3.Dot(way, axis), distance = Vector3.Dot(center - eye, axis) / approach;
        var arm = distance is > 0f and < FarthestWheel ? eye + (way * distance) - center : way; // seen from its edge, there is only the direction
        return center + (Vector3.ProjectOnPlane(arm, axis).Normalized * Vector3.Distance(holdAtGrab, center));
    }

    /// <summary>Where the hand's hold would be at another value, in the play space.</summary>
    private Vector3 SpotOfLever(float value) => SpotOfLever(value, heldSpot);
    private Vector3 SpotOfLever(float value, Vector3 spot) => player.Origin.ToLocalPoint(lever.SpotAt(value, spot));

    private Vector3 WayOfLever => (SpotOfLever(lever.UpperLimit) - SpotOfLever(lever.LowerLimit)).Normalized;

    /// <summary>The hand goes ahead of the thing, never so far that it would lose it.</summary>
    public void Pull(DesktopHand hand, in Aim aim)
    {
        var (eye, way) = aim;
        bool isLed = !isDial && !IsTakingOver;
        if (isLed && lever.GoesRound) leverValue = lever.Get<ITurnsItsFront>() is null ? WheelValueAt(eye, way) : FrontValueAt(eye, way);
        else if (isLed && !isPushed) leverValue = LeverValueAt(eye, (way + (player.HeadRotation * besidePointer)).Normalized);

        // Along the way it turns: straight across a wheel, the hand would only pull at its hub.
        float value = lever.CurrentAxisValue, ahead = lever.GoesRound ? AngleUtils.NormalizedAngle(leverValue - value) : leverValue - value;
        float next = value + Math.Clamp(ahead, -FarthestLeadOfTurn, FarthestLeadOfTurn);
        var spot = Vector3.MoveTowards(SpotOfLever(value), SpotOfLever(next), FarthestLead);
        float turn = (isDial ? leverValue : ledSpot != heldSpot ? next : leverValueAtGrab) - leverValueAtGrab;
        var rotation = Quaternion.AngleAxis(turn, player.Origin.ToLocalDirection(lever.GetAxisVector())) * rotationAtGrab;
        hand.Place(spot - (rotation * hand.GrabPoint), rotation);
    }

    /// <summary>Keeps in view what the lever sets off, also for who pulls on when it has slipped out of the hand.</summary>
    public void Watch()
    {
        if (eyesOn == null || (lever == null && !(player.Clicks.IsRelieved && player.Controls.grab.IsDown))) return;

        Watch(eyesOn.Place);
        if (Vector3.Distance(player.View.Watched.Value, player.HeadPosition) > FarthestCloserLook) player.Posture.LeanAsNoted();
    }

    /// <summary>Who leads a pointer across a screen bends towards it, and has all of it in view.</summary>
    private void Watch(Vector3? focus)
    {
        player.View.Watched = focus is { } place ? player.Origin.ToLocalPoint(place) : null;
        if (player.View.Watched is { } there) player.Posture.LeanBy((there - player.HeadPosition) * CloserLook);
        else player.Posture.LeanAsNoted();
    }

    /// <summary>Who steers a car or a boat has a seat there.</summary>
    private bool IsAtWheel => IsWheel(lever);

    private bool IsWheel(LimitedIndirectGrabbableController thing) =>
        thing is GrabbableHinge
        && MathF.Abs(Vector3.Dot(player.Origin.ToLocalDirection(thing.GetAxisVector()), player.Heading * Vector3.Forward)) > MostlyUp;

    /// <summary>The hand is so near a wheel's middle that a finger's breadth to the side would turn it all the way.</summary>
    private bool IsHeldByHub() =>
        Vector3.ProjectOnPlane(
            SpotOfLever(leverValue) - player.Origin.ToLocalPoint(lever.Transform.Position), player.Origin.ToLocalDirection(lever.GetAxisVector()))
            .Length < HubOfSteering;

    /// <summary>The keys that walk lean a stick as far as it goes; without them it is back where one points, or where it was taken by its hub.</summary>
    /// <returns>True for what keeps the player where they stand.</returns>
    public bool Push(Vector3 step)
    {
        if (isPushed && isDial) leverValue = leverValueAtGrab;
        isPushed = false;
        if (lever == null || lever.Get<ILeansWithSteps>() is null) return IsAtWheel;

        float along = IsAtWheel ? -MathF.Sign(AxisInView(lever).z) * (player.Heading.Inverse * step).x : Vector3.Dot(step, WayOfLever);
        isPushed = MathF.Abs(along) > LeastPush;
        if (isPushed) leverValue = along > 0f ? lever.UpperLimit : lever.LowerLimit;
        return true;
    }

    /// <summary>The value at which the spot that the pointer leads comes nearest to a line of sight.</summary>
    private float LeverValueAt(Vector3 eye, Vector3 way)
    {
        float step = lever.Range / Looks, best = lever.LowerLimit;
        for (int i = 1; i <= Looks; i++)
        {
            float value = lever.LowerLimit + (i * step);
            if (Off(value) < Off(best)) best = value;
        }
        for (; step > lever.Range * 0.001f; step *= 0.5f)
        {
            if (Off(best - step) < Off(best)) best -= step;
            else if (Off(best + step) < Off(best)) best += step;
        }
        return Math.Clamp(best, lever.LowerLimit, lever.UpperLimit);

        float Off(float value) => Vector3.Angle(way, SpotOfLever(value, ledSpot) - eye);
    }

    /// <summary>A wheel goes round as the pointer does, wherever it was taken.</summary>
    private float WheelValueAt(Vector3 eye, Vector3 way)
    {
        var axis = player.Origin.ToLocalDirection(lever.GetAxisVector());
        var center = player.Origin.ToLocalPoint(lever.Transform.Position);
        center += Vector3.Project(SpotOfLever(lever.CurrentAxisValue) - center, axis) * 0.5f; // some go round with the rim, some with a handle that stands out from it
        float distance = Vector3.Dot(center - eye, axis) / Vector3.Dot(way, axis);
        var arm = eye + (way * distance) - center;
        if (distance is not (> 0f and < FarthestWheel) || arm.Length < HubOfWheel) return leverValue;

        float angle = Vector3.SignedAngle(Vector3.ProjectOnPlane(MathF.Abs(axis.y) > MostlyUp ? Vector3.Forward : Vector3.Up, axis), arm, axis);
        aheadOfPointer ??= leverValue - angle;
        return AngleUtils.NormalizedAngle(angle + aheadOfPointer.Value);
    }

    /// <summary>The front looks at what the pointer is on, as soon as that is something else.</summary>
    private float FrontValueAt(Vector3 eye, Vector3 way)
    {
        var (from, sight) = (player.Origin.ToWorldPoint(eye), player.Origin.ToWorldDirection(way));
        foreach (var part in lever.Grabbable.PhysicsItem.AllColliders)
            if (part.Raycast(from, sight, out _)) return leverValue;
        if (!player.FindSurface(eye, way, out var seen)) return leverValue;

        var (axis, there) = (lever.GetAxisVector(), player.Origin.ToWorldPoint(seen.Point) - lever.Transform.Position);
        float turn = Vector3.SignedAngle(Vector3.ProjectOnPlane(lever.Transform.Forward, axis), Vector3.ProjectOnPlane(there, axis), axis);
        return AngleUtils.NormalizedAngle(lever.CurrentAxisValue + turn);
    }

    /// <summary>The axis as the player sees it: x right, y up, z away.</summary>
    private Vector3 AxisInView(LimitedIndirectGrabbableController thing) =>
        player.HeadRotation.Inverse * player.Origin.ToLocalDirection(thing.GetAxisVector());

    /// <summary>A dial turns with the mouse. To the right, or up, is clockwise for who stands
    /// before it. Seen from its edge, the near side goes along.</summary>
    public bool Turn(Vector2 push)
    {
        if (lever == null || !isDial || IsTakingOver) return false; // after a click, the pointer is free for the next thing

        var axis = AxisInView(lever);
        if (eyesOn != null)
        {
            leverValue = Math.Clamp(
                leverValue + (Vector3.Dot(player.Heading * new Vector3(push.x, push.y, push.y), WayOfLever) * lever.Range * RangesPerPush),
                lever.LowerLimit,
                lever.UpperLimit);
            return true;
        }
        float turn = isFromEdge ? (push.y * axis.x) - (push.x * axis.y) : axis.z > 0f ? -push.x - push.y : push.x + push.y;
        float value = lever.CurrentAxisValue, ahead = leverValue + (turn * TurnPerPush) - value;
        if (lever.GoesRound) leverValue = value + Math.Clamp(AngleUtils.NormalizedAngle(ahead), -FarthestLeadOfTurn, FarthestLeadOfTurn);
        else leverValue = Math.Clamp(value + Math.Clamp(ahead, -FarthestLeadOfTurn, FarthestLeadOfTurn), lever.LowerLimit, lever.UpperLimit);
        return true;
    }
}
