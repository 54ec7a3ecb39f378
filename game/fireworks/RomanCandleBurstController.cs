/*
 * Flies one pooled ball from launch to return. Shoot stores the pool and starts Fly, which pushes
 * the ball off, waits for a hit or the time limit, stops it where it is, pops it and fades the
 * light. GoHome then gives it back to the pool. Balls are used again, so Fly sets up the physics
 * and the hit flag anew each time.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A glowing ball that flies with a trail, and pops where it hits something or after a while.</summary>
public class RomanCandleBurstController : Component
{
    private const float SecondsToFade = 0.5f, SecondsToVanish = 4f;

    [Authored] private Light BurstLight;
    [Authored] private Body rb;

    /// <summary>Metres a second.</summary>
    [Authored] private float shootForce = 9f;
    [Authored] private float timeBeforeForceExplode = 1.6f;
    [Authored] private CollisionEvents collisions;
    [Authored] private ParticleSystem trailParticles, explodeParticles;
    [Authored] private SoundClip explodeClip;
    [Authored] private AudioSourceHelper optionalAudioPreset;

    /// <summary>
    /// Set from Shoot until GoHome, so a value in OnEnabled means that a flight was broken off. A
    /// ball that went home has null here and just waits for Shoot.
    /// </summary>
    private ObjectPool<RomanCandleBurstController> home;
    private bool hitSomething;

    protected override void OnEnabled()
    {
        collisions.OnEnterCollision += Collisions_OnEnterCollision;
        if (home is not null) Start(GoHome(afterSeconds: 0f)); // its place slept while it flew
    }

    protected override void OnDisabled()
    {
        collisions.OnEnterCollision -= Collisions_OnEnterCollision;
        // A flight is not resumed later; OnEnabled sends the ball home instead.
        StopRoutines();
    }

    private void Collisions_OnEnterCollision(CollisionEvents events, Contact contact) => hitSomething = true;

    /// <param name="bursts">Where it goes back to when all is over.</param>
    public void Shoot(ObjectPool<RomanCandleBurstController> bursts)
    {
        home = bursts;
        Start(Fly());
    }

    private IEnumerator Fly()
    {
        hitSomething = false;
        rb.DetectsCollisions = true;
        rb.IsKinematic = false;
        rb.Velocity = Transform.Forward * shootForce;
        BurstLight.SceneObject.SetActive(!FenPlatformManager.IsPerformanceLevelBelowStandard);
        trailParticles.Play();
        for (float t = 0f; t < timeBeforeForceExplode && !hitSomething; t += Time.Delta)
        {
            // Flickers between 0.95 and 1.45, about three times a second.
            BurstLight.Intensity = (MathF.Sin(Time.Now * 20f) * 0.25f) + 1.2f;
            yield return null;
        }
        // Without collisions and kinematic, it stays where it hit while it pops.
        rb.DetectsCollisions = false;
        rb.IsKinematic = true;
        trailParticles.Stop();
        explodeParticles.Play();
        AudioManager.Instance.Play(explodeClip, optionalAudioPreset, Transform);
        // Flashes up to 2, above the brightest flicker, and falls evenly to 0: a quarter of the
        // way gives 1.5.
        yield return Wait.Over(SecondsToFade, way => BurstLight.Intensity = 2f - (2f * way));
        BurstLight.SceneObject.SetActive(false);
        yield return GoHome(SecondsToVanish);
    }

    private IEnumerator GoHome(float afterSeconds)
    {
        yield return Wait.Seconds(afterSeconds);

        var bursts = home;
        // Cleared before Release, so that OnEnabled finds no old pool when the ball is next taken
        // out.
        home = null;
        bursts.Release(this);
    }
}
