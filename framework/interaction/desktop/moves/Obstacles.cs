using QuillfenVR.SceneManagement;
using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>What stands there stays there: hands go over it, or stop before it.</summary>
internal sealed class Obstacles(DesktopPlayer player)
{
    private const float ClimbSpeed = 1.2f, LoadedClimbSpeed = 0.4f, MostClimb = 0.35f, LongestStep = 0.06f; // metres a second, and metres
    private const float LiftPerPointer = 0.03f, MostLift = 0.06f;
    private const float NotBelow = 0.5f; // of half its width: farther aside
    private const float LeastLift = 0.2f; // m/s, of what lies on the held thing with most of it beside: to climb over that would lift it ever higher
    private const float MostBehind = 0.25f, Caught = 0.12f, SlowestAside = 0.1f, RoundSpeed = 0.9f; // metres, and metres a second
    private const float Ahead = 0.3f; // a cosine: what lies farther aside than that is no obstacle
    private const float SecondsCaught = 0.3f;
    private const float InView = 40f, OutOfView = 80f, BesideBody = 90f, SpinOfHand = 250f, SpinOfLoadedHand = 100f; // degrees, and degrees a second
    private const float BelowEyes = 0.3f; // metres: there no side is out of view

    private readonly Collider[] inTheWay = new Collider[32];
    private readonly RayHit[] under = new RayHit[48];
    private float lastFree; // of what is held
    private bool isLeftBehind; // the active hand, by who has turned

    /// <summary>A hand that is on its way elsewhere is lifted, or it would sweep along what lies there.</summary>
    public float LiftOnTheWay => MathF.Min(player.View.Speed.Length * LiftPerPointer, MostLift);

    /// <summary>How far a place has to be raised so that nothing between here and there is touched, nor what is right below.</summary>
    public float RiseOnTheWay(DesktopHand hand, Vector3 position, float surface)
    {
        int steps = Math.Clamp((int)MathF.Ceiling(Vector3.Distance(hand.Position, position) / LongestStep), 1, 5);
        float rise = 0f;
        for (int i = hand.Held == null ? 1 : 0; i <= steps; i++)
        {
            var place = Vector3.Lerp(hand.Position, position, i / (float)steps);
            if (hand.Held != null) place.y = position.y;
            float here = RiseUnder(hand, place, surface, isThere: i == steps);
            if (i == 0) here = MathF.Min(here, hand.Position.y - position.y); // it doesn't lift what lies on top of it
            rise = MathF.Max(rise, here);
        }
        return rise;
    }

    /// <summary>How much higher than a surface anything is that the hand would touch in a place: with its fingers,
    /// or with what it holds. Furniture's low steps count on the way there.</summary>
    private float RiseUnder(DesktopHand hand, Vector3 position, float surface, bool isThere)
    {
        if (hand.Held == null) return RiseAt(position + (hand.Rotation * Vector3.Forward * FingersBeforeSurface / player.Scale), surface);

        var item = hand.Held.PhysicsItem;
        var extents = item.LocalBounds.extents;
        var up = item.Transform.ToLocalDirection(Vector3.Up);
        // A little slimmer than it is, so that it fits between things; and just as high.
        float margin = (1f - Slim) * ((MathF.Abs(up.x) * extents.x) + (MathF.Abs(up.y) * extents.y) + (MathF.Abs(up.z) * extents.z));
        var middle = player.Origin.ToWorldPoint(position + (hand.Rotation * hand.MiddleOfHeld));
        int count = Physics.SweepBox(middle + (Vector3.Up * MostClimb), extents * Slim, item.Transform.Rotation, Vector3.Down, MostClimb + margin, under, Touchable);
        float rise = 0f;
        for (int i = 0; i < count; i++)
        {
            float height = MostClimb + margin - under[i].Distance;
            if (height <= rise
                || player.IsHeld(under[i].Collider)
                || Slots.IsIn(player.Slots.Receiver, under[i].Collider.GetAbove<AttachItem>())
                || IsOnWall(under[i].Body)
                || Hangs(under[i].Body))
            {
                continue;
            }

            bool isLoose = under[i].Body is { IsKinematic: false } body && !body.TryGet(out LimitedIndirectGrabbableController _);
            if (isLoose ? !hand.Held.PhysicsItem.Carries(under[i].Body) : height < HighestStep && !isThere) rise = height;
        }
        return rise;
    }

