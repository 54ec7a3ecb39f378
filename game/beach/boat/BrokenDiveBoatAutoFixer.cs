/*
 * Offers test buttons that pass straight on to the brain modules of the filter, oil, chip and
 * wheel steps, so that each can be finished without playing it.
 */
using QuillfenVR;

/// <summary>Finishes steps of the boat's repair for who tries out what comes after them.</summary>
[TestButton("Fix filter", nameof(FixFilter)), TestButton("Fix oil", nameof(FixOil)), TestButton("Fix chip", nameof(FixChip)), TestButton("Fix wheel", nameof(FixWheel))]
public class BrokenDiveBoatAutoFixer : Component
{
    [Authored] private BrainControlledModule_DiveBoat_Filter filterBrainModule;
    [Authored] private BrainControlledModule_DiveBoat_Oil oilBrainModule;
    [Authored] private BrainControlledModule_DiveBoat_Chip chipBrainModule;
    [Authored] private BrainControlledModule_WheelCalibration wheelBrainModule;

    public void FixFilter() => filterBrainModule.CompleteGoal(null);
    public void FixOil() => oilBrainModule.CompleteGoal();
    public void FixChip() => chipBrainModule.CompleteGoal(null);
    /// <summary>
    /// Goes through the module's test entry, which ends a running calibration before it completes
    /// the goal.
    /// </summary>
    public void FixWheel() => wheelBrainModule.TestCompleteTask();
}
