using System.Collections;
using QuillfenVR;

public enum TheaterPerformerType { Human, Bot }

/// <summary>An act of the theater. It sleeps unless it is on; the theater wakes it, starts it, and cleans up after it.</summary>
/// <remarks>An act runs its whole show in one routine and ends it with <see cref="Finish"/>. Its clean-up also follows an interruption.</remarks>
public abstract class TheaterPerformanceController : Component
{
    // Set in the scene: what the tracks bring up for the act; -1 for nothing.
    [Authored] private int trapdoorPayloadIndex = -1, leftToolsTrackPayloadIndex = -1, rightToolsTrackPayloadIndex = -1;
    [Authored] private bool requiresTeleprompter;

    protected TheaterController Theater { get; private set; }
    public bool IsInProgress { get; private set; }
    public int TrapdoorPayloadIndex => trapdoorPayloadIndex;
    public int LeftToolsTrackPayloadIndex => leftToolsTrackPayloadIndex;
    public int RightToolsTrackPayloadIndex => rightToolsTrackPayloadIndex;
    public bool RequiresTeleprompter => requiresTeleprompter;
    public TheaterPerformerType PerformerType { get; private set; }

    /// <summary>Whom the public looks at.</summary>
    public Transform PerformerTransform { get; private set; }

    /// <summary>None while a guest performs.</summary>
    public Bot BotPerformer { get; private set; }

    internal void _SetTheater(TheaterController theater) => Theater = theater;

    public void SetHumanPerformer() =>
        (PerformerType, PerformerTransform, BotPerformer) = (TheaterPerformerType.Human, Rig.Head.Transform, null);

    public void SetBotPerformer(Bot bot) => (PerformerType, PerformerTransform, BotPerformer) = (TheaterPerformerType.Bot, bot.Transform, bot);

    public void StartPerformance()
    {
        IsInProgress = true;
        Start(DoPerformanceAsync()).WaitForGuest();
    }

    public void StopPerformance()
    {
        IsInProgress = false;
        StopRoutines();
        CleanUp();
    }

    protected void Finish() => IsInProgress = false;

    protected abstract IEnumerator DoPerformanceAsync();
    protected abstract void CleanUp();
}
