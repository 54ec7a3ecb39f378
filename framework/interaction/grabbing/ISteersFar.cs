namespace QuillfenVR;

/// <summary>A held thing that steers another one from afar. It takes over what otherwise turns the player's view and leads them on foot.</summary>
public interface ISteersFar : IWorksByTrigger
{
    bool IsSteering { get; }

    /// <param name="push">To the right and up, in halves of the picture's height.</param>
    void Turn(Vector2 push);

    /// <param name="way">To the right and ahead, 1 at most.</param>
    void Fly(Vector2 way, bool isFast, float seconds);
}
