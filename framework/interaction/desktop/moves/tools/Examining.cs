using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>What looks closely comes before the thing that is pointed at, from above, and passes over its neighbours.</summary>
internal sealed class Examining(DesktopPlayer player)
{
    private const float LeastSlope = -0.6f; // of its look, or its handle would be among what lies there
    private const float BeforeSurface = 0.03f, MostOverOthers = 0.12f, RightThere = 0.02f; // metres

    public bool Lead(DesktopHand hand, in Aim aim, Quaternion turn, float seconds)
    {
        if (hand.Held.Get<IExamines>() is not { } device || !aim.Touches || player.StandsStill || !IsThing(aim.Hit)) return false;

        var place = aim.Hit.Point;
        if (!player.Posture.CanReach(player.Shoulder(hand), place)) return false;

        player.Posture.LeanTowards(player.Shoulder(hand), place, aim.Way);
        var look = (MathUtils.SetY(aim.Way, 0f).Normalized + (Vector3.Up * MathF.Min(LeastSlope, aim.Way.y))).Normalized;
        var rotation = player.TurnOf(hand, look);
        var sight = hand.Interaction.FindInGrip(hand.Held.Transform.ToLocalPoint(device.Sight.Position));
        place -= look * BeforeSurface;
        float aside = MathUtils.SetY(place - hand.Position - (hand.Rotation * sight), 0f).Length - RightThere;
        place.y += Math.Clamp(aside, 0f, MostOverOthers);
        hand.Follow(place - (rotation * sight), rotation, seconds, CalmHand);
        return true;
    }
}
