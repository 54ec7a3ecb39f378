/*
 * Plays one clip on a grab and another on a release, but only while hand tracking is in use. Each
 * change of controller type calls Listen, which adds or removes the two handlers on the
 * interaction controller; destroying the component removes them too.
 */
namespace QuillfenVR.Audio;

/// <summary>Bare hands feel no click when they take hold of something: they hear it.</summary>
public class HandTrackingAudio : Component
{
    [Authored] private InteractionHandController interactionHandController;
    [Authored] private AudioSourceHelper handAudioSourceHelper;
    [Authored] private SoundClip releaseClip;
    [Authored] private SoundClip grabClip;
    [Authored] private float volume = 1f;

    private HandTrackingController handTrackingController;
    private bool isSubscribed;

    protected override void OnCreated()
    {
        handTrackingController = interactionHandController.HandController.HandTrackingController;
        if (handTrackingController != null) handTrackingController.ControllerTypeChanged += ControllerTypeChanged;
    }

    protected override void OnDestroyed()
    {
        if (handTrackingController != null) handTrackingController.ControllerTypeChanged -= ControllerTypeChanged;
        Listen(false);
    }

    private void ControllerTypeChanged() => Listen(Rig.IsUsingHandTracking);

    private void Listen(bool listens)
    {
        // A repeated call with the same value ends here; otherwise a second true would add the
        // handlers again, and each grab would play its clip twice.
        if (listens == isSubscribed || interactionHandController == null) return;

        isSubscribed = listens;
        if (listens)
        {
            interactionHandController.OnGrabSuccess += OnGrabbed;
            interactionHandController.OnReleasedGrabbable += OnReleased;
        }
        else
        {
            interactionHandController.OnGrabSuccess -= OnGrabbed;
            interactionHandController.OnReleasedGrabbable -= OnReleased;
        }
    }

    private void OnGrabbed(InteractionHandController hand, GrabbableItem item) => Play(grabClip);
    private void OnReleased(InteractionHandController hand, GrabbableItem item) => Play(releaseClip);

    private void Play(SoundClip clip)
    {
        // Set before each clip, so that a scale given to the source in the meantime doesn't carry
        // over.
        handAudioSourceHelper.VolumeScale = volume;
        handAudioSourceHelper.Play(clip);
    }
}
