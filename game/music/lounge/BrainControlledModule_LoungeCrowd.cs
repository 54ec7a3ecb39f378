/*
 * Answers a brain effect with one cheer from all crowd sources at once.
 */
using QuillfenVR.Audio;
using QuillfenVR.Brain;

/// <summary>Lets the crowd cheer.</summary>
public class BrainControlledModule_LoungeCrowd : BrainControlledModule
{
    [Authored] private AudioSourceHelper[] crowdAudioSourceHelper = [];

    /// <summary>One for each source.</summary>
    [Authored] private SoundClip[] cheerClips = [];

    public void PlayCrowdCheer(BrainEffectInstance requestingEffect)
    {
        // Clips pair with sources by index, so cheerClips needs an entry for each source.
        for (int i = 0; i < crowdAudioSourceHelper.Length; i++) crowdAudioSourceHelper[i].Play(cheerClips[i]);
        CompleteAfter(requestingEffect, cheerClips[0].Length);
    }
}
