/*
 * Clears cubes that have lost their connection to the table, a few at a time. DoubtGroundOf gives
 * a cell a time for its check and queues a pass; UpdateCollapse finds the grounded cells and
 * clears the due ones that aren't among them. Each clearing detaches a cube, which casts doubt on
 * its neighbours in turn, and so the collapse spreads. A CollapseCheckTime of 0 means that no
 * check is due.
 */
using QuillfenVR;

// What no chain of cubes joins to the table crumbles, from the gap outwards.
public partial class SandBoxController
{
    public const float COLLAPSE_PROPAGATION_INTERVAL = 0.1f, COLLAPSE_PROPAGATION_JITTER_RATIO = 0.25f;
    public const int MAX_SIMULTANEOUS_CLEARINGS = 5;

    private const float SecondsBetweenPasses = COLLAPSE_PROPAGATION_INTERVAL / 8f;

    private readonly Stack<SandCubeCellController> grounded = new();
    private bool isCollapseUpdateQueued;

    private void DoubtGroundOf(SandCubeCellController cell)
    {
        // A cell already waiting keeps its time, or repeated doubts would put its fall off.
        if (cell.CollapseCheckTime > 0f) return;

        float jitter = SharedRandom.Range(-COLLAPSE_PROPAGATION_JITTER_RATIO, COLLAPSE_PROPAGATION_JITTER_RATIO);
        // Between 0.075 and 0.125 seconds from now, so that neighbours don't fall in step.
        cell.CollapseCheckTime = Time.Now + (COLLAPSE_PROPAGATION_INTERVAL * (1f + jitter));
        QueueCollapseUpdate();
    }

    private void QueueCollapseUpdate()
    {
        if (isCollapseUpdateQueued) return;

        isCollapseUpdateQueued = true;
        TimeManager.Invoke(UpdateCollapse, SecondsBetweenPasses);
    }

    /// <summary>While the table sleeps, the pass stays due.</summary>
    private void UpdateCollapse()
    {
        // The flag stays set when the table is inactive, and OnEnabled calls this again to make up
        // for the pass.
        if (!IsActive || !isCollapseUpdateQueued) return;

        isCollapseUpdateQueued = false;
        bool isAnyWaiting = false, isGroundKnown = false;
        int clearingsLeft = MAX_SIMULTANEOUS_CLEARINGS;
        // Clearing can shorten the list, so the index is held to its length: at 9 with 7 cells
        // left, it goes on at 6.
        for (int i = allOccupiedSandCubeCells.Count - 1; i >= 0; i = Math.Min(i, allOccupiedSandCubeCells.Count) - 1)
        {
            var cell = allOccupiedSandCubeCells[i];
            if (cell.CollapseCheckTime == 0f) continue;

            if (Time.Now < cell.CollapseCheckTime)
            {
                isAnyWaiting = true;
                continue;
            }
            if (!isGroundKnown) FindGrounded();
            isGroundKnown = true;
            cell.CollapseCheckTime = 0f;
            // Only successful clearings use up the allowance. The fifth ends the pass, and the
            // rest wait for the next.
            if (cell.IsGrounded || !cell.Clear(playEffects: true) || --clearingsLeft > 0) continue;

            isAnyWaiting = true;
            break;
        }
        if (isAnyWaiting) QueueCollapseUpdate();
    }

    private void FindGrounded()
    {
        foreach (var cell in allOccupiedSandCubeCells)
        {
            // Old marks go first, since the search below takes a marked cell for one already
            // visited and wouldn't spread through it.
            cell.IsGrounded = cell.Coords.z == 0;
            if (cell.IsGrounded) grounded.Push(cell);
        }
        while (grounded.TryPop(out var cell))
        {
            foreach (var side in Sides)
            {
                if (!IsInGrid(cell.Coords + side) || CellAt(cell.Coords + side) is not { IsOccupied: true, IsGrounded: false } neighbor) continue;

                neighbor.IsGrounded = true;
                grounded.Push(neighbor);
            }
        }
    }
}
