using QuillfenVR;

/// <summary>While a class runs, a host's hands leave the arms and hover where the class wants them.</summary>
public class YogaTeachersHands : Component, IManualLateUpdate
{
    private const float SecondsToLeave = 0.8f;

    [Authored] private YogaManager yoga;
    [Authored] private UniqueObjectData host;
    [Authored] private Transform left, right;

    private Transform leftHand, rightHand;
    private Vector3 leftInArm, rightInArm;
    private Quaternion leftTurn, rightTurn;
    private float away; // 1 is where the class wants them

    protected override void OnEnabled() => UpdateManager.RegisterManualLateUpdate(this);

    protected override void OnDisabled()
    {
        UpdateManager.UnRegisterManualLateUpdate(this);
        if (away == 0f || !leftHand) return;

        away = 0f;
        Place();
    }

    public void ManualLateUpdate()
    {
        if ((away == 0f && !yoga.IsClassRunning) || !FindHands()) return;

        away = Maths.MoveTowards(away, yoga.IsClassRunning ? 1f : 0f, Time.Delta / SecondsToLeave);
        Place();
    }

    private void Place()
    {
        float share = Maths.SmoothStep(0f, 1f, away);
        Place(leftHand, leftInArm, leftTurn, left, share);
        Place(rightHand, rightInArm, rightTurn, right, share);
    }

    private static void Place(Transform hand, Vector3 inArm, Quaternion turn, Transform wanted, float share) =>
        hand.SetPose(Vector3.Lerp(hand.Parent.ToWorldPoint(inArm), wanted.Position, share), Quaternion.Slerp(hand.Parent.Rotation * turn, wanted.Rotation, share));

    private bool FindHands()
    {
        if (leftHand) return true;
        if (UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(host) is not { } bot || !bot) return false;

        var bones = bot.AllBelow<Transform>(includeInactive: true);
        (leftHand, rightHand) = (bones.First(static b => b.Name == "lefthand"), bones.First(static b => b.Name == "righthand"));
        (leftInArm, leftTurn, rightInArm, rightTurn) = (leftHand.LocalPosition, leftHand.LocalRotation, rightHand.LocalPosition, rightHand.LocalRotation);
        return true;
    }
}
