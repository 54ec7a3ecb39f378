namespace QuillfenVR.Audio;

/// <summary>On the player's head: makes the world sound deep and dull while the head is under water.</summary>
public class UnderwaterAudioMixerController : Component
{
    private const string PitchShift = "MasterPitchShift", LowPass = "MasterLowpassFreq";
    private const float FadeInTime = 0.3f, SplashVolume = 0.5f;

    [Authored] private float underwaterPitch = 0.7f;
    [Authored] private float underwaterLowPass = 1600f;
    [Authored] private AudioSourceHelper underwaterLoopAudioSourceHelper;

    /// <summary>For splashes, which are heard everywhere.</summary>
    [Authored] private AudioSourceHelper audioPreset2D;
    [Authored] private SoundClip[] splashClips = [];
    [Authored] private BuoyancyBodyController headBuoyancyBody;
    [Authored] private float defaultPitch = 1f;
    [Authored] private float defaultLowPass = 22000f;

    private bool underWaterMixerSetting;
    private float lowPassAbove; // what gets through once the head is up again

    protected override void OnCreated() => lowPassAbove = defaultLowPass;

    /// <summary>A wet chin is not enough: the ears have to be under the surface.</summary>
    protected override void OnLateFrame()
    {
        var water = headBuoyancyBody.ActiveFluidArea;
        bool isUnder = water != null
            && water.UseUnderwaterAudioEffects
            && headBuoyancyBody.IsAnyPercentageUnderwater
            && Transform.Position.y < water.SurfaceHeight;
        if (isUnder != underWaterMixerSetting) Switch(isUnder);
        if (isUnder) KeepDull();
    }

    protected override void OnDisabled()
    {
        if (underWaterMixerSetting && AudioManager.Instance) Switch(false);
    }

    /// <summary>Places have a say in it too, and the way to another one changes it bit by bit.</summary>
    private void KeepDull()
    {
        var mixer = AudioManager.Instance.MixerSettings.SpatializerMixer;
        if (!mixer.TryGet(LowPass, out float now) || now == underwaterLowPass) return;

        lowPassAbove = now;
        mixer.Set(LowPass, underwaterLowPass);
    }

    private void Switch(bool isUnder)
    {
        underWaterMixerSetting = isUnder;
        var mixer = AudioManager.Instance.MixerSettings.SpatializerMixer;
        mixer.Set(PitchShift, isUnder ? underwaterPitch : defaultPitch);
        if (!isUnder) mixer.Set(LowPass, lowPassAbove);
        if (isUnder)
        {
            underwaterLoopAudioSourceHelper.Play();
            underwaterLoopAudioSourceHelper.ApplyVolumeCurve(CommonCurves.Ease, FadeInTime);
        }
        else underwaterLoopAudioSourceHelper.Stop();
        if (splashClips.Length > 0) AudioManager.Instance.Play(MathUtils.Random(splashClips), audioPreset2D, Transform, SplashVolume);
    }
}
