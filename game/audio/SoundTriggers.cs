/*
 * Small components that each turn something that happens into sound: a push, a grab, a blow, or
 * being enabled. Those that react to another object subscribe in OnEnabled and unsubscribe in
 * OnDisabled. For a sound that lasts as long as a hold or a blow, the source from the audio
 * manager is kept in a field until the end handler fades or stops it. Disabling calls that handler
 * too, since the event can no longer reach it. The last two components start groups of sources,
 * each somewhere within its sound.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>A button that is heard when it is pushed.</summary>
public class PlayAudioClipOnButtonPress : Component
{
    [Authored] private PushableButton button;
    [Authored] private SoundClip playClip;

    /// <summary>None lets the sound come from here.</summary>
    [Authored] private AudioSourceHelper optionalAudioSource;

    protected override void OnEnabled() => button.OnButtonPushed += ButtonPushed;
    protected override void OnDisabled() => button.OnButtonPushed -= ButtonPushed;

    /// <summary>
    /// A subclass can change what a push does while the subscribing stays here.
    /// </summary>
    protected virtual void ButtonPushed(PushableButton pushed)
    {
        if (playClip == null) return;

        if (optionalAudioSource != null) optionalAudioSource.Play(playClip);
        else AudioManager.Instance.Play(playClip, Transform, 1f, 1f);
    }
}

/// <summary>A thing that is heard when a hand takes it, or for as long as the hand holds it.</summary>
public class PlaySoundOnGrab : Component
{
    [Authored] private SoundClip audioClip;
    [Authored] private GrabbableItem grabbableItem;

    /// <summary>For a sound that lasts while the thing is held, as is the volume. A short one is heard everywhere.</summary>
    [Authored] private AudioSourceHelper optionalPreset;
    [Authored] private float volume = 1f;
    [Authored] private bool loopUntilRelease;
    [Authored] private bool fadeInOnGrab;
    [Authored] private float fadeInTIme = 1f;
    [Authored] private bool fadeOutOnRelease;
    [Authored] private float fadeOutTIme = 1f;

    /// <summary>
    /// Set only for a looping sound. It stays null for a short one, which therefore plays on after
    /// the release.
    /// </summary>
    private AudioSourceHelper tempAudioSourceHelper;

    protected override void OnEnabled()
    {
        grabbableItem.OnGrabbed += OnGrabbed;
        grabbableItem.OnReleased += OnReleased;
    }

    protected override void OnDisabled()
    {
        grabbableItem.OnGrabbed -= OnGrabbed;
        grabbableItem.OnReleased -= OnReleased;
        // Ends the loop if the thing is still held. The handler uses neither argument, so null
        // will do.
        OnReleased(null, null);
    }

    private void OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        var everywhere = MiscAudioDataManager.Instance.Get2DAudioPreset;
        if (!loopUntilRelease)
        {
            // The source is not kept, so neither the fades nor the authored volume count for a
            // short sound.
            AudioManager.Instance.Play(audioClip, everywhere, Transform, 1f, 1f);
            return;
        }
        tempAudioSourceHelper = AudioManager.Instance.PlayLooping(audioClip, optionalPreset != null ? optionalPreset : everywhere, Transform, volume, 1f);
        // The manager may give no source; the hold then stays silent, and OnReleased finds nothing
        // to end.
        if (fadeInOnGrab && tempAudioSourceHelper != null) tempAudioSourceHelper.ApplyVolumeCurve(CommonCurves.Ease, fadeInTIme);
    }

    private void OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        if (tempAudioSourceHelper == null) return;

        // The curve begins at the present volume scale, so letting go makes no jump: at 0.4 it
        // falls from 0.4 to 0, not from 1.
        if (fadeOutOnRelease) tempAudioSourceHelper.FadeOutAndStop(Curve.Ease(0f, tempAudioSourceHelper.VolumeScale, 1f, 0f), fadeOutTIme);
        else tempAudioSourceHelper.Stop();
        tempAudioSourceHelper = null;
    }
}

/// <summary>A thing that is heard when somebody blows into it, such as a whistle.</summary>
public class PlaySoundOnBlow : Component
{
    [Authored] private SoundClip audioClip;
    [Authored] private BlowableItem blowableItem;
    [Authored] private bool playParticle;
    [Authored] private ParticleSystem particle;
    [Authored] private bool loopUntilRelease;
    [Authored] private bool fadeInOnBlowStart;
    [Authored] private float fadeInTime = 1f;
    [Authored] private bool fadeOutOnBlowEnd;
    [Authored] private float fadeOutTime = 1f;

    private AudioSourceHelper tempAudioSourceHelper;
    /// <summary>
    /// Kept apart from the source, which can be null during a blow. The particles must still be
    /// ended then.
    /// </summary>
    private bool isBeingBlown;

    protected override void OnEnabled()
    {
        blowableItem.OnBlowBegin += BlowBegin;
        blowableItem.OnBlowEnd += BlowEnd;
        if (playParticle) particle.SceneObject.SetActive(false);
    }

    protected override void OnDisabled()
    {
        blowableItem.OnBlowBegin -= BlowBegin;
        blowableItem.OnBlowEnd -= BlowEnd;
        // Does nothing unless a blow is going on; otherwise the sound would outlast the component
        // being enabled.
        BlowEnd(blowableItem, null);
        // Has to follow BlowEnd, which can schedule the hiding anew. OnEnabled hides the particles
        // in any case.
        TimeManager.CancelInvoke(DisableParticle);
    }

    private void BlowBegin(BlowableItem item, Transform mouth)
    {
        // A second begin would start another sound, and the field could hold only one of them to
        // stop.
        if (isBeingBlown) return;

        isBeingBlown = true;
        WorldEventsManager.Instance.EventOccurredSingleItem(item.WorldItem.Data, WorldEvents.USED);
        if (playParticle)
        {
            // Blowing again within fadeOutTime finds the last hiding still due, which would take
            // these particles away.
            TimeManager.CancelInvoke(DisableParticle);
            particle.SceneObject.SetActive(true);
            particle.Play();
        }
        tempAudioSourceHelper = AudioManager.Instance.PlayLooping(audioClip, MiscAudioDataManager.Instance.Get2DAudioPreset, Transform, 1f, 1f);
        if (tempAudioSourceHelper == null) return;

        // Without the loop the clip is heard once, however long the blow lasts.
        tempAudioSourceHelper.Loop = loopUntilRelease;
        if (fadeInOnBlowStart && fadeInTime > 0f) tempAudioSourceHelper.ApplyVolumeCurve(CommonCurves.Ease, fadeInTime);
    }

    private void BlowEnd(BlowableItem item, Transform mouth)
    {
        if (!isBeingBlown) return;

        isBeingBlown = false;
        // Scheduled before the check for a source, so that the particles go away even when no
        // sound could be played.
        if (playParticle) TimeManager.Invoke(DisableParticle, fadeOutTime);
        if (tempAudioSourceHelper == null) return;

        if (fadeOutOnBlowEnd && fadeOutTime > 0f) tempAudioSourceHelper.FadeOutAndStop(fadeOutTime);
        else tempAudioSourceHelper.Stop();
        tempAudioSourceHelper = null;
    }

    private void DisableParticle() => particle.SceneObject.SetActive(false);
}

/// <summary>Is heard as soon as it is there, in some places only if so wished.</summary>
public class PlaySoundOnEnable : Component
{
    public enum SoundTypeOnEnable { AudioSourceHelper, RandomClip }

    [Authored] private SoundTypeOnEnable soundTypeOnEnable;
    [Authored] private bool randomizePitch;
    [Authored] private MinMaxRangedFloat pitchRange = new(0.8f, 1.1f);
    [Authored] private bool randomizeVolume;
    [Authored] private MinMaxRangedFloat volumeRange = new(0.5f, 1f);
    [Authored] private AudioSourceHelper quillfenAudioSource;
    [Authored] private SoundClip[] soundClips = [];
    [Authored] private Transform optionalTransform;

    /// <summary>Where the player must stand; empty is anywhere.</summary>
    [Authored] private List<TeleportZoneData> zoneDatas = [];

    protected override void OnEnabled()
    {
        // Checked once for each enabling; walking into a listed zone afterwards starts nothing.
        if (zoneDatas.Count > 0 && !zoneDatas.Contains(TeleportManager.Instance.CurrentZoneData)) return;

        // A value that isn't randomized is 1, which only the random clip uses.
        float pitch = randomizePitch ? pitchRange.GetRandomInRange() : 1f, volume = randomizeVolume ? volumeRange.GetRandomInRange() : 1f;
        if (soundTypeOnEnable == SoundTypeOnEnable.RandomClip)
        {
            AudioManager.Instance.Play(MathUtils.Random(soundClips), optionalTransform != null ? optionalTransform : Transform, volume, pitch);
            return;
        }
        // The authored source is changed only where a value was drawn, and that value stays on it
        // afterwards.
        if (randomizePitch) quillfenAudioSource.Pitch = pitch;
        if (randomizeVolume) quillfenAudioSource.Volume = volume;
        quillfenAudioSource.Play();
    }
}

/// <summary>Starts sounds each at a moment of its own, so that a crowd of them doesn't go in step.</summary>
public class AudiosourceRandomStartpoints : Component
{
    [Authored] private AudioSourceHelper[] audioSourceHelpers = [];
    /// <summary>
    /// When off, nothing is heard until other code calls StartAllAudioSources.
    /// </summary>
    [Authored] private bool playOnEnable = true;

    protected override void OnEnabled()
    {
        if (playOnEnable) StartAllAudioSources();
    }

    public void StartAllAudioSources()
    {
        foreach (var source in audioSourceHelpers)
        {
            // A source that already plays keeps its place, so calling this again only starts the
            // silent ones.
            if (source.IsPlaying) continue;

            source.Play();
            // Play alone would let the sources begin together; this moves each to a point of its
            // own.
            source.PlayFromAnywhere();
        }
    }

    public void StopAllAudioSources()
    {
        // Stops the listed sources whoever started them.
        foreach (var source in audioSourceHelpers) source.Stop();
    }
}

/// <summary>The groans of the wreck, never from their beginning.</summary>
public class AmbienceControllerSunkenShip : Component
{
    [Authored] private AudioSourceHelper[] ambienceAudioSources = [];

    protected override void OnEnabled()
    {
        // Sources that already play are not passed over here: each enabling starts them all anew.
        foreach (var source in ambienceAudioSources)
        {
            source.Play();
            source.PlayFromAnywhere();
        }
    }
}
