namespace QuillfenVR;

// A tap of the key that turns a held thing shows its back at once. A camera keeps looking where it looks: the player steps before its lens.
public partial class DesktopPlayer
{
    private const float LongestTap = 0.25f, StillMouse = 0.04f; // seconds; halves of the picture's height
    private const float ArmsLength = 0.45f;

    private static readonly Quaternion HalfTurn = Quaternion.AngleAxis(180f, Vector3.Up);

    private float turnKeyDownAt, turnedByMouse;

    /// <summary>A camera, with its lens towards the player.</summary>
    private static bool IsSelfie(DesktopHand hand) => IsCamera(hand.Held) && (hand.Turn * Vector3.Forward).z < 0f;

    private static bool IsCamera(GrabbableItem held) => held != null && held.TryGet(out AutoOrientPickupable _) && held.GetBelow<Camera>(includeInactive: true) is not null;

    private void NoteTap(float push)
    {
        if (controls.turnItem.WentDown) (turnKeyDownAt, turnedByMouse) = (Time.RealNow, 0f);
        turnedByMouse += push;
        if (controls.turnItem.WentUp && Time.RealNow < turnKeyDownAt + LongestTap && turnedByMouse < StillMouse) TurnRound(Hand);
    }

    private void TurnRound(DesktopHand hand)
    {
        hand.Turn = (HalfTurn * hand.Turn).Normalized;
        if (!IsCamera(hand.Held)) return;

        yaw += 180f;
        hand.Jump(Eyes + (HalfTurn * (hand.Position - Eyes)), hand.Rotation);
    }
}
