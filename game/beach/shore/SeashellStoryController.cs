using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A shell that tells something to whoever holds it to their ear, and something else the next time.</summary>
public class SeashellStoryController : Component, ICaptionTrigger
{
    private const float MostTimeAway = 3f;

    [Authored] private PickupableItem pickupableShell;
    [Authored] private AudioSourceHelper shellAudioSourceHelper;

    /// <summary>What it says, in turn. None tells the stories that all shells share.</summary>
    [Authored] private SoundClip[] clips = [];
    [Authored] private float fadeTime = 0.2f;

    /// <summary>Metres, squared.</summary>
    [Authored] private float DistanceToHead = 0.1f;

    private Routine watcher;
    private int clipIndex;

    public CaptionEvents Captions { get; } = new();

    private bool IsAtEar => (Rig.Head.Transform.Position - Transform.Position).LengthSquared < DistanceToHead;

    protected override void OnEnabled()
    {
        pickupableShell.OnGrabbedWasNotSwappedBetweenHands += Grabbed;
        pickupableShell.OnReleasedWasNotSwappedBetweenHands += Released;
        Captions.Enable(this);
    }

    protected override void OnDisabled()
    {
        pickupableShell.OnGrabbedWasNotSwappedBetweenHands -= Grabbed;
        pickupableShell.OnReleasedWasNotSwappedBetweenHands -= Released;
        Captions.Disable(this);
    }

    private void Grabbed(GrabbableItem shell, InteractionHandController hand) => watcher = Start(Listen());
    private void Released(GrabbableItem shell, InteractionHandController hand) => Stop(watcher);

    private IEnumerator Listen()
    {
        while (true)
        {
            while (!IsAtEar) yield return null;
            yield return Tell();
        }
    }

    /// <summary>Tells a story, until the shell has been away from the ear for a while.</summary>
    private IEnumerator Tell()
    {
        shellAudioSourceHelper.Play(clips.Length > 0 ? clips[clipIndex++ % clips.Length] : MiscAudioDataManager.Instance.GetNextSeashellStory().StoryAudioClip);
        shellAudioSourceHelper.VolumeScale = 0f;
        shellAudioSourceHelper.ApplyVolumeFadeToValue(1f, fadeTime);
        Captions.Begin(this, shellAudioSourceHelper);
        try
        {
            for (float away = 0f; away < MostTimeAway; away = IsAtEar ? 0f : away + Time.Delta) yield return null;
        }
        finally
        {
            if (shellAudioSourceHelper) shellAudioSourceHelper.FadeOutAndStop(fadeTime);
            Captions.End(this, shellAudioSourceHelper);
        }
    }
}
