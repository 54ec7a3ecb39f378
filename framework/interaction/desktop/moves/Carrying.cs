using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>What the hand holds goes along with the pointer, unless there is something else to do with it.</summary>
internal sealed class Carrying(DesktopPlayer player)
{
    private const float WayOff = 0.15f, DrawnOnPurpose = 2f; // metres; degrees, however slowly
    private const float TipUp = 0.12f, LowestRod = 35f; // for each metre of a rod; degrees
    private const float SteppedAway = 0.1f; // metres

    private Vector3? offHolder; // where the hand goes to take a thing straight off what holds it
    private Vector2 takenFrom; // where the player stood

    /// <summary>Who leads the hand, away from the face: the first that has something to do. On
    /// the way to where the thing is put down, only some have.</summary>
    private Move[] Moves => field ??=
    [
        new(Shoots),
        new(player.Steering.Lead),
        new(TakesOff, AlsoPuttingDown: true),
        new(Shelters),
        new(player.Instruments.HoldForStrumming),
        new(player.Punching.Lead),
        new(player.Tips.Lead),
        new(player.Examining.Lead),
        new(AimsStick),
        new(player.Placing.Lead, AlsoPuttingDown: true),
    ];

    private delegate bool Leader(DesktopHand hand, in Aim aim, Quaternion turn, float seconds);

    private readonly record struct Move(Leader Lead, bool AlsoPuttingDown = false);

    /// <summary>It has to come off its stand first.</summary>
    public bool IsOnHolder => offHolder is not null;

    public void Begin() => (offHolder, takenFrom) = (null, player.Walking.Feet);

    public void Lead(DesktopHand hand, in Aim aim, float seconds)
    {
        bool isHeld = player.PuttingDown.Goal is null;
        var turn = FindTurn(hand, aim);
        if (player.Wearing.PutsOn(hand)
            || player.PuttingDown.LeadToRest(hand, seconds)
            || (isHeld && player.Pouring.Lead(hand, aim, turn, seconds)))
        {
            return;
        }

        if (player.AtFace.Key.WentDown) player.AtFace.Begin();
        if (player.AtFace.Key.IsDown && TakesOff(hand, aim, turn, seconds)) return;
        if (player.AtFace.Lead(hand, aim, turn, seconds)) return;

        if (isHeld) player.Placing.Expect(hand, aim, turn);
        foreach (var (lead, alsoPuttingDown) in Moves)
            if ((isHeld || alsoPuttingDown) && lead(hand, aim, turn, seconds)) return;
    }

    /// <summary>The hand turns with the pointer, but puts a thing down upright, and into its slot with the right end first.</summary>
    private Quaternion FindTurn(DesktopHand hand, in Aim aim)
    {
        if (player.Slots.Receiver is { } slot && IsStickAsTool(hand.Held) && player.Slots.FindWayIn(hand, slot) is var (end, way))
        {
            var turn = player.TurnOf(hand, aim.Way);
            return Quaternion.FromTo(turn * end, way) * turn;
        }
        bool isPutDown = player.PuttingDown.Goal is not null && player.Slots.Receiver == null;
        if (isPutDown) return player.Room.Turn * hand.Interaction.TurnInGrip.Inverse;

        var turned = player.TurnOf(hand, ITakesPhotos.IsCamera(hand.Held) && !hand.IsSelfie ? player.Turning.FromLens(hand.Held) : aim.Way);
        return player.Slots.TurnToFit(hand, turned);
    }

    /// <summary>What sits on another thing, as a hat on its stand, first goes straight off it,
    /// whichever way the mouse is moved, or the player walks. False once that is done.</summary>
    private bool TakesOff(DesktopHand hand, in Aim aim, Quaternion turn, float seconds)
    {
        if (hand.Held.WorldItem.GetPropertyItem<AttachItem>() is { HasParent: true } item)
        {
            if (player.Knocking.Lead(hand, seconds)) return true;

            if (player.View.Speed.Length < MovedOnPurpose
                && Vector3.Angle(player.Sight(player.View.Pointer), hand.WayWhenUsed) < DrawnOnPurpose
                && Vector2.Distance(player.Walking.Feet, takenFrom) < SteppedAway
                && !player.AtFace.Key.IsDown
                && !player.Controls.turnItem.IsDown
                && !(hand.KeepsHold && item.IsTakenByClick)
                && offHolder is null) return true;

            offHolder = hand.Position + (player.Origin.ToLocalDirection(item.ParentPoint.Transform.Forward) * WayOff);
            turn = hand.Rotation; // it can't turn in there: the hand would slip off
        }
        if (offHolder is not { } goal || Vector3.Distance(hand.Position, goal) < 0.02f)
        {
            offHolder = null;
            return false;
        }
        hand.Follow(goal, turn, seconds, 2f * CalmHand);
        return true;
    }

    /// <summary>Held out, a slingshot is off its peg: who lets go then doesn't mean the way there.</summary>
    private bool Shoots(DesktopHand hand, in Aim aim, Quaternion turn, float seconds)
    {
        if (!player.Shooting.Lead(hand, aim, turn, seconds)) return false;

        offHolder = null;
        return true;
    }

    private bool Shelters(DesktopHand hand, in Aim aim, Quaternion turn, float seconds) =>
        !player.Placing.IsUnderWay && player.Sheltering.Lead(hand, aim, turn, seconds);

    /// <summary>What is long and held its own way, as a rod. Before the open backpack, a brush is a thing like any other.</summary>
    private bool AimsStick(DesktopHand hand, in Aim aim, Quaternion turn, float seconds)
    {
        if (!IsStickAsTool(hand.Held)) return false;
        if (player.StandsStill && hand.Held.Get<IWorksAtTip>() is not null) return false;

        AimFromBelow(hand, aim.Touches ? aim.Hit.Point : aim.Eye + (aim.Way * FarthestSight), seconds);
        return true;
    }

    private static bool IsStickAsTool(GrabbableItem held) => IsAimed(held) && IsStick(held.PhysicsItem.LocalBounds.Size);

    /// <summary>A rod or a tool that is worn points to where the pointer is, from beside: along the line of sight the fist would hide it.
    /// Whoever looks down at their feet still holds a rod before them, or the arm would come from there.</summary>
    public void AimFromBelow(DesktopHand hand, Vector3 target, float seconds)
    {
        player.Posture.LeanTowards(player.Shoulder(hand), null);
        bool isRod = hand.Held != null && hand.Held.Get<ICastsFar>() is not null;
        var view = isRod ? Quaternion.Euler(MathF.Min(player.View.Pitch, LowestRod), player.View.Yaw, 0f) : player.HeadRotation;
        var place = player.Eyes + (view * new Vector3(0.2f * hand.SideSign, -0.24f, 0.45f));
        if (isRod && player.View.Pitch > LowestRod)
            target = player.Eyes + (view * player.HeadRotation.Inverse * player.Sight(player.View.Pointer) * FarthestSight);
        var way = (target - place).Normalized;
        player.Pointing.NeedDot();
        if (isRod) way.y = MathF.Max(way.y, TipUp);
        if (IWorksAtTip.IsBrush(hand.Held)) place = hand.PastThings(place); // it comes from the paint, and more lies beside that
        hand.Follow(place, Quaternion.LookRotation(way, Vector3.Up) * hand.Turn, seconds);
    }
}
