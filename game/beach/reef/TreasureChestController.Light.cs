/*
 * Fades the chest's light in while the ambient light sinks to black, holds that, and fades back.
 * OpenVisual notes both values at its start and restores them in its finally block, so a run that
 * is stopped halfway leaves the scene as it was. One routine field holds the current run, for a
 * restart or for PlayerLeaves to stop.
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
        // The old run has to put its values back before the new one reads them, or the darkened
        // scene would count as the normal one.
        Stop(openVisualCoroutine);
        openVisualCoroutine = Start(OpenVisual());
    }

    private IEnumerator OpenVisual()
    {
        // As bright as it is now: at night that is less than on arrival.
        var look = SceneLook.Active;
        var (ambientColor, openLightIntensity) = (look.Ambient, openLight.Intensity);
        openPFX.Play();
        AudioManager.Instance.Play(openSound, Transform.Position);
        openLight.Intensity = 0f;
        openLight.SceneObject.SetActive(true);
        try
        {
            for (float t = 0f; t < Rise; t += Time.Delta)
            {
                Show(t / Rise);
                yield return null;
            }
            // The loop ends before its share reaches 1, so the peak is set here. The fall needs no
            // such step, since the finally block sets the end values.
            Show(1f);
            yield return Wait.Seconds(Hold);
            for (float t = 0f; t < Fall; t += Time.Delta)
            {
                Show(1f - (t / Fall));
                yield return null;
            }
        }
        finally
        {
            look.Ambient = ambientColor;
            // The light may have been destroyed by the time the routine ends.
            if (openLight)
            {
                openLight.SceneObject.SetActive(false);
                openLight.Intensity = openLightIntensity;
            }
        }

        void Show(float light)
        {
            openLight.Intensity = light * openLightIntensity;
            // Share 0 keeps the noted colour, 0.5 is halfway and 1 is black.
            look.Ambient = Color.LerpUnclamped(ambientColor, new Color(0f, 0f, 0f, 1f), light);
        }
    }

    /// <summary>Whoever leaves takes no darkness along.</summary>
    private void PlayerLeaves(TeleportZone to, TeleportZone from)
    {
        if (from != null && from.TeleportZoneData == teleportZoneData) Stop(openVisualCoroutine);
    }
}
