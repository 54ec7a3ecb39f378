/*
 * Blends a bot's two arms between their remembered pose and two target transforms. Registered for
 * the late update while enabled, it moves "away" towards 1 while the class runs and back to 0
 * afterwards, and Place turns that into an eased share for both arms. The arms are looked up when
 * first needed, and again once their bones are gone.
 */
using QuillfenVR;

/// <summary>While a class runs, a host's hands hover where the class wants them, and the arms stretch after them.</summary>
public class YogaTeachersHands : Component, IManualLateUpdate
{
    private const float SecondsToLeave = 0.8f;

    [Authored] private YogaManager yoga;
    [Authored] private UniqueObjectData host;
    [Authored] private Transform left, right;

    private Arm leftArm, rightArm;
    private float away; // 1 is where the class wants them

    protected override void OnEnabled() => UpdateManager.RegisterManualLateUpdate(this);

    protected override void OnDisabled()
    {
        UpdateManager.UnRegisterManualLateUpdate(this);
        if (away == 0f || leftArm is not { IsThere: true }) return;

        // No easing here: no more updates come, so the arms go back at once.
        away = 0f;
        Place();
    }

    public void ManualLateUpdate()
    {
        if ((away == 0f && !yoga.IsClassRunning) || !FindArms()) return;

        // The full way takes 0.8 seconds. A class that stops halfway turns the arms back from
        // where they are.
        away = Maths.MoveTowards(away, yoga.IsClassRunning ? 1f : 0f, Time.Delta / SecondsToLeave);
        Place();
    }

    private void Place()
    {
        float share = Maths.SmoothStep(0f, 1f, away);
        leftArm.Reach(left, share);
        rightArm.Reach(right, share);
    }

    private bool FindArms()
    {
        // The left arm stands for both, as they are made together.
        if (leftArm is { IsThere: true }) return true;
        if (UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(host).Alive is not { } bot) return false;

        var bones = bot.AllBelow<Transform>(includeInactive: true);
        (leftArm, rightArm) = (new Arm(bones.First(static b => b.Name == "lefthand")), new Arm(bones.First(static b => b.Name == "righthand")));
        return true;
    }

    /// <summary>The bones above a hand, and how they hang.</summary>
    private sealed class Arm
    {
        private readonly Transform[] bones; // from the shoulder on
        private readonly Vector3[] places;
        private readonly Quaternion[] turns;

        public Arm(Transform hand)
        {
            bones = [hand.Parent.Parent, hand.Parent, hand];
            places = [.. bones.Select(static b => b.LocalPosition)];
            turns = [.. bones.Select(static b => b.LocalRotation)];
        }

        public bool IsThere => bones[0];

        public void Reach(Transform wanted, float share)
        {
            // Back to the remembered pose first, so that each blend starts there and not from the
            // result of the frame before.
            for (int i = 0; i < bones.Length; i++) bones[i].SetLocalPose(places[i], turns[i]);
            if (share == 0f) return;

            var (upper, fore, hand) = (bones[0], bones[1], bones[2]);
            var (place, turn) = (Vector3.Lerp(hand.Position, wanted.Position, share), Quaternion.Slerp(hand.Rotation, wanted.Rotation, share));
            var way = place - upper.Position;
            var along = Quaternion.LookRotation(way);
            // The elbow is where it gives.
            var wrist = place - (way.Normalized * Vector3.Distance(fore.Position, hand.Position));
            // The point called wrist is where the elbow belongs on a straight line from shoulder
            // to hand: with a forearm of 0.25 m and the hand 0.6 m away, 0.35 m from the shoulder.
            var elbow = Vector3.Lerp(fore.Position, wrist, share);
            var foreTurn = Quaternion.Slerp(fore.Rotation, along, share);
            // From the shoulder down, since moving a bone carries those below it along. The
            // targets were worked out before the first bone moves.
            upper.Rotation = Quaternion.Slerp(upper.Rotation, along, share);
            fore.SetPose(elbow, foreTurn);
            hand.SetPose(place, turn);
        }
    }
}
