/*
 * Simulates a ball in a round hollow by hand, without a physics body for it. Each frame adds
 * gravity to the ball's velocity, moves it, and puts it back on the wall if it has left the
 * hollow. Going from free to touching makes a rattle if it is hard enough, and starts the rolling
 * sound, whose volume follows the turning of the shaker; leaving the wall stops it. The simulation
 * rests while the rigidbody sleeps.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A ball rolls in its hollow, and rattles where it hits the wall.</summary>
public class ShakerController : PropertyItem
{
    private const float FramesPerSecond = 90f; // for which its ball was weighed
    private const float FullRoll = 45f, OtherSide = 90f; // degrees

    private static readonly Vector3 Gravity = new(0f, -0.0981f, 0f);

    /// <summary>The middle of the hollow.</summary>
    [Authored] private Transform centerPosition;
    [Authored] private float radius = 0.1f;
    [Authored] private SoundClip[] shakeSounds1 = [], shakeSounds2 = [];

    /// <summary>Heard while the ball rolls along the wall.</summary>
    [Authored] private AudioSourceHelper rotationShakeAudioSource;
    [Authored] private float minVol = 0.5f, maxVol = 1f;

    /// <summary>The share of its speed that the ball loses at the wall.</summary>
    [Authored] private float dampening = 0.9f;
    [Authored] private float gravityScaler = 1f, impactVelocityThreshold = 0.3f, minTimeBetweenShakes = 0.1f;

    /// <summary>
    /// Positions are in the world; ballVelocity is a distance for each 90th of a second, not for
    /// each second.
    /// </summary>
    private Vector3 ballPosition, ballVelocity, containerLastPosition, lastPlayedSoundPosition;
    private Quaternion containerLastQuaternion;
    private float lastShakeTime = float.NegativeInfinity;
    private bool isShakeSound1 = true, isTouching;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        (containerLastPosition, containerLastQuaternion) = (centerPosition.Position, centerPosition.Rotation);
        // The ball starts at rest on the bottom and counts as touching, so enabling makes no
        // rattle.
        ballPosition = lastPlayedSoundPosition = containerLastPosition + (Vector3.Down * radius);
        ballVelocity = default;
        isTouching = true;
    }

    protected override void OnFrame()
    {
        // No time passed would also mean dividing by zero steps below.
        if (Time.Delta <= 0f || PickupableItem.Rigidbody is not { IsAsleep: false }) return;

        // Frames of 1/90 second in this one: at 45 frames a second it is 2, so the ball moves
        // twice its velocity.
        float steps = Time.Delta * FramesPerSecond;
        var center = centerPosition.Position;
        var containerVelocity = (center - containerLastPosition) / steps;
        ballVelocity += Gravity * (gravityScaler * Time.Delta);
        ballPosition += ballVelocity * steps;
        var offset = ballPosition - center;
        if (offset.Length > radius)
        {
            // Only the first frame at the wall is a hit. The velocity is turned into a speed a
            // second for the threshold: 0.01 a step is 0.9.
            if (!isTouching) HitWall(ballVelocity.Length * FramesPerSecond);
            var way = offset.Normalized;
            ballPosition = center + (way * radius);
            // Must follow HitWall, which sets the volume to 0. A turn of 9 degrees in 2 steps is
            // 4.5 a step, a tenth of FullRoll, so the volume is 0.1.
            rotationShakeAudioSource.VolumeScale = Quaternion.Angle(centerPosition.Rotation, containerLastQuaternion) / steps / FullRoll;
            // With a dampening of 0.9, a tenth of the reflected velocity is left.
            ballVelocity = Vector3.Reflect(ballVelocity + containerVelocity, way) * (1f - dampening);
        }
        else if (isTouching)
        {
            isTouching = false;
            rotationShakeAudioSource.Stop();
        }
        (containerLastPosition, containerLastQuaternion) = (center, centerPosition.Rotation);
    }

    private void HitWall(float impact)
    {
        isTouching = true;
        // Only the speed above the threshold counts as force: an impact of 0.8 against 0.3 gives
        // 0.5, and so a volume of 0.75 between 0.5 and 1.
        if (impact > impactVelocityThreshold && Time.Now > lastShakeTime + minTimeBetweenShakes) PlayShakeSound(impact - impactVelocityThreshold);
        rotationShakeAudioSource.VolumeScale = 0f;
        rotationShakeAudioSource.Play();
    }

    private void PlayShakeSound(float force)
    {
        lastShakeTime = Time.Now;
        var center = centerPosition.Position;
        // Changes to the other set of sounds when the ball hits more than a quarter turn away from
        // where it last rattled, so shaking to and fro alternates between them.
        if (Vector3.Angle(ballPosition - center, lastPlayedSoundPosition - center) > OtherSide) isShakeSound1 = !isShakeSound1;
        lastPlayedSoundPosition = ballPosition;
        AudioManager.Instance.Play(MathUtils.Random(isShakeSound1 ? shakeSounds1 : shakeSounds2), centerPosition, Maths.Lerp(minVol, maxVol, force));
        Get<LiveMusic>().PlayNote();
        if (PickupableItem.IsCurrInHand) PickupableItem.CurrInteractableHand.HapticsController.BeginBasicHaptic(600f, 0.1f);
    }
}
