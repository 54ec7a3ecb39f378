using System.Collections;
using QuillfenVR;

/// <summary>A goal and its picture on a board.</summary>
public class GoalSetProgressBoardEntry
{
    [Authored] private GoalData goalData;
    [Authored] private Sprite iconSprite;

    public GoalSetProgressBoardEntry() { }
    public GoalSetProgressBoardEntry(GoalData goalData) => this.goalData = goalData;

    public GoalData GoalData => goalData;
    public Sprite IconSprite => iconSprite != null ? iconSprite : goalData is SubtaskGoalData { PrimarySprite: { } own } ? own : goalData.MemorySprite;

    /// <summary>How many it took; 0 where that says nothing.</summary>
    public int Amount => goalData is SubtaskGoalData { ShowAmount: true } task ? task.Amount : 0;
}

/// <summary>A slot for each goal of a set. Pictures gather from the first slot on, so that empty ones don't tell what is missing.</summary>
/// <remarks>Once the first set is done, a second board comes out.</remarks>
public class GoalSetProgressBoard : GoalListener
{
    [Authored] private GoalSetProgressBoardEntry[] entries = [];

    /// <summary>Instead of entries: the goals that belong to this one, with their own pictures.</summary>
    [Authored] private GoalData allOf;
    [Authored] private int countInFirstSet = 3;

    /// <summary>Completed with the first set, and with all.</summary>
    [Authored] private GoalData setOneGoal, setTwoGoal;
    [Authored] private Transform topBoardPivot, bottomBoardPivot;
    [Authored] private GoalSetProgressBoardSlot slotPrefab;
    [Authored] private int slotsPerRow = 3;
    [Authored] private Vector2 slotSpacing = new(0.1f, 0.1f);

    /// <summary>Brings the second board out.</summary>
    [Authored] private ClipPlayer anim;

    private GoalSetProgressBoardSlot[] slots = [];
    private bool secondBoardShown;

    protected override void OnCreated()
    {
        if (allOf != null) entries = Array.ConvertAll(allOf.Subgoals, static g => new GoalSetProgressBoardEntry(g));
        slots = new GoalSetProgressBoardSlot[entries.Length];
        for (int i = 0; i < slots.Length; i++)
        {
            bool isOnTop = i < countInFirstSet;
            int place = isOnTop ? i : i - countInFirstSet;
            slots[i] = SpawnUtils.SpawnFromTemplate(slotPrefab, Vector3.Zero, Quaternion.Identity, isOnTop ? topBoardPivot : bottomBoardPivot);
            slots[i].Transform.LocalScale = Vector3.One;
            slots[i].Transform.SetLocalPose(new Vector3(slotSpacing.x * (place % slotsPerRow), slotSpacing.y * (place / slotsPerRow), 0f), Quaternion.Identity);
        }
    }

    protected override void Refresh(bool immediate)
    {
        int filled = 0;
        foreach (var entry in entries)
        {
            if (!GoalManager.Instance.IsGoalCompleted(entry.GoalData)) continue;

            var slot = slots[filled++];
            if (!immediate && !slot.IsFilled)
                OneShotEffectManager.Instance.PlayEffect(TidewickWatchManager.Instance.GeneralProgressEffect, slot.Transform.Position);
            slot.Fill(entry.IconSprite, entry.Amount);
        }
        for (int i = filled; i < slots.Length; i++) slots[i].Clear();

        if (filled >= countInFirstSet && !secondBoardShown)
        {
            secondBoardShown = true;
            Complete(setOneGoal);
            if (anim != null) Start(ShowSecondBoard(immediate));
        }
        if (filled == slots.Length) Complete(setTwoGoal);
    }

    private static void Complete(GoalData goal)
    {
        if (goal != null) GoalManager.Instance.CompleteGoal(goal);
    }

    private IEnumerator ShowSecondBoard(bool immediate)
    {
        if (!immediate)
        {
            anim.Play();
            yield return Wait.Seconds(anim.Clip.Length);
        }
        anim.SetToNormalizedTimeAndSample(1f);
    }
}

/// <summary>An empty ring, or a picture with a tick.</summary>
public class GoalSetProgressBoardSlot : Component
{
    [Authored] private SpriteRenderer ringRenderer, iconRenderer;
    [Authored] private SceneObject checkmark;
    [Authored] private Text amountText;

    public bool IsFilled { get; private set; }

    public void Fill(Sprite sprite, int amount) => Show(sprite, amount, isFilled: true);
    public void Clear() => Show(null, 0, isFilled: false);

    private void Show(Sprite sprite, int amount, bool isFilled)
    {
        amountText.Value = amount > 0 ? $"×{amount}" : "";
        IsFilled = isFilled;
        ringRenderer.Enabled = !isFilled;
        iconRenderer.Enabled = isFilled;
        iconRenderer.Sprite = sprite;
        checkmark.SetActive(isFilled);
    }
}
