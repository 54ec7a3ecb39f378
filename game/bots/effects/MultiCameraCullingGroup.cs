/// <summary>One sphere, watched by all cameras.</summary>
public class MultiCameraCullingGroup(float radius)
{
    /// <summary>
    /// One for each registered camera, all with the same centre and radius.
    /// </summary>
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
        // Starts at the latest position, so a camera that comes late watches the right place.
        var sphere = new CullingSphere(camera, Position, radius);
        sphere.OnChanged += SphereChanged;
        cullingGroups.Add(sphere);
        // One more camera can only add to what is seen, so the others needn't be asked.
        IsVisible |= sphere.IsVisible;
    }

    public void UnregisterCullingWithCamera(Camera camera)
    {
        int place = cullingGroups.FindIndex(s => s.Camera == camera);
        if (place < 0) return;

        cullingGroups[place].Dispose();
        cullingGroups.RemoveAt(place);
        // The camera that left may have been the only one that saw the sphere.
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
        // One camera that sees it is enough. When one loses it, another may still see it, so all
        // are asked: with two watching, the first to lose it leaves this true.
        if (isVisible) IsVisible = true;
        else UpdateCachedIsVisibleBasedOnAllCameras();
    }

    public override string ToString() =>
        $"{{CullingGroup: isVisible={IsVisible}{string.Concat(cullingGroups.Select(static s => $"\n{s.Camera.Name}={s.IsVisible}"))}}}";
}
