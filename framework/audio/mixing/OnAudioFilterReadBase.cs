/*
 * Keeps a sound filter switched on only as its source needs it: the source's start event enables
 * it, and its finish event disables it. Both handlers are attached on creation and detached on
 * destruction, so a subclass that overrides OnCreated or OnDestroyed has to call the base.
 */
namespace QuillfenVR.Audio;

/// <summary>Works on the samples of the source beside it, and rests while that is silent.</summary>
public abstract class OnAudioFilterReadBase : SoundFilter
{
    [Authored] protected AudioSourceHelper _audioSourceHelper;

    protected override void OnCreated()
    {
        if (_audioSourceHelper == null) _audioSourceHelper = Get<AudioSourceHelper>();
        if (_audioSourceHelper == null) return;

        _audioSourceHelper.OnPlayStarted += _audioSourceHelper_OnPlayStarted;
        _audioSourceHelper.OnPlayFinished += _audioSourceHelper_OnPlayFinished;
    }

    protected override void OnDestroyed()
    {
        if (_audioSourceHelper == null) return;

        _audioSourceHelper.OnPlayStarted -= _audioSourceHelper_OnPlayStarted;
        _audioSourceHelper.OnPlayFinished -= _audioSourceHelper_OnPlayFinished;
    }

    protected virtual void _audioSourceHelper_OnPlayStarted(AudioSourceHelper source, SoundClip clip) => Enabled = true;

    protected virtual void _audioSourceHelper_OnPlayFinished(AudioSourceHelper source, bool didComplete)
    {
        // A finish may arrive while the source is playing again; switching off then would leave
        // that sound unfiltered.
        if (!source.IsPlaying) Enabled = false;
    }
}
