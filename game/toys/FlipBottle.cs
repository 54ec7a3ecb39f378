/*
 * Rewards a throw in three steps: a grab clears isFlipped, letting go sets it a frame later if the
 * spin is enough, and OnFrame gives the reward once the body sleeps upright. The reward clears the
 * flag, so resting on does not repeat it.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Thrown with a spin, and it lands on its foot: somebody cheers.</summary>
public class FlipBottle : Component
{
    /// <summary>Radians a second, squared.</summary>
    private const float EnoughSpin = 8f;
    /// <summary>
    /// Up.y is the cosine of the tilt, so this allows a lean of about 11 degrees.
    /// </summary>
    private const float Upright = 0.98f;

    [Authored] private Transform centerOfMass;
    [Authored] private PickupableItem intItem;
    [Authored] private Body rb;
    [Authored] private ParticleSystem particleToPlay;

    /// <summary>One after the other, and over again.</summary>
    [Authored] private SoundClip[] soundClipToPlay = [];

    private bool isFlipped;
    private int timeFlipped;

    protected override void OnStarted() => rb.CenterOfMass = centerOfMass.LocalPosition;

    protected override void OnEnabled()
    {
        intItem.OnGrabbed += IntItem_OnGrabbed;
        intItem.OnReleasedWasNotSwappedBetweenHands += IntItem_OnLetGo;
    }

    protected override void OnDisabled()
    {
        intItem.OnGrabbed -= IntItem_OnGrabbed;
        intItem.OnReleasedWasNotSwappedBetweenHands -= IntItem_OnLetGo;
    }

    private void IntItem_OnGrabbed(GrabbableItem item, InteractionHandController hand) => isFlipped = false;
    private void IntItem_OnLetGo(GrabbableItem item, InteractionHandController hand)
    {
        if (IsActive) Start(LookAtSpin());
    }

    /// <summary>The hand's push takes effect with the next step.</summary>
    private IEnumerator LookAtSpin()
    {
        yield return null;

        // Both sides are squared: 8 means about 2.8 radians a second, a little under half a turn.
        isFlipped = rb != null && rb.AngularVelocity.LengthSquared > EnoughSpin;
    }

    protected override void OnFrame()
    {
        if (!isFlipped || rb == null || !rb.IsAsleep || Transform.Up.y <= Upright) return;

        isFlipped = false;
        DoReward();
    }

    private void DoReward()
    {
        particleToPlay.Play();
        // timeFlipped counts rewards: with three clips they play 0, 1, 2 and then 0 again.
        AudioManager.Instance.Play(soundClipToPlay[timeFlipped++ % soundClipToPlay.Length], Transform.Position, 1f, 1f);
    }
}