    /// <summary>How much higher the held thing has to be to turn right round without touching anything loose.</summary>
    public float RiseToTurn(DesktopHand hand)
    {
        var item = hand.Held.PhysicsItem;
        var pivot = hand.Interaction.Transform.Position;
        float lowest = item.Middle.y - SizeOf(item, item.Transform.Rotation).y, rise = 0f;
        int count = Physics.OverlapSphere(pivot, Vector3.Distance(pivot, item.Middle) + item.LocalBounds.extents.Length, inTheWay, Touchable);
        for (int i = 0; i < count; i++)
        {
            float height = inTheWay[i].Bounds.Max.y - lowest;
            if (height > rise
                && height < MostClimb
                && IsLoose(inTheWay[i].Body)
                && !player.IsHeld(inTheWay[i])
                && !item.Carries(inTheWay[i].Body))
            {
                rise = height;
            }
        }
        return rise;
    }

    /// <summary>Over a button there nothing has to be lifted: that would lead right onto it.</summary>
    public static bool IsOnWall(Body body) =>
        body is not null
        && body.TryGet(out PushableButton button)
        && button.PushDirection.y > -MostlyUp;

    /// <summary>For an empty hand only loose things count, and not the one that it wants, nor what lies
    /// in that: from above the eggs it wouldn't reach their bowl. Nor what stands on a shelf above: under that
    /// the hand goes from the front.</summary>
    public float RiseAt(Vector3 place, float surface)
    {
        if (!player.FindSurface(place + (Vector3.Up * SmallItem), Vector3.Down, out var found)) return 0f;
        if (found.Body is not { IsKinematic: false } body || body == player.Reaching.Wanted) return 0f;
        if (player.Reaching.Wanted is { } wanted && wanted.TryGet(out PickupableItem item) && item.PhysicsItem.Carries(body)) return 0f;
        if (player.FindSurface(found.Point with { y = surface }, Vector3.Up, out var board, found.Point.y - surface) && board.Body is not { IsKinematic: false }) return 0f;

        return Math.Clamp(found.Point.y - surface, 0f, SmallItem);
    }

    /// <summary>However the hand was led in this frame, what it carries gets past all that stands around.</summary>
    /// <param name="before">Where the hand was in the last frame.</param>
    public void LeadPast(DesktopHand hand, Vector3 before, float seconds)
    {
        KeepClear(hand, before, seconds);
        LeadRound(hand, before, seconds);
        WaitFor(hand);
    }

    /// <summary>However fast the mouse is: what the hand carries stops before loose things, and climbs over them. Not while it
    /// is being used, or on its way to the mouth, nor a tool that is made to touch them, unless the hand only waits with it.</summary>
    private void KeepClear(DesktopHand hand, Vector3 before, float seconds)
    {
        if (hand.Held is not PickupableItem { PhysicsItem: { } item }
            || (hand == player.Hand
                && (player.Controls.use.IsDown
                    || (player.AtFace.Key.IsDown && !player.HidesHand)
                    || IsStick(item.LocalBounds.Size)
                    || hand.Held.Get<IWorksAtTip>() is not null)))
        {
            return;
        }

        var step = MathUtils.SetY(hand.Position - before, 0f);
        if (step.LengthSquared < 1e-8f) return;

        var origin = player.Origin;
        var way = origin.ToWorldDirection(step.Normalized);
        var middle = item.Middle + origin.ToWorldPoint(hand.Position) - hand.Interaction.Transform.Position;
        int count = Physics.OverlapBox(middle + (way * Clearance), item.LocalBounds.extents, item.Transform.Rotation, inTheWay, Touchable);
        float top = float.NegativeInfinity;
        for (int i = 0; i < count; i++)
        {
            if (!IsLoose(inTheWay[i].Body)
                || Hangs(inTheWay[i].Body)
                || inTheWay[i].Body == hand.Held.Rigidbody
                || player.IsHeld(inTheWay[i])
                || hand.Held.PhysicsItem.Carries(inTheWay[i].Body)
                || inTheWay[i].Body.Velocity.y > LeastLift
                || IsReceiving(inTheWay[i], item, middle))
            {
                continue;
            }

            var nearest = inTheWay[i].ClosestPoint(middle) - middle;
            if (player.PuttingDown.IsOverPlace && MathUtils.SetY(nearest, 0f).Length > NotBelow * HalfWidth(item)) continue; // there is room beside this one
            if (Vector3.Dot(nearest, way) > 0f
                || IsBeforeEnd(inTheWay[i], item, middle - origin.ToWorldDirection(step), nearest, way))
            {
                top = MathF.Max(top, inTheWay[i].Bounds.Max.y);
            }
        }
        if (float.IsNegativeInfinity(top)) return;

        float climb = top - middle.y + item.LocalBounds.extents.y > MostClimb ? 0f : player.Load.IsOn(hand.Held) ? LoadedClimbSpeed : ClimbSpeed;
        hand.Climb(before, MathF.Max(climb, (hand.Position.y - before.y) / seconds), seconds);
    }

