/*
 * Turns the speed of a held claw into the width of its trails and the strength of a looping sound.
 * While it is held, each update measures the speed anew; letting go starts a routine that narrows
 * the trails to their least width, and the next grab stops it.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Scratches the air: the faster the swipe, the wider the marks.</summary>
public class BearClawMarks : Component
{
    [Authored] private PickupableItem pickupable;
    [Authored] private Trail[] clawTrails = [];
    [Authored] private PointVelocityTracker velocityTracker;

    // Metres a second, and metres.
    [Authored] private FloatRange speedRange = new(2f, 5f), trailWidthRange = new(0f, 0.03f);

    /// <summary>Seconds until they are gone.</summary>
    [Authored] private float resetTrailWidthTime = 0.4f;
    [Authored] private VelocityBasedLoopingSoundController loopingSoundController;

    private Routine resetTrailWidthRoutine;

    protected override void OnEnabled()
    {
        pickupable.OnGrabbed += Pickupable_OnGrabbed;
        pickupable.OnGrabbedUpdate += Pickupable_OnGrabbedUpdate;
        pickupable.OnReleased += Pickupable_OnReleased;
        SetWidth(trailWidthRange.min);
    }

    protected override void OnDisabled()
    {
        pickupable.OnGrabbed -= Pickupable_OnGrabbed;
        pickupable.OnGrabbedUpdate -= Pickupable_OnGrabbedUpdate;
        pickupable.OnReleased -= Pickupable_OnReleased;
    }

    /// <summary>
    /// Otherwise a running fade and the held updates would both write the width.
    /// </summary>
    private void Pickupable_OnGrabbed(GrabbableItem item, InteractionHandController hand) => Stop(resetTrailWidthRoutine);

    private void Pickupable_OnGrabbedUpdate(GrabbableItem item, InteractionHandController hand)
    {
        // With the default range of 2 to 5, a speed of 3.5 gives 0.5 and so a width of 0.015;
        // slower than 2 stays at 0, faster than 5 at 1.
        float strength = Maths.Clamp01(speedRange.InverseLerp(velocityTracker.Velocity.Length));
        SetWidth(trailWidthRange.Lerp(strength));
        if (loopingSoundController != null) loopingSoundController.VelocityChanged(strength);
    }

    private void Pickupable_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        // Starts no routine on an inactive component; OnEnabled sets the least width anyway.
        if (IsActive) resetTrailWidthRoutine = Start(Fade());
    }

    private IEnumerator Fade()
    {
        // One trail speaks for the rest, since SetWidth gives them the same width. The list must
        // hold at least one.
        float from = clawTrails[0].Width;
        yield return Wait.Over(resetTrailWidthTime, way => SetWidth(Maths.Lerp(from, trailWidthRange.min, way)));
    }

    private void SetWidth(float width)
    {
        foreach (var trail in clawTrails) trail.Width = width;
    }
}
