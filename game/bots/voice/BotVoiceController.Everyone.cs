// What all bots say together.
public partial class BotVoiceController
{
    /// <summary>
    /// Holds the list of lines and both events in one object, so that adding, removing and telling
    /// all work on the same state.
    /// </summary>
    private static readonly PerWorld<Speakers> Global = new(static () => new());

    /// <summary>The first bot has begun to speak.</summary>
    public static event Action OnGlobalSomethingBeganSpeaking { add => Global.Value.SomethingBegan += value; remove => Global.Value.SomethingBegan -= value; }

    /// <summary>The last one has fallen silent.</summary>
    public static event Action OnGlobalAllBotsDoneSpeaking { add => Global.Value.AllDone += value; remove => Global.Value.AllDone -= value; }

    public static bool IsAnyoneSpeaking => GlobalCurrentlyPlaying.Count > 0;

    private static List<VOContainer> GlobalCurrentlyPlaying => Global.Value.Lines;

    private static void AddToGlobalList(VOContainer line)
    {
        // Lines are compared by reference. One that is registered twice is listed once, so a
        // single Remove is enough to take it out.
        if (GlobalCurrentlyPlaying.Contains(line)) return;

        GlobalCurrentlyPlaying.Add(line);
        // Told only when the list goes from 0 to 1; a second bot that joins makes it 2 and is not
        // announced.
        if (GlobalCurrentlyPlaying.Count == 1) Global.Value.SomethingBegan();
    }

    /// <summary>Cuts off every bot.</summary>
    public static void CancelAllCurrentVO()
    {
        if (!IsAnyoneSpeaking) return;

        // Walks over a copy, because Cancel leads to CancelMyCurrentVO, which removes the line
        // from the list during the loop.
        foreach (var line in GlobalCurrentlyPlaying.ToArray()) line.Cancel();
        ClearAllGlobalCurrentlyPlaying(mustTell: true);
    }

    /// <summary>Forgets who speaks, and lets them speak on.</summary>
    public static void ClearAllGlobalCurrentlyPlaying() => ClearAllGlobalCurrentlyPlaying(mustTell: IsAnyoneSpeaking);

    private static void ClearAllGlobalCurrentlyPlaying(bool mustTell)
    {
        GlobalCurrentlyPlaying.Clear();
        // Told after the clearing, so listeners find IsAnyoneSpeaking false.
        if (mustTell) Global.Value.AllDone();
    }

    private sealed class Speakers
    {
        public readonly List<VOContainer> Lines = [];
        public Action SomethingBegan = delegate { }, AllDone = delegate { };
    }
}
