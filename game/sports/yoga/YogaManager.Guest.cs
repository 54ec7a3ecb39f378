using QuillfenVR;
using QuillfenVR.Teleportation;

// How the guest does: whose hands hurry is hurt, and whose hands are where the teacher's are scores.
public partial class YogaManager
{
    private const float MostUnderPenalty = 0.75f; // of a pose's score
    private const float Away = 60f, MostSecondsAway = 2.5f; // degrees from the teacher
    private const float LeastMove = 0.1f; // metres from where a hand was between two poses
    private const float FramesPerSecond = 90f;
    private const float YOGA_HAPTIC_PULSE = 500f, YOGA_HAPTIC_TIME = 0.02f; // microseconds; seconds

    /// <summary>Metres that a hand may go in a 90th of a second while the teacher moves to a pose.</summary>
    [Authored] private float maxPlayerHandSpeed = 0.2f;
    [Authored] private CommonGestures gestures;

    private readonly HapticInfoObject hapticInfoObject = new(YOGA_HAPTIC_PULSE, YOGA_HAPTIC_TIME);
    private readonly List<(StowableItem Item, StowBehaviour Behaviour)> playerWeights = [];
    private readonly Vector3[] handsAtFirst = new Vector3[2], handsBefore = new Vector3[2];
    private bool isUnderPenalty, hasFiredEvent;
    private float secondsAway;
    private int handsSeenAt; // in which frame

    private static bool IsInPose(YogaPose pose)
    {
        foreach (var hand in Rig.Hands)
            if (!(hand.Handedness == Handedness.Right ? pose.RightHand : pose.LeftHand).Holds(Rig.CameraTransform.ToLocalPoint(hand.Transform.Position)))
                return false;
        return true;
    }

    private void NoteHands()
    {
        hasFiredEvent = false;
        handsSeenAt = Time.FrameCount;
        for (int i = 0; i < handsBefore.Length; i++) handsAtFirst[i] = handsBefore[i] = Rig.Hands[i].Transform.LocalPosition;
    }

    private bool HaveHandsMoved =>
        Vector3.Distance(handsAtFirst[0], Rig.Hands[0].Transform.LocalPosition) > LeastMove
        || Vector3.Distance(handsAtFirst[1], Rig.Hands[1].Transform.LocalPosition) > LeastMove;

    /// <summary>Who turns or leaves takes the hands along, and who was at the options brings them back; that hurts nobody.</summary>
    private void CheckHandSpeed()
    {
        float most = maxPlayerHandSpeed * FramesPerSecond * Time.Delta;
        bool counts = most > 0f && !TeleportManager.Instance.IsTeleporting && Time.FrameCount <= handsSeenAt + 1;
        handsSeenAt = Time.FrameCount;
        for (int i = 0; i < handsBefore.Length; i++)
        {
            var place = Rig.Hands[i].Transform.LocalPosition;
            if (counts && Vector3.Distance(handsBefore[i], place) > most) Hurt(Rig.Hands[i].InteractionHandController.HapticsController);
            handsBefore[i] = place;
        }
    }

    /// <summary>Who looks elsewhere is called back, once each time.</summary>
    private void CheckEyes()
    {
        bool wasHere = secondsAway < MostSecondsAway;
        secondsAway = MathF.Abs(gestures.GetPlayerEulersToDJ().y) > Away ? secondsAway + Time.Delta : 0f;
        if (wasHere && secondsAway >= MostSecondsAway) Report(WorldEvents.INTERRUPTED);
    }

    private void Hurt(HapticsController hand)
    {
        hand.Play(hapticInfoObject);
        if (hasFiredEvent) return;

        hasFiredEvent = isUnderPenalty = true;
        Report(WorldEvents.HURT);
    }

    /// <summary>Nobody puts weights away over the shoulder by stretching.</summary>
    private void KeepWeights()
    {
        foreach (var hand in Rig.Hands)
            if (hand.InteractionHandController.CurrGrabbedItem.Alive is { } held && held.WorldItem.GetPropertyItem<StowableItem>() is { } item)
            {
                playerWeights.Add((item, item.Behaviour));
                item.SetStowBehaviour(StowBehaviour.Unstowable);
            }
    }

    private void GiveBackWeights()
    {
        foreach (var (item, behaviour) in playerWeights)
            if (item) item.SetStowBehaviour(behaviour);
        playerWeights.Clear();
    }
}
