/*
 * Starts particles and two sounds when an item enters the zone without rising faster than the
 * limit. The particle objects are active only during a celebration: a delayed call switches them
 * off again, and each new score restarts that delay.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Celebrates every ball that drops through.</summary>
public class BasketballHoopController : Component
{
    private const float Celebration = 5f; // seconds

    /// <summary>Under the ring.</summary>
    [Authored] private PickupableItemCollectionZone itemZone;
    [Authored] private ParticleSystem[] pfxToPlay = [];
    [Authored] private SoundClip audioToPlay, swishSound;

    /// <summary>Metres a second upwards: below zero, it has to fall so fast.</summary>
    [Authored] private float maxItemVerticalSpeed;

    protected override void OnEnabled()
    {
        DisableParticles();
        itemZone.OnPropertyItemEntered += ItemZone_OnPropertyItemEntered;
    }

    protected override void OnDisabled()
    {
        itemZone.OnPropertyItemEntered -= ItemZone_OnPropertyItemEntered;
        // Keeps the delayed call from arriving after disabling; OnEnabled clears particles that
        // were left on.
        TimeManager.CancelInvoke(DisableParticles);
    }

    private void ItemZone_OnPropertyItemEntered(PickupableItem item)
    {
        // With a limit of -1, a vertical speed of -2 counts and -0.5 doesn't. Items without a body
        // are ignored.
        if (item.Rigidbody is not { } body || body.Velocity.y > maxItemVerticalSpeed) return;

        // Without this, balls at 0 and 3 seconds would end the second celebration at 5 instead of
        // 8.
        TimeManager.CancelInvoke(DisableParticles);
        foreach (var particles in pfxToPlay)
        {
            particles.SceneObject.SetActive(true);
            particles.Play();
        }
        TimeManager.Invoke(DisableParticles, Celebration);
        AudioManager.Instance.Play(audioToPlay, itemZone.Transform.Position);
        AudioManager.Instance.Play(swishSound, itemZone.Transform.Position);
    }

    public void DisableParticles()
    {
        foreach (var particles in pfxToPlay) particles.SceneObject.SetActive(false);
    }
}
