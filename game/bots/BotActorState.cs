using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Tells on which stage a bot acts: on one at most.</summary>
[PropertyItemSettings(SaveAndLoad = false)]
public class BotActorState : PropertyItem
{
    private Bot bot;

    /// <summary>With none when the bot has left its stage.</summary>
    public event Action<Bot, BrainControlledModule_BotStage> OnActorStageChanged = delegate { };

    public BrainControlledModule_BotStage CurrentStage { get; private set; }

    protected override void FlexibleAwake()
    {
        base.FlexibleAwake();
        bot = Get<Bot>();
    }

    // ---- of an item, which need not have this yet ----

    public static bool IsActing(WorldItem item) => GetStage(item) != null;
    public static BrainControlledModule_BotStage GetStage(WorldItem item) => item.TryGet(out BotActorState state) ? state.CurrentStage : null;

    /// <param name="stage">None to leave the present one.</param>
    public static void SetStage(WorldItem item, BrainControlledModule_BotStage stage)
    {
        var state = Of(item);
        if (state.CurrentStage == stage) return;

        state.CurrentStage = stage;
        state.StateChanged();
        state.OnActorStageChanged(state.bot, stage);
    }

    internal static BotActorState Of(WorldItem item) => item.TryGet(out BotActorState state) ? state : item.Add<BotActorState>();
}
