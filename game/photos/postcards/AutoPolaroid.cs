using QuillfenVR;

/// <summary>Whoever frames a view with thumbs and fingers gets a frame between their hands.</summary>
public class AutoPolaroid : Component
{
    // How far the hands point along the view, how far one stands on its head, and from when on they no longer frame anything.
    private const float AlongView = 0.6f, Opposite = -0.75f, Crossed = 0.2f;
    private const float AboveHand = 0.09f;

    /// <summary>Metres below the eyes: hands that hang lower frame nothing, whatever one looks at.</summary>
    private const float LowestHand = 0.3f;

    [Authored] private PolaroidFrame frame;

    /// <summary>What the hands lack for a frame, or have done well.</summary>
    [Authored] private Text oneHandFeedback, otherHandFeedback;

    private bool triggeringCamera;

    private static Transform OneHand => Rig.Hands[0].Transform;
    private static Transform OtherHand => Rig.Hands[1].Transform;

    protected override void OnFrame()
    {
        bool isAlongView = ShouldTrigger(Rig.CameraTransform.Forward);
        bool isTurnedOver = Vector3.Dot(OneHand.Up, OtherHand.Up) < Opposite;
        ToggleFrame(isAlongView && isTurnedOver);
        bool isTrying = isAlongView && Rig.Hands.TrueForAll(IsFree);
        Say(oneHandFeedback, OneHand, isTrying && !isTurnedOver ? "Turn me over" : "");
        Say(otherHandFeedback, OtherHand, !isTrying ? "" : isTurnedOver ? "What a view!" : "or me");
    }

    private static bool IsFree(HandController hand) =>
        !hand.InteractionHandController.IsGrabbableCurrInHand && Rig.CameraTransform.Position.y - hand.Transform.Position.y < LowestHand;

    /// <summary>Whether both hands lie along the view, thumbs and fingers around it.</summary>
    public bool ShouldTrigger(Vector3 look)
    {
        var (one, other) = (OneHand.Right, OtherHand.Right);
        if (triggeringCamera) return MathF.Abs(Vector3.Dot(one, other)) >= Crossed;

        float along = Vector3.Dot(look, one);
        return MathF.Abs(along) > AlongView && Vector3.Dot(look, other) * MathF.Sign(along) > AlongView;
    }

    public void ToggleFrame(bool isOn)
    {
        if (isOn == triggeringCamera) return;

        triggeringCamera = isOn;
        if (isOn) frame.Follow(OneHand, OtherHand, Rig.CameraTransform);
        frame.SceneObject.SetActive(isOn);
    }

    private static void Say(Text feedback, Transform hand, string words)
    {
        feedback.SceneObject.SetActive(words.Length > 0);
        if (words.Length == 0) return;

        feedback.Value = words;
        feedback.Transform.SetPose(hand.Position + (Vector3.Up * AboveHand), Quaternion.LookRotation(hand.Position - Rig.CameraTransform.Position, Vector3.Up));
    }
}
