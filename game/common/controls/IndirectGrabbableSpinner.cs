/*
 * Lets a grabbed object follow the hand around an axis and, once let go, run on with a fading
 * speed. A grab notes where the hand is, each held update turns the object by the average from
 * handTurn, and a release or a push sets overallSpinSpeed. The frame update slows and applies that
 * speed, and drives the loop sound from it; while the object is held, it only keeps the sound
 * stopped.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Something to fidget with: it turns with its handle, runs on for long, and hums as fast as it turns.</summary>
public class IndirectGrabbableSpinner : Component, ITurnsRound, IRunsOn
{
    private const float MAX_OFFSET = 0.15f;
    private const float ReleaseFactor = 1.85f, SoundFadeOut = 0.2f;

    /// <summary>The hand that clicks may have yet to take it and let go.</summary>
    private const float SecondsOfClick = 1f;

    /// <summary>Below this it is silent. All speeds are degrees in a <see cref="Time.UsualStep"/>.</summary>
    private const float SlowestSound = 0.5f;

    /// <summary>What is left after such a step, of speeds above so many degrees.</summary>
    private static readonly (float Above, float Factor)[] SlowDown =
        [(20f, 0.9994f), (10f, 0.9993f), (5f, 0.9991f), (1f, 0.997f), (0.5f, 0.994f), (0.1f, 0.98f), (0.01f, 0.9f), (0f, 0.8f)];

    /// <summary>Its y axis is the one that the hand goes around; none takes the parent.</summary>
    [Authored] private Transform fidgetRoot;

    [Authored] public float overallSpinSpeed;

    /// <summary>Multiplier to how much the speed decreases.</summary>
    [Authored] public float resistance;
    [Authored] private float breakDistanceToleranceMultiplier = 1f;
    [Authored] private Vector3 spinAxis = Vector3.Up;

    /// <summary>After a click.</summary>
    [Authored] private float speedOfPush = 7f;

    [Authored] private bool playLoopingSound;
    [Authored] private SoundClip loopingMotionSound;
    [Authored] private float scaler, minVolume, maxVolume = 1f, minPitch = 0.8f, maxPitch = 1.1f;
    [Authored] private float VELOCITY_SMOOTHING = 0.2f, maxSpeedChange = 0.15f;

    /// <summary>Borrows a source from the audio manager, instead of the fixed one.</summary>
    [Authored] private bool useTempAudioSource;
    [Authored] private AudioSourceHelper loopingAudioSourceHelper;

    private readonly HandTurn handTurn = new();
    private GrabbableItem grabbableItem;
    private Transform handTransform;
    private Vector3 handPosRelToSelfAtGrab;
    private float lastAudioSpinSpeed, audioSpinSpeed, pushedAt = float.NegativeInfinity;
    private bool isGrabbed, isPlayingLoopSound;

    public GrabbableItem Grabbable
    {
        get
        {
            if (!grabbableItem) grabbableItem = Get<GrabbableItem>();
            if (!grabbableItem) Log.Error($"Couldn't find its required QuillfenVR.GrabbableItem: {Name}", this);
            return grabbableItem;
        }
    }

    public Vector3 AxisCenter => Transform.Position;
    public Vector3 AxisDirection => fidgetRoot.Up;

    protected override void OnCreated()
    {
        // The hand's angle is measured in this frame, so it must not be the object that turns;
        // otherwise each turn would shift the next measurement.
        if (!fidgetRoot) fidgetRoot = Transform.Parent;
    }

    protected override void OnEnabled()
    {
        if (!Grabbable) return;

        grabbableItem.OnGrabbed += Grabbed;
        grabbableItem.OnGrabbedUpdate += GrabbedUpdate;
        grabbableItem.OnReleasedWasNotSwappedBetweenHands += Released;
    }

    protected override void OnDisabled()
    {
        StopSound();
        isGrabbed = false; // nobody would hear of the release
        if (grabbableItem is null) return;

        grabbableItem.OnGrabbed -= Grabbed;
        grabbableItem.OnGrabbedUpdate -= GrabbedUpdate;
        grabbableItem.OnReleasedWasNotSwappedBetweenHands -= Released;
    }

    protected override void OnFrame()
    {
        if (isGrabbed || overallSpinSpeed == 0f)
        {
            StopSound();
            return;
        }
        // Speeds are per usual step, so a frame twice as long counts as 2 steps: the factor is
        // squared, and the slowed speed is applied twice over.
        float steps = Time.Delta / Time.UsualStep;
        overallSpinSpeed = SlowedDown(overallSpinSpeed, steps);
        Transform.Rotate(spinAxis * (overallSpinSpeed * steps));
        // Passing only the excess makes loudness and pitch grow from their minimum at the
        // threshold.
        if (playLoopingSound && MathF.Abs(overallSpinSpeed) > SlowestSound) RefreshSound(MathF.Abs(overallSpinSpeed) - SlowestSound);
        else StopSound();
    }

    private float SlowedDown(float speed, float steps)
    {
        float size = MathF.Abs(speed);
        // Rows run from fast to slow and the first one below the speed wins, so their order
        // matters. With no resistance, a speed of -12 takes the row for 10 and becomes -12 *
        // 0.9993 = -11.9916 after one step; exactly 0 matches no row.
        foreach (var (above, factor) in SlowDown)
            if (size > above) return speed * MathF.Pow(factor * (1f - resistance), steps);
        return 0f;
    }

    // ---- held ----
    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        handTransform = hand.GetGrabPointTransform();
        handPosRelToSelfAtGrab = fidgetRoot.ToLocalPoint(handTransform.Position);
        handTurn.Clear();
        isGrabbed = true;
        StopSound();
    }

    private void GrabbedUpdate(GrabbableItem item, InteractionHandController hand)
    {
        if (!handTransform) return;

        var place = fidgetRoot.ToLocalPoint(handTransform.Position);
        var moved = place - handPosRelToSelfAtGrab;
        // Measured in local units of fidgetRoot from the point of the grab: with the multiplier at
        // 1, the hand loses it beyond 0.15.
        if (moved.Length > breakDistanceToleranceMultiplier * MAX_OFFSET)
        {
            hand.TryRelease(applyReleaseForces: false, forced: true);
            return;
        }
        // Counts the hand's movement twice. Taken at x 0.05 and moved to z 0.02, it reaches to z
        // 0.04, so the angle is about 39 degrees instead of 22. The minus below is needed because
        // a positive turn about y carries x towards -z.
        var reach = place + moved; // the hand leads
        handTurn.Follow(-MathF.Atan2(reach.z, reach.x) * Maths.ToDegrees);
        Transform.Rotate(spinAxis * handTurn.Average);
    }

    private void Released(GrabbableItem item, InteractionHandController hand)
    {
        isGrabbed = false;
        // A click wins over the hand's own swing. If handTurn is not full either, the speed from
        // before the grab stays and the object goes on with it.
        if (Time.Now < pushedAt + SecondsOfClick) overallSpinSpeed = speedOfPush;
        else if (handTurn.IsFull) overallSpinSpeed = handTurn.Fastest * ReleaseFactor;
    }

    public void Push()
    {
        // Noted even while it is held, so that a release within the next second still gives the
        // push.
        pushedAt = Time.Now;
        if (!isGrabbed) overallSpinSpeed = speedOfPush;
    }

    // ---- sound ----

    /// <summary>From the next time that it starts to turn.</summary>
    public void ChangeLoopingMotionSound(SoundClip clip)
    {
        loopingMotionSound = clip;
        RefreshSound(overallSpinSpeed);
    }

    private void RefreshSound(float speed)
    {
        if (!isPlayingLoopSound && !StartSound()) return;

        // Two limits in a row: an eased value, then a capped step towards it. From rest towards 1
        // with the default settings, the eased value goes 0.2, 0.36 and the heard one 0.15, 0.3.
        audioSpinSpeed += (MathF.Min(scaler * speed, 1f) - audioSpinSpeed) * Maths.Clamp01(VELOCITY_SMOOTHING);
        lastAudioSpinSpeed = Maths.MoveTowards(lastAudioSpinSpeed, audioSpinSpeed, maxSpeedChange);
        loopingAudioSourceHelper.VolumeScale = Maths.Lerp(minVolume, maxVolume, lastAudioSpinSpeed);
        loopingAudioSourceHelper.PitchScale = Maths.Lerp(minPitch, maxPitch, lastAudioSpinSpeed);
    }

    private bool StartSound()
    {
        if (useTempAudioSource) loopingAudioSourceHelper = AudioManager.Instance?.PlayLooping(loopingMotionSound, Transform);
        if (!loopingAudioSourceHelper) return false;

        if (!useTempAudioSource)
        {
            // The fixed source may still be fading out from the last stop.
            loopingAudioSourceHelper.StopAllCurves();
            loopingAudioSourceHelper.Play(loopingMotionSound);
        }
        loopingAudioSourceHelper.PlayFromAnywhere();
        loopingAudioSourceHelper.VolumeScale = 0f;
        audioSpinSpeed = lastAudioSpinSpeed = 0f;
        return isPlayingLoopSound = true;
    }

    private void StopSound()
    {
        if (!isPlayingLoopSound) return;

        isPlayingLoopSound = false;
        if (loopingAudioSourceHelper) loopingAudioSourceHelper.FadeOutAndStop(SoundFadeOut);
        // A borrowed source is not kept; the next start asks for another.
        if (useTempAudioSource) loopingAudioSourceHelper = null;
    }
}
