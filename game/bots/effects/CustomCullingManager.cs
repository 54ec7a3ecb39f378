/*
 * Joins each registered camera with each culling group, whichever comes first: a new group gets
 * the cameras there are, and a new camera goes to the groups there are. Whoever creates a group
 * gives it back through ReleaseCullingGroup; those left over are cleaned up when the manager is
 * destroyed.
 */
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
        // Doesn't look for duplicates; CustomCullingCamera keeps a flag against them.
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
