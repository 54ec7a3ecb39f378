/*
 * Restarts the audio sources of the wood when HikeController reports a change of spot, through a
 * component looked up by its unique data on each enabling.
 */
using QuillfenVR;

/// <summary>Lets the sounds of the wood begin anywhere anew at each spot.</summary>
public class HikeAmbienceController : Component
{
    [Authored] private HikeController hikeController;
    [Authored] private UniqueObjectData ambienceUnique;

    private AudiosourceRandomStartpoints audioSourceRandomizer;

    protected override void OnEnabled()
    {
        audioSourceRandomizer = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<AudiosourceRandomStartpoints>(ambienceUnique);
        hikeController.OnChangedHikeSpot += Controller_OnChangedHikeSpot;
    }

    protected override void OnDisabled() => hikeController.OnChangedHikeSpot -= Controller_OnChangedHikeSpot;

    /// <summary>
    /// Neither spot is looked at, so a report with the same spot twice, as when the controller is
    /// enabled again, restarts the sounds too.
    /// </summary>
    private void Controller_OnChangedHikeSpot(HikeSpotData from, HikeSpotData to)
    {
        if (audioSourceRandomizer) audioSourceRandomizer.StartAllAudioSources();
    }
}
