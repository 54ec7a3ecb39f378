/*
 * Passes what a brain asks for on to the task board, to subtask data or to a bot. A method here
 * does its work and then calls Complete with the effect that asked, which tells the brain that the
 * effect is done. Only BotPlayConstructedSentence may leave that out, when a bot is handed the
 * effect together with the name to speak. Icon and counter overrides are written to the subtask
 * data and don't touch the board.
 */
using System.Globalization;
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets brains use the task board.</summary>
public class BrainControlledModule_TaskBoard : BrainControlledModule
{
    public enum IconToOverride { First, Second }

    [Authored] private TaskBoardController taskBoardController;
    [Authored] private AudioNameDataMatrix audioNameDataMatrix;

    // ---- the board ----

    public void SetScreenActive(BrainEffectInstance requestingEffect, bool setActive)
    {
        taskBoardController.SetScreenActive(setActive);
        Complete(requestingEffect);
    }

    public void OverridePageWithPage(BrainEffectInstance requestingEffect, PageData pageToOverride, PageData newPage, TaskData taskData)
    {
        taskBoardController.OverridePageWithPage(pageToOverride, newPage, taskData);
        Complete(requestingEffect);
    }

    public void SetCurrentTask(BrainEffectInstance requestingEffect, TaskData task = null)
    {
        taskBoardController.BeginTask(task);
        Complete(requestingEffect);
    }

    public void TransitionToComplete(BrainEffectInstance requestingEffect)
    {
        taskBoardController.TransitionToComplete();
        Complete(requestingEffect);
    }

    public void TransitionToPage(BrainEffectInstance requestingEffect, PageData pageData)
    {
        taskBoardController.TransitionToPage(pageData);
        Complete(requestingEffect);
    }

    public void TransitionToNextPage(BrainEffectInstance requestingEffect)
    {
        taskBoardController.TransitionToNextPage();
        Complete(requestingEffect);
    }

    // ---- progress ----

    public void UpdateSubtaskCompletionPercentage(BrainEffectInstance requestingEffect, SubtaskData subtask, float completionPercentage)
    {
        // Held between 0 and 1: 1.2 counts as 1 and -0.5 as 0.
        taskBoardController.UpdateSubtaskCompletionPercentage(subtask, Math.Clamp(completionPercentage, 0f, 1f), muteProgress: false);
        Complete(requestingEffect);
    }

    public void AddAmountToSubtaskCompletionAmount(BrainEffectInstance requestingEffect, SubtaskData subtask, float amountToAdd, bool muteProgress = false)
    {
        // The amount goes on as it is, unlike the percentage above, which is clamped here.
        taskBoardController.AddAmountToSubtaskCompletionAmount(subtask, amountToAdd, muteProgress);
        Complete(requestingEffect);
    }

    // ---- what is shown the next time that its page is set up ----

    public void SetSubtaskIconOverrideFromWorldItemData(BrainEffectInstance requestingEffect, SubtaskData subtask, IconToOverride icon, WorldItemData item) =>
        SetSubtaskIconOverride(requestingEffect, subtask, icon, item == null ? null : item.ItemIcon);

    /// <summary>
    /// Both ways of setting an icon end here, so Complete is called once. A null sprite, as from a
    /// missing item, is written like any other.
    /// </summary>
    public void SetSubtaskIconOverride(BrainEffectInstance requestingEffect, SubtaskData subtask, IconToOverride icon, Sprite sprite)
    {
        if (icon == IconToOverride.First) subtask.SpriteOneOverride = sprite;
        else subtask.SpriteTwoOverride = sprite;
        Complete(requestingEffect);
    }

    /// <summary>The item's name is a number.</summary>
    public void SetSubtaskCounterFromWID(BrainEffectInstance requestingEffect, SubtaskData subtask, WorldItemData valueWID)
    {
        // The name "12" gives 12. For a name that isn't a whole number, count is 0, and that is
        // what the subtask gets after the message.
        if (!int.TryParse(valueWID.ItemFullName, NumberStyles.Integer, CultureInfo.InvariantCulture, out int count))
            Log.Info("<color=yellow>Could not parse WID into an INT!</color>");
        subtask.CounterSizeOverride = count;
        Complete(requestingEffect);
    }

    /// <summary>
    /// The names must match the strings that the method passes to Complete.
    /// </summary>
    [BrainEffectOutcomes("True", "False")]
    public void IfTaskInstanceUsesObjective(BrainEffectInstance requestingEffect, TaskData task, ObjectiveData objective) =>
        Complete(requestingEffect, task.SelectedObjectiveDatas.Contains(objective) ? "True" : "False");

    // ---- a bot names an item ----

    [BrainEffectOutcomes("Finished", "Interrupted", "Skipped")]
    public void BotPlayConstructedSentence(
        BrainEffectInstance requestingEffect, UniqueObjectData bot, PageData page, WorldItemData item, BotVoiceController.VOImportance voImportance)
    {
        // The name is looked up first, then the bot. If either is missing, the effect completes at
        // once without an outcome, so that the brain isn't left waiting.
        if (FindName(item) is { } name && UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(bot).Alive is { } speaker)
            speaker.PlayBotAction(requestingEffect, name, voImportance, BotVoiceController.VOType.Normal);
        else Complete(requestingEffect);
    }

    private BotActionData FindName(WorldItemData item)
    {
        // No item means nothing to say and isn't logged as an error; the gaps found below are.
        if (item == null) return null;
        if (audioNameDataMatrix == null) return Missing("audioNameDataMatrix");
        if (audioNameDataMatrix.GetAudioNameFromWorldItemData(item) is not { } name) return Missing("audioNameData");

        return name.GetClip(CharacterVoiceType.Male) ?? Missing("BotActionData");
    }

    /// <summary>
    /// Returns null so that a caller can log and give up in one expression.
    /// </summary>
    private BotActionData Missing(string what)
    {
        Log.Error($"{what} is null when trying to play the name of a WorldItemData", this);
        return null;
    }
}
