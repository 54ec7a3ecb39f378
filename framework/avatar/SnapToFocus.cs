/*
 * Moves its object between a resting pose under its parent and a hand whose trigger is pressed or
 * touched while it holds nothing. OnFrame asks whether the present hand still calls, lets SetOut
 * pick another or none, then blends from the pose held at that moment to the goal. The goal is
 * worked out anew each frame, as hand and parent may move on the way.
 */
namespace QuillfenVR;

/// <summary>Comes to a hand that closes around nothing, and goes home when that opens.</summary>
public class SnapToFocus : Component
{
    private const TrackedController.ControllerButton Trigger = TrackedController.ControllerButton.Trigger;

    /// <summary>Seconds of the way.</summary>
    [Authored] private float lerpDuration = 0.1f;

    /// <summary>Metres that it stays above the middle of the hand.</summary>
    [Authored] private float heightOverHand;

    private HandController focus;
    private Vector3 homePosition, from;
    private Quaternion homeRotation, fromRotation;
    /// <summary>
    /// Share of the way covered, 0 to 1, before easing; with lerpDuration at 0.1, a frame of 0.02 s
    /// adds 0.2.
    /// </summary>
    private float way = 1f;

    protected override void OnCreated() => (homePosition, homeRotation) = (Transform.LocalPosition, Transform.LocalRotation);

    protected override void OnDisabled()
    {
        (focus, way) = (null, 1f);
        Transform.SetLocalPose(homePosition, homeRotation);
    }

    protected override void OnFrame()
    {
        // A hand that still calls keeps it, even when one earlier in Rig.Hands begins to call.
        if (focus is null || !Calls(focus)) SetOut(Rig.Hands.FirstOrDefault(Calls));
        if (focus is null && way >= 1f) return;

        way = MathF.Min(way + (Time.Delta / lerpDuration), 1f);
        var (place, turn) = focus is null
            ? (Transform.Parent.ToWorldPoint(homePosition), Transform.Parent.Rotation * homeRotation)
            : OnHand(focus.Transform.Position);
        float share = Easing.QuadInOut.Evaluate(way);
        Transform.SetPose(Vector3.Lerp(from, place, share), Quaternion.Slerp(fromRotation, turn, share));
    }

    private static bool Calls(HandController hand) =>
        (hand.TrackedController.GetButton(Trigger) || hand.TrackedController.GetButtonTouch(Trigger)) && !hand.InteractionHandController.IsGrabbableCurrInHand;

    private void SetOut(HandController next)
    {
        // Going home with no hand calling comes through here each frame; starting over each time
        // would keep it from arriving.
        if (next == focus) return;

        (focus, from, fromRotation, way) = (next, Transform.Position, Transform.Rotation, 0f);
    }

    /// <summary>There it looks at the player.</summary>
    private (Vector3 Place, Quaternion Turn) OnHand(Vector3 hand)
    {
        var place = hand + (Vector3.Up * heightOverHand);
        return (place, Quaternion.LookRotation(MathUtils.SetY(place - Rig.CameraTransform.Position, 0f)));
    }
}
