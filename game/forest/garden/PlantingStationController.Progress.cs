/*
 * Turns the variety of plants in the box into a progress from 0 to 1, shown by an animation and a
 * rising tone. EvaluateProgress sets progress, the target; ReflectProgress then brings
 * shownProgress to it, over several frames or at once in the frame of enabling. Both ways end in
 * FinishReflection, which completes the goal at full progress. Evaluation has to come first, since
 * reflecting only reads the target.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

// One point for each kind in each colour, and for each size beyond the first.
public partial class PlantingStationController
{
    /// <summary>A kind in a colour.</summary>
    public readonly record struct PlantSet(WorldItemData Data, int Style);

    /// <summary>Small, middling and large.</summary>
    private const int NUM_PLANT_GROWTH_TIERS = 3;
    private const float SecondsToFade = 0.1f;

    /// <summary>What part of its way the pointer goes, a second.</summary>
    [Authored] private float progressReflectionSpeed = 0.15f;

    // A tone rises while the display catches up.
    [Authored] private float minProgressAudioPitch = 1f, maxProgressAudioPitch = 2f;
    [Authored] private AudioSourceHelper progressAudio;
    [Authored] private SoundClip completionAudio;
    [Authored] private ParticleSystem[] completionPfx = [];
    [Authored] private GoalData completionGoal;

    /// <summary>Its time is the progress.</summary>
    [Authored] private ClipPlayer progressAnimation;

    /// <summary>Points that each further level takes.</summary>
    [Authored] private int[] varietyPerLevel = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 12, 15, 18, 21, 25];

    private readonly HashSet<PlantSet> plantSets = [];
    private readonly HashSet<int> plantGrowthTierSet = [];
    private float progress, shownProgress;
    private int frameOfEnable = -1;
    private Routine reflectProgressCoroutine;

    private void EvaluateProgress()
    {
        plantSets.Clear();
        plantGrowthTierSet.Clear();
        foreach (var plant in dirtBoxPlantPatch.Plants)
        {
            if (plant == null) continue;

            // Records compare by value, so a second plant of the same kind and style adds nothing.
            plantSets.Add(new(plant.WorldItem.Data, plant.StyleIndex));
            // Growth 0.5 gives tier 1; growth 1 would give 3 and is held at 2, the last tier.
            plantGrowthTierSet.Add(Math.Min((int)(plant.CurrentGrowth * NUM_PLANT_GROWTH_TIERS), NUM_PLANT_GROWTH_TIERS - 1));
        }
        // One plant makes 1 + 1 - 1 = 1 point. An empty box makes -1, which ProgressOf turns into
        // 0.
        progress = ProgressOf(plantSets.Count + plantGrowthTierSet.Count - 1);
    }

    /// <summary>
    /// Levels met, plus the share of the way to the next, over the number of levels. With the
    /// default steps a score of 11 meets ten levels and lies halfway from 10 to 12: 10.5 / 15 =
    /// 0.7. The steps must rise, as counting stops at the first one not met.
    /// </summary>
    private float ProgressOf(int score)
    {
        int met = 0;
        while (met < varietyPerLevel.Length && varietyPerLevel[met] <= score) met++;
        if (met == 0 || met == varietyPerLevel.Length) return met == 0 ? 0f : 1f;

        return (met + Maths.InverseLerp(varietyPerLevel[met - 1], varietyPerLevel[met], score)) / varietyPerLevel.Length;
    }

    /// <summary>Whoever comes back finds the display as it was; afterwards it follows.</summary>
    private void ReflectProgress()
    {
        if (Time.FrameCount == frameOfEnable)
        {
            EndReflection();
            FinishReflection();
        }
        else StartOnce(ref reflectProgressCoroutine, ReflectProgressAsync());
    }

    private void EndReflection()
    {
        Stop(reflectProgressCoroutine);
        progressAudio.Stop();
    }

    private IEnumerator ReflectProgressAsync()
    {
        if (shownProgress != progress)
        {
            if (!progressAudio.IsPlaying)
            {
                progressAudio.VolumeScale = 0f;
                progressAudio.Play();
                progressAudio.ApplyVolumeFadeToValue(1f, SecondsToFade);
            }
            while (shownProgress != progress)
            {
                // The target is read anew each frame, so a change on the way is followed without a
                // restart. MoveTowards lands exactly on the target, which lets the loop end.
                shownProgress = Maths.MoveTowards(shownProgress, progress, progressReflectionSpeed * Time.Delta);
                progressAudio.Pitch = Maths.Lerp(minProgressAudioPitch, maxProgressAudioPitch, shownProgress);
                progressAnimation.SetToNormalizedTimeAndSample(shownProgress);
                yield return null;
            }
            progressAudio.FadeOutAndStop(SecondsToFade);
        }
        FinishReflection();
    }

    private void FinishReflection()
    {
        shownProgress = progress;
        progressAnimation.SetToNormalizedTimeAndSample(shownProgress);
        // Asking for the goal first keeps sound and particles from coming again when progress
        // falls and returns to 1. Without a goal there are none.
        if (progress < 1f || completionGoal == null || GoalManager.Instance.IsGoalCompleted(completionGoal)) return;

        if (completionAudio != null) AudioManager.Instance.Play(completionAudio, progressAudio.Transform.Position);
        foreach (var effect in completionPfx) effect.Play();
        GoalManager.Instance.CompleteGoal(completionGoal);
    }
}
