namespace QuillfenVR;

/// <summary>A held thing that steers something: a drone, a game. It takes over what otherwise turns the player's view and leads them on foot.</summary>
public interface ISteers
{
    bool IsSteering { get; }

    /// <param name="push">To the right and up, in halves of the picture's height.</param>
    void Turn(Vector2 push);

    /// <summary>Comes in each frame.</summary>
    /// <param name="way">To the right and ahead, 1 at most.</param>
    void Go(Vector2 way, bool isFast, float seconds);
}
