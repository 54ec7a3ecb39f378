/*
 * Deals orders onto a fixed row of cards and moves on as goals are completed. OnEnabled makes the
 * cards once, shows the present state at once, and then listens for either memories or goals. Both
 * lead through GoalReached to Refresh, which finds the first unfinished batch and has ShowBatch
 * deal it, after a short pause during play. When no unfinished batch is left, the cards go and the
 * rewards appear. Progress is not stored here but worked out each time from the goals.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Shows a kitchen's orders, one batch after the other, each harder than the last.</summary>
/// <remarks>It never looks at food: goals say what is done.</remarks>
public class OrderBoardController : Component
{
    /// <summary>
    /// Which event makes the board look again: a logged memory or a completed goal.
    /// </summary>
    public enum MoveToNextBatchOnCompleteType { Memory, GoalComplete }

    public class OrderBatch
    {
        public OrderData[] Orders = [];

        /// <summary>The orders of earlier batches go; else they stay in front.</summary>
        public bool ShouldClearBoard;
        public GoalData GoalDataForBatch;

        /// <summary>
        /// The batch's own goal and every order must be done. Without a goal the batch counts as
        /// unfinished, and the board stays at it; with a goal and no orders, the goal alone
        /// decides.
        /// </summary>
        public bool IsComplete => GoalDataForBatch != null && GoalDataForBatch.IsComplete && Array.TrueForAll(Orders, static o => o.IsComplete);
    }

    /// <summary>
    /// Leaves the tick on the last finished card in view before the cards change.
    /// </summary>
    private const float SecondsToLookAtTheLastTick = 1f;
    private static readonly string[] Levels = ["Beginner", "Intermediate", "Advanced", "Master"];

    [Authored] private OrderBatch[] orderBatches = [];
    [Authored] private BaseTemplateSpawner[] orderCardSpawners = [];
    [Authored] private SceneObject[] activateWhenComplete = [];
    [Authored] private OneShotEffect cardSwapEffect;
    [Authored] private SoundClip cardSwapSound;
    [Authored] private Text orderBatchesProgressText;
    [Authored] private bool useCustomIconScale;
    [Authored] private float customIconScale = 0.1f;
    [Authored] private bool playEffectOnEachCardWhenComplete;
    [Authored] private MoveToNextBatchOnCompleteType moveToNextBatchOnCompleteType;

    private OrderCardController[] orderCards;
    /// <summary>
    /// The batch last dealt, not the one waiting to be dealt; -1 before the first.
    /// </summary>
    private int currBatchIndex = -1;
    private Routine showRoutine;

    // ---- life ----
    protected override void OnEnabled()
    {
        // Made on the first enabling only and used again afterwards, so handlers must come off in
        // OnDisabled or they would pile up on the same cards.
        orderCards ??= Array.ConvertAll(orderCardSpawners, MakeCard);
        // Catches up with goals completed while the board was off, without pause, effect or sound.
        Refresh(immediate: true);
        if (moveToNextBatchOnCompleteType == MoveToNextBatchOnCompleteType.GoalComplete)
        {
            GoalManager.Instance?.OnGoalCompleted += GoalReached;
        }
        // The manager hears of each memory, whichever watch is worn by then.
        else if (TidewickWatchManager.Instance) TidewickWatchManager.Instance.OnLoggedMemory += GoalReached;
        else
            Log.Error("An instance of TidewickWatchManager does not exist. To receieve memories and advance the order cards, please make sure it exists.", this);
        foreach (var card in orderCards) card.OnBecameComplete += OrderCardBecameCompleteDuringGameplay;
    }

    protected override void OnDisabled()
    {
        // A deal still waiting is dropped. Nothing is lost, as OnEnabled deals again from the
        // goals.
        Stop(showRoutine);
        showRoutine = null;
        // Both are removed whichever was chosen, since removing a handler that was never added
        // does nothing.
        GoalManager.Instance?.OnGoalCompleted -= GoalReached;
        TidewickWatchManager.Instance?.OnLoggedMemory -= GoalReached;
        foreach (var card in orderCards) card.OnBecameComplete -= OrderCardBecameCompleteDuringGameplay;
    }

    private OrderCardController MakeCard(BaseTemplateSpawner spawner)
    {
        // A card the spawner has already made is used before a new one is asked for. It stays
        // hidden until Deal has an order for it.
        var card = (spawner.LastSpawnedObject ?? spawner.SpawnObject()).Get<OrderCardController>();
        if (useCustomIconScale) card.OverrideSpriteScale(Vector3.One * customIconScale);
        card.SceneObject.SetActive(false);
        return card;
    }

    private void GoalReached(GoalData goal)
    {
        // Goals that belong to no batch are passed over here; each card hears of its own order's
        // goal by itself.
        if (Array.Exists(orderBatches, b => b.GoalDataForBatch == goal)) Refresh(immediate: false);
    }

    private void OrderCardBecameCompleteDuringGameplay(OrderCardController card)
    {
        if (playEffectOnEachCardWhenComplete && OneShotEffectManager.Instance && TidewickWatchManager.Instance)
            OneShotEffectManager.Instance.PlayEffect(TidewickWatchManager.Instance.GeneralProgressEffect, card.Transform.Position);
    }

    // ---- batches ----

    /// <summary>-1 when all are done.</summary>
    public int GetFirstUncompleteBatchIndex() => Array.FindIndex(orderBatches, static b => !b.IsComplete);

    public void Refresh(bool immediate)
    {
        int index = GetFirstUncompleteBatchIndex();
        // Also switches rewards off again if a batch is unfinished, so they follow the goals both
        // ways.
        foreach (var reward in activateWhenComplete) reward.SetActive(index < 0);
        if (index < 0)
        {
            // Else a deal still waiting would bring cards back onto the finished board.
            Stop(showRoutine);
            orderBatchesProgressText.Value = "Complete";
            foreach (var card in orderCards) card.SceneObject.SetActive(false);
            return;
        }
        // Without this, the batch already on the board would be dealt again after each batch goal
        // that doesn't move it on.
        if (index == currBatchIndex && !immediate) return;

        ShowBatch(index, immediate);
        // Batches past the fourth keep the last name: index 1 is "Intermediate", index 3 and index
        // 6 are both "Master".
        orderBatchesProgressText.Value = Levels[Math.Min(index, Levels.Length - 1)];
    }

    public void ShowBatch(int index, bool immediate)
    {
        // Only one deal may wait at a time; a newer one replaces it and starts the pause over.
        Stop(showRoutine);
        showRoutine = null;
        if (immediate) Deal(index, immediate);
        else showRoutine = Start(DealSoon(index));
    }

    private IEnumerator DealSoon(int index)
    {
        yield return Wait.Seconds(SecondsToLookAtTheLastTick);

        Deal(index, immediate: false);
    }

    private void Deal(int index, bool immediate)
    {
        currBatchIndex = index;
        var orders = OrdersUpTo(index);
        bool hasAnyChanged = false;
        for (int i = 0; i < orderCards.Length; i++)
        {
            // Cards beyond the orders get null and are hidden. Orders beyond the cards are not
            // shown.
            var (card, order) = (orderCards[i], i < orders.Count ? orders[i] : null);
            // Compared before the two calls below, which overwrite what it compares.
            bool hasChanged = card.SceneObject.ActiveSelf != (order != null) || card.OrderData != order;
            // Switching a card on makes it show its old order again through its own OnEnabled, so
            // the new order is set after this.
            card.SceneObject.SetActive(order != null);
            card.SetOrderData(order);
            if (!hasChanged || immediate) continue;

            hasAnyChanged = true;
            if (cardSwapEffect != null) OneShotEffectManager.Instance?.PlayEffect(cardSwapEffect, card.Transform.Position);
        }
        if (hasAnyChanged && cardSwapSound != null) this.PlayHere(cardSwapSound);
    }

    private List<OrderData> OrdersUpTo(int index)
    {
        var orders = new List<OrderData>();
        // Walks back from the wanted batch to the nearest one that clears the board, putting each
        // in front so the order stays. With batches [A], [B, C] that clears, and [D], index 2
        // gives D, then B, C, D, and stops before A.
        for (int i = index; i >= 0; i--)
        {
            orders.InsertRange(0, orderBatches[i].Orders);
            if (orderBatches[i].ShouldClearBoard) break;
        }
        return orders;
    }
}
