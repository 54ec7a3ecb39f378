/*
 * Sets the body on the nearest place of the path at the start, then in each physics step lets
 * SplineUtils advance lineAlpha by speed times the step's time and puts the body there.
 */
namespace Corvane.Paths;

/// <summary>Carries a body along a path at an even pace, there and back, or round and round.</summary>
public class PathMover : Component
{
    private const int LookIterations = 10;

    [Authored] private PathBase path;
    [Authored] private Body _rigidbody;

    /// <summary>Metres a second.</summary>
    [Authored] private float speed = 1f;
    [Authored] private bool reversed;
    [Authored] private bool pauseAtEnds;
    [Authored] private float pauseAtEndsTime = 1f;

    private float lineAlpha, lastEndTime;

    protected override void OnStarted()
    {
        if (!path || !_rigidbody) return;

        lineAlpha = path.GetNearestAlpha(_rigidbody.Position, LookIterations);
        _rigidbody.Position = path.GetPoint(lineAlpha);
    }

    protected override void OnPhysicsStep()
    {
        if (!path || !_rigidbody || (pauseAtEnds && Time.Now <= lastEndTime + pauseAtEndsTime)) return;

        // A flip is the only sign of an end reached, and starts the pause; a loop never flips, so
        // it never pauses.
        bool wasReversed = reversed;
        lineAlpha = SplineUtils.MoveAtFixedSpeed(path, lineAlpha, speed * Time.Delta, ref reversed);
        if (reversed != wasReversed) lastEndTime = Time.Now;
        _rigidbody.Position = path.GetPoint(lineAlpha);
    }
}
