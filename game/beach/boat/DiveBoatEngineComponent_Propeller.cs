/*
 * Follows the hinge from detent to detent and compares it with a list of steps, each a fin and a
 * direction. Reaching the awaited fin from the right side moves on to the next step, and from the
 * wrong side starts the list over; other fins only update the last position.
 */
using QuillfenVR;

/// <summary>A propeller that is calibrated like a safe: to one fin after the other, each from the right side.</summary>
public class DiveBoatEngineComponent_Propeller : DiveBoatEngineComponentController
{
    public enum RotationDirection { Right, Left }

    public class PropellerCalibrationStep
    {
        [Authored] public RotationDirection direction = RotationDirection.Left;

        /// <summary>The detent to reach.</summary>
        [Authored] public int finNumber;
    }

    [Authored] private GrabbableHinge hinge;
    [Authored] private PropellerCalibrationStep[] calibrationSteps = [];
    [Authored] private SoundClip correctClip, badClip;

    private int currentStepIndex, lastSnapIndex;

    protected override void OnEnabled() => hinge.OnSnapIndexSelected += Hinge_OnSnapIndexSelected;
    protected override void OnDisabled() => hinge.OnSnapIndexSelected -= Hinge_OnSnapIndexSelected;

    private void Hinge_OnSnapIndexSelected(GrabbableHinge turned, int index)
    {
        // A repeated report of the same detent has no direction, so it must not be judged.
        if (IsComplete || currentStepIndex >= calibrationSteps.Length || index == lastSnapIndex) return;

        var step = calibrationSteps[currentStepIndex];
        if (index == step.finNumber)
        {
            bool isRight = step.direction == DirectionTo(index);
            currentStepIndex = isRight ? currentStepIndex + 1 : 0;
            Answer(isRight ? correctClip : badClip);
            if (currentStepIndex == calibrationSteps.Length) CompleteComponent();
        }
        lastSnapIndex = index;
    }

    /// <summary>
    /// With eight detents, 3 to 2 and the wrap from 0 to 7 count as Right, while 2 to 3 and the
    /// wrap from 7 to 0 count as Left.
    /// </summary>
    private RotationDirection DirectionTo(int index) =>
        (index != 0 && index < lastSnapIndex) || (lastSnapIndex == 0 && index == hinge.SnapValues.Length - 1)
            ? RotationDirection.Right
            : RotationDirection.Left;
}
