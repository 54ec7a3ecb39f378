using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>Who dances or copies a teacher uses both hands at once. The mouse leads one of them, and the other
/// is its mirror image until the keys that otherwise walk lead it elsewhere.</summary>
internal sealed class Posing(DesktopPlayer player)
{
    // metres from the eyes
    private const float PoseAhead = 0.5f, Overhead = 0.3f, AtKnees = -0.36f, OutToSide = 0.34f,
        FarOut = 0.46f, OverMiddle = -0.06f, AcrossBody = -0.3f, PastOther = 0.09f;
    /// <summary>Metres from the middle: nearer, one hand passes before the other.</summary>
    public const float LeastApart = 0.16f;

    private const float ApartAtFirst = 0.5f; // of half the picture
    private const float PalmUp = -75f, PushOfKey = 0.4f;
    private const float KeyedHand = 2.8f; // metres a second: a key has no speed of its own

    private static readonly Vector2 PosePerPointer = new(0.52f, 0.62f);

    private Transform posesFor;

    public bool IsPosing => posesFor is not null && posesFor && !player.Travelling.IsChoosing && !player.StandsStill;

    public void PoseFor(Transform judge)
    {
        if (posesFor is null && judge is null) return;

        // What the hands hold stays there until the next click.
        if (judge is null)
            foreach (var hand in player.Hands) Keep(hand);
        if (posesFor is null && judge is not null) player.Pointing.Jump(new(ApartAtFirst * player.Hand.SideSign, 0f));
        posesFor = judge;
        player.Pairs.PutDown();
    }

    /// <summary>False for hands that are free to do other things.</summary>
    public bool Lead(float seconds)
    {
        if (!IsPosing) return false;

        player.Posture.StandUpright();
        player.LookAt(posesFor.Position);
        Strike(player.Hand, PoseOfMouse, seconds);
        Strike(player.OtherHand, FindPoseOfKeys() ?? PoseOfMouse, seconds, KeyedHand);
        return true;
    }

    /// <summary>Out to the hand's own side, and up.</summary>
    public void Strike(DesktopHand hand, Vector2 pose, float seconds, float mostSpeed = float.PositiveInfinity)
    {
        (hand.Guide.Wanted, hand.Guide.Offer, hand.Guide.IsSoft) = (null, null, true);
        Keep(hand);
        float ahead = PoseAhead + (pose.x < LeastApart ? PastOther * hand.SideSign : 0f);
        bool isAimed = hand.Held != null && IsAimed(hand.Held);
        var place = player.Eyes + (player.Heading * new Vector3(pose.x * hand.SideSign, pose.y, ahead));
        hand.Follow(place, isAimed ? player.Heading : player.Heading * Quaternion.Euler(PalmUp, 0f, 0f), seconds, mostSpeed);
    }

    private static void Keep(DesktopHand hand)
    {
        if (hand.Held != null) hand.HoldOn("it keeps this while it strikes poses, and until its next click");
        else hand.LetGo();
    }

    public Vector2 PoseOfMouse => new(player.View.Pointer.x * PosePerPointer.x * player.Hand.SideSign, player.View.Pointer.y * PosePerPointer.y);

    public Vector2? FindPoseOfKeys()
    {
        float outwards = player.Walking.Steps.x * player.OtherHand.SideSign;
        bool isHigh = player.Walking.Steps.y > PushOfKey, isLow = player.Walking.Steps.y < -PushOfKey, isOut = outwards > PushOfKey, isIn = outwards < -PushOfKey;
        if (!isHigh && !isLow && !isOut && !isIn) return null;

        float height = isHigh ? Overhead : isLow ? AtKnees : 0f;
        return new(isOut ? FarOut : !isIn ? OutToSide : height == 0f ? AcrossBody : OverMiddle, height);
    }
}
