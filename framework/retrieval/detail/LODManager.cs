/*
 * Tells each registered controller to show its low or high level, from its distance to the centre
 * of the current teleport zone. A teleport moves that centre and refreshes both lists at once; in
 * between, OnFrame rechecks one continuous controller a frame. Enabling reads the current zone,
 * and until a zone has been set the distance rule answers high.
 */
using QuillfenVR.Teleportation;

namespace QuillfenVR;

/// <summary>Chooses how much of each object is drawn, by its distance from the place where the player stands.</summary>
/// <remarks>Most of it changes while the view is dark: when the player goes elsewhere. What moves is looked at in turn, one a frame.</remarks>
public class LODManager : SingletonBehaviour<LODManager>
{
    private const float MiddleOfZone = 1.25f; // metres above its floor

    [Authored] private float distanceFromZoneCenterMeters = 4f;

    private readonly List<LODController> teleportUpdateOnlyLODControllers = [], continouslyUpdatingLODControllers = [];
    private Vector3? currentTeleportZoneCenter;
    private int nextCheckIndex;

    public float DistanceFromZoneCenterMeters => distanceFromZoneCenterMeters;

    protected override void OnEnabled()
    {
        TeleportManager.Instance.OnTeleport += Teleport;
        SetTeleportZone(TeleportManager.Instance.CurrentZone);
    }

    protected override void OnDisabled() => TeleportManager.Instance?.OnTeleport -= Teleport;

    private void Teleport(TeleportZone to, TeleportZone from) => SetTeleportZone(to);

    public void SetTeleportZone(TeleportZone zone)
    {
        // Without a zone the old centre stays in force and nothing is refreshed.
        if (zone == null) return;

        currentTeleportZoneCenter = zone.Transform.ToWorldPoint(new Vector3(0f, MiddleOfZone, 0f));
        RefreshAllLODs(continuous: true, teleportOnly: true);
    }

    /// <summary>
    /// Register and Unregister both ask this, so ShouldUpdateContinuously has to read the same at
    /// both calls; otherwise the controller is sought in the wrong list and stays in the other.
    /// </summary>
    private List<LODController> ListOf(LODController controller) =>
        controller.ShouldUpdateContinuously ? continouslyUpdatingLODControllers : teleportUpdateOnlyLODControllers;

    public void Register(LODController controller)
    {
        ListOf(controller).Add(controller);
        RefreshLOD(controller, force: true);
    }

    public void Unregister(LODController controller) => ListOf(controller).Remove(controller);

    protected override void OnFrame()
    {
        if (continouslyUpdatingLODControllers.Count == 0) return;

        // Unregister can shorten the list between frames, so the index is checked right before
        // use. With three controllers it runs 0, 1, 2, then 3 wraps to 0.
        if (nextCheckIndex >= continouslyUpdatingLODControllers.Count) nextCheckIndex = 0;
        RefreshLOD(continouslyUpdatingLODControllers[nextCheckIndex++], force: false);
    }

    public bool GetIsLowLODLevel(LODController controller)
    {
        if (controller.LevelOverridden || currentTeleportZoneCenter is not { } center) return false;

        float farthest = controller.OverrideDistance ? controller.ToggleDistance : distanceFromZoneCenterMeters;
        // With the default 4 m the limit is 16: an object 3 m off on both x and z gives 18 and is
        // low, one at exactly 4 m stays high.
        return (controller.Transform.Position - center).LengthSquared > farthest * farthest;
    }

    public void RefreshLOD(LODController controller, bool force)
    {
        if (force) controller.SetLODLevelForce(GetIsLowLODLevel(controller));
        else controller.SetLODLevelWithCheck(GetIsLowLODLevel(controller));
    }

    public void RefreshAllLODs(bool continuous, bool teleportOnly)
    {
        if (continuous) foreach (var controller in continouslyUpdatingLODControllers) RefreshLOD(controller, force: false);
        if (teleportOnly) foreach (var controller in teleportUpdateOnlyLODControllers) RefreshLOD(controller, force: false);
    }

    /// <summary>For a photo: the camera may look where the player doesn't. Refresh them all afterwards.</summary>
    public void ForceAllHighLOD() => ForceAllLOD(isLow: false);
    public void ForceAllLowLOD() => ForceAllLOD(isLow: true);

    /// <summary>
    /// This doesn't last for the continuous list: OnFrame goes on setting those by distance, one a
    /// frame. The others keep the level until the next refresh.
    /// </summary>
    private void ForceAllLOD(bool isLow)
    {
        foreach (var controller in continouslyUpdatingLODControllers) controller.SetLODLevelWithCheck(isLow);
        foreach (var controller in teleportUpdateOnlyLODControllers) controller.SetLODLevelWithCheck(isLow);
    }
}
