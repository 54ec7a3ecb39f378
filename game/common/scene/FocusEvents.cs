using QuillfenVR;

/// <summary>Knows when somebody has been looking at it for a while.</summary>
public class FocusEvents : Component
{
    [Authored] private float timeUntilFocused = 1.5f;

    /// <summary>Degrees between the look and the way here.</summary>
    [Authored] private float maxAngleStillFocusing = 15f;

    /// <summary>Whose looks count: the player's, and those through the photo camera.</summary>
    [Authored] private bool usePlayerCamera, useCameraTool;

    private readonly Dictionary<Transform, float> objectsAttemptingToFocus = [];
    private readonly List<Transform> objectsFocusing = [];

    public event Action<FocusEvents> OnFocusGained = delegate { };
    public event Action<FocusEvents> OnFocusLost = delegate { };

    public List<Transform> ObjectsFocusing => [.. objectsFocusing];
    public bool IsBeingFocused => objectsFocusing.Count > 0;

    protected override void OnDisabled()
    {
        objectsAttemptingToFocus.Clear();
        if (!IsBeingFocused) return;

        objectsFocusing.Clear();
        OnFocusLost(this);
    }

    protected override void OnFrame()
    {
        bool wasFocused = IsBeingFocused;
        if (usePlayerCamera && QuillfenVRStorage.Instance && QuillfenVRStorage.Instance.MasterHMDAndInputController is { } rig && rig)
            UpdateObjectFocusInformation(rig.HMDCamera.Transform);
        if (useCameraTool && CameraToolManager.Instance && CameraToolManager.Instance.ActiveCameraTool is { } tool && tool && tool.IsDeployed)
            UpdateObjectFocusInformation(tool.ExternalCamera.Transform);
        if (IsBeingFocused == wasFocused) return;

        if (wasFocused) OnFocusLost(this);
        else OnFocusGained(this);
    }

    /// <summary>Looks at one viewer. Whoever has other eyes than the player's calls this each frame.</summary>
    public void UpdateObjectFocusInformation(Transform objForwardTransform)
    {
        if (Vector3.Angle(objForwardTransform.Forward, Transform.Position - objForwardTransform.Position) > maxAngleStillFocusing)
        {
            objectsAttemptingToFocus.Remove(objForwardTransform);
            objectsFocusing.Remove(objForwardTransform);
        }
        else if (objectsAttemptingToFocus.TryGetValue(objForwardTransform, out float seconds))
        {
            objectsAttemptingToFocus[objForwardTransform] = seconds += Time.Delta;
            if (seconds < timeUntilFocused) return;

            objectsAttemptingToFocus.Remove(objForwardTransform);
            objectsFocusing.Add(objForwardTransform);
        }
        else if (!objectsFocusing.Contains(objForwardTransform)) objectsAttemptingToFocus[objForwardTransform] = 0f;
    }
}
