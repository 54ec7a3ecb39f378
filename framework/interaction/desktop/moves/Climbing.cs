using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>Hand over hand up a wall: whoever lets go of the button holds on until the other hand has the next hold.</summary>
internal sealed class Climbing(DesktopPlayer player)
{
    private const float LeastSlant = 0.1f, AtHold = 0.14f, OverEyes = 0.12f, FromShoulder = 1.4f; // metres; climbers look a little up

    /// <summary>In metres: from closer, the only hold that fits would often be outside the picture.</summary>
    private const float EyesToWall = 1.15f;

    /// <summary>A short way with the mouse brings a hold from overhead to the hip.</summary>
    private const float ByPointer = 1.8f, EyesToHip = 0.95f;

    private Quaternion rotationOnHold;
    private Vector3 handOnHold, seenAtGrab, wallBeforeEyes, leanBack;

    /// <summary>An empty hand passes other rocks on its way.</summary>
    public bool IsBetweenHolds =>
        player.Hand.Held == null
        && (HoldOf(player.OtherHand) is not null || (player.Hand.Guide.Wanted.Alive is { } item && item.Get<IHoldsOn>() is not null));

    public bool IsOnWall => HoldOf(player.Hand) is not null || HoldOf(player.OtherHand) is not null;

    public void HangOn()
    {
        if (player.Controls.grab.WentUp && HoldOf(player.Hand) is not null)
        {
            player.SwitchHands();
            player.OtherHand.StaysInPlace = true;
        }
        else if (HoldOf(player.Hand) is not null && HoldOf(player.OtherHand) is not null) player.OtherHand.LetGo();
    }

    private static IHoldsOn HoldOf(DesktopHand hand) => hand.Held.Alive is { } held ? held.Get<IHoldsOn>() : null;

    /// <summary>Whoever points at a hold means it: the hand closes around it, whatever else is near.</summary>
    public bool ReachFor(DesktopHand hand, in Aim aim, float seconds)
    {
        var (_, _, touches, hit) = aim;
        if (!touches || ItemAt(hit) is not { Enabled: true } item || item.Get<IHoldsOn>() is not { } hold) return false;

        var place = player.Origin.ToLocalPoint(item.Transform.Position);
        if (Vector3.Distance(player.Shoulder(hand) - player.Posture.Lean, place) > FromShoulder) return false;

        player.Posture.StandUpright();
        var rotation = Quaternion.LookRotation(Vector3.Up - player.Origin.ToLocalDirection(hold.Outwards), Vector3.Up);
        var there = place - (rotation * hand.GrabPoint);
        hand.Guide.IsSoft = true; // other rocks are no obstacles
        hand.Follow(there, rotation, seconds);
        if (player.Controls.grab.IsDown
            && item == player.Clicks.Item
            && Vector3.Distance(hand.Position, there) < AtHold)
        {
            hand.Interaction.GrabGrabbable(item);
        }
        return true;
    }

    public void Take(DesktopHand hand, in Aim aim)
    {
        if (HoldOf(hand) is not { } hold) return;

        var place = player.Origin.ToLocalPoint(hand.Held.Transform.Position);
        var outwards = player.Origin.ToLocalDirection(hold.Outwards);
        (handOnHold, rotationOnHold, seenAtGrab) = (hand.Position, hand.Rotation, place);
        seenAtGrab = SpotOnWall(aim, outwards);
        var toWall = Vector3.Project(place - player.HeadPosition, outwards);
        wallBeforeEyes = player.HeadPosition + toWall + (Vector3.Up * OverEyes);
        leanBack = toWall + (outwards * EyesToWall);
    }

    /// <summary>The hand goes up and down with the pointer, and nowhere else: a hold has its place on the wall.</summary>
    public bool Pull(DesktopHand hand, in Aim aim, float seconds)
    {
        if (HoldOf(hand) is not { } hold) return false;

        float pulled = SpotOnWall(aim, player.Origin.ToLocalDirection(hold.Outwards)).y - seenAtGrab.y;
        float height = MathF.Max(handOnHold.y + (pulled * ByPointer), MathF.Min(handOnHold.y, player.HeadPosition.y - EyesToHip));
        hand.Follow(MathUtils.SetY(handOnHold, height), rotationOnHold, seconds);
        return true;
    }

    /// <summary>Climbers see all holds within reach, and the pointer gets all over them.</summary>
    public void Watch()
    {
        if (!IsOnWall) return;

        player.View.Watched = wallBeforeEyes;
        player.Posture.LeanBy(leanBack);
    }

    private Vector3 SpotOnWall(in Aim aim, Vector3 outwards)
    {
        var (eye, way) = aim;
        float approach = MathF.Min(Vector3.Dot(way, outwards), -LeastSlant);
        return eye + (way * (Vector3.Dot(seenAtGrab - eye, outwards) / approach));
    }
}
