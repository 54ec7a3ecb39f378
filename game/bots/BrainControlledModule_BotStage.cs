/*
 * Fills the roles of a scene with bots and tells waiting effects about it. Events of the bots in
 * the scene lead to ReEvaluateBotState, which keeps at most one Check running per bot; after a
 * short wait this compares CanAct with the list of present bots and calls TakeOn or LetGo. Those
 * two alone change currentActors and raise the role and cast events, to which
 * BrainCallback_BotRoleAssignment listens. The wait methods complete at once if the wish is
 * already met.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Casts the bots that stand on a stage, and have nothing else to do, into the roles of a scene.</summary>
/// <remarks>A role is the identity of a certain bot, or a mere name that any bot can take: then brains find that bot under the name.</remarks>
public class BrainControlledModule_BotStage : BrainControlledModule
{
    private const float SecondsToMakeUpMind = 0.1f;

    // Set in the scene.
    [Authored] private bool canRecruitBotsDuringLocomotion;
    /// <summary>
    /// The bot's closest area must be one of these, also to keep a role; with none listed nobody is
    /// cast.
    /// </summary>
    [Authored] private NavNetworkArea[] actorRecruitingAreas = [];
    /// <summary>
    /// A specific role goes to the bot with that very identity, a pointer to whichever bot comes
    /// first. Each role should appear once, since currentActors counts it once but the total counts
    /// every entry.
    /// </summary>
    [Authored] private UniqueObjectData[] specificBotActors = [], actorContextPointers = [];

    /// <summary>
    /// From role to the identity of the bot that plays it; for a specific role both are the same.
    /// </summary>
    private readonly Dictionary<UniqueObjectData, UniqueObjectData> currentActors = [];

    /// <summary>All bots on the stage, with or without a role.</summary>
    private readonly List<Bot> allBotsPresentAndReadyToAct = [];
    private readonly HashSet<Bot> botsBeingChecked = [], botsPendingReCheck = [];

    public event Action<UniqueObjectData> OnRoleWasFilled = delegate { };
    public event Action<UniqueObjectData> OnRoleWasUnfilled = delegate { };
    public event Action OnFullCastBecameReady = delegate { };
    public event Action OnFullCastBecameUnready = delegate { };

    public int GetTotalRequiredActors() => specificBotActors.Length + actorContextPointers.Length;
    /// <summary>
    /// With two specific roles and one pointer, three entries make a full cast; a stage without
    /// roles is always full.
    /// </summary>
    public bool IsFullCastReady() => currentActors.Count == GetTotalRequiredActors();

    // ---- verbs ----

    public void WaitForActorAssignedToRole(BrainEffectInstance effect, UniqueObjectData role) => WaitForRole(effect, role, filled: true);
    public void WaitForActorUnassignedFromRole(BrainEffectInstance effect, UniqueObjectData role) => WaitForRole(effect, role, filled: false);
    public void WaitForFullCastReady(BrainEffectInstance effect) => WaitForCast(effect, ready: true);
    public void WaitForFullCastUnready(BrainEffectInstance effect) => WaitForCast(effect, ready: false);

    private void WaitForRole(BrainEffectInstance effect, UniqueObjectData role, bool filled)
    {
        if (currentActors.ContainsKey(role) == filled) Complete(effect);
        else RegisterCallback(new BrainCallback_BotRoleAssignment(effect, AutoUnregisterCallbackAndComplete, this, role, filled));
    }

    private void WaitForCast(BrainEffectInstance effect, bool ready)
    {
        if (IsFullCastReady() == ready)
        {
            Complete(effect);
            return;
        }
        RegisterCallback(new BrainCallback_BotRoleAssignment(effect, AutoUnregisterCallbackAndComplete, this, null, ready));
        foreach (var bot in BotManager.Instance.BotsInScene) ReEvaluateBotState(bot);
    }

    // ---- watching ----

    protected override void OnEnabled()
    {
        base.OnEnabled();
        foreach (var bot in BotManager.Instance.BotsInScene) Watch(bot);
        BotManager.Instance.OnBotAddedToScene += Watch;
        BotManager.Instance.OnBotRemovedFromScene += Unwatch;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        StopRoutines();
        // Stopped routines never reach the end of Check, where a bot leaves the set of those being
        // checked. Left in, it would get no new Check after enabling.
        botsBeingChecked.Clear();
        botsPendingReCheck.Clear();
        if (!BotManager.Instance) return;

        BotManager.Instance.OnBotAddedToScene -= Watch;
        BotManager.Instance.OnBotRemovedFromScene -= Unwatch;
        foreach (var bot in BotManager.Instance.BotsInScene) Unwatch(bot);
    }

    private void Watch(Bot bot)
    {
        bot.LocomotionController.OnClosestNavAreaChanged += ClosestNavAreaUpdated;
        bot.LocomotionController.OnLocomotionCompleted += LocomotionCompleted;
        bot.OnInteractionStateChanged += InteractionStateChanged;
        bot.ActorState.OnActorStageChanged += ActorStageChanged;
        bot.ParentInstance.OnInstanceStatusControllerCreated += BrainInstanceStarted;
        ReEvaluateBotState(bot);
    }

    /// <summary>
    /// Must mirror the subscriptions in Watch: a handler left behind would be doubled at the next
    /// OnEnabled.
    /// </summary>
    private void Unwatch(Bot bot)
    {
        bot.LocomotionController.OnClosestNavAreaChanged -= ClosestNavAreaUpdated;
        bot.LocomotionController.OnLocomotionCompleted -= LocomotionCompleted;
        bot.OnInteractionStateChanged -= InteractionStateChanged;
        bot.ActorState.OnActorStageChanged -= ActorStageChanged;
        bot.ParentInstance.OnInstanceStatusControllerCreated -= BrainInstanceStarted;
    }

    private void ClosestNavAreaUpdated(BotLocomotion travelling, NavNetworkArea area) => ReEvaluateBotState(travelling.Bot);
    private void LocomotionCompleted(BotLocomotion travelled, BrainEffectInstance effect) => ReEvaluateBotState(travelled.Bot);
    private void InteractionStateChanged(Bot bot, Bot.InteractionStates state) => ReEvaluateBotState(bot);
    private void ActorStageChanged(Bot bot, BrainControlledModule_BotStage stage) => ReEvaluateBotState(bot);
    private void BrainInstanceStarted(BrainControlledObjectInstance instance) => ReEvaluateBotState(instance.Get<Bot>());

    // ---- casting ----

    /// <summary>Looks at a bot again in a moment: much may change at once.</summary>
    public void ReEvaluateBotState(Bot bot)
    {
        if (!UniqueObjectManager.Instance || !IsActive) return;

        // Add returns false while a Check runs for this bot; the request then only asks that Check
        // for another round.
        if (botsBeingChecked.Add(bot)) Start(Check(bot));
        else botsPendingReCheck.Add(bot);
    }

    private IEnumerator Check(Bot bot)
    {
        do
        {
            // Cleared before the wait, so a request during it counts. Asked at 0 and again at 0.05
            // seconds, the bot is looked at after about 0.1 and 0.2.
            botsPendingReCheck.Remove(bot);
            yield return Wait.Seconds(SecondsToMakeUpMind);

            bool isReady = bot != null && CanAct(bot);
            // In a do-while, continue goes to the condition below, so a pending request still gets
            // its round.
            if (isReady == allBotsPresentAndReadyToAct.Contains(bot)) continue;

            if (isReady) TakeOn(bot);
            else LetGo(bot);
        }
        while (botsPendingReCheck.Contains(bot));

        botsBeingChecked.Remove(bot);
    }

    private bool CanAct(Bot bot)
    {
        // A bot on another stage isn't taken away. One already on this stage may walk and keep its
        // role, while a newcomer must stand still unless recruiting during locomotion is allowed.
        var stage = bot.ActorState.CurrentStage;
        return bot.ParentInstance.IsRegistered && bot.CurrentInteractionState == Bot.InteractionStates.CannotInteract && (stage == null || stage == this)
            && (canRecruitBotsDuringLocomotion || !bot.LocomotionController.IsLocomoting || stage == this)
            && Array.IndexOf(actorRecruitingAreas, bot.LocomotionController.CurrentClosestNavArea) >= 0;
    }

    private void TakeOn(Bot bot)
    {
        allBotsPresentAndReadyToAct.Add(bot);
        var identity = bot.UniqueObject.UniqueObjectData;
        // The bot's own role comes first, then the first free pointer in order: with A taken and B
        // free, B.
        var role = Array.Find(specificBotActors, r => r == identity) ?? Array.Find(actorContextPointers, r => !currentActors.ContainsKey(r));
        if (role is null) return;

        currentActors[role] = identity;
        if (role != identity) UniqueObjectManager.Instance.RegisterRedirector(role, identity);
        BotActorState.SetStage(bot.WorldItem, this);
        // Raised after currentActors is updated, so a handler that asks IsFullCastReady gets the
        // new answer.
        OnRoleWasFilled(role);
        if (IsFullCastReady()) OnFullCastBecameReady();
    }

    private void LetGo(Bot bot)
    {
        allBotsPresentAndReadyToAct.Remove(bot);
        if (bot == null) return;

        var identity = bot.UniqueObject.UniqueObjectData;
        var role = Array.Find(specificBotActors, r => r == identity) ?? Array.Find(actorContextPointers, r => currentActors.GetValueOrDefault(r) == identity);
        if (role is null) return;

        // Read before the removal, which would make it false. Of three roles, going from three to
        // two raises the unready event, from two to one doesn't.
        bool wasFull = IsFullCastReady();
        BotActorState.SetStage(bot.WorldItem, null);
        currentActors.Remove(role);
        OnRoleWasUnfilled(role);
        if (wasFull) OnFullCastBecameUnready();
    }
}

/// <summary>Waits until a role, or the whole cast, is filled or no longer is.</summary>
public class BrainCallback_BotRoleAssignment : BrainCallback
{
    /// <param name="specificRole">None for the whole cast.</param>
    public BrainCallback_BotRoleAssignment(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete,
        BrainControlledModule_BotStage stage, UniqueObjectData specificRole, bool desiredFilledState) : base(effect, complete)
    {
        void RoleChanged(UniqueObjectData role) => FinishIf(role == specificRole);
        void CastChanged() => Finish();

        // Role and wished state choose one of four events. Only changes are heard, so the stage
        // first tests whether the wish is already met.
        if (specificRole == null && desiredFilledState)
            Listen<Action>(CastChanged, h => stage.OnFullCastBecameReady += h, h => stage.OnFullCastBecameReady -= h);
        else if (specificRole == null) Listen<Action>(CastChanged, h => stage.OnFullCastBecameUnready += h, h => stage.OnFullCastBecameUnready -= h);
        else if (desiredFilledState) Listen<Action<UniqueObjectData>>(RoleChanged, h => stage.OnRoleWasFilled += h, h => stage.OnRoleWasFilled -= h);
        else Listen<Action<UniqueObjectData>>(RoleChanged, h => stage.OnRoleWasUnfilled += h, h => stage.OnRoleWasUnfilled -= h);
    }
}
