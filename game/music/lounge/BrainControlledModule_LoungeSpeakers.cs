using QuillfenVR.Brain;

public enum MusicGenres { Funk, Rock, Metal, Jazz, Classical }

/// <summary>Plays a song on the loudspeakers.</summary>
public class BrainControlledModule_LoungeSpeakers : BrainControlledModule
{
    [Authored] private SpeakerSystemController speakers;

    /// <summary>A part for each speaker.</summary>
    [Authored] private SoundClip[] funk = [];

    /// <summary>Funk it is, whatever one asks for.</summary>
    public void PlayMusic(BrainEffectInstance requestingEffect, MusicGenres genre, bool loopMusic)
    {
        var song = speakers.StartSongPlayback(funk, loopMusic);
        if (loopMusic) Complete(requestingEffect);
        else RegisterCallback(new BrainCallback_Coroutine(requestingEffect, AutoUnregisterCallbackAndComplete, BrainManager.Instance, song));
    }
}
