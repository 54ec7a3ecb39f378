/*
 * Chooses one of two meshes by the device's performance level and gives it to all listed systems,
 * once, at creation; a level equal to the threshold gets the better-device mesh.
 */
using QuillfenVR;

/// <summary>Throws simpler particles on weak devices.</summary>
public class ChangeParticleSystemMeshBasedOnPerformance : Component
{
    [Authored] private PerformanceLevel performanceThreshold;
    [Authored] private ParticleRenderer[] systems = [];
    [Authored] private Mesh meshWhenBelowThreshold, meshWhenAtOrAboveThreshold;

    protected override void OnCreated()
    {
        var mesh = FenPlatformManager.GetPerformanceLevel() < performanceThreshold ? meshWhenBelowThreshold : meshWhenAtOrAboveThreshold;
        foreach (var system in systems) system.Meshes = [mesh];
        // Only this component goes; its object stays.
        Destroy(this);
    }
}
