/*
 * Keeps one Sound for each layer as the record of what plays, and copies changes to the connected
 * speakers. PlaySound fills the layer, sends the clip to each speaker at a volume worked out for
 * its port, and begins captions at one of them; StopSound ends both. The setters store a value and
 * pass it on. When a speaker reports the end of a sound, SoundFinished stops the layer on all of
 * them. OnCreated must size connectedSpeakers before a speaker is connected.
 */
using QuillfenVR.Audio;

namespace QuillfenVR.Computer;

public enum SpeakerType { Center, Left, Right }

/// <summary>Plays the programs' sounds in three layers, each on all speakers. A new sound
/// replaces what its layer played; layer 0 is for the interface.</summary>
public class ComputerSoundDevice : ComputerDevice, ICaptionTrigger
{
    public const int NUM_SOUND_LAYERS = 3;

    private sealed class Sound
    {
        /// <summary>
        /// Null while nothing plays; IsPlaying rests on this alone. The other values stay after a
        /// stop, so the getters still return them.
        /// </summary>
        public SoundClip Clip;

        /// <summary>All speakers say the same: it is read at one of them.</summary>
        public AudioSourceHelper Voice;
        public bool IsPaused, IsLooping;
        public float Volume = 1f, Pitch = 1f;

        /// <summary>-1 is full left.</summary>
        public float Pan;
        public bool IsPlaying => Clip != null;
    }

    /// <summary>Where the speaker of each port stands.</summary>
    [Authored] private SpeakerType[] speakerTypes = [SpeakerType.Center];

    /// <summary>
    /// Needs one entry for each layer: TryGetSound checks against NUM_SOUND_LAYERS, not against the
    /// length of this array.
    /// </summary>
    private readonly Sound[] sounds = [new(), new(), new()];
    private ComputerSpeaker[] connectedSpeakers = [];

    public CaptionEvents Captions { get; } = new();
    public float MasterVolume { get; private set; } = 1f;

    public override Type[] GetRelevantHardwareTypes() => [typeof(ComputerSpeaker)];

    // ---- playing; a layer that doesn't exist is ignored ----
    public void PlaySound(int layer, SoundClip clip, float volume, float pitch, float pan, bool looping)
    {
        if (!TryGetSound(layer, out var sound)) return;

        // Ends the captions of the old sound while Voice still points to its source; Voice is
        // replaced further down.
        StopSound(layer);
        (sound.Clip, sound.Volume, sound.Pitch, sound.Pan, sound.IsLooping, sound.IsPaused) = (clip, volume, pitch, pan, looping, false);
        for (int port = 0; port < connectedSpeakers.Length; port++)
            if (connectedSpeakers[port] != null) connectedSpeakers[port].PlaySound(layer, clip, OutputVolume(sound, port), pitch, looping);
        // The first filled port speaks for the layer; with no speaker Voice is null and no
        // captions begin.
        sound.Voice = Array.Find(connectedSpeakers, static s => s != null)?.GetSource(layer);
        if (sound.Voice != null) Captions.Begin(this, sound.Voice);
    }

    public void StopSound(int layer)
    {
        if (!TryGetSound(layer, out var sound) || !sound.IsPlaying) return;

        // Cleared before the speakers are told, so a further stop of this layer, as when a second
        // speaker finishes, returns at the check above.
        sound.Clip = null;
        foreach (var speaker in connectedSpeakers)
            if (speaker != null) speaker.StopSound(layer);
        if (sound.Voice != null) Captions.End(this, sound.Voice);
    }

    public void StopAllSounds()
    {
        for (int i = 0; i < NUM_SOUND_LAYERS; i++) StopSound(i);
    }

    public bool IsPlaying(int layer) => TryGetSound(layer, out var sound) && sound.IsPlaying;
    public bool IsPaused(int layer) => TryGetSound(layer, out var sound) && sound.IsPaused;
    public float GetVolume(int layer) => TryGetSound(layer, out var sound) ? sound.Volume : 0f;
    public float GetPitch(int layer) => TryGetSound(layer, out var sound) ? sound.Pitch : 0f;
    public float GetPan(int layer) => TryGetSound(layer, out var sound) ? sound.Pan : 0f;
    public bool IsLooping(int layer) => TryGetSound(layer, out var sound) && sound.IsLooping;

