/*
 * Moves a root between two fixed places as gaze on a target starts and ends. Both handlers go
 * through MoveTo, which keeps a single tween at work.
 */
using QuillfenVR;

/// <summary>Glides into view while the player looks that way, and back.</summary>
public class MoveOnGaze : Component
{
    [Authored] private Transform movementRoot, moveTo;

    /// <summary>Seconds, from wherever it is.</summary>
    [Authored] private float moveDuration = 2f;
    [Authored] private GazeTargetController gazeTarget;

    private Vector3 startPos, endPos;
    private Tween currentTween;

    /// <summary>
    /// Both are world positions read once, so the end stays put even if moveTo is carried along
    /// with the root.
    /// </summary>
    protected override void OnCreated() => (startPos, endPos) = (movementRoot.Position, moveTo.Position);

    protected override void OnEnabled()
    {
        gazeTarget.OnGazeStart += GazeTarget_OnGazeStart;
        gazeTarget.OnGazeEnd += GazeTarget_OnGazeEnd;
    }

    protected override void OnDisabled()
    {
        gazeTarget.OnGazeStart -= GazeTarget_OnGazeStart;
        gazeTarget.OnGazeEnd -= GazeTarget_OnGazeEnd;
        currentTween?.Stop();
        if (movementRoot) movementRoot.Position = startPos;
    }

    private void GazeTarget_OnGazeStart(GazeTargetController target) => MoveTo(endPos);
    private void GazeTarget_OnGazeEnd(GazeTargetController target) => MoveTo(startPos);

    private void MoveTo(Vector3 place)
    {
        // The old tween must stop first, or two would pull at the root. Turning back halfway still
        // takes the full moveDuration.
        currentTween?.Stop();
        currentTween = movementRoot.MoveTo(place, moveDuration).Ease(Easing.QuadOut);
    }
}
