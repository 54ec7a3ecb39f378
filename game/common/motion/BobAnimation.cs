/// <summary>Floats to and fro about the place where it began, also while the game rests.</summary>
public class BobAnimation : Component
{
    [Authored] private bool move = true;
    [Authored] private Vector3 moveVector = Vector3.Up;

    /// <summary>Metres to either side, and radians a second.</summary>
    [Authored] private float moveRange = 2f, moveSpeed = 0.5f;

    private Vector3 startPosition;
    private float currentRadians;

    protected override void OnStarted() => startPosition = Transform.LocalPosition;

    protected override void OnFrame()
    {
        currentRadians = Maths.Repeat(currentRadians + (Time.RealDelta * moveSpeed), MathF.Tau);
        if (move) Transform.LocalPosition = startPosition + (moveVector * (moveRange * MathF.Sin(currentRadians)));
    }
}
