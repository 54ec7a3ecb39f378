/*
 * Turns pulls of a lever into rotor speed and, during a game, counts how long that speed stays
 * inside a moving zone, swapping the clamped log for a new shape at set percentages. Two routines
 * share the work: Turn, started by the lever, writes the gauge needle, and Carve reads it without
 * touching the rotor. The power switch starts a game only with a fitting log in place, and ends it
 * by clearing isGameRunning, which Carve tests once a frame. Play wraps Carve so that clamp,
 * needle and switch go back once it ends.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

/// <summary>A log turns, and becomes something, as long as the speed is right. The lever makes it faster; slower it gets by itself.</summary>
public class WoodLatheController : Component
{
    private const float SecondsToRest = 0.25f, SecondsForNeedle = 0.5f;

    [Authored] private AttachPoint logAttachPoint;
    [Authored] private WorldItemData logData;

    /// <summary>What an earlier game left unfinished. The next one goes on with it.</summary>
    [Authored] private WorldItemData roughData;

    /// <summary>Switches the lathe on at its upper end.</summary>
    [Authored] private GrabbableHinge powerSwitch;

    /// <summary>Closed at 1.</summary>
    [Authored] private GrabbableSlider clampSlider;
    [Authored] private Text timeInGreenZoneText;
    [Authored] private WoodLatheItemSelectionController itemSelectionController;
    [Authored] private RotateAtSpeedWithAcceleration rotor;

    /// <summary>Degrees a second: the whole gauge; what one pull of the lever adds; what a second takes.</summary>
    [Authored] private float maxRotorSpeed = 2000f, fullPullAddSpeed = 400f, slowPerSecond = 400f;

    /// <summary>Pulled towards its lower end.</summary>
    [Authored] private GrabbableHinge rotationControlLever;
    [Authored] private GrabbableSlider rpmGaugeNeedle, rpmGaugeGreenZone;

    /// <summary>Shares of the gauge between the needle and the zone's middle.</summary>
    [Authored] private float rpmDiffAllowance = 0.1f;
    /// <summary>
    /// Also the time that the clamp takes to close and to open, so carving begins just as the clamp
    /// is shut.
    /// </summary>
    [Authored] private float delayBeforeGameStart = 2f;
    [Authored] private SoundClip failureSound, successTick, extendAudioClip;
    [Authored] private AudioSourceHelper loopAudioSource;

    /// <summary>
    /// The lever's position in the last grabbed frame, and the wanted speed in degrees a second,
    /// which SetTargetSpeed keeps between 0 and maxRotorSpeed.
    /// </summary>
    private float lastNormalizedAxisValue, currentTargetSpeed;
    private bool isFirstGrabFrame = true, isGameRunning;
    private Routine game, turning;

    protected override void OnEnabled()
    {
        powerSwitch.OnUpperLocked += PowerSwitch_OnUpperLocked;
        powerSwitch.OnLowerLocked += PowerSwitch_OnLowerLocked;
        var grip = rotationControlLever.Get<GrabbableItem>();
        grip.OnGrabbed += Lever_OnGrabbed;
        grip.OnGrabbedUpdate += Lever_OnGrabbedUpdate;
    }

    protected override void OnDisabled()
    {
        powerSwitch.OnUpperLocked -= PowerSwitch_OnUpperLocked;
        powerSwitch.OnLowerLocked -= PowerSwitch_OnLowerLocked;
        if (rotationControlLever.Get<GrabbableItem>() is { } grip)
        {
            grip.OnGrabbed -= Lever_OnGrabbed;
            grip.OnGrabbedUpdate -= Lever_OnGrabbedUpdate;
        }
        // A target of zero also fails Turn's loop condition, should it run once more.
        SetTargetSpeed(0f);
    }

    // ---- power ----
    private void PowerSwitch_OnUpperLocked(GrabbableHinge lever, bool isInitial)
    {
        // A second game would have two routines writing the same text, zone and log.
        if (game is { IsRunning: true }) return;

        if (isInitial) Start(Refuse()); // who left yesterday while it ran
        else if (IsLogClamped)
        {
            // Has to be true before Carve first tests it, or the game would end without a single
            // round.
            isGameRunning = true;
            // The choice is read once and handed on, so moving the selection slider later does not
            // change a running game.
            game = Start(Play(itemSelectionController.GetCurrentItem)).WaitForGuest();
        }
        else
        {
            Start(Refuse());
            AudioManager.Instance.Play(failureSound, powerSwitch.Transform.Position);
        }
    }

    private IEnumerator Refuse()
    {
        yield return null; // it is only just being locked
        powerSwitch.TweenToNormalizedAxisValue(0f, SecondsToRest);
        if (clampSlider.NormalizedAxisValue > 0f) clampSlider.TweenToNormalizedAxisValue(0f, delayBeforeGameStart);
    }

    /// <summary>
    /// Only the flag falls here. Carve leaves its loop at the next test, and the finally in Play
    /// does the tidying.
    /// </summary>
    private void PowerSwitch_OnLowerLocked(GrabbableHinge lever, bool isInitial) => isGameRunning = false;
    /// <summary>
    /// An empty lathe gives null and fails the pattern, even if roughData were unset too.
    /// </summary>
    private bool IsLogClamped => ClampedData is { } data && (data == logData || data == roughData);
    private WorldItemData ClampedData => logAttachPoint.FirstAttachedItem?.WorldItem.Data;

    // ---- speed ----
    public void SetTargetSpeed(float speed)
    {
        // The lever may ask for more than the gauge holds and slowing may go below zero; both end
        // at the limits.
        currentTargetSpeed = Math.Clamp(speed, 0f, maxRotorSpeed);
        rotor.SetSpeed(new(0f, currentTargetSpeed, 0f));
    }

    /// <summary>
    /// The position is taken afresh at each grab, so that what the lever did between two grabs does
    /// not count as a pull.
    /// </summary>
    private void Lever_OnGrabbed(GrabbableItem item, InteractionHandController hand) =>
        (isFirstGrabFrame, lastNormalizedAxisValue) = (true, rotationControlLever.NormalizedAxisValue);

    private void Lever_OnGrabbedUpdate(GrabbableItem item, InteractionHandController hand)
    {
        float value = rotationControlLever.NormalizedAxisValue;
        if (!isFirstGrabFrame && value < lastNormalizedAxisValue)
        {
            // Only the way down adds speed, by its length: from 0.8 to 0.55 is 0.25 of 400, so 100
            // degrees a second more. Moving back up costs nothing.
            SetTargetSpeed(currentTargetSpeed + ((lastNormalizedAxisValue - value) * fullPullAddSpeed));
            // One Turn is enough: while it runs, further pulls merely raise the target that it
            // wears down.
            if (turning is not { IsRunning: true }) turning = Start(Turn()).WaitForGuest();
        }
        (isFirstGrabFrame, lastNormalizedAxisValue) = (false, value);
    }

    private IEnumerator Turn()
    {
        loopAudioSource.Play();
        try
        {
            while (currentTargetSpeed > 0f)
            {
                // Independent of the frame rate: at 400 a second, a full 2000 is used up in 5
                // seconds.
                SetTargetSpeed(currentTargetSpeed - (slowPerSecond * Time.Delta));
                // Measured on the rotor, not taken from the target. At 1000 of 2000 the needle
                // stands at 0.5, the volume at 0.5 and the pitch at 1.5.
                float speed = rotor.CurrentRotationSpeed.Length / maxRotorSpeed;
                rpmGaugeNeedle.SetNormalizedAxisValue(Maths.Clamp01(speed));
                (loopAudioSource.VolumeScale, loopAudioSource.PitchScale) = (speed, 1f + speed);
                yield return null;
            }
        }
        finally
        {
            loopAudioSource.Stop();
            if (rpmGaugeNeedle) rpmGaugeNeedle.SetNormalizedAxisValue(0f); // also when the guest leaves while it turns
        }
    }

    // ---- the game ----
    private IEnumerator Play(WoodenItemData wanted)
    {
        try
        {
            clampSlider.TweenToNormalizedAxisValue(1f, delayBeforeGameStart);
            AudioManager.Instance.Play(extendAudioClip, clampSlider.Transform);
            yield return Wait.Seconds(delayBeforeGameStart);
            yield return Carve(wanted);
        }
        finally
        {
            // A game that ran out of time or lost its log still has this set.
            isGameRunning = false;
            if (clampSlider) Open(); // also for who comes back later
        }
    }

    private IEnumerator Carve(WoodenItemData wanted)
    {
        timeInGreenZoneText.Value = "0%";
        float timeInZone = 0f;
        int lastPercentage = 0, nextStage = ClampedData == roughData ? 1 : 0; // rough it is already
        // Ends when the switch goes down, the time is up or the log is taken off. With a length of
        // 0 it never starts, so nothing below divides by zero.
        for (float timer = 0f; isGameRunning && timer < wanted.GameLength && logAttachPoint.IsAttached; timer += Time.Delta)
        {
            rpmGaugeGreenZone.SetNormalizedAxisValue(wanted.GameCurve.Evaluate(timer / wanted.GameLength));
            // With the zone at 0.5 and an allowance of 0.1, the needle counts from about 0.4 to
            // 0.6, which is 800 to 1200 of 2000 degrees a second.
            if (MathF.Abs(rpmGaugeNeedle.NormalizedAxisValue - rpmGaugeGreenZone.NormalizedAxisValue) <= rpmDiffAllowance)
            {
                timeInZone += Time.Delta;
                // Rounded up: in a game of 20 seconds, 0.1 seconds are 0.5 percent and already
                // show as 1%. A log that was rough at the start counts from zero as well.
                int percentage = (int)MathF.Ceiling(timeInZone / wanted.GameLength * 100f);
                if (percentage > lastPercentage)
                {
                    lastPercentage = percentage;
                    timeInGreenZoneText.Value = $"{percentage}%";
                    AudioManager.Instance.Play(successTick, timeInGreenZoneText.Transform.Position);
                }
                // One stage a frame at most, and strictly in array order, so percentages should
                // rise along the array: a later stage waits for the one before it.
                if (nextStage < wanted.Stages.Length && percentage >= wanted.Stages[nextStage].Percentage) TransformLog(wanted.Stages[nextStage++]);
            }
            yield return null;
        }
    }

    private void TransformLog(WoodenItemStage stage)
    {
        var shaped = SpawnUtils.SpawnFromTemplate<AttachItem>(stage.Prefab, logAttachPoint.Transform.Position, logAttachPoint.Transform.Rotation, this.GetTransientSceneRoot());
        // The old piece goes before the new one is attached, or the new one could be destroyed
        // with it. All this happens before Carve tests IsAttached again, which would otherwise end
        // the game.
        logAttachPoint.DestroyChildren(playEffects: true);
        shaped.ForceAttachTo(logAttachPoint, playEffects: true, mute: false);
    }

    private void Open()
    {
        clampSlider.Unlock(applyForce: true);
        clampSlider.TweenToNormalizedAxisValue(0f, delayBeforeGameStart);
        AudioManager.Instance.Play(extendAudioClip, clampSlider.Transform);
        rpmGaugeNeedle.TweenToNormalizedAxisValue(0f, SecondsForNeedle);
        powerSwitch.TweenToNormalizedAxisValue(0f, SecondsToRest);
    }
}
