/*
 * Turns the events of a BotVoiceController into the outcome of a waiting brain effect. The base
 * class subscribes to completed and interrupted lines, and its subclasses decide through IsEnd and
 * IsBreak which lines count. A line that counts finishes the wait as "Finished" or "Interrupted";
 * others leave it open.
 */
using QuillfenVR.Brain;

/// <summary>Waits for what a bot's voice reports.</summary>
public abstract class BrainCallback_BotVoice : BrainCallback
{
    protected BrainCallback_BotVoice(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, BotVoiceController voiceController) : base(effect, complete)
    {
        // Listen gets the way to subscribe and the way to unsubscribe together, so both must name
        // the same event.
        Listen<Action<BotVoiceController, VOContainer>>(
            (_, line) => FinishIf(IsEnd(line), "Finished"), h => voiceController.OnVOPlayComplete += h, h => voiceController.OnVOPlayComplete -= h);
        Listen<Action<BotVoiceController, VOContainer>>(
            (_, line) => FinishIf(IsBreak(line), "Interrupted"),
            h => voiceController.OnVOPlayInterrupted += h,
            h => voiceController.OnVOPlayInterrupted -= h);
    }

    protected abstract bool IsEnd(VOContainer completed);
    protected abstract bool IsBreak(VOContainer interrupted);
}

/// <summary>Waits until an action has been spoken.</summary>
public class BrainCallback_PlayBotAction(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, BotVoiceController voiceController, BotActionData actionData)
    : BrainCallback_BotVoice(effect, complete, voiceController)
{
    /// <summary>
    /// The same voice may report other lines meanwhile; those don't match and are passed over.
    /// </summary>
    protected override bool IsEnd(VOContainer completed) => completed.Info == actionData;
    protected override bool IsBreak(VOContainer interrupted) => interrupted.Info == actionData;
}

/// <summary>Waits until the last of several actions has been spoken.</summary>
public class BrainCallback_PlayBotActionList(
    BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, BotVoiceController voiceController, List<BotActionData> actionDataList)
    : BrainCallback_BotVoice(effect, complete, voiceController)
{
    /// <summary>
    /// With lines A, B and C, the completion of A or B changes nothing; only C finishes the wait.
    /// </summary>
    protected override bool IsEnd(VOContainer completed) => completed.Info == actionDataList[^1];
    /// <summary>
    /// A break counts in any line of the list, in A as much as in C.
    /// </summary>
    protected override bool IsBreak(VOContainer interrupted) => actionDataList.Contains(interrupted.Info);
}

/// <summary>Waits until a bot is silent, whatever it says.</summary>
public class BrainCallback_WaitForNoBotAction(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, BotVoiceController voiceController)
    : BrainCallback_BotVoice(effect, complete, voiceController)
{
    /// <summary>
    /// No line is compared: the first one to complete or break off ends the wait.
    /// </summary>
    protected override bool IsEnd(VOContainer completed) => true;
    protected override bool IsBreak(VOContainer interrupted) => true;
}
