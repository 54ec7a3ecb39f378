using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Something new comes out each time that a slider is pushed home, and at once where it already is.</summary>
public class SliderToSpawnObject : Component
{
    [Authored] private SceneObject objectToSpawn;
    [Authored] private Transform spawnLocation;
    [Authored] private GrabbableSlider sliderThatTriggers;

    protected override void OnEnabled() => sliderThatTriggers.OnLowerLocked += SliderThatTriggers_OnLowerLocked;
    protected override void OnDisabled() => sliderThatTriggers.OnLowerLocked -= SliderThatTriggers_OnLowerLocked;

    /// <summary>What came out of a restored one is restored, too.</summary>
    private void SliderThatTriggers_OnLowerLocked(GrabbableSlider slider, bool isInitial)
    {
        if (slider.IsBeingRestored) return;

        SpawnUtils.SpawnFromTemplate(objectToSpawn, spawnLocation.Position, spawnLocation.Rotation, this.GetTransientSceneRoot());
        ItemRetrievalManager.Instance?.NoteRenewal(objectToSpawn);
    }
}
