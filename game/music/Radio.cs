using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Somebody carries it about. Each use of it turns to the next station, and after the last it is off.</summary>
public class Radio : Component
{
    private const int Off = -1;
    private const float FadeTime = 0.5f;

    [Authored] private GrabbableItem grabbable;

    /// <summary>What one station says goes on while another is heard.</summary>
    [Authored] private AudioSourceCrossFader fader;
    [Authored] private SoundClip[] stations = [];

    /// <summary>What there is while it is on, the silence of all other music among it.</summary>
    [Authored] private SceneObject[] activeWhileOn = [];
    [Authored] private SoundClip switchSound;

    private int station = Off;

    protected override void OnEnabled() => grabbable.OnGrabbedUpdate += Held;

    protected override void OnDisabled()
    {
        grabbable.OnGrabbedUpdate -= Held;
        station = Off;
        activeWhileOn.SetActive(false);
    }

    private void Held(GrabbableItem item, InteractionHandController hand)
    {
        if (hand.HandController.TrackedController.GetButtonDown(TrackedController.ControllerButton.InteractCustom)) NextStation();
    }

    public void NextStation()
    {
        station = station + 1 < stations.Length ? station + 1 : Off;
        AudioManager.Instance.Play(switchSound, Transform);
        activeWhileOn.SetActive(station != Off);
        if (station == Off) fader.FadeOutAndStop(FadeTime);
        else fader.CrossfadeClips(FadeTime, stations[station]);
    }
}
