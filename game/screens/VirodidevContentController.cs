using QuillfenVR.Audio;

/// <summary>Something that a screen shows: a programme, a tape, a game. It begins anew each time it is enabled, and ends when it is disabled.</summary>
public abstract class VirodidevContentController : Component, ICaptionTrigger
{
    public CaptionEvents Captions { get; } = new();

    public abstract VirodidevContentID ContentID { get; }

    /// <summary>The rig that it plays in.</summary>
    protected VirodidevController Virodidev { get; private set; }

    public void _SetVirodidev(VirodidevController virodidev) => Virodidev = virodidev;

    protected override void OnEnabled() => Captions.Enable(this);
    protected override void OnDisabled() => Captions.Disable(this);

    /// <param name="audioLayer">0 is for music and speech, 1 and 2 are for effects.</param>
    public void PlayAudio(SoundClip clip, bool loop, int audioLayer)
    {
        var speaker = Virodidev.AudioSources[audioLayer];
        speaker.Loop = loop;
        speaker.Play(clip);
        Captions.Begin(this, speaker);
    }

    /// <summary>Stops whatever the layer plays.</summary>
    public void StopAudio(SoundClip clip, int audioLayer)
    {
        var speaker = Virodidev.AudioSources[audioLayer];
        speaker.Stop();
        Captions.End(this, speaker);
    }
}
