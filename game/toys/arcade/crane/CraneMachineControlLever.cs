/*
 * Turns the position of a held hinge into one of three ranges and tells listeners when it changes.
 * OnFrame reads the hinge only while a hand holds it, so LeverReleased and OnDisabled set the
 * middle range themselves. All of them go through the CurrentRange setter, which raises the events
 * and drops repeats.
 */
using QuillfenVR;

/// <summary>A lever that says forward, nothing or back, and goes to its middle when it is let go.</summary>
public class CraneMachineControlLever : Component, ILeansWithSteps
{
    public enum ControlDirection { Vertical, Horizontal }
    /// <summary>
    /// The order matters: the crane subtracts Middle from a range to get -1, 0 or 1.
    /// </summary>
    public enum LeverRange { Lower, Middle, Upper }

    private const float WayBack = 0.25f; // seconds

    [Authored] private GrabbableHinge hinge;
    [Authored] private float upperEventFire = 0.65f, lowerEventFire = 0.35f;
    [Authored] private ControlDirection controlDirection;

    private LeverRange currentRange = LeverRange.Middle;

    /// <summary>The last one comes with each of the others.</summary>
    public event Action<CraneMachineControlLever> OnUpperRangeEntered, OnMiddleRangeEntered, OnLowerRangeEntered, OnStateChange;

    public ControlDirection Direction => controlDirection;

    public LeverRange CurrentRange
    {
        get => currentRange;
        private set
        {
            if (value == currentRange) return;

            // Stored before the events, because handlers read CurrentRange from the lever they are
            // given.
            currentRange = value;
            (value switch { LeverRange.Upper => OnUpperRangeEntered, LeverRange.Lower => OnLowerRangeEntered, _ => OnMiddleRangeEntered })?.Invoke(this);
            OnStateChange?.Invoke(this);
        }
    }

    protected override void OnEnabled() => hinge.Grabbable.OnReleased += LeverReleased;

    protected override void OnDisabled()
    {
        hinge.Grabbable.OnReleased -= LeverReleased;
        CurrentRange = LeverRange.Middle;
    }

    protected override void OnFrame()
    {
        if (!hinge.IsHeld) return;

        float value = hinge.NormalizedAxisValue;
        // Both thresholds belong to the outer ranges: 0.65 is already Upper and 0.35 already
        // Lower.
        CurrentRange = value >= upperEventFire ? LeverRange.Upper : value <= lowerEventFire ? LeverRange.Lower : LeverRange.Middle;
    }

    private void LeverReleased(GrabbableItem lever, InteractionHandController hand)
    {
        hinge.TweenToNormalizedAxisValue(0.5f, WayBack, easeCurve: CommonCurves.Ease);
        // Set at once and not when the tween ends, so what the lever steers stops on release.
        CurrentRange = LeverRange.Middle;
    }
}
