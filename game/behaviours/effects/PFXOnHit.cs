/*
 * Shows a particle effect on a hard enough contact and hides it again after a set time. Its object
 * is off between hits, and enabling or disabling this component hides it too.
 */
using QuillfenVR;

/// <summary>Dust, feathers or stars when it is hit.</summary>
public class PFXOnHit : Component
{
    [Authored] private ParticleSystem pfx;

    /// <summary>Metres a second.</summary>
    [Authored] private float minHitForce = 0.3f;

    // Seconds.
    [Authored] private float hitCooldown = 0.3f, turnOffAfterTime = 10f;

    private float lastHitTime = float.NegativeInfinity;

    protected override void OnEnabled() => DisableParticles();

    protected override void OnDisabled()
    {
        TimeManager.CancelInvoke(DisableParticles);
        DisableParticles();
    }

    protected override void OnContactBegan(Contact contact)
    {
        // A contact that is too weak leaves lastHitTime alone, so it does not hold up a stronger
        // one right after it.
        if (!IsActive || Time.Now - lastHitTime <= hitCooldown || contact.RelativeVelocity.Length <= minHitForce) return;

        lastHitTime = Time.Now;
        // With 10 seconds set, hits at 0 and 8 keep the effect until 18; the first timer would
        // have ended it at 10.
        TimeManager.CancelInvoke(DisableParticles);
        pfx.SceneObject.SetActive(true);
        pfx.Play();
        TimeManager.Invoke(DisableParticles, turnOffAfterTime);
    }

    public void DisableParticles() => pfx.SceneObject.SetActive(false);
}
