/*
 * Deflates a cushion while it is squeezed and fills it after. A grab starts sound, particles and
 * the Flap routine; Flap keeps farting true until the release or the end of its time. OnFrame
 * reads that flag to shrink the body and use up air, and once neither farting nor grabbing holds,
 * it gives both back twice as fast.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Squeezed, it lets its air out, and everybody hears it. Let go, it fills again.</summary>
public class TootCushion : Component
{
    // What is given for a step happens so often a second.
    private const float Steps = 90f;
    private const float Smallest = 0.35f, Particles = 100f, DeepEnough = 0.9f;

    /// <summary>Seconds a flap takes, and how far it goes each step.</summary>
    [Authored] private float flapTime = 0.05f;
    [Authored] private Vector3 flapStep = new(0f, 0f, 1f);
    [Authored] private Transform bodyTransform, flapGimble;
    [Authored] private SoundClip tootSound, refillSound;

    /// <summary>How much of its size it loses, each step.</summary>
    [Authored] private Vector3 deflateSpeed = new(0.004f, 0.008f, 0.004f);

    /// <summary>Seconds that the air lasts.</summary>
    [Authored] private float maxFartTime = 1.5f;
    [Authored] private GrabbableItem grabbable;
    [Authored] private AudioSourceHelper audioSourceHelper;
    [Authored] private ParticleSystem tootParticles, bubbleFX;
    [Authored] private BuoyancyBodyController buoyancyBodyController;

    /// <summary>
    /// Seconds of air used up: 0 is full, maxFartTime is empty.
    /// </summary>
    private float fartingTick;
    private bool farting, grabbing;
    private Routine flapRoutine;

    protected override void OnEnabled()
    {
        tootParticles.Rate = 0f;
        grabbable.OnGrabbed += Grabbable_OnGrabbed;
        grabbable.OnReleased += Grabbable_OnReleased;
    }

    protected override void OnDisabled()
    {
        grabbable.OnGrabbed -= Grabbable_OnGrabbed;
        grabbable.OnReleased -= Grabbable_OnReleased;
        // The release is no longer heard from here on, so the hold ends now; otherwise the cushion
        // could not fill again.
        grabbing = false;
    }

    private void Grabbable_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        audioSourceHelper.Stop();
        audioSourceHelper.Play(tootSound);
        grabbing = true;
        tootParticles.Rate = Particles;
        StartOnce(ref flapRoutine, Flap());
        if (buoyancyBodyController.PercentageUnderwater > DeepEnough) bubbleFX.Play();
    }

    private void Grabbable_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        audioSourceHelper.Stop();
        audioSourceHelper.Play(refillSound);
        // Clearing farting also ends the loop in Flap when it next runs.
        farting = grabbing = false;
        tootParticles.Rate = 0f;
        bubbleFX.Stop();
    }

    private IEnumerator Flap()
    {
        try
        {
            farting = true;
            // Starting half way makes the first flap half as long, so that the swing is centred.
            // At 90 degrees a second and 0.05 seconds a flap, it goes about 2.25 degrees one way,
            // then 4.5 back and forth.
            float tick = flapTime * 0.5f;
            int way = 1;
            // This time starts anew with each squeeze, while fartingTick carries over. A cushion
            // squeezed again half full can flap to the end, but shrinks only until its air is
            // gone.
            for (float total = 0f; farting && total <= maxFartTime; total += Time.Delta)
            {
                tick += Time.Delta;
                flapGimble.LocalRotation *= Quaternion.Euler(flapStep * (way * Steps * Time.Delta));
                if (tick >= flapTime) (tick, way) = (0f, -way);
                yield return null;
            }
        }
        finally
        {
            farting = false;
            if (tootParticles) tootParticles.Rate = 0f;
            // The steps are of uneven length and don't add up to 0, so the flap is set straight.
            if (flapGimble) flapGimble.LocalRotation = Quaternion.Identity;
        }
    }

    protected override void OnFrame()
    {
        if (farting && fartingTick < maxFartTime)
        {
            fartingTick += Time.Delta;
            Grow(-1f);
        }
        // Still held, it stays flat even when the air is out.
        if (farting || grabbing || fartingTick <= 0f) return;

        // Air comes back at the double speed of the growth below: 1.5 seconds of it take 0.75.
        fartingTick = MathF.Max(0f, fartingTick - (2f * Time.Delta));
        Grow(2f);
    }

    private void Grow(float speed)
    {
        // At 0.004 a step, x loses 0.36 a second and goes from 1 to 0.46 in 1.5 seconds; y, at
        // twice that, stops at 0.35 after about 0.9. Filling stops at 1, so y is full before x.
        var size = bodyTransform.LocalScale + (deflateSpeed * (speed * Steps * Time.Delta));
        bodyTransform.LocalScale = new(Math.Clamp(size.x, Smallest, 1f), Math.Clamp(size.y, Smallest, 1f), Math.Clamp(size.z, Smallest, 1f));
    }
}
