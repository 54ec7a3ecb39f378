namespace QuillfenVR;

/// <summary>Tells when cameras begin to see this object's renderer, and, a few frames late, when they have lost sight of it.</summary>
public class VisibilityEvents : Component, IManualUpdate
{
    // Set in the template. The delay keeps things at the edge of the view from flickering.
    [Authored] private bool delayEventForBecomingInvisible = true;
    [Authored] private int framesOfInvisibilityBeforeEvent = 3;

    private bool internalIsVisible;
    private int goalFrameForDelayedEvent;
    private bool isDelayedEventRunning;

    public event Action<VisibilityEvents> OnObjectBecameVisible = delegate { };
    public event Action<VisibilityEvents> OnObjectBecameInvisible = delegate { };

    public bool IsVisibleByAnyCamera { get; private set; }

    /// <summary>Whether a point lies about within a camera's view, give or take some degrees.</summary>
    public static bool IsRoughlyWithinCameraFOV(Vector3 worldPosition, Camera camera, float paddingAngle = 0f)
    {
        var seen = camera.Transform.ToLocalPoint(worldPosition);
        float halfAngle = camera.FieldOfView * 0.5f;
        if (Vector3.Angle(Vector3.Forward, new Vector3(0f, seen.y, seen.z).Normalized) > halfAngle + paddingAngle) return false;

        // Wider than the picture: about 44 degrees to each side for a square one, whatever its height.
        float widest = (MathF.Atan(halfAngle) * Maths.ToDegrees * camera.Aspect * 0.5f) + paddingAngle;
        return Vector3.Angle(Vector3.Forward, new Vector3(seen.x, 0f, seen.z).Normalized) <= widest;
    }

    public static bool IsRoughlyWithinCameraFOV(Transform thing, Camera camera, float paddingAngle = 0f) =>
        IsRoughlyWithinCameraFOV(thing.Position, camera, paddingAngle);

    public bool IsRoughlyWithinCameraFOV(Camera camera) => IsRoughlyWithinCameraFOV(Transform, camera);

    /// <summary>Decides once the object has been out of sight for long enough, or is seen again.</summary>
    public void ManualUpdate()
    {
        if (Time.PictureCount < goalFrameForDelayedEvent) return;

        EndDelay();
        Announce(internalIsVisible);
    }

    protected override void OnSeen()
    {
        internalIsVisible = true;
        if (!isDelayedEventRunning) Announce(true);
    }

    protected override void OnUnseen()
    {
        internalIsVisible = false;
        if (!delayEventForBecomingInvisible || !SceneObject.ActiveInHierarchy)
        {
            Announce(false);
            return;
        }
        goalFrameForDelayedEvent = Time.PictureCount + framesOfInvisibilityBeforeEvent;
        if (isDelayedEventRunning) return;

        isDelayedEventRunning = true;
        UpdateManager.RegisterManualUpdate(this);
    }

    protected override void OnDisabled()
    {
        if (!isDelayedEventRunning) return;

        EndDelay();
        Announce(false);
    }

    private void EndDelay()
    {
        isDelayedEventRunning = false;
        UpdateManager.UnRegisterManualUpdate(this);
    }

    private void Announce(bool isVisible)
    {
        if (IsVisibleByAnyCamera == isVisible) return;

        IsVisibleByAnyCamera = isVisible;
        (isVisible ? OnObjectBecameVisible : OnObjectBecameInvisible)(this);
    }
}
