using QuillfenVR.Audio;

/// <summary>What a shell tells whoever holds it to their ear.</summary>
public class SeaShellStory : Asset
{
    [Authored] private SoundClip storyAudioClip;
    [Authored] private bool isGazeBased;
    [Authored] private AudioSourceHelper audioSourcePreset;

    public SoundClip StoryAudioClip => storyAudioClip;
}
