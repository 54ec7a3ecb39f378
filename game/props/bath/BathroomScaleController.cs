/*
 * Plays one clip and sound when something comes onto a scale and the opposite pair when it is
 * empty again. The events of an item zone and a head zone all lead to UpdateDesiredState, which
 * asks both zones afresh and acts only when their joint answer differs from isSomethingOn.
 * OnEnabled puts flag and display back to the empty state together.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Shows that something is on it, and keeps to itself how much it weighs.</summary>
public class BathroomScaleController : Component
{
    [Authored] private ClipPlayer displayAnimation;
    [Authored] private AnimationClip startedHoveringClip, stoppedHoveringClip;
    [Authored] private SoundClip startedHoveringSound, stoppedHoveringSound;
    [Authored] private BodyPartItemCollectionZone headZone;
    [Authored] private BaseCollectionZone itemZone;

    private bool isSomethingOn;

    protected override void OnEnabled()
    {
        displayAnimation.SetToNormalizedTimeAndSample(startedHoveringClip, 0f);
        isSomethingOn = false;
        itemZone.OnItemEnterTrigger += Changed;
        itemZone.OnItemExitTrigger += Changed;
        headZone.OnHeadEntered += Changed;
        headZone.OnHeadExited += Changed;
    }

    protected override void OnDisabled()
    {
        itemZone.OnItemEnterTrigger -= Changed;
        itemZone.OnItemExitTrigger -= Changed;
        headZone.OnHeadEntered -= Changed;
        headZone.OnHeadExited -= Changed;
    }

    private void Changed(PhysicsItem item, BaseCollectionZone zone) => UpdateDesiredState();
    private void Changed(BodyPartItem head) => UpdateDesiredState();

    private void UpdateDesiredState()
    {
        bool isOn = itemZone.DoesContainAnyActivePhysicsItems || headZone.DetectedHeadControllers.Count > 0;
        if (isOn == isSomethingOn) return;

        isSomethingOn = isOn;
        var (clip, opposite) = isOn ? (startedHoveringClip, stoppedHoveringClip) : (stoppedHoveringClip, startedHoveringClip);
        // A change in the middle of the opposite clip starts the new one at the mirrored point, so
        // that the display doesn't jump: 0.3 into the one gives 1 - 0.3 = 0.7 in the other.
        // Otherwise it starts at 0.
        float from = displayAnimation.IsPlaying && displayAnimation.Clip == opposite ? 1f - displayAnimation[opposite.Name].NormalizedTime : 0f;
        displayAnimation.PlayForwards(clip, from);
        if ((isOn ? startedHoveringSound : stoppedHoveringSound) is { } sound) this.PlayHere(sound);
    }
}
