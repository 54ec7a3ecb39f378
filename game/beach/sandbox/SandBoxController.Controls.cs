/*
 * Connects the table's movable parts to what they do; most of them are optional. OnEnabled
 * subscribes and catches up on work that waited while the table slept, and OnDisabled unsubscribes
 * and ends a height change. The clear bar wipes columns through ClearSnapIndexSelected, which
 * remembers where the bar stood last. The height handle sends sliders and hinges home, and
 * SetHeightChanging then locks and hides things until it is let go.
 */
using QuillfenVR;

// What else one can move at the table: the bar that wipes it, and the handle that lifts it.
public partial class SandBoxController
{
    [Authored] private SandBoxClearBarController clearSlider;

    // While the table changes its height, all that moves on it stays in its place.
    [Authored] private GrabbableItem heightGrabbable;
    [Authored] private GrabbableSlider[] slidersToResetOnHeightGrab = [];
    [Authored] private GrabbableHinge[] hingesToResetOnHeightGrab = [];
    [Authored] private Renderer meshEnabledDuringHeightGrab;
    [Authored] private List<SceneObject> activeGOsDuringHeightGrab = [], inactiveGOsDuringHeightGrab = [];

    /// <summary>Where new cubes are taken.</summary>
    [Authored] private AttachPoint[] cubeSourceAttachPoints = [];
    [Authored] private ToggleObjectBasedOnCurrentZone toggleObjectBasedOnCurrentZone;

    /// <summary>
    /// The column where the bar stands, not yet cleared; -1 is just before the first.
    /// </summary>
    private int prevClearColumnIndex = -1;
    private bool isHeightChanging;

    protected override void OnEnabled()
    {
        if (judgePullCord != null) judgePullCord.OnLowerLocked += CordPulled;
        if (clearSlider != null) clearSlider.OnClearSnapIndexSelected += ClearSnapIndexSelected;
        if (heightGrabbable != null)
        {
            heightGrabbable.OnGrabbedWasNotSwappedBetweenHands += HeightGrabbed;
            heightGrabbable.OnReleasedWasNotSwappedBetweenHands += HeightReleased;
        }
        if (toggleObjectBasedOnCurrentZone != null) toggleObjectBasedOnCurrentZone.OnToggle += ShowSourceCubes;
        if (cardPrinter != null)
        {
            cardPrinter.OnCardDetached += CardDetached;
            cardPrinter.OnCardAttached += CardAttached;
        }
        // Runs a collapse pass that was left due while the table slept; without one it returns at
        // once.
        UpdateCollapse();
        // ShowField starts its routine only on an active table, so a change asked for during sleep
        // is shown now.
        ShowField(CurrentPuzzle is { Check3x3: true });
    }

    protected override void OnDisabled()
    {
        // The pattern tests the reference itself, past any overloaded comparison, so handlers also
        // come off a part that has been destroyed but is still referenced.
        if (judgePullCord is not null) judgePullCord.OnLowerLocked -= CordPulled;
        if (clearSlider is not null) clearSlider.OnClearSnapIndexSelected -= ClearSnapIndexSelected;
        if (heightGrabbable is not null)
        {
            heightGrabbable.OnGrabbedWasNotSwappedBetweenHands -= HeightGrabbed;
            heightGrabbable.OnReleasedWasNotSwappedBetweenHands -= HeightReleased;
        }
        if (toggleObjectBasedOnCurrentZone is not null) toggleObjectBasedOnCurrentZone.OnToggle -= ShowSourceCubes;
        if (cardPrinter is not null)
        {
            cardPrinter.OnCardDetached -= CardDetached;
            cardPrinter.OnCardAttached -= CardAttached;
        }
        // The release can no longer be heard, as its handler is gone, so the sliders, hinges and
        // cubes would stay locked.
        if (isHeightChanging) SetHeightChanging(false); // who leaves lets go
        HideBorders();
    }

    // ---- wiping ----

