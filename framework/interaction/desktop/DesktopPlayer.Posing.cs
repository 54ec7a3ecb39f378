namespace QuillfenVR;

// Who dances or copies a teacher uses both hands at once. The mouse leads one of them, and the other is its mirror image until the keys that otherwise walk lead it elsewhere.
public partial class DesktopPlayer
{
    private const float PoseAhead = 0.5f, Overhead = 0.3f, AtKnees = -0.36f, OutToSide = 0.34f, FarOut = 0.46f, OverMiddle = -0.06f, AcrossBody = -0.3f, PastOther = 0.09f; // metres from the eyes
    private const float ApartAtFirst = 0.5f; // of half the picture
    private const float PalmUp = -75f, PushOfKey = 0.4f;
    private const float KeyedHand = 2.8f; // metres a second: a key has no speed of its own

    private static readonly Vector2 PosePerPointer = new(0.52f, 0.62f);

    private Transform posesFor;

    /// <summary>From now on the hands strike poses for whoever judges them, whom the player looks at. Null ends it.</summary>
    public static void StrikePoses(Transform judge)
    {
        if (QuillfenVRStorage.Instance && QuillfenVRStorage.Instance.MasterHMDAndInputController is { } rig && rig && rig.TryGet(out DesktopPlayer player)) player.PoseFor(judge);
    }

    private bool IsPosing => posesFor is not null && posesFor && !controls.teleport.IsDown && !StandsStill;

    private void PoseFor(Transform judge)
    {
        // What the hands hold stays there until the next click.
        if (posesFor is not null && judge is null)
            foreach (var hand in hands) hand.KeepsHold = hand.Held != null;
        if (posesFor is null && judge is not null) pointer = new(ApartAtFirst * Hand.SideSign, 0f);
        (posesFor, areBothClosed) = (judge, false);
        Array.Clear(pair);
    }

    /// <summary>False for hands that are free to do other things.</summary>
    private bool StrikePose(float seconds)
    {
        if (!IsPosing) return false;

        wantedLean = Vector3.Zero;
        LookAt(posesFor.Position);
        Strike(Hand, PoseOfMouse, seconds);
        Strike(OtherHand, FindPoseOfKeys() ?? PoseOfMouse, seconds, KeyedHand);
        return true;
    }

    /// <summary>Out to the hand's own side, and up.</summary>
    private void Strike(DesktopHand hand, Vector2 pose, float seconds, float mostSpeed = float.PositiveInfinity)
    {
        (hand.Guide.Wanted, hand.Guide.Offer, hand.Guide.IsSoft, hand.KeepsHold) = (null, null, true, hand.Held != null);
        float ahead = PoseAhead + (pose.x < LeastApart ? PastOther * hand.SideSign : 0f);
        hand.Follow(Eyes + (Heading * new Vector3(pose.x * hand.SideSign, pose.y, ahead)), hand.Held != null && hand.Held.TryGet(out AutoOrientPickupable _) ? Heading : Heading * Quaternion.Euler(PalmUp, 0f, 0f), seconds, mostSpeed);
    }

    private Vector2 PoseOfMouse => new(pointer.x * PosePerPointer.x * Hand.SideSign, pointer.y * PosePerPointer.y);

    private Vector2? FindPoseOfKeys()
    {
        float outwards = Steps.x * OtherHand.SideSign;
        bool isHigh = Steps.y > PushOfKey, isLow = Steps.y < -PushOfKey, isOut = outwards > PushOfKey, isIn = outwards < -PushOfKey;
        if (!isHigh && !isLow && !isOut && !isIn) return null;

        float height = isHigh ? Overhead : isLow ? AtKnees : 0f;
        return new(isOut ? FarOut : !isIn ? OutToSide : height == 0f ? AcrossBody : OverMiddle, height);
    }
}
