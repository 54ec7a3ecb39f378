/*
 * Passes the wishes and questions of brains on to VEROdiravManager. Commands do their work on Job
 * first and then call Complete, so the brain goes on with the change already made. Questions go
 * through Answer, which completes the effect with one of two outcomes. RunNextInfiniteTask is
 * different: it starts another brain and leaves its effect open until that one is complete.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets brains lead the player through a day at work.</summary>
public class BrainControlledModule_VEROdirav : BrainControlledModule
{
    /// <summary>
    /// The outcomes declared on the methods and those sent by Answer both come from here, so they
    /// can't drift apart.
    /// </summary>
    private const string True = "true", False = "false";

    [Authored] private UniqueObjectData infiniteModeManagerUnique;

    private static VEROdiravManager Job => VEROdiravManager.Instance;

    public void SetDLCMode(BrainEffectInstance requestingEffect, bool setDLCMode)
    {
        Job.SetDLCMode(setDLCMode);
        Complete(requestingEffect);
    }

    public void MarkStoryTaskComplete(BrainEffectInstance requestingEffect, TaskData task)
    {
        Job.MarkStoryTaskComplete(task);
        Complete(requestingEffect);
    }

    public void AddStar(BrainEffectInstance requestingEffect)
    {
        Job.AddStar();
        Complete(requestingEffect);
    }

    public void SetTaskProgressionMode(BrainEffectInstance requestingEffect, VEROdiravManager.ProgressionMode mode)
    {
        // SetStartingTaskFlow overwrites the next task, so the present one is handed back to keep
        // it.
        Job.SetStartingTaskFlow(mode, Job.NextTaskToRun);
        Complete(requestingEffect);
    }

    [BrainEffectOutcomes(True, False)]
    public void IfTaskProgressionMode(BrainEffectInstance requestingEffect, VEROdiravManager.ProgressionMode mode) =>
        Answer(requestingEffect, Job.TaskProgressionMode == mode);

    /// <param name="taskData">None asks whether nothing is chosen yet.</param>
    [BrainEffectOutcomes(True, False)]
    public void IfNextTaskToRun(BrainEffectInstance requestingEffect, TaskData taskData = null) =>
        Answer(requestingEffect, Job.NextTaskToRun?.Data == taskData);

    public void UpdateNextTaskToRun(BrainEffectInstance requestingEffect, bool validateCurrentTaskCompletionState)
    {
        Job.UpdateNextTaskToRun(validateCurrentTaskCompletionState);
        Complete(requestingEffect);
    }

    public void SkipToInfiniteMode(BrainEffectInstance requestingEffect)
    {
        Job.SkipToInfiniteMode();
        Complete(requestingEffect);
    }

    /// <summary>The task's brain gets the items that were drawn for it, in their order. Without a task this waits for ever.</summary>
    public void RunNextInfiniteTask(BrainEffectInstance requestingEffect)
    {
        if (Job.NextTaskToRun is not { Data: var task })
        {
            Log.Error("There is no task to run", this);
            return;
        }
        var endless = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<InfiniteModeManager>(infiniteModeManagerUnique);
        // Draws new items for this task, so it has to run before CurrentWorldItemDatas is read.
        endless.InitializeTask(task);
        var settings = new BrainTemplateExecutionSettings(task.BrainTemplate);
        // The template takes no more items than it has requirements: with three items drawn and
        // two requirements, the third is left out.
        foreach (var item in endless.CurrentWorldItemDatas.Take(task.BrainTemplate.TemplateRequirements.Count)) settings.Settings.Add(item);
        RegisterCallback(
            new BrainCallback_BrainComplete(
                requestingEffect, AutoUnregisterCallbackAndComplete, ParentInstance.CurrentRuntimeStatusController, task.BrainTemplate, settings));
    }

    [BrainEffectOutcomes(True, False)]
    public void IfTasksCompletedForRankup(BrainEffectInstance requestingEffect, VEROdiravManager.ProgressionMode mode)
    {
        // AddStar counts one task per call, so the fifth call since the last reset makes this
        // true. A false answer leaves the count alone, and it goes on growing.
        bool isDue = Job.TasksUntilRankup >= VEROdiravManager.TaskCountUntilPlacard;
        Answer(requestingEffect, isDue);
        if (isDue) Job.ResetTasksUntilRankup();
    }

    [BrainEffectOutcomes(True, False)]
    public void IfTasksCompletedForInfiniteHiringFakeout(BrainEffectInstance requestingEffect, VEROdiravManager.ProgressionMode mode)
    {
        bool isDue = Job.TasksUntilHired >= VEROdiravManager.TaskCountUntilInfiniteHiringFakeout;
        Answer(requestingEffect, isDue);
        if (!isDue) return;

        Job.ResetTasksUntilHired();
        // Both counts would be due after twenty tasks. Clearing this one too keeps a promotion
        // from following at once; it takes five more tasks.
        Job.ResetTasksUntilRankup();
    }

    private void Answer(BrainEffectInstance effect, bool answer) => Complete(effect, answer ? True : False);
}
