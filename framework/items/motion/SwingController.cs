/*
 * Plays a swing sound when a held object moves fast enough. While it is held, OnFrame starts a
 * look whenever none is waiting; each look takes the speed from the distance moved since the last
 * one and may start PlaySound, which holds off further sounds for a pause. Grab and release decide
 * whether looks are made.
 */
using System.Collections;
using QuillfenVR.Audio;

namespace QuillfenVR;

/// <summary>A held thing that is swung is heard: a bat, a sword, a racket.</summary>
public class SwingController : Component
{
    /// <summary>Metres a second: faster than any arm, so the hand was somewhere else at once.</summary>
    private const float Jump = 100f;

    [Authored] private GrabbableItem grabbableItem;
    [Authored] private float minimumVelocityToSwing = 1.5f, velocityForMaxVolume = 5f;

    // Seconds.
    [Authored] private float timeToWaitBetweenSwings = 0.2f, refreshRate = 0.05f;
    [Authored] private SoundClip[] swingClips = [];

    private Wait waitBetweenSwings, waitBetweenLooks;
    private Vector3 prevPos;
    private bool isHeld, isFirstTime = true, isUpdatingVelocity, isSoundPlaying;

    protected override void OnCreated() => (waitBetweenSwings, waitBetweenLooks) = (Wait.Seconds(timeToWaitBetweenSwings), Wait.Seconds(refreshRate));

    /// <summary>
    /// A flag left set by a coroutine that was cut short would block every later look or sound.
    /// </summary>
    protected override void OnEnabled()
    {
        (isUpdatingVelocity, isSoundPlaying) = (false, false);
        if (grabbableItem == null) grabbableItem = GetAbove<GrabbableItem>();
        if (grabbableItem == null) return;

        isHeld = grabbableItem.IsCurrInHand;
        grabbableItem.OnGrabbed += GrabbableItem_OnGrabbed;
        grabbableItem.OnReleased += GrabbableItem_OnReleased;
    }

    protected override void OnDisabled()
    {
        if (grabbableItem is null) return;

        grabbableItem.OnGrabbed -= GrabbableItem_OnGrabbed;
        grabbableItem.OnReleased -= GrabbableItem_OnReleased;
    }

    private void GrabbableItem_OnGrabbed(GrabbableItem item, InteractionHandController hand) => isHeld = true;
    private void GrabbableItem_OnReleased(GrabbableItem item, InteractionHandController hand) => (isHeld, isFirstTime) = (false, true);

    protected override void OnFrame()
    {
        if (isHeld && !isUpdatingVelocity) Start(UpdateVelocity());
    }

    private IEnumerator UpdateVelocity()
    {
        float velocity = Vector3.Distance(Transform.Position, prevPos) / refreshRate;
        prevPos = Transform.Position;
        // The stored position may date from long before the grab, so the first look after a
        // release only renews it.
        if (isFirstTime)
        {
            isFirstTime = false;
            yield break;
        }
        // With the default rate, 0.1 metres between looks counts as 2 metres a second, a swing; 5
        // metres or more is a jump and stays silent.
        if (!isSoundPlaying && swingClips.Length > 0 && velocity < Jump && velocity >= minimumVelocityToSwing) Start(PlaySound(velocity));
        isUpdatingVelocity = true;
        yield return waitBetweenLooks;

        isUpdatingVelocity = false;
    }

    private IEnumerator PlaySound(float velocity)
    {
        isSoundPlaying = true;
        // With the defaults the volume is 0.32 at 1.5 metres a second and 0.6 from 5 upwards.
        AudioManager.Instance?.Play(MathUtils.Random(swingClips), Transform, 0.2f + (0.4f * Maths.Clamp01(velocity / velocityForMaxVolume)), SharedRandom.Range(0.8f, 1.1f));
        yield return waitBetweenSwings;

        isSoundPlaying = false;
    }
}
