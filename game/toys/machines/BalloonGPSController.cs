/*
 * Reads two hinges as one point and compares it with the coordinate being sought. Every hinge
 * change runs through FollowKnobs, which sets the sliders, checks the point and then places the
 * main dot. The places are found strictly in the order of the array, with currentCoordIndex as the
 * progress: each find hides the cover of the same index and moves on. A goal that is already
 * completed at the start skips the search.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Two knobs steer a dot. A second one grows the nearer it is to a hidden place; each place found opens a shutter.</summary>
public class BalloonGPSController : Component
{
    [Authored] private GoalData goalToComplete;

    /// <summary>Whoever has the disk for it is there already.</summary>
    [Authored] private AttachPoint floppyAttachPoint;

    /// <summary>One for each place.</summary>
    [Authored] private SceneObject[] binaryCovers = [];
    [Authored] private GrabbableHinge horizontalHinge, verticalHinge;

    /// <summary>Guides of the dot, which go along with the knobs.</summary>
    [Authored] private GrabbableSlider horizontalSlider, verticalSlider;
    [Authored] private Transform mainDotTransform, scalingDotTransform;

    // Shares of the knobs' ways.
    [Authored] private Vector2[] coordinates = [];
    [Authored] private float coordinateDistanceAllowance = 0.01f, maxDistanceToShowProgress = 0.3f;
    [Authored] private SoundClip[] successClips = [];

    private int currentCoordIndex;

    protected override void OnEnabled()
    {
        horizontalHinge.OnAxisValueChanged += KnobTurned;
        verticalHinge.OnAxisValueChanged += KnobTurned;
        floppyAttachPoint.OnAttached += FloppyAttached;
    }

    protected override void OnDisabled()
    {
        horizontalHinge.OnAxisValueChanged -= KnobTurned;
        verticalHinge.OnAxisValueChanged -= KnobTurned;
        floppyAttachPoint.OnAttached -= FloppyAttached;
    }

    protected override void OnStarted()
    {
        if (GoalManager.Instance.IsGoalCompleted(goalToComplete))
        {
            SetAllBinaryPanelActiveState(false);
            // An index past the end makes CheckCoords return at once from then on.
            currentCoordIndex = coordinates.Length;
        }
        // Brings sliders and dots in line with the hinges before anyone has turned them.
        FollowKnobs();
    }

    private void KnobTurned(LimitedIndirectGrabbableController knob) => FollowKnobs();

    private void FollowKnobs()
    {
        // The sliders must be set before UpdateDot, which takes the dot's x and y from their
        // positions.
        horizontalSlider.SetNormalizedAxisValue(horizontalHinge.NormalizedAxisValue);
        verticalSlider.SetNormalizedAxisValue(verticalHinge.NormalizedAxisValue);
        CheckCoords();
        UpdateDot();
    }

    public void UpdateDot() =>
        mainDotTransform.LocalPosition = new Vector3(horizontalSlider.Transform.LocalPosition.x, verticalSlider.Transform.LocalPosition.y, mainDotTransform.LocalPosition.z);

    public Vector2 GetCurrentCoords() => new(horizontalHinge.NormalizedAxisValue, verticalHinge.NormalizedAxisValue);

    public void CheckCoords()
    {
        // Covers an empty array too. After the last find the scaling dot keeps the size it had
        // then.
        if (currentCoordIndex >= coordinates.Length) return;

        float distance = (GetCurrentCoords() - coordinates[currentCoordIndex]).Length;
        // With the defaults the scale is 0 at a distance of 0.3 or more, 0.5 at 0.155 and 1 at
        // 0.01. The comparison avoids a division by zero when both limits are equal.
        scalingDotTransform.LocalScale = Vector3.One * (maxDistanceToShowProgress == coordinateDistanceAllowance ? 0f
            : Maths.Clamp01((distance - maxDistanceToShowProgress) / (coordinateDistanceAllowance - maxDistanceToShowProgress)));
        if (distance > coordinateDistanceAllowance) return;

        if (currentCoordIndex < successClips.Length) AudioManager.Instance.Play(successClips[currentCoordIndex], mainDotTransform.Position);
        // The old index goes to the cover, then the count rises, so one call finds at most one
        // place.
        SetBinaryPanelActiveState(currentCoordIndex++, false);
    }

    public void SetAllBinaryPanelActiveState(bool active)
    {
        for (int i = 0; i < binaryCovers.Length; i++) SetBinaryPanelActiveState(i, active);
    }

    public void SetBinaryPanelActiveState(int index, bool active)
    {
        // There may be fewer covers than coordinates; a find without a cover still counts.
        if (index < binaryCovers.Length) binaryCovers[index].SetActive(active);
    }

    private void FloppyAttached(AttachPoint point, Attachment attachment) => GoalManager.Instance.CompleteGoal(goalToComplete);
}
