using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Something new comes out each time that a slider is pushed home.</summary>
public class SliderToSpawnObject : Component
{
    [Authored] private SceneObject objectToSpawn;
    [Authored] private Transform spawnLocation;
    [Authored] private GrabbableSlider sliderThatTriggers;

    protected override void OnEnabled() => sliderThatTriggers.OnLowerLocked += SliderThatTriggers_OnLowerLocked;
    protected override void OnDisabled() => sliderThatTriggers.OnLowerLocked -= SliderThatTriggers_OnLowerLocked;

    private void SliderThatTriggers_OnLowerLocked(GrabbableSlider slider, bool isInitial)
    {
        if (!isInitial) SpawnUtils.SpawnFromTemplate(objectToSpawn, spawnLocation.Position, spawnLocation.Rotation, this.GetTransientSceneRoot());
    }
}
