/*
 * Leads through a row of snow signs, revealing the next when one is completed, and lets a brain
 * wait for the end and restart the row. The first OnEnabled collects the signs and works out
 * currentSign from completed subgoals; OnStarted relies on that list. When SignCompleted moves
 * currentSign past the last sign, IsWaitingToReset is set. ResetGame returns to the first sign
 * with a longer text, and OnWaitingToResetChanged tells waiting callbacks of either change.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>A row of signs, of which one stands at a time. Goals remember how far the player has got.</summary>
public class SnowThrowingGameController : BrainControlledModule
{
    // Set in the template.
    [Authored] private WorldItem gameWorldItem;
    [Authored] private SceneObjectTemplateSpawner[] signSpawners = [];

    /// <summary>Has a subgoal for each sign.</summary>
    [Authored] private GoalData overallSnowSafetyGoal;

    /// <summary>What the first sign says before its own words, once all have fallen.</summary>
    [Authored] private string[] resetSignStringProgression = [];

    private SnowballSignController[] signControllers;
    private SnowballSignController[] allChildSignControllers;
    private string[] afterCompleteSignStringProgression = [];
    private int currentSign;

    /// <summary>All signs have fallen (true), or the first stands again.</summary>
    public event Action<bool> OnWaitingToResetChanged = delegate { };

    public bool IsWaitingToReset { get; private set; }

    protected override void OnEnabled()
    {
        // The signs are looked up on the first enabling, so the spawners must have made them by
        // then. Later enablings keep the list and the progress.
        if (signControllers is null) SetUp();
        foreach (var sign in signControllers)
        {
            SignThatEnds(sign).OnSignCompleted += SignCompleted;
            sign.OnSignProgressed += SignProgressed;
        }
    }

    protected override void OnDisabled()
    {
        foreach (var sign in signControllers)
        {
            SignThatEnds(sign).OnSignCompleted -= SignCompleted;
            sign.OnSignProgressed -= SignProgressed;
        }
    }

    protected override void OnStarted()
    {
        if (signControllers.Length == 0) return;

        // Joined once, before ResetGame replaces the first sign's text. Joining at each reset
        // would add the extra lines again: 2 extra and 3 own make 5, and next time 7.
        afterCompleteSignStringProgression = [.. resetSignStringProgression, .. signControllers[0].SignText];
        if (GoalManager.Instance.IsGoalCompleted(overallSnowSafetyGoal)) ResetGame();
    }

    /// <summary>
    /// Follows the link one step only. Completion is heard from the linked sign, progress from the
    /// sign in the row.
    /// </summary>
    private static SnowballSignController SignThatEnds(SnowballSignController sign) => sign.LastSignController != null ? sign.LastSignController : sign;

    private void SetUp()
    {
        var signs = new List<SnowballSignController>();
        for (int i = 0; i < signSpawners.Length; i++)
        {
            var made = signSpawners[i].LastSpawnedObject;
            if (made == null || made.GetBelow<SnowballSignController>(includeInactive: true) is not { } sign)
            {
                Log.Error($"Failed to find SnowballSignController on: {(made == null ? signSpawners[i].Name : made.Name)}", made);
                continue;
            }
            signs.Add(sign);
            // A sign is due if it is the first or its predecessor is done. With 3 signs and only
            // subgoal 0 completed, sign 0 is hidden, sign 1 raises currentSign to 1 and stands,
            // and sign 2 is hidden.
            bool isNext = i == 0 || IsDone(i - 1);
            if (i > 0 && isNext) currentSign++;
            if (!isNext || IsDone(i)) sign.HideSign();
        }
        signControllers = [.. signs];

        bool IsDone(int sign) => GoalManager.Instance.IsGoalCompleted(overallSnowSafetyGoal.Subgoals[sign]);
    }

    private void SignProgressed() => gameWorldItem.Report(WorldEvents.USED);

    private void SignCompleted()
    {
        // After the last sign currentSign equals the length, so a further completion is ignored
        // until a reset.
        if (!MathUtils.IsIndexInRange(signControllers, currentSign)) return;

        if (++currentSign < signControllers.Length)
        {
            signControllers[currentSign].RevealSign();
            return;
        }
        IsWaitingToReset = true;
        gameWorldItem.Report(WorldEvents.ACTIVATED);
        OnWaitingToResetChanged(true);
    }

    private void ResetGame()
    {
        (IsWaitingToReset, currentSign) = (false, 0);
        // Has to come before RevealSign, which shows the first line of whatever text is held then.
        signControllers[0].ResetSignWithNewTextProgression(afterCompleteSignStringProgression);
        signControllers[0].RevealSign();
        allChildSignControllers ??= AllBelow<SnowballSignController>(includeInactive: true);
        foreach (var sign in allChildSignControllers) sign.FullReset();
        OnWaitingToResetChanged(false);
    }

    // ---- for brains ----
    public void WaitForCanResetState(BrainEffectInstance effect, bool canReset)
    {
        // If the state is already reached, no event may come to end the effect, so it is completed
        // at once.
        if (IsWaitingToReset == canReset) Complete(effect);
        else RegisterCallback(new BrainCallback_SnowThrowingGame(effect, AutoUnregisterCallbackAndComplete, this, canReset));
    }

    public void ResetGame(BrainEffectInstance effect)
    {
        ResetGame();
        Complete(effect);
    }
}

public class BrainCallback_SnowThrowingGame : BrainCallback
{
    public BrainCallback_SnowThrowingGame(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, SnowThrowingGameController snowThrowingGame, bool desiredReadyState)
        : base(effect, complete) =>
        Listen<Action<bool>>(
            isReady => FinishIf(isReady == desiredReadyState),
            h => snowThrowingGame.OnWaitingToResetChanged += h,
            h => snowThrowingGame.OnWaitingToResetChanged -= h);
}
