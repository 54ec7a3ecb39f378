/*
 * Stores a head pose in world space and hand poses relative to the camera, and writes them to the
 * rig. The constructor reads the present poses; the hand methods then change only the stored ones,
 * which show once ApplyAll or ApplyHandsLocalOrientations runs. Camera methods move the camera at
 * once and copy its pose back into the stored head, since ApplyAll would otherwise undo the move.
 * Both hand lists follow the order of Rig.Hands, so one index serves all three.
 */
namespace QuillfenVR;

/// <summary>Moves the head's camera, and the hands as they hang on it, without a headset.</summary>
public class DebugHeadAndHands
{
    public const int AllHands = -1, FirstHand = 0, SecondHand = 1;

    public const string CameraPositionXPrefsKey = "QuillfenVR.Debug.CameraPositionX",
        CameraPositionYPrefsKey = "QuillfenVR.Debug.CameraPositionY",
        CameraPositionZPrefsKey = "QuillfenVR.Debug.CameraPositionZ";
    public const string CameraRotationXPrefsKey = "QuillfenVR.Debug.CameraRotationX",
        CameraRotationYPrefsKey = "QuillfenVR.Debug.CameraRotationY",
        CameraRotationZPrefsKey = "QuillfenVR.Debug.CameraRotationZ";
    public const string HandPositionXPrefsKey = "QuillfenVR.Debug.HandPositionX",
        HandPositionYPrefsKey = "QuillfenVR.Debug.HandPositionY",
        HandPositionZPrefsKey = "QuillfenVR.Debug.HandPositionZ";
    public const string HandRotationXPrefsKey = "QuillfenVR.Debug.HandRotationX",
        HandRotationYPrefsKey = "QuillfenVR.Debug.HandRotationY",
        HandRotationZPrefsKey = "QuillfenVR.Debug.HandRotationZ";

    /// <summary>
    /// Relative to the camera's parent, not to the world.
    /// </summary>
    private static readonly Vector3 CameraAtRest = new(0f, 1.5f, 0f);

    public DebugHeadAndHands() => RefreshLocalOrientations();

    public Vector3 HeadPosition { get; private set; }
    public Quaternion HeadRotation { get; private set; }

    /// <summary>Each hand's pose as seen from the camera.</summary>
    public List<Vector3> LocalHandPositions { get; } = [];
    public List<Quaternion> LocalHandRotations { get; } = [];

    private static Transform Camera => Rig.CameraTransform;

    /// <summary>
    /// Offsets are given for the right hand and mirrored for the left: 0.17 to the right becomes
    /// -0.17.
    /// </summary>
    private static Vector3 Sided(HandController hand, Vector3 right) =>
        hand.Handedness == Handedness.Left ? new Vector3(-right.x, right.y, right.z) : right;

    public void RefreshLocalOrientations()
    {
        (HeadPosition, HeadRotation) = (Camera.Position, Camera.Rotation);
        // Emptied first, so that entry i again belongs to Rig.Hands[i].
        LocalHandPositions.Clear();
        LocalHandRotations.Clear();
        foreach (var hand in Rig.Hands)
        {
            LocalHandPositions.Add(Camera.ToLocalPoint(hand.Transform.Position));
            // Takes the camera's rotation out; ApplyHandsLocalOrientations multiplies it back in,
            // so an unmoved hand keeps its rotation.
            LocalHandRotations.Add(Camera.Rotation.Inverse * hand.Transform.Rotation);
        }
    }

    public void ApplyAll()
    {
        // The camera goes first, because the hands are placed from its new pose.
        Camera.SetPose(HeadPosition, HeadRotation);
        ApplyHandsLocalOrientations();
    }

    public void ApplyHandsLocalOrientations() => PerformOnHands(AllHands, (i, hand) =>
    {
        hand.Transform.SetPose(Camera.ToWorldPoint(LocalHandPositions[i]), Camera.Rotation * LocalHandRotations[i]);
        // The pose has just been set afresh and the stored position excludes this shift, so it
        // doesn't add up from frame to frame.
        hand.Transform.Translate(Sided(hand, new Vector3(0.03f, 0.03f, 0.03f)));
    });

