/*
 * Runs the oil step of the repair. EnableOilStep brings the engine up and makes the propeller
 * stiff; the collection zone then reports oil, which drives the fill bar and the propeller's
 * resistance. Once enough is in, CompleteGoal frees the propeller, completes the subgoal and
 * starts HideEngine, which sends the engine away after the sound. The zone is listened to only
 * while the component is enabled.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;

/// <summary>A step of the boat's repair: the engine comes up, and wants oil until its propeller runs freely.</summary>
public class BrainControlledModule_DiveBoat_Oil : BrainControlledModule
{
    private const float LeastBar = 0.01f, LargestResistance = 0.2f;

    [Authored] private GoalData subGoalToComplete;
    [Authored] private ParticleCollectionZone fluidCollectionZone;
    [Authored] private WorldItemData desiredFluid;

    /// <summary>Millilitres.</summary>
    [Authored] private float amountToFillBeforeComplete = 1000f;
    [Authored] private AudioSourceHelper successSound;
    [Authored] private ClipPlayer engineAnimator;
    [Authored] private AnimationClip inAnimation, outAnimation;
    [Authored] private float minTimeBeforeEngineLeavesAfterComplete = 0.5f;
    [Authored] private Transform fillBar;
    [Authored] private IndirectGrabbableSpinner propellerSpinner;
    [Authored] private float resistanceWhenBroken = 0.05f;
    [Authored] private SoundClip propellerSoundWhenComplete;

    private bool completed;
    private float timeToHideEngine, amountOfCorrectFluidAdded;

    protected override void OnEnabled() => fluidCollectionZone.OnParticleIsCollecting += FluidCollectionZone_OnParticleIsCollecting;
    protected override void OnDisabled() => fluidCollectionZone.OnParticleIsCollecting -= FluidCollectionZone_OnParticleIsCollecting;

    public void EnableOilStep(BrainEffectInstance requestingEffect)
    {
        propellerSpinner.resistance = resistanceWhenBroken;
        engineAnimator.PlayForwards(inAnimation);
        ShowAmount();
        Complete(requestingEffect);
    }

    private void FluidCollectionZone_OnParticleIsCollecting(ParticleCollectionZone zone, WorldItemData fluid, float amount)
    {
        if (completed || fluid != desiredFluid) return;

        // The amount is taken as the total so far and replaces the old one instead of being added.
        // Clamping makes 1200 of 1000 count as 1000, which is just enough to complete.
        amountOfCorrectFluidAdded = Math.Clamp(amount, 0f, amountToFillBeforeComplete);
        ShowAmount();
        // Follows the bar, so ShowAmount must come first: 250 of 1000 gives a height of 0.25 and a
        // resistance of 0.75 * 0.2 = 0.15.
        propellerSpinner.resistance = (1f - fillBar.LocalScale.y) * LargestResistance;
        if (amountOfCorrectFluidAdded >= amountToFillBeforeComplete) CompleteGoal();
    }

    /// <summary>
    /// The lower bound keeps the bar from shrinking to nothing: with no oil its height is 0.01.
    /// </summary>
    private void ShowAmount() => fillBar.LocalScale = new(1f, MathF.Max(amountOfCorrectFluidAdded / amountToFillBeforeComplete, LeastBar), 1f);

    public void CompleteGoal()
    {
        // Set first, so that oil still flowing in is ignored and can't complete the goal twice.
        completed = true;
        GoalManager.Instance.CompleteGoal(subGoalToComplete);
        // Counted from now, not from the end of the sound: with 0.5 seconds here and a sound of 2,
        // the engine leaves after 2.
        timeToHideEngine = Time.Now + minTimeBeforeEngineLeavesAfterComplete;
        propellerSpinner.resistance = 0f;
        propellerSpinner.ChangeLoopingMotionSound(propellerSoundWhenComplete);
        if (IsActive) Start(HideEngine());
    }

    private IEnumerator HideEngine()
    {
        bool isHiding = false;
        try
        {
            successSound.Play();
            yield return Wait.Seconds(successSound.Clip.Length);
            while (Time.Now < timeToHideEngine) yield return null;

            isHiding = true;
            engineAnimator.PlayForwards(outAnimation);
        }
        finally
        {
            // Broken off before the animation began, the routine puts the engine at the end of it,
            // so it isn't left standing there.
            if (!isHiding && engineAnimator) engineAnimator.SetToNormalizedTimeAndSample(outAnimation, 1f);
        }
    }
}
