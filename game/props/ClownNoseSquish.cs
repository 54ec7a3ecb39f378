/*
 * Flattens a nose while it is held and makes it honk and swell for a moment when it hits
 * something. Grabbing and letting go start Squish, which moves squishInfluence between 0 and 1;
 * UpdateNose turns that into a shape. A contact starts Bump, which sets the scale itself. Both
 * write to the same transform, so a grab stops the bump and a hit stops the squish.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A soft nose: flat in the hand that squeezes it, and loud where it hits something.</summary>
public class ClownNoseSquish : Component
{
    [Authored] private Transform noseTransform;
    [Authored] private GrabbableItem grabbable;

    /// <summary>Its depth when it is squeezed all the way.</summary>
    [Authored] private float squishMinScale = 0.7f;
    [Authored] private float squishTransitionTime = 0.2f, hitHonkCooldownTime = 0.2f, hitHonkTweenTime = 0.2f; // seconds
    [Authored] private float hitHonkTweenScale = 1.15f;
    [Authored] private SoundClip honkClip;

    /// <summary>
    /// The lowest float makes the time since the last honk huge, so the very first hit is heard.
    /// </summary>
    private float squishInfluence, lastHitHonkTime = float.MinValue;
    private Vector3 squishAxis;
    private Routine squishRoutine, bumpRoutine;

    protected override void OnEnabled()
    {
        grabbable.OnGrabbed += Grabbable_OnGrabbed;
        grabbable.OnGrabbedUpdate += Grabbable_OnGrabbedUpdate;
        grabbable.OnReleased += Grabbable_OnReleased;
    }

    protected override void OnDisabled()
    {
        grabbable.OnGrabbed -= Grabbable_OnGrabbed;
        grabbable.OnGrabbedUpdate -= Grabbable_OnGrabbedUpdate;
        grabbable.OnReleased -= Grabbable_OnReleased;
        // Back to full shape here, because with the listeners gone no release would do it.
        squishInfluence = 0f;
        noseTransform.LocalScale = Vector3.One;
    }

    private void Grabbable_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        Stop(bumpRoutine);
        SquishTo(1f);
    }

    private void Grabbable_OnGrabbedUpdate(GrabbableItem item, InteractionHandController hand)
    {
        squishAxis = hand.Transform.Right;
        UpdateNose();
    }

    private void Grabbable_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        // A running bump has already set squishInfluence to 0 and ends at full size, so there is
        // nothing left to let out.
        if (IsActive && bumpRoutine is not { IsRunning: true }) SquishTo(0f);
    }

    private void UpdateNose()
    {
        // Turns the nose's own z axis along the hand's right, so that the z scale below flattens
        // it in that direction. With squishMinScale 0.7, an influence of 0.5 gives a depth of
        // 0.85, and 1 gives 0.7.
        noseTransform.Rotation = Quaternion.LookRotation(squishAxis, Vector3.Up);
        noseTransform.LocalScale = new Vector3(1f, 1f, 1f - (squishInfluence * (1f - squishMinScale)));
    }

    private void SquishTo(float target)
    {
        Stop(squishRoutine);
        squishRoutine = Start(Squish(target));
    }

    private IEnumerator Squish(float target)
    {
        // Starts from the present influence, so letting go halfway through a squeeze does not make
        // the nose jump.
        float start = squishInfluence;
        yield return Wait.Over(squishTransitionTime, way =>
        {
            squishInfluence = Maths.Lerp(start, target, way);
            // While it is held, the grab update redraws the nose. After release nobody else does,
            // so the way back to 0 draws itself.
            if (target == 0f) UpdateNose();
        });
    }

    protected override void OnContactBegan(Contact contact)
    {
        // Only a honk restarts the wait. With 0.2 seconds, after a honk at 0 a hit at 0.15 is
        // ignored and one at 0.25 is heard.
        if (Time.Now - lastHitHonkTime <= hitHonkCooldownTime) return;

        lastHitHonkTime = Time.Now;
        AudioManager.Instance.Play(honkClip, Transform);
        Stop(bumpRoutine);
        Stop(squishRoutine);
        bumpRoutine = Start(Bump());
    }

    private IEnumerator Bump()
    {
        squishInfluence = 0f;
        // Half a sine wave: size 1 at the start, hitHonkTweenScale at half time, and 1 again at
        // the end.
        yield return Wait.Over(hitHonkTweenTime, way =>
            noseTransform.LocalScale = Vector3.One * Maths.Lerp(1f, hitHonkTweenScale, MathF.Sin(MathF.PI * way)));
        // The hit broke off the squeeze, so a nose still in the hand is pressed flat again from 0.
        if (grabbable.IsCurrInHand) SquishTo(1f);
    }
}