    /// <summary>Behind the middle of what is held, yet ahead of an end of it, as a glass before a radio that is carried askew.</summary>
    private static bool IsBeforeEnd(Collider thing, PhysicsItem item, Vector3 middle, Vector3 nearest, Vector3 way)
    {
        var turn = item.Transform.Rotation;
        var end = middle + (turn * new Bounds(Vector3.Zero, item.LocalBounds.extents).ClosestPoint(turn.Inverse * nearest));
        var gap = thing.ClosestPoint(end) - end;
        return Vector3.Dot(gap, way) > Ahead * gap.Length;
    }

    /// <summary>What gets caught behind or under something fixed, on its way aside or up, comes round it:
    /// nearer to the player, or over it where that is what stands between them.</summary>
    private void LeadRound(DesktopHand hand, Vector3 before, float seconds)
    {
        if (hand.Held is not PickupableItem { PhysicsItem: { } item }) return;

        // Nothing held can have followed yet what the hand does in this frame; and a long one takes it far.
        var behind = HowFarBehind(hand, item) - (hand.Position - before);
        var step = player.Heading.Inverse * (hand.Position - before);
        if (Vector3.Dot(hand.Position - before, behind) < 0f) return; // it comes back to the thing by itself, as to a jug that it pressed onto the table
        if (behind.Length < Caught || MathF.Max(MathF.Abs(step.x), step.y) < SlowestAside * seconds) return;

        hand.Place(before + (WayRound(hand, item, behind) * (RoundSpeed * seconds)), hand.Rotation);
    }

    private Vector3 WayRound(DesktopHand hand, PhysicsItem item, Vector3 behind)
    {
        bool isBeyond = (player.Heading.Inverse * behind).z >= -Caught;
        if (isBeyond) return isLeftBehind ? MathUtils.SetY(player.Eyes - hand.Position, 0f).Normalized : player.Heading * Vector3.Back;
        if (FindRoof(item) is not { } roof) return Vector3.Up;
        if (behind.y > 0f) return Vector3.Down;

        // It has to come straight out first.
        return player.Origin.ToLocalDirection(MathUtils.SetY(item.Transform.Position - roof.Bounds.center, 0f).Normalized);
    }

    /// <summary>A mouse doesn't feel that something is stuck: the hand waits for it, or it would slip out.</summary>
    private void WaitFor(DesktopHand hand)
    {
        if (hand.Held is not PickupableItem { PhysicsItem: { } item }) return;

        var behind = HowFarBehind(hand, item);
        if (behind.Length > MostBehind) hand.Place(hand.Position - behind + Vector3.ClampLength(behind, MostBehind), hand.Rotation);
        if (behind.Length < Caught) lastFree = Time.RealNow;
        else if (Time.RealNow > lastFree + SecondsCaught && hand.Held.Rigidbody is { } body)
        {
            // Nobody sees on what it is caught.
            if (IsFreeAt(item, player.Origin.ToWorldDirection(behind)))
                PuttingDown.Lay(hand.Held, body.Position + player.Origin.ToWorldDirection(behind), body.Rotation);
            else if (IsOutOfView(item)) BringBack(hand, item);
        }
    }

    private bool IsOutOfView(PhysicsItem item) =>
        Vector3.Angle(player.HeadRotation * Vector3.Forward, player.MiddleOf(item) - player.Eyes) > OutOfView;

    /// <summary>Who has turned away from it finds it before them.</summary>
    private void BringBack(DesktopHand hand, PhysicsItem item)
    {
        var place = player.Eyes + (player.HeadRotation * hand.Rest);
        if (!IsFreeAt(item, player.Origin.ToWorldPoint(place + (hand.Rotation * hand.MiddleOfHeld)) - item.Middle)) return;

        // It may lie askew: first right into the hand.
        var (grip, palm) = (hand.Interaction, hand.Interaction.Transform);
        PuttingDown.Lay(hand.Held, palm.Position + (palm.Rotation * (grip.FindInGrip(Vector3.Zero) * player.Scale)), palm.Rotation * grip.TurnInGrip);
        hand.Jump(place, hand.Rotation);
    }