    /// <summary>Clears what the bar has passed since the last time.</summary>
    public void ClearSnapIndexSelected(SandBoxClearBarController bar, int snapIndex)
    {
        // From the start at -1, snap index 3 gives target 2 and clears columns 0 and 1. Going back
        // to snap index 1 gives target 0 and clears 2 and 1. The same index twice clears nothing.
        int target = snapIndex - 1, step = target > prevClearColumnIndex ? 1 : -1;
        // The bar can stand beyond either end of the grid, where there is no column to clear.
        for (int column = prevClearColumnIndex; column != target; column += step)
            if (column is >= 0 and < NUM_COLUMNS) ClearColumn(column);
        prevClearColumnIndex = target;
    }

    /// <summary>What stands on its lowest cubes falls by itself.</summary>
    private void ClearColumn(int column)
    {
        for (int row = NUM_ROWS - 1; row >= 0; row--)
        {
            // Only the lowest layer is cleared here. Detaching that cube casts doubt on the one
            // above, which the collapse pass then clears, unless other cubes still join it to the
            // table.
            sandCubeCells[row, column, 0].Clear(playEffects: true);
            tableDecoCells[row, column].Clear(playEffects: true);
        }
    }

    // ---- height ----
    private void HeightGrabbed(GrabbableItem handle, InteractionHandController hand)
    {
        // Sliders and hinges go home while they still work; SetHeightChanging switches them off
        // only afterwards. A slider already locked at its initial end is left alone, and so is one
        // with neither end as its initial lock.
        foreach (var slider in slidersToResetOnHeightGrab)
        {
            if (slider is { InitialLock: LimitedIndirectGrabbableController.LockingPosition.Upper, IsUpperLocked: false }) slider.LockUpper();
            else if (slider is { InitialLock: LimitedIndirectGrabbableController.LockingPosition.Lower, IsLowerLocked: false }) slider.LockLower();
        }
        // Events stay on, so that whoever follows the hinge hears that it moved back.
        foreach (var hinge in hingesToResetOnHeightGrab)
            if (hinge.CurrentSnapIndex != hinge.InitialSnapIndex) hinge.SetSnapIndex(hinge.InitialSnapIndex, suppressEvents: false);
        SetHeightChanging(true);
    }

    private void HeightReleased(GrabbableItem handle, InteractionHandController hand) => SetHeightChanging(false);

    /// <summary>
    /// Serves both ways: false undoes what true did, which is why release and OnDisabled need
    /// nothing else.
    /// </summary>
    private void SetHeightChanging(bool isChanging)
    {
        isHeightChanging = isChanging;
        foreach (var slider in slidersToResetOnHeightGrab) slider.Grabbable.Enabled = !isChanging;
        foreach (var hinge in hingesToResetOnHeightGrab) hinge.Grabbable.Enabled = !isChanging;
        inactiveGOsDuringHeightGrab.SetActive(!isChanging, this);
        activeGOsDuringHeightGrab.SetActive(isChanging, this);
        foreach (var source in cubeSourceAttachPoints)
        {
            // A source may be empty at the moment. A cube that lies there can't be taken and its
            // highlight meshes are hidden until the height is settled.
            if (source.FirstAttachedItem is not { } cube) continue;

            cube.GrabbableItem.Enabled = !isChanging;
            foreach (var mesh in cube.HighlightModel.MeshFilters) mesh.Enabled = !isChanging;
        }
        if (meshEnabledDuringHeightGrab != null) meshEnabledDuringHeightGrab.Enabled = isChanging;
    }

    /// <summary>Who is elsewhere doesn't see them, and they needn't be drawn.</summary>
    private void ShowSourceCubes(ToggleObjectBasedOnCurrentZone zones, bool isIn)
    {
        foreach (var source in cubeSourceAttachPoints)
            if (source.FirstAttachedItem is { } cube && cube.TryGet(out SandCubeController sand)) sand.CubeRenderer.Enabled = isIn;
    }
}
