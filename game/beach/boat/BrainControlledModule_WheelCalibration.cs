/*
 * Runs a reaction game on the boat's wheel. StartWheelCalibration marks the task as wanted and
 * starts the Calibrate routine, which lets one knob at a time blink and compares the wheel's
 * detent with it each frame. A knob missed in time brings a new order from the first step, and the
 * last knob reached leads to Succeed, which completes the goal. Disabling does not lose the task:
 * isWanted stays set until success, and OnEnabled starts the routine afresh.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;

/// <summary>A step of the boat's repair: the steering wheel's knobs blink one after the other,
/// and each has to be turned to the top, faster and faster.</summary>
[TestButton("Test task", nameof(TestTask)), TestButton("Complete task", nameof(TestCompleteTask))]
public class BrainControlledModule_WheelCalibration : BrainControlledModule
{
    private const float MoreTimeAfterMistake = 1.5f, FastestBlink = 0.95f;

    private static readonly PropertyName EmissionColor = "_EmissionColor";

    [Authored] private GrabbableHinge wheelHinge;

    /// <summary>One for each of the wheel's detents.</summary>
    [Authored] private MeshRenderer[] knobRenderers = [];
    [Authored] private Color blinkyColor = Color.White;
    [Authored] private OneShotEffect wheelMistakeEffect;
    [Authored] private SoundClip mistakeSound;
    [Authored] private SoundClip[] partialSuccessSound = [];
    [Authored] private SoundClip totalSuccessSound;
    [Authored] private AudioSourceHelper successSoundHelper;
    [Authored] private Transform incorrectEffectLocation;
    [Authored] private GoalData subGoalToComplete;
    [Authored] private int numberOfSteps = 9;

    /// <summary>Says what to do now.</summary>
    [Authored] private Text orders;

    /// <summary>Seconds; the first knob waits for ever, each further one a little less long than the one before it.</summary>
    [Authored] private float timeForFirstStep = 5f;
    [Authored] private float baseBlinkTime = 0.5f;
    [Authored] private float percentTimeToReduceToEachStep = 0.9f;

    private Material sharedMat, blinkyMat;
    private Routine calibration;
    /// <summary>
    /// Runs on through mistakes and restarts, so the partial success clips keep rotating instead of
    /// beginning with the first again.
    /// </summary>
    private int partialSuccessNumber;
    private bool isWanted;

    protected override void OnStarted()
    {
        // The first knob's material is put back on whichever knob has blinked, so the knobs must
        // all wear the same one at rest.
        sharedMat = knobRenderers[0].SharedMaterial;
        blinkyMat = new(sharedMat);
    }

    /// <summary>Whoever comes back is asked anew.</summary>
    protected override void OnEnabled()
    {
        if (isWanted) TestTask();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        // Made with new in OnStarted, so this component has to destroy it; it is null if OnStarted
        // never ran.
        if (blinkyMat is not null) Destroy(blinkyMat);
    }

    /// <summary>Success is seen by the goal. Started again, it begins anew.</summary>
    public void StartWheelCalibration(BrainEffectInstance requestingEffect)
    {
        // Set before TestTask, which starts nothing while the module is inactive; OnEnabled then
        // finds the flag and catches up.
        isWanted = true;
        TestTask();
        // Called at once, not when the wheel is done, so the requesting effect does not wait for
        // the player.
        Complete(requestingEffect);
    }

    public void TestTask()
    {
        Stop(calibration);
        if (IsActive) calibration = Start(Calibrate());
    }

    public void TestCompleteTask()
    {
        // Stops Calibrate first, or it could go on blinking and succeed a second time.
        StopRoutines();
        Succeed();
    }

    private void Succeed()
    {
        isWanted = false;
        GoalManager.Instance.CompleteGoal(subGoalToComplete);
        successSoundHelper.Play(totalSuccessSound);
        if (orders) orders.Value = "On course!";
    }

    private IEnumerator Calibrate()
    {
        while (blinkyMat is null) yield return null; // whoever starts it may do so before the first frame

        float allowed = timeForFirstStep;
        int[] order = [];
        bool wasLate = false;
        for (int step = 0; step < numberOfSteps; step++)
        {
            // The wheel's present detent is left out as first target, otherwise step 0 would be
            // over after one frame without a turn.
            if (step == 0) order = PickOrder(wheelHinge.CurrentSnapIndex);
            // With 5 s and a factor of 0.9, step 0 has no limit, step 1 gets 4.5 s, step 2 gets
            // 4.05 s, and step 8 about 2.15 s.
            float limit = step == 0 ? float.PositiveInfinity : allowed;
            var knob = knobRenderers[order[step]];
            if (orders)
                orders.Value = $"{(wasLate ? "Too late! Again:" : step == 0 ? "Blinking knob up:" : "Next one, quick:")}\n{step + 1} of {numberOfSteps}";
            bool isReached = false;
            try
            {
                knob.Material = blinkyMat;
                for (float spent = 0f; !isReached && spent < limit; spent += Time.Delta)
                {
                    // Haste grows with the share of time spent and shortens the blink. The cap
                    // keeps the divisor below from nearing zero: with a base of 0.5 it never falls
                    // under 0.025.
                    float haste = limit == float.PositiveInfinity ? 0f : MathF.Min(spent / limit, FastestBlink);
                    Light((MathF.Sin(spent / (baseBlinkTime * (1f - haste))) + 1f) / 2f);
                    yield return null;
                    // Read after the yield, so a knob reached in the very frame in which time runs
                    // out still counts.
                    isReached = wheelHinge.CurrentSnapIndex == order[step];
                }
            }
            finally
            {
                if (knob) knob.SharedMaterial = sharedMat;
            }
            wasLate = !isReached;
            if (wasLate)
            {
                // Writes the field too, so each mistake eases all later attempts: 5 s becomes 7.5
                // s, then 11.25 s.
                allowed = timeForFirstStep *= MoreTimeAfterMistake;
                AudioManager.Instance.Play(mistakeSound, incorrectEffectLocation.Position);
                OneShotEffectManager.Instance.PlayEffect(wheelMistakeEffect, incorrectEffectLocation.Position, incorrectEffectLocation.Rotation);
                // The loop's increment turns this into 0, where a new order is picked.
                step = -1;
                continue;
            }
            allowed *= percentTimeToReduceToEachStep;
            // The last knob gets no partial sound, as Succeed plays the total one through the same
            // helper.
            if (step == numberOfSteps - 1) continue;

            successSoundHelper.Play(partialSuccessSound[partialSuccessNumber]);
            partialSuccessNumber = (partialSuccessNumber + 1) % partialSuccessSound.Length;
        }
        Succeed();
    }

    private void Light(float amount)
    {
        blinkyMat.SetColor(EmissionColor, Color.Lerp(new(0f, 0f, 0f, 1f), blinkyColor, amount));
        blinkyMat.Color = new(amount, amount, amount, 1f);
    }

    /// <summary>All detents take their turn before any comes again, and none comes twice in a row.</summary>
    private int[] PickOrder(int avoided)
    {
        var order = new int[numberOfSteps];
        var candidates = AllBut(avoided);
        for (int i = 0; i < order.Length; i++)
        {
            // Each round is one shorter than the number of detents. With four detents and 2
            // avoided, the first three steps use 0, 1 and 3; if 3 came last, the next round draws
            // from 0, 1 and 2. Needs at least two detents, and a knob for each.
            if (candidates.Count == 0) candidates = AllBut(order[i - 1]);
            order[i] = MathUtils.Random(candidates);
            candidates.Remove(order[i]);
        }
        return order;

        List<int> AllBut(int index) => [.. Enumerable.Range(0, wheelHinge.SnapValues.Length).Where(i => i != index)];
    }
}
