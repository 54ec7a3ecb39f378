/*
 * Works out each frame how far thumb, index and grip are bent, and poses the finger colliders by
 * that. The amounts come from the curls of a tracked bare hand, or else from the controller's
 * touches and pulls. MoveColliders then reads them as an OK sign, a raised thumb, a pointing
 * finger or a resting hand, and copies the matching place onto each collider. It runs only once
 * OverrideFingerCollidersViaHandFollower has handed over colliders and follower; until then only
 * the amounts change.
 */
using QuillfenVR.HandTracking;

namespace QuillfenVR;

/// <summary>Where the colliders of a hand's fingers go: the index alone, the others together, and the thumb.</summary>
public sealed class FingerColliders
{
    [Authored] public Transform index, indexPointing, indexOk;
    [Authored] public Transform allFingers, allFingersResting, allFingersFlex, allFingersOk;
    [Authored] public Transform thumb, thumbRest, thumbsUp, thumbOk;
}

/// <summary>Lets the hand's solid fingers follow the player's: a pointing finger presses a button, a fist knocks.</summary>
public class FingerAnimator : Component
{
    private const float PulledFrom = 0.01f, TouchedIndex = 0.4f, Most = 0.75f;
    private const float SecondsToTouch = 0.15f;
    private const float Stretched = 0.25f; // of a bare finger, which is never quite straight

    [Authored] private InteractionHandController interactionHandController;
    [Authored] private TrackedController trackedController;

    private FingerColliders colliders;
    private PhysicsItem follower;

    // How far each is down: 0 to 1.
    public float ThumbAmount { get; private set; }
    public float IndexAmount { get; private set; }
    public float GripAmount { get; private set; }

    public void OverrideFingerCollidersViaHandFollower(FingerColliders colliders, PhysicsItem follower) =>
        (this.colliders, this.follower) = (colliders, follower);

    protected override void OnFrame()
    {
        if (interactionHandController.HandController.IsUsingHandTracking(out var bare)) Follow(bare.Grab.FingerCurlPercentage);
        else FollowController();
        if (colliders != null) MoveColliders();
    }

    private void Follow(float[] curls)
    {
        ThumbAmount = Bent(curls[(int)HandFinger.Thumb]);
        IndexAmount = Bent(curls[(int)HandFinger.Index]);
        GripAmount = Bent((curls[(int)HandFinger.Middle] + curls[(int)HandFinger.Ring] + curls[(int)HandFinger.Pinky]) / 3f);

        // A curl of 0.2 counts as 0, one of 0.3 stays 0.3, and one of 0.9 becomes 0.75; the exact
        // 0 matters, as MoveColliders tests for it.
        static float Bent(float curl) => curl < Stretched ? 0f : MathF.Min(curl, Most);
    }

    private void FollowController()
    {
        ThumbAmount = Maths.Clamp01(ThumbAmount + ((IsThumbDown() ? 1f : -1f) * Time.Delta / SecondsToTouch));
        IndexAmount = Math.Clamp(NextIndexAmount(), 0f, Most);
        GripAmount = Math.Clamp(trackedController.GetButtonRaw(TrackedController.ControllerButton.Grip), 0f, Most);
    }

    private bool IsThumbDown() =>
        trackedController.GetButtonTouch(TrackedController.ControllerButton.Joystick)
        || trackedController.GetButtonTouch(TrackedController.ControllerButton.AButton)
        || trackedController.GetButtonTouch(TrackedController.ControllerButton.BButton);

    private float NextIndexAmount()
    {
        float pull = trackedController.GetButtonRaw(TrackedController.ControllerButton.Trigger);
        // A pull starts where a touch ends: half a pull gives 0.4 + 0.6 * 0.5 = 0.7, and the
        // caller cuts a full one from 1 to 0.75.
        if (pull > PulledFrom) return TouchedIndex + ((1f - TouchedIndex) * pull);

        float step = TouchedIndex * Maths.Clamp01(Time.Delta / SecondsToTouch);
        // A resting finger climbs to 0.4 in 0.15 seconds, and drops to it at once after a pull; a
        // lifted one sinks at the same pace, and the caller's clamp stops it at 0.
        return trackedController.GetButtonTouch(TrackedController.ControllerButton.Trigger) ? MathF.Min(IndexAmount + step, TouchedIndex) : IndexAmount - step;
    }

    private void MoveColliders()
    {
        bool grips = GripAmount > PulledFrom, isIndexDown = IndexAmount >= TouchedIndex;
        // At most one of the three holds: the OK sign needs an open grip and the others a closed
        // one, and of these the index is bent for the raised thumb and exactly 0 for pointing.
        bool isOk = !grips && ThumbAmount > 0f && isIndexDown, isThumbUp = grips && ThumbAmount == 0f && IndexAmount > 0f, points = grips && IndexAmount == 0f;
        // The single | runs both calls; with || a change of the index would leave the thumb
        // unswitched.
        bool changed = Switch(colliders.index, isOk || points) | Switch(colliders.thumb, isOk || isThumbUp);
        changed |= Put(colliders.index, isOk ? colliders.indexOk : colliders.indexPointing);
        // A hand that closes over a button presses it with the fingers, too, or a mouse would miss some.
        changed |= Put(colliders.allFingers, points ? colliders.allFingersFlex : isOk ? colliders.allFingersOk : colliders.allFingersResting);
        changed |= Put(colliders.thumb, isThumbUp ? colliders.thumbsUp : isOk ? colliders.thumbOk : colliders.thumbRest);
        // Hand and follower recalculate only in a frame where some collider was switched or moved.
        if (!changed) return;

        interactionHandController.HandPhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
        follower.RecalculateCollidersSettingsChangeAndSendEvents();
    }

    /// <summary>A finger that isn't stretched is part of the hand.</summary>
    private static bool Switch(Transform finger, bool stretched)
    {
        if (finger.SceneObject.ActiveSelf == stretched) return false;

        finger.SceneObject.SetActive(stretched);
        return true;
    }

    /// <summary>
    /// Only local values are copied, so collider and place need a common parent to coincide.
    /// </summary>
    private static bool Put(Transform collider, Transform place)
    {
        if (collider.LocalPosition == place.LocalPosition && collider.LocalRotation == place.LocalRotation) return false;

        collider.SetLocalPose(place.LocalPosition, place.LocalRotation);
        return true;
    }
}
