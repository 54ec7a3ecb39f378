using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets a bot hint at goals that the player has not yet reached.</summary>
[BrainModuleSettings(PreviewPrefix = "ComplexHints")]
public class BrainControlledModule_ComplexHints : BrainControlledModule
{
    public class GoalHintList
    {
        public GoalData goalData;
        public BotActionData[] botActionDatas = [];
    }

    [Authored] private UniqueObjectData botData;
    [Authored] private List<GoalHintList> hints = [];

    private Bot botController;

    protected override void OnStarted()
    {
        botController = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(botData);
        if (botController == null) Log.Error($"{Name} Could not find Bot Data: {(botData == null ? "none" : botData.Name)}");
    }

    /// <summary>Completes as the bot's words do, or at once when there is nothing left to hint at.</summary>
    [BrainEffectOutcomes("Finished", "Interrupted", "Skipped")]
    public void GiveHint(BrainEffectInstance effect)
    {
        var open = hints.FindAll(static h => h.botActionDatas.Length > 0 && !GoalManager.Instance.IsGoalCompleted(h.goalData));
        if (botController != null && open.Count > 0) botController.PlayBotAction(effect, MathUtils.Random(MathUtils.Random(open).botActionDatas));
        else Complete(effect);
    }

    public override void CancelCallbackForEffect(BrainEffectInstance effect)
    {
        base.CancelCallbackForEffect(effect);
        if (botController != null) botController.CancelCallbackForEffect(effect);
    }
}