    public void SetPaused(int layer, bool paused)
    {
        if (!TryGetSound(layer, out var sound)) return;

        sound.IsPaused = paused;
        foreach (var speaker in connectedSpeakers)
            if (speaker != null) speaker.SetPaused(layer, paused);
    }

    public void SetVolume(int layer, float volume)
    {
        if (!IsPlaying(layer)) return;

        sounds[layer].Volume = volume;
        SendVolume(layer);
    }

    public void SetPan(int layer, float pan)
    {
        if (!IsPlaying(layer)) return;

        sounds[layer].Pan = pan;
        SendVolume(layer);
    }

    public void SetPitch(int layer, float pitch)
    {
        if (!IsPlaying(layer)) return;

        sounds[layer].Pitch = pitch;
        foreach (var speaker in connectedSpeakers)
            if (speaker != null) speaker.SetPitch(layer, pitch);
    }

    public void SetLooping(int layer, bool looping)
    {
        if (!IsPlaying(layer)) return;

        sounds[layer].IsLooping = looping;
        foreach (var speaker in connectedSpeakers)
            if (speaker != null) speaker.SetLooping(layer, looping);
    }

    public void SetMasterVolume(float volume)
    {
        MasterVolume = volume;
        // Sets each volume to itself, only to send the new product to the speakers. Idle layers
        // are skipped and get the master volume at their next PlaySound.
        for (int i = 0; i < NUM_SOUND_LAYERS; i++) SetVolume(i, sounds[i].Volume);
    }

    /// <summary>
    /// The switch binds before the products, so it yields a factor from 0 to 1 for the speaker's
    /// side. With a pan of 0.5, Left gets (0.5 - 1) * -0.5 = 0.25 and Right (0.5 + 1) * 0.5 = 0.75;
    /// at a volume of 0.8 and a master volume of 1 that makes 0.2 and 0.6, while Center stays at
    /// 0.8.
    /// </summary>
    public float CalculateOutputVolume(float volume, float pan, SpeakerType speaker) => MasterVolume * volume * speaker switch
    {
        SpeakerType.Left => Maths.Clamp01((pan - 1f) * -0.5f),
        SpeakerType.Right => Maths.Clamp01((pan + 1f) * 0.5f),
        _ => 1f,
    };

    // ---- speakers ----
    public override void ConnectHardware(ComputerHardwareComponent hardware, int portIndex)
    {
        if (connectedSpeakers[portIndex] != null || hardware is not ComputerSpeaker speaker) return;

        connectedSpeakers[portIndex] = speaker;
        // Silences whatever the speaker played before. If a layer is playing already, the speaker
        // joins in only at that layer's next PlaySound.
        speaker.StopAllSounds();
        speaker.OnSoundFinished += SoundFinished;
    }

    public override void DisconnectHardware(ComputerHardwareComponent hardware)
    {
        int port = Array.IndexOf(connectedSpeakers, hardware);
        if (port < 0) return;

        var speaker = connectedSpeakers[port];
        // Unsubscribed first, so nothing raised while it stops can end a layer that other speakers
        // still play.
        speaker.OnSoundFinished -= SoundFinished;
        speaker.StopAllSounds();
        connectedSpeakers[port] = null;
    }

    protected override void OnCreated() => connectedSpeakers = new ComputerSpeaker[maxHardwareConnections];

    private bool TryGetSound(int layer, out Sound sound)
    {
        sound = layer is >= 0 and < NUM_SOUND_LAYERS ? sounds[layer] : null;
        return sound is not null;
    }

    /// <summary>
    /// A port beyond speakerTypes counts as Center, which ignores the pan.
    /// </summary>
    private float OutputVolume(Sound sound, int port) =>
        CalculateOutputVolume(sound.Volume, sound.Pan, port < speakerTypes.Length ? speakerTypes[port] : SpeakerType.Center);

    private void SendVolume(int layer)
    {
        for (int port = 0; port < connectedSpeakers.Length; port++)
            if (connectedSpeakers[port] != null) connectedSpeakers[port].SetVolume(layer, OutputVolume(sounds[layer], port));
    }

    /// <summary>The first speaker to finish ends the layer.</summary>
    private void SoundFinished(ComputerSpeaker speaker, int layer) => StopSound(layer);
}
