/*
 * Switches between shuffle tables and puts the current one's numbers on the score texts. The table
 * slider's index picks the entry of tables that stays active; the other slider sets the shared
 * Play rules, which ShuffleTable reads when a puck leaves its attach point. Scores and remaining
 * pucks are counted by the table itself and polled here once a frame.
 */
using System.Globalization;
using QuillfenVR;

/// <summary>Shows one of several tables, and its score; one plays as long as one likes, or with eight pucks a color.</summary>
public class ShuffleBoardManager : Component
{
    /// <summary>Without counting pucks; at all tables.</summary>
    internal static readonly PerWorld<Rules> Play = new(static () => new Rules());

    [Authored] private ShuffleTable[] tables = [];
    [Authored] private GrabbableSlider tableSelectorSlider, freePlaySlider;
    [Authored] private Text redRemaining, blueRemaining, redScore, blueScore;

    private ShuffleTable currentTable;
    /// <summary>
    /// Minus one means nothing written yet, so even a score of 0 reaches its text in the first
    /// frame.
    /// </summary>
    private readonly int[] shown = [-1, -1, -1, -1];

    internal sealed class Rules
    {
        public bool IsFree = true;
    }

    protected override void OnEnabled()
    {
        tableSelectorSlider.OnSnapIndexSelected += TableSelector_OnSnapIndexSelected;
        freePlaySlider.OnSnapIndexSelected += FreePlay_OnSnapIndexSelected;
    }

    protected override void OnDisabled()
    {
        tableSelectorSlider.OnSnapIndexSelected -= TableSelector_OnSnapIndexSelected;
        freePlaySlider.OnSnapIndexSelected -= FreePlay_OnSnapIndexSelected;
    }

    protected override void OnStarted() => currentTable ??= Array.Find(tables, static t => t.SceneObject.ActiveSelf);

    private void TableSelector_OnSnapIndexSelected(GrabbableSlider slider, int index)
    {
        if (tables[index] == currentTable) return;

        // Comes before the switch, since what a hand holds may belong to the table about to be
        // turned off.
        foreach (var hand in Rig.Hands) hand.InteractionHandController.TryRelease(applyReleaseForces: true, forced: true);
        currentTable = tables[index];
        foreach (var table in tables) table.SceneObject.SetActive(table == currentTable);
    }

    private void FreePlay_OnSnapIndexSelected(GrabbableSlider slider, int index)
    {
        // Index 0 is free play. A slider that reports the rule already in force must not clear the
        // tables: while IsFree is true, 0 ends here and 1 goes on.
        if (Play.Value.IsFree == (index == 0)) return;

        Play.Value.IsFree = index == 0;
        foreach (var table in tables) table.Reset();
    }

    protected override void OnFrame()
    {
        if (!currentTable) return;

        Show(0, redScore, currentTable.RedScore);
        Show(1, blueScore, currentTable.BlueScore);
        Show(2, redRemaining, currentTable.RedRemaining);
        Show(3, blueRemaining, currentTable.BlueRemaining);
    }

    private void Show(int place, Text text, int value)
    {
        if (shown[place] == value) return;

        shown[place] = value;
        text.Value = value.ToString(CultureInfo.InvariantCulture);
    }
}