    /// <summary>Does something with one hand, or with all.</summary>
    public void PerformOnHands(int handIndex, Action<int, HandController> action)
    {
        // Without a storage instance nothing is done, and this covers the methods that only change
        // stored poses too.
        if (!QuillfenVRStorage.Instance) return;

        // Any number other than AllHands is used as an index, so it must fit Rig.Hands.
        if (handIndex != AllHands) action(handIndex, Rig.Hands[handIndex]);
        else for (int i = 0; i < Rig.Hands.Count; i++) action(i, Rig.Hands[i]);
    }

    /// <summary>
    /// Each hand flips its own state: with AllHands, one that grabs and one that doesn't swap
    /// roles. Hands without a debug controller are passed over.
    /// </summary>
    public void ToggleGrab(int handIndex) => PerformOnHands(handIndex, static (_, hand) =>
    {
        if (hand.GetDebugTrackedController() is { } controller) controller.isGrabbing = !controller.isGrabbing;
    });

    /// <summary>
    /// Sets the state rather than flipping it, so it can be called each frame with the key's state.
    /// </summary>
    public void SetTrackpadState(int handIndex, bool isDown) => PerformOnHands(handIndex, (_, hand) =>
    {
        if (hand.GetDebugTrackedController() is { } controller) controller.isTrackpadDown = isDown;
    });

    /// <summary>Nods by x and turns by y degrees; upside down, left stays left.</summary>
    public void RotateCamera(Vector3 angles)
    {
        // Read before the nod, which has no limit and can carry the head past the vertical.
        bool upsideDown = Camera.Up.y < 0f;
        Camera.Rotation = Quaternion.AngleAxis(angles.x, Camera.Right) * Camera.Rotation;
        // Turning about the world's up, not the camera's own, keeps a level horizon level even
        // while looking up or down.
        Camera.Rotation = Quaternion.AngleAxis(upsideDown ? -angles.y : angles.y, Vector3.Up) * Camera.Rotation;
        HeadRotation = Camera.Rotation;
    }

    public void MoveCameraLocally(Vector3 delta)
    {
        // Sideways and forward follow the gaze, so walking while looking down leads down; up and
        // down follow the world.
        Camera.Position += (Camera.Right * delta.x) + (Vector3.Up * delta.y) + (Camera.Forward * delta.z);
        HeadPosition = Camera.Position;
    }

    /// <summary>Takes effect when the poses are next applied.</summary>
    public void MoveHandsRelativeToCamera(Vector3 delta, int handIndex) => PerformOnHands(handIndex, (i, _) => LocalHandPositions[i] += delta);

    /// <summary>
    /// Multiplying from the left turns a hand about the camera's axes, not its own, and leaves its
    /// position alone.
    /// </summary>
    public void RotateHandsRelativeToCamera(Vector3 angles, int handIndex) =>
        PerformOnHands(handIndex, (i, _) => LocalHandRotations[i] = Quaternion.Euler(angles) * LocalHandRotations[i]);

    /// <summary>
    /// Replaces the stored pose without mirroring it, so AllHands gives both hands the same place.
    /// </summary>
    public void SetHandLocalOrientation(Vector3 position, Vector3 angles, int handIndex) => PerformOnHands(handIndex, (i, _) =>
    {
        LocalHandPositions[i] = position;
        LocalHandRotations[i] = Quaternion.Euler(angles);
    });

    public void ResetCameraOrientation()
    {
        // The pose is set relative to the parent but stored in world space, so it is read back:
        // with an unturned, unscaled parent at (2, 0, 0), HeadPosition becomes (2, 1.5, 0).
        Camera.SetLocalPose(CameraAtRest, Quaternion.Identity);
        (HeadPosition, HeadRotation) = (Camera.Position, Camera.Rotation);
    }

    public void ResetHandsOrientation()
    {
        PerformOnHands(AllHands, (i, hand) =>
        {
            LocalHandPositions[i] = Sided(hand, new Vector3(0.17f, -0.13f, 0.47f));
            LocalHandRotations[i] = Quaternion.Identity;
        });
        // Shows the resting poses at once, without waiting for the next ApplyAll.
        ApplyHandsLocalOrientations();
    }

    public void SaveCurrentCameraOrientation() { }
    public void SaveCurrentHandsOrientation() { }
    public void ClearSavedHeadAndHands() { }
}
