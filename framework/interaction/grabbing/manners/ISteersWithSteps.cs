namespace QuillfenVR;

/// <summary>A held thing that steers something by what otherwise leads the player on foot.</summary>
public interface ISteersWithSteps
{
    bool IsSteering { get; }

    /// <summary>Comes in each frame.</summary>
    /// <param name="way">To the right and ahead, 1 at most.</param>
    void Go(Vector2 way, bool isFast, float seconds);
}
