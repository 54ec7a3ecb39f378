/*
 * Trades the ambient light for the chest's own: one share from 0 to 1 drives both, up during Rise,
 * still during Hold and down during Fall. OpenVisual keeps the starting values in locals and its
 * finally block writes them back, also when DebugActivateLightChange or PlayerLeaves stops the
 * routine early.
 */
using System.Collections;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

// What comes out of it first is light: all else grows dark meanwhile.
public partial class TreasureChestController
{
    private const float Rise = 0.5f, Hold = 4f, Fall = 3f; // seconds

    [Authored] private ParticleSystem openPFX;
    [Authored] private Light openLight;
    [Authored] private SoundClip openSound;
    [Authored] private TeleportZoneData teleportZoneData;

    private Routine openVisualCoroutine;

    public void DebugActivateLightChange()
    {
        // Stopped first, so that the new run does not note half-dimmed values as its starting
        // point.
        Stop(openVisualCoroutine);
        openVisualCoroutine = Start(OpenVisual());
    }

    private IEnumerator OpenVisual()
    {
        // As bright as it is now: at night that is less than on arrival.
        var look = SceneLook.Active;
        // Has to be read before the intensity is set to 0 below, or there would be nothing to fade
        // up to.
        var (ambientColor, openLightIntensity) = (look.Ambient, openLight.Intensity);
        openPFX.Play();
        this.PlayHere(openSound);
        openLight.Intensity = 0f;
        openLight.SceneObject.SetActive(true);
        try
        {
            yield return Wait.Over(Rise, Show);
            yield return Wait.Seconds(Hold);
            // Turns the growing share round: at 0.25 of the fall the light is still at 0.75.
            yield return Wait.Over(Fall, way => Show(1f - way));
        }
        finally
        {
            look.Ambient = ambientColor;
            if (openLight)
            {
                openLight.SceneObject.SetActive(false);
                openLight.Intensity = openLightIntensity;
            }
        }

        void Show(float light)
        {
            openLight.Intensity = light * openLightIntensity;
            look.Ambient = Color.LerpUnclamped(ambientColor, new Color(0f, 0f, 0f, 1f), light);
        }
    }

    /// <summary>Whoever leaves takes no darkness along.</summary>
    private void PlayerLeaves(TeleportZone to, TeleportZone from)
    {
        // Only leaving the chest's own zone ends the show; from may be null, and then nothing is
        // stopped.
        if (from != null && from.TeleportZoneData == teleportZoneData) Stop(openVisualCoroutine);
    }
}
