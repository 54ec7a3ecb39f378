/*
 * Shows the beaten sports in four slots, two on each half, filled in the order of the array it is
 * given. OnCreated makes the slots, each enabling shows the station's present state, and Refresh
 * can be called again as wins are added. The lower half appears once, guarded by
 * hasSecondBoardAppeared: with its animation, or at once where a later set is already current.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Shows which sports the guest has won. Its lower half comes with the second set of them.</summary>
public class SportsBoardController : Component
{
    private const int SlotsOnABoard = 2;

    [Authored] private SportsStationController sportsStation;
    [Authored] private Transform topBoardPivot, bottomBoardPivot;
    [Authored] private SportsBoardSlotController slotPrefab;
    [Authored] private float slotScatterRadius = 0.1f; // metres
    [Authored] private ClipPlayer anim;

    private readonly SportsBoardSlotController[] slots = new SportsBoardSlotController[2 * SlotsOnABoard];
    private bool hasSecondBoardAppeared;

    protected override void OnCreated()
    {
        for (int i = 0; i < slots.Length; i++)
        {
            slots[i] = SpawnUtils.SpawnFromTemplate(slotPrefab, parent: i < SlotsOnABoard ? topBoardPivot : bottomBoardPivot);
            // i % 2 is 0 or 1, so with a radius of 0.1 the two slots of a half sit at x = -0.1 and
            // x = 0.1.
            slots[i].Transform.SetLocalPose(Vector3.Right * (((i % SlotsOnABoard) - 0.5f) * 2f * slotScatterRadius), Quaternion.Identity);
        }
        anim.SetToNormalizedTimeAndSample(0f);
    }

    protected override void OnEnabled() => Show(sportsStation.CurrentSportSetIndex, sportsStation.GetSportsBeaten());

    /// <summary>As a saved game has it.</summary>
    public void initializeBoard(int sportSetIndex, int sportSetSize, SportController[] sportsBeaten)
    {
        // Before OnCreated there are no slots to fill; OnEnabled asks the station for the state
        // itself.
        if (slots[0] != null) Show(sportSetIndex, sportsBeaten);
    }

    private void Show(int sportSetIndex, SportController[] sportsBeaten)
    {
        // Comes before Refresh, which would play the animation if more than two sports were beaten
        // and the half was still hidden.
        if (sportSetIndex > 0) Start(RevealSecondBoard(immediate: true));
        Refresh(sportsBeaten);
    }

    public void Refresh(SportController[] sportsBeaten)
    {
        if (!hasSecondBoardAppeared && sportsBeaten.Length > SlotsOnABoard) Start(RevealSecondBoard(immediate: false));
        for (int i = 0; i < slots.Length; i++)
        {
            if (i < sportsBeaten.Length) slots[i].Fill(sportsBeaten[i]);
            else slots[i].Clear();
        }
    }

    public IEnumerator RevealSecondBoard(bool immediate)
    {
        if (!hasSecondBoardAppeared)
        {
            // Set before the wait, so that a second call during the animation doesn't start it
            // again.
            hasSecondBoardAppeared = true;
            try
            {
                if (!immediate)
                {
                    anim.Play();
                    yield return Wait.Seconds(anim.Clip.Length);
                }
            }
            finally
            {
                // Leaves the board fully open, also when the animation was skipped or cut short.
                anim.SetToNormalizedTimeAndSample(1f);
            }
        }
        yield return null;
    }

    /// <summary>The origin while nothing has been won.</summary>
    public Vector3 GetMostRecentSlotPosition() => Array.FindLast(slots, static s => s.IsFilled) is { } last ? last.Transform.Position : Vector3.Zero;
}
