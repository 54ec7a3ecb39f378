namespace QuillfenVR;

/// <summary>A held thing that steers something: a drone, a game. It takes over what otherwise turns the player's view and leads them on foot.</summary>
public interface ISteers : ISteersWithSteps
{
    /// <param name="push">To the right and up, in halves of the picture's height.</param>
    void Turn(Vector2 push);
}
