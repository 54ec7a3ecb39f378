using System.Collections;
using QuillfenVR;

/// <summary>A screen that pages through entries. Those that the player has yet to earn stay in the dark.</summary>
public class InformationTerminalDisplay : LoopingTrack, ISetByHand
{
    private const float HalfPushed = 0.5f;
    private const string Secret = "?????";

    [Authored] private PushableButton nextButton, previousButton;
    [Authored] private MeshRenderer itemIcon;
    [Authored] private Text itemNameText, regionText;

    /// <summary>Seconds to go on by one tile.</summary>
    [Authored] private float tweenDuration = 0.5f;
    [Authored] private TerminalEntry[] terminalEntries = [];

    private Routine buttonRoutine;

    /// <summary>The tile in the middle.</summary>
    public TerminalEntry Selected => EntryOf((int)MathF.Round(CurrentDistance / BoundsLength) + (TotalSegments / 2));

    protected override void OnEnabled()
    {
        nextButton.OnButtonPushed += NextPushed;
        previousButton.OnButtonPushed += PreviousPushed;
        ShowSelected();
    }

    protected override void OnDisabled()
    {
        nextButton.OnButtonPushed -= NextPushed;
        previousButton.OnButtonPushed -= PreviousPushed;
    }

    float ISetByHand.NormalizedAxisValue => Maths.Repeat(MathF.Round(CurrentDistance / BoundsLength) / terminalEntries.Length, 1f);

    public void Restore(float normalizedValue)
    {
        MoveTrack((normalizedValue * BoundsLength * terminalEntries.Length) - CurrentDistance);
        ShowSelected();
    }

    /// <summary>The strip goes round: after the last entry comes the first.</summary>
    protected override SegmentData MakeSegmentData(int dataIndex) =>
        new TerminalData(dataIndex, EntryOf(dataIndex), Array.IndexOf(terminalEntries, EntryOf(dataIndex)) + 1);

    private TerminalEntry EntryOf(int index) => terminalEntries[MathUtils.WrapIndex(index, terminalEntries.Length)];

    private void NextPushed(PushableButton button) => Scroll(button, BoundsLength);
    private void PreviousPushed(PushableButton button) => Scroll(button, -BoundsLength);

    private void Scroll(PushableButton button, float distance)
    {
        StartOnce(ref buttonRoutine, ScrollWhileHeld(button, distance));
    }

    private IEnumerator ScrollWhileHeld(PushableButton button, float distance)
    {
        do
        {
            float target = CurrentDistance + distance;
            try
            {
                yield return MoveTrackOvertime(distance, tweenDuration);
            }
            finally
            {
                if (CurrentDistance != target) MoveTrack(target - CurrentDistance); // who leaves finds no half tile
            }
            ShowSelected();
        }
        while (button.NormalizedOffset > HalfPushed);
    }

    private void ShowSelected()
    {
        foreach (var tile in segments) tile.Load(tile.SegmentData); // one may have been earned meanwhile
        var entry = Selected;
        itemIcon.Mesh = entry.Shape;
        itemIcon.Tint = TerminalSegment.LightOf(entry);
        itemNameText.Value = entry.IsUnlocked ? entry.FishWorldItem.ItemName : Secret;
        regionText.Value = entry.IsUnlocked ? $"Region: {entry.AdditionalInfo}" : "";
    }
}

/// <summary>What the terminal tells of one thing.</summary>
public class TerminalEntry
{
    public GoalData Subgoal;
    public Mesh Shape;
    public SoundClip InfoClip;
    public WorldItemData FishWorldItem;
    public string AdditionalInfo = "";

    public bool IsUnlocked => GoalManager.Instance && GoalManager.Instance.IsGoalCompleted(Subgoal);
}

public class TerminalData(int dataIndex, TerminalEntry entry, int number) : SegmentData(dataIndex)
{
    public TerminalEntry Entry => entry;
    public int Number => number;
}

/// <summary>A numbered tile with its picture.</summary>
public class TerminalSegment : TrackSegment
{
    [Authored] private MeshRenderer icon;
    [Authored] private Text titleText;

    public static Color LightOf(TerminalEntry entry) => entry.IsUnlocked ? Color.White : Color.Black;

    public override void Load(SegmentData segmentData)
    {
        base.Load(segmentData);
        if (segmentData is not TerminalData { Entry: { } entry } data) return;

        titleText.Value = data.Number.ToString("000");
        icon.Mesh = entry.Shape;
        icon.Tint = LightOf(entry);
    }
}

/// <summary>Says what there is to know of the selected entry, also while it is still in the dark.</summary>
public class TerminalVoice : TalkingPlaque
{
    [Authored] private InformationTerminalDisplay display;

    protected override IEnumerable<SoundClip> ChooseWords() => [display.Selected.InfoClip];
}
