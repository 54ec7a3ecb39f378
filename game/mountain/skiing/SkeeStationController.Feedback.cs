/*
 * Turns lane, altitude, lean and speed of a ride into movement, sound, snow and haptics. The
 * Reflect methods read shared state such as playerSpeed, playerLean and altitude and pass it to
 * pivots, fans, particles and audio, while Jump itself drives altitude and playerSpeed. Lane
 * changes go through TurnTreadmills, which stops the turn before it. BeginFeedback starts the
 * motors that HearSpeed then adjusts and FadeMotors lets die away; PlayMusic and EndMusic work
 * together through hasMusic.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

// The player stands still: all else moves, blows and hums.
public partial class SkeeStationController
{
    private const float LaneSound = 1f, LiftVolume = 2f, LandingSpeed = 0.75f, MusicFade = 0.5f;
    private const float MotorsAtRest = 0.2f, FansAtStart = 0.3f, FansPerHum = 6f; // how loud, and how much faster fans get there

    [Authored] private float positionLeanStrength = 5f, shiftTreadmillsLeanThreshold = 0.5f;
    [Authored] private Transform skisPivot;
    [Authored] private float skisPivotHalfAngle = 45f;

    /// <summary>The fans, which turn to where one skis, and the snow, which is there sooner.</summary>
    [Authored] private Transform[] fanPivots = [];
    [Authored] private Transform snowYawPivot;
    [Authored] private float fanPivotHalfAngle = 30f, snowPivotHalfAngle = 30f;

    // Lanes.
    [Authored] private float angleBetweenTreadmills = 15f;
    [Authored] private float shiftTreadmillsDuration = 0.5f, shiftTreadmillsDuration_Hard = 0.25f;
    [Authored] private Curve treadmillShiftCurve;
    [Authored] private Transform treadmillsRaiseLowerPivot, treadmillsShiftPivot;

    // Jumps.
    [Authored] private float maxJumpAltitude = 1.25f;
    [Authored] private float jumpAscendDuration = 1f, jumpAirDuration = 1f, jumpDescendDuration = 1f;
    [Authored] private Curve jumpingCurve, landingCurve;
    [Authored] private float landingHapticRate = 400f, landingHapticLength = 0.15f;
    [Authored] private ParticleSystem[] landingSnowPfx = [], jumpingSnowPfx = [];

    [Authored] private AudioSourceHelper treadmillWhirAudio, fanBladeSounds, jumpWindAudio;
    [Authored] private SoundClip countdownBeepClip, treadmillsShiftClip, jumpLiftClip, jumpLandClip, jumpWooshClip;

    /// <summary>They play side by side, each what is its own: a filter, an intro, and what goes round during the ride.</summary>
    [Authored] private AudioSourceHelper[] musicSources = [];
    [Authored] private LowPassFilter[] musicLowPassFilters = [];
    [Authored] private SoundClip[] introToMusicClips = [], musicClips = [];
    [Authored] private float mutedMusicLowPassCutoff = 200f, mutedMusicVolume = 0.05f;
    [Authored] private FloatRange treadmillPitchRange = new(0.7f, 1.3f), fanPitchRange = new(0.7f, 1.3f);

    [Authored] private RotateAtSpeedWithAcceleration[] fanBladeSpinners = [];
    [Authored] private float minFanSpeed = 360f, maxFanSpeed = 960f; // degrees a second
    [Authored] private ParticleSystem snowPfx;
    [Authored] private float maxSnowSpeed = 9f; // m/s: much faster, nobody sees a flake

    private Routine shiftTreadmillsCoroutine, jumpCoroutine;
    private float altitude; // 0 on the ground, 1 at the top
    private float openCutoff;
    private bool hasMusic;

    /// <summary>How it blows at the least speed.</summary>
    private VariedFloat snowSpeed, snowLifetime, snowRate;

    private AudioSourceHelper[] Motors => field ??= [treadmillWhirAudio, fanBladeSounds];

    /// <summary>
    /// True from take-off until the routine ends, so also on the way down; StartJump relies on it
    /// to refuse a second jump.
    /// </summary>
    public bool IsInJump => jumpCoroutine is { IsRunning: true };

    // ---- lanes ----

    private void ShiftTreadmills(int direction)
    {
        // Clamped to the lanes: with 3 of them, +1 from lane 2 stays at 2 and nothing happens. A
        // shift during a turn is dropped, not queued.
        int target = Math.Clamp(currTreadmillIndex + direction, 0, treadmills.Length - 1);
        if (shiftTreadmillsCoroutine is { IsRunning: true } || target == currTreadmillIndex) return;

        ShakePoles(70f, 0.065f);
        currTreadmillIndex = target;
        TurnTreadmills();
    }

    private void RecenterTreadmills()
    {
        // Compared before the index is overwritten. Unlike a shift, this may break into a running
        // turn.
        bool isThere = currTreadmillIndex == MiddleLane;
        currTreadmillIndex = MiddleLane;
        if (!isThere) TurnTreadmills();
    }

    private void TurnTreadmills()
    {
        Stop(shiftTreadmillsCoroutine);
        AudioManager.Instance.Play(treadmillsShiftClip, treadmillWhirAudio.Transform.Position, LaneSound);
        // Lanes count from the middle: at 15 degrees apart, the one below it gives -15 and the
        // second above it 30.
        shiftTreadmillsCoroutine = Start(TurnTo((currTreadmillIndex - MiddleLane) * angleBetweenTreadmills));
    }

    private IEnumerator TurnTo(float angle)
    {
        float from = AngleUtils.NormalizedAngle(treadmillsShiftPivot.LocalRotation.EulerAngles.z);
        float duration = Maths.Lerp(shiftTreadmillsDuration, shiftTreadmillsDuration_Hard, Difficulty);
        try
        {
            yield return Wait.Over(duration, way =>
                treadmillsShiftPivot.LocalRotation = Quaternion.Euler(0f, 0f, Maths.Lerp(from, angle, treadmillShiftCurve.Evaluate(way))));
        }
        finally
        {
            treadmillsShiftPivot.LocalRotation = Quaternion.Euler(0f, 0f, angle); // also when the place falls asleep
        }
    }

    // ---- jumps ----

    private void StartJump()
    {
        if (!IsInJump) jumpCoroutine = Start(Jump());
    }

    private IEnumerator Jump()
    {
        // Both speeds are taken at take-off, so a change of Difficulty in the air does not alter
        // this jump.
        float startSpeed = playerSpeed, speed = Maths.Lerp(jumpSpeed, jumpSpeed_Hard, Difficulty);
        ShakePoles(150f, 0.1f);
        jumpWindAudio.Play();
        AudioManager.Instance.Play(jumpWooshClip, jumpWindAudio.Transform.Position);
        foreach (var snow in jumpingSnowPfx) snow.Play();
        AudioManager.Instance.Play(jumpLiftClip, treadmillWhirAudio.Transform, LiftVolume);
        yield return Wait.Over(jumpAscendDuration, way =>
        {
            altitude = jumpingCurve.Evaluate(way);
            playerSpeed = Maths.Lerp(startSpeed, speed, altitude);
            ReflectJumpAltitude();
            // This is reached at each step above the threshold, so the start goes through
            // StartOnce with the field that holds the routine.
            if (!endless && altitude > TricksAbove) StartOnce(ref evaluateTricksCoroutine, EvaluateTricks());
        });
        altitude = 1f;
        ReflectJumpAltitude();
        yield return Wait.Seconds(jumpAirDuration);

        // One lands at three quarters of the way from least to greatest speed, however fast one
        // took off: with 2 and 10, at 8.
        float landingSpeed = Maths.Lerp(MinSpeed, MaxSpeed, LandingSpeed);
        yield return Wait.Over(jumpDescendDuration, way =>
        {
            altitude = landingCurve.Evaluate(way);
            playerSpeed = Maths.Lerp(landingSpeed, speed, altitude);
            ReflectJumpAltitude();
        });
        // Set outright, as the curve need not end at exactly 0, and the wind stops only at 0 or
        // below.
        altitude = 0f;
        ReflectJumpAltitude();
        ShakePoles(landingHapticRate, landingHapticLength);
        foreach (var snow in landingSnowPfx) snow.Play();
        AudioManager.Instance.Play(jumpLandClip, treadmillWhirAudio.Transform.Position, LiftVolume);
    }

    /// <summary>Who flies sees the ground go down, and hears the wind instead of the music.</summary>
    private void ReflectJumpAltitude()
    {
        treadmillsRaiseLowerPivot.LocalPosition = Vector3.Down * (altitude * maxJumpAltitude);
        jumpWindAudio.Volume = altitude;
        if (altitude <= 0f && jumpWindAudio.IsPlaying) jumpWindAudio.Stop();
        // The open cutoff has to be read before the first change, or a later jump would take a
        // muffled one for open. 0 means not yet read, and the first filter's value serves for them
        // all.
        if (openCutoff == 0f) openCutoff = musicLowPassFilters[0].Cutoff;
        // Muffling is complete at two thirds of the height: altitude 1/3 gives 0.5 and with it a
        // volume scale of 0.525, and from 2/3 on it is 0.05.
        float muted = Maths.Clamp01(altitude * 1.5f);
        foreach (var filter in musicLowPassFilters) filter.Cutoff = Maths.Lerp(openCutoff, mutedMusicLowPassCutoff, muted);
        foreach (var source in musicSources) source.VolumeScale = Maths.Lerp(1f, mutedMusicVolume, muted);
    }

    // ---- lean and speed ----

    private void ReflectPlayerLean()
    {
        // The last number is how fast a pivot follows: at 5 and a frame of 0.02 seconds it covers
        // a tenth of what is left, at 20 two fifths. A lean of 0.5 aims the skis at 22.5 degrees.
        TurnTowardsLean(skisPivot, skisPivotHalfAngle, 20f);
        foreach (var pivot in fanPivots) TurnTowardsLean(pivot, fanPivotHalfAngle, 5f);
        TurnTowardsLean(snowYawPivot, snowPivotHalfAngle, 10f);
    }

    private void TurnTowardsLean(Transform pivot, float halfAngle, float speed) =>
        pivot.LocalRotation = Quaternion.Slerp(pivot.LocalRotation, Quaternion.Euler(0f, playerLean * halfAngle, 0f), Maths.Clamp01(Time.Delta * speed));

    private void ReflectPlayerSpeed()
    {
        // One counts from standstill, the other from the least speed. With speeds from 2 to 10, 6
        // gives a share of 0.6, so fans at 720 degrees, but only 0.5 for snow and sound.
        float share = Maths.Clamp01(playerSpeed / MaxSpeed), faster = Maths.InverseLerp(MinSpeed, MaxSpeed, playerSpeed);
        foreach (var treadmill in treadmills) treadmill.SetTargetSpeed(playerSpeed);
        foreach (var fan in fanBladeSpinners) fan.SetSpeed(new Vector3(0f, 0f, Maths.Lerp(minFanSpeed, maxFanSpeed, share)));
        // The factor ends where the fastest flake reaches maxSnowSpeed: if High is 3, it goes from
        // 1 to 3. BlowSnow multiplies speed and rate by it and divides life by it, so a flake's
        // path and the number in the air stay the same.
        BlowSnow(Maths.Lerp(1f, maxSnowSpeed / snowSpeed.High, faster));
        if (IsRideInProgress) HearSpeed(faster + MotorsAtRest); // afterwards they fade
    }

    /// <summary>As far as ever, and as dense.</summary>
    private void BlowSnow(float factor) =>
        (snowPfx.Speed, snowPfx.Life, snowPfx.Rate) = (snowSpeed * factor, snowLifetime * (1f / factor), snowRate * factor);

    /// <summary>The hum gets there the more slowly the nearer it is; the fans are quicker.</summary>
    private void HearSpeed(float loudness)
    {
        float way = MathF.Abs(treadmillWhirAudio.VolumeScale - loudness);
        Approach(treadmillWhirAudio, treadmillPitchRange, way);
        Approach(fanBladeSounds, fanPitchRange, FansPerHum * way);

        void Approach(AudioSourceHelper motor, FloatRange pitches, float shareInStep)
        {
            // Makes the approach independent of the frame rate. With a share of 0.2 for a usual
            // step, a frame twice as long gets 1 - 0.8 * 0.8 = 0.36. The fans' sixfold share is
            // capped at 1, which takes them there at once.
            float share = 1f - MathF.Pow(1f - MathF.Min(shareInStep, 1f), Time.Delta / Time.UsualStep);
            motor.VolumeScale = Maths.Lerp(motor.VolumeScale, loudness, share);
            motor.PitchScale = Maths.Lerp(motor.PitchScale, pitches.Clamp(loudness), share);
        }
    }

    private void BeginFeedback()
    {
        snowPfx.Play();
        foreach (var motor in Motors)
        {
            // A fade-out still under way would silence and stop the motor that is started here.
            motor.StopAllCurves(); // of the last ride
            motor.VolumeScale = 0f;
            motor.Play();
        }
        fanBladeSounds.PitchScale = fanPitchRange.min;
        // One constant serves as volume, as seconds and as place in the pitch range: volume 0.3
        // after 0.3 seconds, with pitch 0.88 in a range of 0.7 to 1.3.
        fanBladeSounds.ApplyVolumeFadeToValue(FansAtStart, FansAtStart);
        fanBladeSounds.ApplyPitchFadeToValue(fanPitchRange.Lerp(FansAtStart), FansAtStart);
        // A pole that is not held stays quiet; it starts its own jet when grabbed during the ride.
        if (leftPole && leftPole.IsInHand) leftPole.StartJet();
        if (rightPole && rightPole.IsInHand) rightPole.StartJet();
        foreach (var fan in fanBladeSpinners) fan.SetSpeed(new Vector3(0f, 0f, minFanSpeed));
    }

    private void EndFeedback()
    {
        snowPfx.Stop();
        foreach (var fan in fanBladeSpinners) fan.SetSpeed(Vector3.Zero);
    }

    private void FadeMotors()
    {
        Fade(treadmillWhirAudio, treadmillPitchRange, outroDuration);
        // Louder fans take longer to die away: 3 seconds from a volume of 0.5, 7.2 from 1.2.
        Fade(fanBladeSounds, fanPitchRange, fanBladeSounds.VolumeScale * FansPerHum);

        static void Fade(AudioSourceHelper motor, FloatRange pitches, float seconds)
        {
            motor.ApplyPitchFadeToValue(pitches.min, seconds);
            motor.FadeOutAndStop(seconds);
        }
    }

    private void PlayMusic(SoundClip[] clips, bool loops)
    {
        // With music off hasMusic is not set, so EndMusic has nothing to undo.
        if (!MusicManager.Instance.IsMasterMusicEnabled) return;

        for (int i = 0; i < musicSources.Length; i++)
        {
            // Sources are registered only once, so a later call just changes their clips. Clip i
            // goes to source i, so there must be at least as many clips as sources.
            if (!hasMusic) MusicManager.Instance.AddExternalAudioSource(musicSources[i], stopMusic: true, MusicFade);
            musicSources[i].Loop = loops;
            musicSources[i].Play(clips[i]);
        }
        hasMusic = true;
    }

    private void EndMusic()
    {
        if (!hasMusic) return;

        hasMusic = false;
        foreach (var source in musicSources)
        {
            source.Stop();
            // The manager may be gone already; the sources are stopped all the same.
            MusicManager.Instance?.RemoveExternalAudioSource(source, resumeDefaultMusic: true);
        }
    }
}
