using System.Collections;
using QuillfenVR;

// It watches the hands around it, and warns before it flees.
public partial class CritterController
{
    private const float SureOfHandAfter = 0.15f; // seconds of good tracking

    [Authored] private SphereCollider bodyPartTrigger;
    [Authored] private BodyPartItemCollectionZone bodyPartZone;

    /// <summary>Degrees across: warnings are heard from those whom the player looks at.</summary>
    [Authored] private float warningAudioViewAngle = 30f;

    // Warnings a second.
    [Authored] private float minWarningRate = 1f, maxWarningRate = 3f;
    [Authored] private SoundClip[] warningClips = [];
    [Authored] private BaseTemplateSpawner warningPfxSpawner;

    private float sensitiveSpeedThreshold = 2f, sensitivity, lastWarningTime, stopWarningPFXDelay;
    private float? trueMaxWarningRate;
    private ParticleSystem warningPfx;

    /// <summary>No warning cuts off the one before. Asked for when the first is due: until then the clips may still be in the making.</summary>
    private float TrueMaxWarningRate => trueMaxWarningRate ??=
        warningClips.Length == 0 ? maxWarningRate : MathF.Min(maxWarningRate, 1f / warningClips.Max(static c => c.Length));

    private void PrepareWarnings()
    {
        // The spawner itself is gone: the particles stand in its place.
        if (warningPfxSpawner is not { LastSpawnedObject: { } particles }) return;

        warningPfx = particles.Get<ParticleSystem>();
        stopWarningPFXDelay = warningPfx.Life.High;
        particles.SetActive(false);
    }

    private IEnumerator SitAndSense()
    {
        StartSensitiveIdling();
        float noticed = 0.25f * sensitiveSpeedThreshold;
        sensitivity = 0f;
        while (true)
        {
            float fastest = 0f;
            foreach (var hand in bodyPartZone.DetectedHandControllers)
            {
                if (hand.IsUsingHandTracking(out var bare) && bare.GetHighQualityTrackingSustainedTime() <= SureOfHandAfter) continue;

                float speed = hand.InteractionHandController.GetHandVelocity().Length;
                if (speed >= sensitiveSpeedThreshold)
                {
                    ForceFleeState();
                    yield break;
                }
                if (speed >= noticed) fastest = MathF.Max(fastest, speed);
            }
            sensitivity = fastest > 0f && sensitiveSpeedThreshold != noticed ? Maths.Clamp01((fastest - noticed) / (sensitiveSpeedThreshold - noticed)) : 0f;
            ReflectSensitivity(sensitivity);
            yield return null;
        }
    }

    /// <param name="amount">0 is at ease, 1 about to flee.</param>
    protected virtual void ReflectSensitivity(float amount)
    {
        if (amount <= 0f || Time.Now - lastWarningTime <= 1f / Maths.Lerp(minWarningRate, TrueMaxWarningRate, amount)) return;

        lastWarningTime = Time.Now;
        if (warningClips.Length > 0
            && Vector3.Angle(playerEyeTransform.Forward, Transform.Position - playerEyeTransform.Position) <= 0.5f * warningAudioViewAngle)
        {
            var clip = MathUtils.Random(warningClips);
            Play(clip);
            StartPlayingIntermittantSounds(clip.Length);
        }
        PlayWarningPFX();
    }

    public void PlayWarningPFX()
    {
        if (warningPfx == null) return;

        StopWarningPFX();
        warningPfx.SceneObject.SetActive(true);
        warningPfx.Play();
        TimeManager.Invoke(StopWarningPFX, stopWarningPFXDelay);
    }

    public void StopWarningPFX()
    {
        TimeManager.CancelInvoke(StopWarningPFX);
        if (warningPfx == null) return;

        warningPfx.Stop();
        warningPfx.Clear();
        warningPfx.SceneObject.SetActive(false);
    }
}
