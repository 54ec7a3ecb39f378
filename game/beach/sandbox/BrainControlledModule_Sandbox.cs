/*
 * Offers the sand table to the brain as effects: each method asks or changes the SandBoxController
 * and then completes the effect, most with an outcome that the brain can branch on.
 * JudgeSandcastle has the castle checked and turns the score into one word through Describe. The
 * two VO effects pass their lines through Say, which needs a living host. Success lines rely on
 * the judging having come first, as it moves the puzzle index on.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets a host watch over the sand table: have the castle judged, and talk about it.</summary>
public class BrainControlledModule_Sandbox : BrainControlledModule
{
    // Cubes of a first try that deserve a word of their own, though no view is right.
    private const int SmallCreation = 17, LargeCreation = 22;

    [Authored] private SandBoxController sandbox;
    [Authored] private UniqueObjectData sandcastleBotData;

    private Bot Host => UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(sandcastleBotData);

    [BrainEffectOutcomes("true", "false")]
    public void IfPuzzleIndex(BrainEffectInstance effect, int index) => Complete(effect, index == sandbox.CurrentPuzzleIndex ? "true" : "false");

    [BrainEffectOutcomes(
        "AllCorrect", "AllWrong", "TopCorrect", "SideCorrect", "FrontCorrect",
        "TopWrong", "SideWrong", "FrontWrong", "CreativeSmall", "CreativeLarge", "AlreadyFinished")]
    public void JudgeSandcastle(BrainEffectInstance effect)
    {
        // Read before the judging, because a solved castle moves the index to the next puzzle.
        int puzzle = sandbox.CurrentPuzzleIndex;
        Complete(effect, Describe(sandbox.JudgeSandcastle(), isFirst: puzzle == 0));
    }

    /// <summary>
    /// The order of the arms decides. With two views right the wrong one is named, with one right
    /// that one is. With none right, the first puzzle counts cubes: 22 or more is large, 17 to 21
    /// small, fewer plainly wrong. Large has to be asked before small, or 22 cubes would count as
    /// small.
    /// </summary>
    private string Describe(SandCastlePuzzleScore score, bool isFirst) => score switch
    {
        null => "AlreadyFinished",
        { AllCorrect: true } => "AllCorrect",
        { numberCorrect: 2, topCorrect: false } => "TopWrong",
        { numberCorrect: 2, sideCorrect: false } => "SideWrong",
        { numberCorrect: 2 } => "FrontWrong",
        { topCorrect: true } => "TopCorrect",
        { sideCorrect: true } => "SideCorrect",
        { frontCorrect: true } => "FrontCorrect",
        _ when isFirst && sandbox.NumAttachedCubes >= LargeCreation => "CreativeLarge",
        _ when isFirst && sandbox.NumAttachedCubes >= SmallCreation => "CreativeSmall",
        _ => "AllWrong",
    };

    /// <summary>The last hint of several is kept back.</summary>
    [BrainEffectOutcomes("Finished", "Interrupted", "Skipped")]
    public void PlayHintVO(BrainEffectInstance effect)
    {
        // Of three hints, index 0 or 1 is drawn. A single hint would leave an empty range, so Max
        // keeps it at 0 to 1 and that hint is still spoken.
        if (sandbox.CurrentPuzzle is { HintVO: { Length: > 0 } hints })
            Say(effect, hints[SharedRandom.Range(0, Math.Max(1, hints.Length - 1))], BotVoiceController.VOImportance.DontPlayIfSelfSpeaking);
        else
        {
            Log.Info("There's no HintVO for this castle!", this);
            Complete(effect, "Skipped");
        }
    }

    /// <summary>A whole level deserves more than a castle: that is for the brain to say.</summary>
    [BrainEffectOutcomes("Finished", "Interrupted", "Skipped")]
    public void PlaySuccessVO(BrainEffectInstance effect)
    {
        // The index has moved on by now, so the castle just solved is LastPuzzle. If the new index
        // begins a level, nothing is said here.
        if (sandbox.JustFinishedSet) Complete(effect, "Finished");
        else if (sandbox.LastPuzzle is { SuccessVO: { } line }) Say(effect, line, BotVoiceController.VOImportance.OverrideOnlySelf);
        else
        {
            Log.Info("There's no SuccessVO for this castle!", this);
            Complete(effect, "Skipped");
        }
    }

    /// <summary>
    /// With a host, the effect goes along with the line and isn't completed here. Without one it
    /// completes at once, so that the brain doesn't wait for a voice.
    /// </summary>
    private void Say(BrainEffectInstance effect, BotActionData line, BotVoiceController.VOImportance importance)
    {
        if (Host.Alive is { } host) host.PlayBotAction(effect, line, importance);
        else Complete(effect, "Skipped");
    }

    public void SwitchToFinaleMode(BrainEffectInstance effect)
    {
        sandbox.SwitchToFinale();
        Complete(effect);
    }
}
