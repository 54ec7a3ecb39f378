using QuillfenVR.Brain;

/// <summary>Waits for what a bot's voice reports.</summary>
public abstract class BrainCallback_BotVoice : BrainCallback
{
    private readonly BotVoiceController voiceController;

    protected BrainCallback_BotVoice(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, BotVoiceController voiceController) : base(effect, complete)
    {
        this.voiceController = voiceController;
        voiceController.OnVOPlayComplete += PlayCompleted;
        voiceController.OnVOPlayInterrupted += PlayInterrupted;
    }

    protected abstract bool IsEnd(VOContainer completed);
    protected abstract bool IsBreak(VOContainer interrupted);

    public override void Cancel(bool beingDestroyed)
    {
        voiceController.OnVOPlayComplete -= PlayCompleted;
        voiceController.OnVOPlayInterrupted -= PlayInterrupted;
    }

    private void PlayCompleted(BotVoiceController voice, VOContainer line)
    {
        if (!HasCompleted && IsEnd(line)) Finish("Finished");
    }

    private void PlayInterrupted(BotVoiceController voice, VOContainer line)
    {
        if (!HasCompleted && IsBreak(line)) Finish("Interrupted");
    }
}

/// <summary>Waits until an action has been spoken.</summary>
public class BrainCallback_PlayBotAction(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, BotVoiceController voiceController, BotActionData actionData)
    : BrainCallback_BotVoice(effect, complete, voiceController)
{
    protected override bool IsEnd(VOContainer completed) => completed.Info == actionData;
    protected override bool IsBreak(VOContainer interrupted) => interrupted.Info == actionData;
}

/// <summary>Waits until the last of several actions has been spoken.</summary>
public class BrainCallback_PlayBotActionList(
    BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, BotVoiceController voiceController, List<BotActionData> actionDataList)
    : BrainCallback_BotVoice(effect, complete, voiceController)
{
    protected override bool IsEnd(VOContainer completed) => completed.Info == actionDataList[^1];
    protected override bool IsBreak(VOContainer interrupted) => actionDataList.Contains(interrupted.Info);
}

/// <summary>Waits until a bot is silent, whatever it says.</summary>
public class BrainCallback_WaitForNoBotAction(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, BotVoiceController voiceController)
    : BrainCallback_BotVoice(effect, complete, voiceController)
{
    protected override bool IsEnd(VOContainer completed) => true;
    protected override bool IsBreak(VOContainer interrupted) => true;
}