    /// <summary>A thing could be there: not inside anything fixed, which would fling it out, nor behind a lid or a board.</summary>
    public bool IsFreeAt(PhysicsItem item, Vector3 offset)
    {
        var seen = player.Origin.ToLocalPoint(item.Middle + offset) - player.Eyes;
        if (player.FindSurface(player.Eyes, seen.Normalized, out var before, seen.Length) && !IsLoose(before.Body)) return false;

        int count = Physics.OverlapBox(item.Middle + offset, item.LocalBounds.extents * Slim, item.Transform.Rotation, inTheWay, Touchable);
        for (int i = 0; i < count; i++)
            if (!IsLoose(inTheWay[i].Body) && !player.IsHeld(inTheWay[i])) return false;
        return true;
    }

    private Vector3 HowFarBehind(DesktopHand hand, PhysicsItem item) => IsBetweenScenes(item) ? Vector3.Zero
        : hand.Position + (hand.Rotation * hand.MiddleOfHeld) - player.Origin.ToLocalPoint(item.Middle);

    /// <summary>What can't be made anew over there, as a photo, stays where it was until the player has arrived: the hand doesn't wait for it.</summary>
    private static bool IsBetweenScenes(PhysicsItem item) => item.SceneObject.Scene.BuildIndex < 0 && MultiSceneController.Instance is { IsChangingScene: true };

    /// <summary>What keeps it from going up, as a can in the tray of its machine, or a claw below the rim of a scale's pan.</summary>
    private Collider FindRoof(PhysicsItem item)
    {
        var extents = item.LocalBounds.extents;
        int count = Physics.SweepBox(item.Middle, extents * Slim, item.Transform.Rotation, Vector3.Up, extents.Length + Clearance, under, Touchable);
        Collider roof = null;
        float nearest = float.PositiveInfinity;
        for (int i = 0; i < count; i++)
            if (under[i].Distance < nearest
                && !IsLoose(under[i].Body)
                && !player.IsHeld(under[i].Collider))
            {
                (roof, nearest) = (under[i].Collider, under[i].Distance);
            }
        return roof;
    }

    /// <summary>From behind, it stands in the way as anything does: the way to a camera's front doesn't lead through its back.</summary>
    private bool IsReceiving(Collider thing, PhysicsItem held, Vector3 middle) =>
        player.Slots.Receiver is var receiver
        && receiver != null
        && Vector3.Dot(middle - receiver.Transform.Position, receiver.Transform.Forward) > -HalfWidth(held)
        && thing.GetAbove<AttachItem>() is { } item
        && (item == receiver.AttachItem || Slots.IsIn(receiver, item));

    /// <summary>Whoever spins round takes along what they hold, instead of leaving it behind.</summary>
    public void TakeAlong(DesktopHand hand, float seconds)
    {
        // The busy hand may go as far to the side as the pointer.
        var middle = hand == player.Hand ? MathUtils.SetY(player.Pointing.Ray.direction, 0f) : player.Heading * Vector3.Forward;
        // A tool that is led from beside is where its tip is.
        var place = hand == player.Hand && hand.Held.Get<IWorksAtTip>() is { } tool ? player.Origin.ToLocalPoint(tool.Tip.origin) : hand.Position;
        var away = MathUtils.SetY(place - player.Eyes, 0f);
        float aside = Vector3.SignedAngle(middle, away, Vector3.Up), behind = MathF.Abs(aside) - (hand == player.Hand ? InView : BesideBody);
        float step = MathF.Min(behind, (behind > 0f && player.Load.IsOn(hand.Held) ? SpinOfLoadedHand : SpinOfHand) * seconds);
        // What is aimed from beside, as a rod, waits far from where it points.
        bool isLeft = behind > 0f && away.Length > BelowEyes && (hand != player.Hand || isLeftBehind || MathF.Abs(aside) > OutOfView);
        if (hand == player.Hand) isLeftBehind = isLeft && step < behind;
        if (isLeft) hand.Orbit(player.Eyes, Quaternion.AngleAxis(-MathF.Sign(aside) * step, Vector3.Up));
    }
}
