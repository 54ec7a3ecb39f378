/*
 * Maps each zone's data to a list of its views and holds the one drone that counts as active.
 * Views enter themselves here when they are created and leave when they are destroyed. A view's
 * index is its place in the list, so when one leaves, those after it move down by one.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Knows the drone that is on, and from where one sees a player best in each zone.</summary>
public partial class SpectatorDroneEnvironment : SingletonBehaviour<SpectatorDroneEnvironment>
{
    private readonly Dictionary<TeleportZoneData, List<SpectatorDroneView>> viewsByZoneData = [];

    public SpectatorDroneController ActiveDrone { get; private set; }

    public void _RegisterDrone(SpectatorDroneController drone)
    {
        // The first drone keeps the place; another is passed over until that one has unregistered.
        if (ActiveDrone == null) ActiveDrone = drone;
    }

    public void _UnregisterDrone(SpectatorDroneController drone)
    {
        if (ActiveDrone == drone) ActiveDrone = null;
    }

    // ---- views ----
    public void _RegisterView(SpectatorDroneView view)
    {
        if (!viewsByZoneData.TryGetValue(view.TeleportZoneData, out var views)) viewsByZoneData[view.TeleportZoneData] = views = [];
        if (views.Contains(view)) return;

        // The number is the count before adding, so the third view of a zone ends in _2.
        view.Name = $"DroneView_{view.TeleportZoneData.UniqueName}_{views.Count}";
        views.Add(view);
    }

    public void _UnregisterView(SpectatorDroneView view)
    {
        if (viewsByZoneData.TryGetValue(view.TeleportZoneData, out var views)) views.Remove(view);
    }

    /// <summary>
    /// A copy, so the caller may go through it while views come and go.
    /// </summary>
    public List<SpectatorDroneView> GetZoneViews(TeleportZoneData zone) => viewsByZoneData.TryGetValue(zone, out var views) ? [.. views] : [];

    /// <summary>None beyond the last.</summary>
    public SpectatorDroneView GetZoneView(TeleportZoneData zone, int index) =>
        viewsByZoneData.TryGetValue(zone, out var views) && index < views.Count ? views[index] : null;

    public SpectatorDroneView CreateNewView(TeleportZone zone, Vector3 positionInZone, Quaternion rotationInZone, float fieldOfView)
    {
        var thing = new SceneObject("DroneView");
        // Kept inactive until the zone is set, because the view registers on waking and is filed
        // under that zone.
        thing.SetActive(false);
        var view = thing.Add<SpectatorDroneView>();
        view._SetTeleportZoneData(zone.TeleportZoneData);
        view.SetFieldOfView(fieldOfView);
        thing.Transform.SetPose(zone.Transform.ToWorldPoint(positionInZone), zone.Transform.Rotation * rotationInZone);
        thing.SetActive(true);
        return view;
    }
}
