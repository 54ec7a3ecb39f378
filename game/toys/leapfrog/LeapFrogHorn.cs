/*
 * Turns each grab into one honk: the hand is made to let go, animation and sound play, listeners
 * are told, and the grabbable stays off for a pause before it can be taken again.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Whoever takes hold of it honks.</summary>
public class LeapFrogHorn : Component
{
    [Authored] private GrabbableItem grabbable;
    [Authored] private ClipPlayer anim;
    [Authored] private AudioSourceHelper audioSource;
    [Authored] private float delayedReactivation = 1f; // seconds

    /// <summary>
    /// The empty handler lets the event be raised without a null check when nobody listens.
    /// </summary>
    public event Action OnHonked = delegate { };

    protected override void OnEnabled() => grabbable.OnGrabbed += Grabbable_OnGrabbed;
    protected override void OnDisabled() => grabbable.OnGrabbed -= Grabbable_OnGrabbed;

    private void Grabbable_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        hand.TryRelease(applyReleaseForces: true, forced: true);
        anim.Play();
        audioSource.Play();
        Start(Rest());
        OnHonked();
    }

    private IEnumerator Rest()
    {
        try
        {
            grabbable.Enabled = false;
            yield return Wait.Seconds(delayedReactivation);
        }
        finally
        {
            // Stands in a finally block so that the grabbable comes back even if the routine is
            // disposed during its wait.
            grabbable.Enabled = true;
        }
    }
}
