/*
 * Runs a ride in which the kart keeps its place and only turns, while the track container slides
 * under it. Grabbing the wheel sets GameRunning; from then on OnFrame works out speed, steering,
 * drift and movement in that order, and each step uses what the others left in the shared speed
 * and turn fields. When the track no longer carries the kart, StopGame puts everything back to the
 * start. A pause only halts the ride until the wheel is grabbed again.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Drives the kart by a wheel in the guest's hands. It always wants to go on, along
/// the road unless it is steered; the sand beside it brakes.</summary>
/// <remarks>Out of the sea it comes to the start of another road, and waits until somebody takes the wheel
/// again. Speeds are ways of a step, of which there are 90 a second.</remarks>
public class KartController : Component
{
    private const float StepsPerSecond = 90f;
    private const float DeadZone = 0.05f, HardSteering = 0.25f; // from the middle of the wheel
    /// <summary>
    /// AlongRoad and AlongSand times the angle to the road give the degrees a second by which the
    /// kart swings back. EdgeOfRoad counts to either side. BrakesOnSand is a factor for each step:
    /// 90 of them leave about 64% of the speed.
    /// </summary>
    private const float AlongRoad = 1.3f, AlongSand = 3f, EdgeOfRoad = 2.4f, BrakesOnSand = 0.995f;
    private const float Rolling = 0.5f; // of its speed
    private const float LookTurn = 22f, LookLean = 7f, LookSpeed = 8f;

    [Authored] private DriftyKart game;
    [Authored] private Transform trackContainer;
    [Authored] private GrabbableHinge steeringWheel;
    [Authored] private GrabbableSlider driftControl;
    [Authored] private float forwardAcceleration, forwardSpeedCap, accelerationDrag;

    // Degrees.
    [Authored] private float turnRate, turnRateCap, turnDrag, forwardSpeedToTurnRateMultiplier;
    [Authored] private float driftTurnRate, driftTurnRateCap, forwardSpeedToDriftTurnRateMultiplier;
    [Authored] private float driftHorizontalMultiplier, driftingHorizontalSpeedMin, driftingHorizontalSpeedMax;
    [Authored] private Transform look;
    [Authored] private SceneObject driftParticleObject, takeTheWheel, offTheRoad;
    [Authored] private AudioSourceHelper engine, tyres;
    [Authored] private SoundClip crash;
    [Authored] private Vector3 defaultPos;

    private float currentSpeed, currentTurnRate, currentDriftingHorizontalSpeed;
    private bool isDrifting;

    public bool GameRunning { get; private set; }
    public float CurrentSpeed => currentSpeed;

    /// <summary>-1 to 1, to the right.</summary>
    private float Steering => (steeringWheel.NormalizedAxisValue - 0.5f) * 2f;

    protected override void OnEnabled()
    {
        steeringWheel.Grabbable.OnGrabbed += SteeringWheelGrabbed;
        StopGame();
    }

    protected override void OnDisabled()
    {
        steeringWheel.Grabbable.OnGrabbed -= SteeringWheelGrabbed;
        StopGame();
    }

    private void SteeringWheelGrabbed(GrabbableItem wheel, InteractionHandController hand)
    {
        GameRunning = true;
        takeTheWheel.SetActive(false);
        offTheRoad.SetActive(false);
        // A grab during the ride must not start the sound over.
        if (!engine.IsPlaying) engine.Play();
    }

    private void StopGame()
    {
        game.ResetTrack();
        Transform.SetLocalPose(defaultPos, Quaternion.Identity);
        look.LocalRotation = Quaternion.Identity;
        (currentSpeed, currentTurnRate) = (0f, 0f);
        offTheRoad.SetActive(false);
        Wait();
    }

    /// <summary>Stands still until somebody takes the wheel.</summary>
    private void Wait()
    {
        GameRunning = false;
        takeTheWheel.SetActive(true);
        engine.Stop();
        Drift(false);
    }

    protected override void OnFrame()
    {
        // Wait keeps the speed and the track as they are, so after a pause the next grab goes on
        // from there; StopGame clears them first.
        if (GameRunning && DesktopPlayer.HasPaused) Wait();
        if (!GameRunning) return;

        float steps = Time.Delta * StepsPerSecond;
        // The drag is a factor for one step, so it is raised to the steps of this frame. Nothing
        // clamps the speed to forwardSpeedCap: it levels off where the drag eats up what the
        // acceleration adds.
        currentSpeed = (currentSpeed + (forwardAcceleration * forwardSpeedCap * Time.Delta)) * MathF.Pow(accelerationDrag, steps);
        Steer(steps);
        // Comes after Steer, so the drift grows by this frame's turn rate, while Steer still goes
        // by the isDrifting of the frame before. The hand is asked for its trigger only while the
        // wheel is held.
        Drift(driftControl.IsHeld || (steeringWheel.IsHeld && steeringWheel.Grabbable.CurrInteractableHand.IsTriggerInputButton()));
        Move(steps);
        engine.PitchScale = 0.7f + (currentSpeed / forwardSpeedCap);
        if (game.Carry(Transform.Position)) return;

        AudioManager.Instance.Play(crash, steeringWheel.Transform);
        // StopGame hides offTheRoad, so the sign can only be shown after it.
        StopGame();
        offTheRoad.SetActive(true);
    }

    /// <summary>The wheel's angle sets how far the kart will turn; it gets there the sooner, the faster it is.</summary>
    private void Steer(float steps)
    {
        float wheel = Steering, lock01 = MathF.Abs(wheel);
        // The limits are measured on the axis of the wheel, where a whole lock is 0.5 from the
        // middle, but Steering goes to 1. Hence the doubling: 0.05 becomes 0.1, and 0.25 becomes
        // 0.5.
        if (lock01 <= DeadZone * 2f)
        {
            currentTurnRate *= MathF.Pow(turnDrag, steps);
            return;
        }
        bool isHard = isDrifting || lock01 >= HardSteering * 2f;
        var (rate, most, multiplier) = isHard
            ? (driftTurnRate, driftTurnRateCap, forwardSpeedToDriftTurnRateMultiplier)
            : (turnRate, turnRateCap, forwardSpeedToTurnRateMultiplier);
        // Steering the other way starts from zero and doesn't have to unwind the old turn first.
        if (currentTurnRate * wheel < 0f) currentTurnRate = 0f;
        // Half a lock aims at half the cap. The 1 lets the rate change even at a standstill, where
        // the speed adds nothing.
        currentTurnRate = Maths.MoveTowards(currentTurnRate, most * wheel, Time.Delta * rate * most * ((currentSpeed * multiplier) + 1f));
    }

    private void Drift(bool isOn)
    {
        float gain = MathF.Abs(currentTurnRate) * driftHorizontalMultiplier * currentSpeed * Time.Delta;
        // The clamp lifts a new drift from 0 straight to the minimum; then it grows up to the
        // maximum. It has no sign, as Move takes the side from the turn rate.
        if (isOn) currentDriftingHorizontalSpeed = Math.Clamp(currentDriftingHorizontalSpeed + gain, driftingHorizontalSpeedMin, driftingHorizontalSpeedMax);
        // The rest is for a change only, or Drift(false) would halve the turn rate in every frame.
        if (isOn == isDrifting) return;

        isDrifting = isOn;
        driftParticleObject.SetActive(isOn);
        if (isOn) tyres.Play();
        else
        {
            tyres.Stop();
            currentTurnRate *= 0.5f;
            currentDriftingHorizontalSpeed = 0f;
        }
    }

    /// <summary>The road moves, and the kart only turns; a drift carries it outwards.</summary>
    private void Move(float steps)
    {
        trackContainer.LocalPosition -= Transform.LocalRotation * Vector3.Forward * (currentSpeed * steps);
        // With a turn rate above 0 the track shifts to the kart's right, so the kart slides to its
        // left. At a rate of 0 it doesn't slide.
        if (isDrifting)
            trackContainer.LocalPosition += Transform.LocalRotation * Vector3.Right * (currentDriftingHorizontalSpeed * MathF.Sign(currentTurnRate) * steps);
        var (way, aside) = game.Current.FindWay(Transform.Position);
        bool isOnSand = MathF.Abs(aside) > EdgeOfRoad;
        if (isOnSand) currentSpeed *= MathF.Pow(BrakesOnSand, steps);
        float back = Vector3.SignedAngle(Transform.Forward, way, Vector3.Up);
        // At 10 degrees off and 90 frames a second, this frame gives back 0.14 degrees, or 0.33 on
        // the sand if back and aside differ in sign.
        back *= (isOnSand && back * aside < 0f ? AlongSand : AlongRoad) * Time.Delta;
        // A standing kart can't turn. At a quarter of forwardSpeedCap it gets half of the turn,
        // and from half the cap on all of it.
        Transform.LocalRotation *= Quaternion.Euler(0f, ((currentTurnRate * steps) + back) * Maths.Clamp01(currentSpeed / (forwardSpeedCap * Rolling)), 0f);
        float share = currentTurnRate / driftTurnRateCap;
        var pose = Quaternion.Euler(0f, share * LookTurn * (isDrifting ? 2f : 1f), share * LookLean);
        // The exponential lets the look settle equally fast at any frame rate.
        look.LocalRotation = Quaternion.Slerp(look.LocalRotation, pose, 1f - MathF.Exp(-LookSpeed * Time.Delta));
    }
}
