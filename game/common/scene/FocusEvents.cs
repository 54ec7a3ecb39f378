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
            NoteLook(rig.HMDCamera.Transform, rig.Get<DesktopPlayer>() is { IsPlaying: true } guest ? guest.LineOfSight.direction : rig.HMDCamera.Transform.Forward);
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
    public void UpdateObjectFocusInformation(Transform objForwardTransform) => NoteLook(objForwardTransform, objForwardTransform.Forward);

    /// <param name="way">Who plays with a mouse looks where the pointer is.</param>
    private void NoteLook(Transform viewer, Vector3 way)
    {
        viewers.Add(viewer);
        if (Vector3.Angle(way, Transform.Position - viewer.Position) > maxAngleStillFocusing)
        {
            objectsAttemptingToFocus.Remove(viewer);
            objectsFocusing.Remove(viewer);
        }
        else if (objectsAttemptingToFocus.TryGetValue(viewer, out float seconds))
        {
            objectsAttemptingToFocus[viewer] = seconds += Time.Delta;
            if (seconds < timeUntilFocused) return;

            objectsAttemptingToFocus.Remove(viewer);
            objectsFocusing.Add(viewer);
        }
        else if (!objectsFocusing.Contains(viewer)) objectsAttemptingToFocus[viewer] = 0f;
    }
}
