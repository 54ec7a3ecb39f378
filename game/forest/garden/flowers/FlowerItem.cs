using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

/// <summary>A blossom without a stalk. On the stem that lifts it up, it opens while anything is poured on it.</summary>
public class FlowerItem : PropertyItem
{
    /// <summary>Seconds that it is heard growing after the last drop.</summary>
    private const float SOUNDMAXTIME = 0.2f;
    private const float SecondsToFade = 0.1f, GrowVolume = 0.1f;

    [Authored] private ParticleImpactZone impactZone;

    /// <summary>The blossom sits on a stem by this point.</summary>
    [Authored] private AttachPoint growStemAttach;

    // From planted to grown, and the share of that way in a second.
    [Authored] private FloatRange growScaleRange = new(0.3f, 1f);
    [Authored] private float growSpeed = 0.7f;
    [Authored] private SoundClip growClip;
    [Authored] private MinMaxRangedFloat soundPitch = new(0.5f, 1.5f);

    [SaveAndLoad] private float growProgress;
    private float soundTimer;
    private Routine soundCoroutine;
    private AudioSourceHelper tempAudioSourceHelper;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        growStemAttach.OnAttached += Stalk_OnAttached;
        growStemAttach.OnDetached += Stalk_OnDetached;
        impactZone.OnAnyParticleAppliedUpdate += Zone_OnPoured;
        impactZone.SceneObject.SetActive(IsOnStem);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        growStemAttach.OnAttached -= Stalk_OnAttached;
        growStemAttach.OnDetached -= Stalk_OnDetached;
        impactZone.OnAnyParticleAppliedUpdate -= Zone_OnPoured;
        if (tempAudioSourceHelper != null) tempAudioSourceHelper.Stop();
        (tempAudioSourceHelper, soundCoroutine) = (null, null);
    }

    private bool IsOnStem => growStemAttach.ParentPoint is { } held && held.AttachItem.TryGet(out GardenFlowerStem _);

    private void Stalk_OnAttached(AttachPoint point, Attachment attachment)
    {
        if (!IsOnStem) return;

        impactZone.SceneObject.SetActive(true);
        if (!growStemAttach.ParentPoint.AttachItem.IsBeingRestored) growProgress = 0f; // or it is as open as it was
        UpdateScale();
    }

    private void Stalk_OnDetached(AttachPoint point, Attachment attachment) => impactZone.SceneObject.SetActive(false);

    /// <summary>Its place on the stem is scaled: the blossom itself keeps its size, as all items do.</summary>
    public void UpdateScale() => growStemAttach.ParentPoint.Transform.LocalScale = Vector3.One * growScaleRange.Lerp(growProgress);

    private void Zone_OnPoured(ParticleImpactZone zone, ParticleImpactZone.ParticleImpactParams poured)
    {
        if (growProgress >= 1f || !growStemAttach.HasParent) return;

        growProgress += Time.Delta * growSpeed;
        UpdateScale();
        StateChanged();
        RefreshFlowerSound();
    }

    public void RefreshFlowerSound()
    {
        soundTimer = 0f;
        if (soundCoroutine is null)
        {
            if (growClip == null || !AudioManager.Instance) return;

            tempAudioSourceHelper = AudioManager.Instance.PlayLooping(growClip, Transform, GrowVolume);
            if (tempAudioSourceHelper == null) return;

            tempAudioSourceHelper.Time = SharedRandom.Range(0f, growClip.Length);
            soundCoroutine = Start(SoundAsync());
        }
        tempAudioSourceHelper.Pitch = Maths.Lerp(soundPitch.minValue, soundPitch.maxValue, growProgress);
    }

    private IEnumerator SoundAsync()
    {
        tempAudioSourceHelper.VolumeScale = 0f;
        tempAudioSourceHelper.ApplyVolumeCurve(CommonCurves.Linear, SecondsToFade);
        for (; soundTimer < SOUNDMAXTIME; soundTimer += Time.Delta) yield return null;

        tempAudioSourceHelper.FadeOutAndStop(SecondsToFade);
        (tempAudioSourceHelper, soundCoroutine) = (null, null);
    }
}
