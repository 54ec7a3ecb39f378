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

    /// <summary>Who has looked since the last frame. Whoever no longer does, such as a camera that was put away, has lost interest.</summary>
    private readonly List<Transform> viewers = [];

    /// <summary>What others have been told.</summary>
    private bool wasFocused;

    public event Action<FocusEvents> OnFocusGained = delegate { };
    public event Action<FocusEvents> OnFocusLost = delegate { };

    public List<Transform> ObjectsFocusing => [.. objectsFocusing];
    public bool IsBeingFocused => objectsFocusing.Count > 0;

    protected override void OnDisabled()
    {
        objectsAttemptingToFocus.Clear();
        objectsFocusing.Clear();
        viewers.Clear();
        if (!wasFocused) return;

        wasFocused = false;
        OnFocusLost(this);
    }

    protected override void OnFrame()
    {
        if (usePlayerCamera && Rig.Alive is { } rig)
            UpdateObjectFocusInformation(rig.HMDCamera.Transform);
        if (useCameraTool && CameraToolManager.Instance?.ActiveCameraTool.Alive is { } tool && tool.IsDeployed)
            UpdateObjectFocusInformation(tool.ExternalCamera.Transform);
        ForgetWhoIsGone();
        if (IsBeingFocused == wasFocused) return;

        wasFocused = IsBeingFocused;
        if (wasFocused) OnFocusGained(this);
        else OnFocusLost(this);
    }

    private void ForgetWhoIsGone()
    {
        for (int i = objectsFocusing.Count - 1; i >= 0; i--)
            if (!viewers.Contains(objectsFocusing[i])) objectsFocusing.RemoveAt(i);
        foreach (var viewer in objectsAttemptingToFocus.Keys)
            if (!viewers.Contains(viewer)) objectsAttemptingToFocus.Remove(viewer);
        viewers.Clear();
    }

    /// <summary>Looks at one viewer. Whoever has other eyes than the player's calls this each frame.</summary>
    public void UpdateObjectFocusInformation(Transform objForwardTransform)
    {
        viewers.Add(objForwardTransform);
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
