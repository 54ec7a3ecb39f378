using QuillfenVR;

/// <summary>Tells whether any camera sees a sphere. On weak hardware, what nobody sees moves less often.</summary>
public class CustomCullingManager : SingletonBehaviour<CustomCullingManager>
{
    private readonly List<CustomCullingCamera> cameras = [];
    private readonly List<MultiCameraCullingGroup> groups = [];

    public MultiCameraCullingGroup CreateCullingGroup(float radius)
    {
        var group = new MultiCameraCullingGroup(radius);
        foreach (var camera in cameras) group.RegisterCullingWithCamera(camera.Camera);
        groups.Add(group);
        return group;
    }

    public void ReleaseCullingGroup(MultiCameraCullingGroup group)
    {
        groups.Remove(group);
        group.Cleanup();
    }

    public void RegisterCamera(CustomCullingCamera camera)
    {
        cameras.Add(camera);
        foreach (var group in groups) group.RegisterCullingWithCamera(camera.Camera);
    }

    public void UnregisterCamera(CustomCullingCamera camera)
    {
        cameras.Remove(camera);
        foreach (var group in groups) group.UnregisterCullingWithCamera(camera.Camera);
    }

    protected override void OnDestroyed()
    {
        foreach (var group in groups) group.Cleanup();
        groups.Clear();
        base.OnDestroyed();
    }
}

/// <summary>Makes a camera count for what is seen.</summary>
public class CustomCullingCamera : Component
{
    [Authored] private Camera cam;

    private bool registered;

    public Camera Camera => cam;

    protected override void OnEnabled() => RegisterIfNeeded();
    protected override void OnStarted() => RegisterIfNeeded();

    protected override void OnDisabled()
    {
        if (registered && CustomCullingManager.Instance) CustomCullingManager.Instance.UnregisterCamera(this);
        registered = false;
    }

    private void RegisterIfNeeded()
    {
        if (registered || !CustomCullingManager.Instance) return;

        registered = true;
        CustomCullingManager.Instance.RegisterCamera(this);
    }
}

/// <summary>One sphere, watched by all cameras.</summary>
public class MultiCameraCullingGroup(float radius)
{
    private readonly List<CullingSphere> cullingGroups = [];

    public bool IsVisible { get; private set; }
    public Vector3 Position { get; private set; }
    public float Radius => radius;

    public void SetWorldPosition(Vector3 position)
    {
        Position = position;
        foreach (var sphere in cullingGroups) sphere.Center = position;
    }

    public void RegisterCullingWithCamera(Camera camera)
    {
        var sphere = new CullingSphere(camera, Position, radius);
        sphere.OnChanged += SphereChanged;
        cullingGroups.Add(sphere);
        IsVisible |= sphere.IsVisible;
    }

    public void UnregisterCullingWithCamera(Camera camera)
    {
        int place = cullingGroups.FindIndex(s => s.Camera == camera);
        if (place < 0) return;

        cullingGroups[place].Dispose();
        cullingGroups.RemoveAt(place);
        UpdateCachedIsVisibleBasedOnAllCameras();
    }

    public void Cleanup()
    {
        foreach (var sphere in cullingGroups) sphere.Dispose();
        cullingGroups.Clear();
    }

    public void UpdateCachedIsVisibleBasedOnAllCameras() => IsVisible = cullingGroups.Exists(static s => s.IsVisible);

    private void SphereChanged(bool isVisible)
    {
        if (isVisible) IsVisible = true;
        else UpdateCachedIsVisibleBasedOnAllCameras();
    }

    public override string ToString() => $"{{CullingGroup: isVisible={IsVisible}{string.Concat(cullingGroups.Select(static s => $"\n{s.Camera.Name}={s.IsVisible}"))}}}";
}
