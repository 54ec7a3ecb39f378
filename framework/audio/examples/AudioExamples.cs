namespace QuillfenVR.Audio.Examples;

/// <summary>Shows developers what sounds can do. It puts its buttons onto the panel that it lies in.</summary>
public abstract class AudioExample : Component
{
    protected void AddLabel(string text) => new SceneObject(text, Transform).Add<Label>().Text = text;

    protected void AddButton(string text, Action whenClicked)
    {
        var button = new SceneObject(text, Transform).Add<Button>();
        button.Text = text;
        button.OnClicked += _ => whenClicked();
    }
}

/// <summary>Bends the volume and the pitch of a source.</summary>
public class ApplyCurvesExample : AudioExample
{
    [Authored] private AudioSourceHelper quillfenAudioSource;
    [Authored] private Curve volumeCurve, pitchCurve;

    protected override void OnStarted()
    {
        AddButton("ApplyVolumeCurve()", () => quillfenAudioSource.ApplyVolumeCurve(volumeCurve));
        AddButton("ApplyPitchCurve()", () => quillfenAudioSource.ApplyPitchCurve(pitchCurve));
        AddButton("Reset", () =>
        {
            quillfenAudioSource.StopAllCurves();
            (quillfenAudioSource.VolumeScale, quillfenAudioSource.PitchScale) = (1f, 1f);
        });
    }
}

/// <summary>Plays clips at one place, as they are and as presets have them.</summary>
public class AudioManagerPlayExample : AudioExample
{
    [Authored] private Transform audioTransform;
    [Authored] private SoundClip[] clips = [];
    [Authored] private AudioSourceHelper[] presets = [];

    protected override void OnStarted()
    {
        AddLabel("AudioClips:");
        foreach (var clip in clips) AddButton(clip.Name, () => AudioManager.Instance.Play(clip, audioTransform));
        AddLabel("Presets:");
        foreach (var preset in presets) AddButton(preset.Name, () => AudioManager.Instance.Play(preset.Clip, preset, audioTransform));
    }
}

/// <summary>Hangs a source on the player's first hand, so that one hears which way it faces, for as long as its own place is there.</summary>
public class DirectionalAudioExample : Component
{
    [Authored] private AudioSourceHelper demoAudioSource;

    protected override void OnStarted() =>
        demoAudioSource.Transform.SetParent(Rig.Hands[0].TrackedTransform, keepWorldPose: false);

    protected override void OnDestroyed()
    {
        if (demoAudioSource) Destroy(demoAudioSource.SceneObject);
    }
}
