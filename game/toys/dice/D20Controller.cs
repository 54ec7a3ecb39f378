/*
 * Waits after a throw until the die lies still, then looks which way its up axis points. Thrown
 * starts the Rolling routine and notes whether the die needs a tumble, which the next physics step
 * gives it. Up means the twenty, down the one, and any other side passes without a sound.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using static QuillfenVR.AchievementManager;

/// <summary>A die with twenty sides. It celebrates its best one, and its worst.</summary>
public class D20Controller : Component
{
    private const float Volume = 0.6f;

    /// <summary>Degrees off level at which a side still counts.</summary>
    private const float Slant = 10f;

    [Authored] private ParticleSystem roll20Particles, roll1Particles;
    [Authored] private SoundClip d20Sound, d1Sound;
    [Authored] private PickupableItem pickupable;
    [Authored] private AttachItem attachItem;

    private Routine rolling;
    private bool isToTumble;

    protected override void OnEnabled() => pickupable.OnReleasedWasNotSwappedBetweenHands += Thrown;

    protected override void OnDisabled()
    {
        pickupable.OnReleasedWasNotSwappedBetweenHands -= Thrown;
        roll20Particles.Stop(clears: true);
        roll1Particles.Stop(clears: true);
    }

    private void Thrown(GrabbableItem die, InteractionHandController hand)
    {
        // A release can come while the die is being switched off, when no routine should start.
        if (!IsActive) return;

        isToTumble = hand.IsLedByPointer;
        StartOnce(ref rolling, Rolling());
    }

    /// <summary>The hand gives it its speed after it has let go.</summary>
    protected override void OnPhysicsStep()
    {
        // The note holds for one step only. A die caught again or attached by then isn't tumbled,
        // nor is it later.
        if (isToTumble && !pickupable.IsCurrInHand && !attachItem.HasParent && pickupable.Rigidbody is { } body) Die.Tumble(body);
        isToTumble = false;
    }

    private IEnumerator Rolling()
    {
        while (pickupable.IsCurrInHand || pickupable.Rigidbody is { IsAsleep: false }) yield return null;
        // A die that was put into a holder hasn't been rolled.
        if (attachItem.HasParent) yield break;

        // A lean of 4 degrees counts as the twenty, one of 12 doesn't; the one is measured
        // likewise from straight down.
        if (Vector3.Angle(Transform.Up, Vector3.Up) < Slant)
        {
            Celebrate(d20Sound, roll20Particles);
            CompleteAchievement(TidewickAchievement.YoureANatural);
        }
        else if (Vector3.Angle(Transform.Up, Vector3.Down) < Slant) Celebrate(d1Sound, roll1Particles);
    }

    private void Celebrate(SoundClip sound, ParticleSystem particles)
    {
        this.PlayHere(sound, Volume);
        particles.Play();
    }
}
