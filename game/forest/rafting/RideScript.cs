/// <summary>A level's script, read: what comes when.</summary>
public sealed class RideScript
{
    /// <summary>Seconds.</summary>
    public const float BeatDuration = 0.25f;

    /// <summary>
    /// It holds two sides at most, the older first. Singles with a fixed side are noted too, but
    /// doubles aren't, so a double between two lefts doesn't break their run.
    /// </summary>
    private readonly List<int> lastSides = []; // of the last two that came alone

    public RideScript(RaftingLevelData level)
    {
        var sections = level.MusicSectionClips;
        foreach (char sign in level.RideScript)
        {
            // A digit counts from one, so '1' begins sections[0]. Section signs take no beat: what
            // follows shares the section's BeatIndex. A sign that Read doesn't know is passed over
            // and takes no beat either.
            if (sign is >= '1' and <= '9') Begin(sections[sign - '1'], isEnd: false);
            else if (sign == 'f') Begin(sections[^1], isEnd: true);
            else if (sign == '-') Beats++;
            else if (Read(sign) is { } rideEvent)
            {
                RideEvents.Add(rideEvent);
                // Raised only after Read has stamped the event with the current beat, so the first
                // event of a script is on beat 0.
                Beats++;
            }
        }
    }

    public List<RideEvent> RideEvents { get; } = [];
    public List<RaftingMusicEvent> MusicEvents { get; } = [];
    public int Beats { get; private set; }
    public int TotalTargets { get; private set; }

    private void Begin(StereoMusicPair section, bool isEnd)
    {
        // A section's length is known only when the next begins: from beat 8 to beat 40 it is 32 *
        // 0.25 = 8 seconds. One that isn't the end and has none after it stays at 0.
        if (MusicEvents is [.., var last]) last.Length = (Beats - last.BeatIndex) * BeatDuration;
        MusicEvents.Add(new(Beats, section, isEnd) { Length = isEnd ? section.MusicClips[0].Length : 0f });
    }

    private RideEvent Read(char sign) => sign switch
    {
        '/' => Single(ChooseSide(), SingleEventType.NoObstacle),
        'a' => Single(1, SingleEventType.NoObstacle),
        's' => Single(0, SingleEventType.NoObstacle),
        'z' => Single(1, SingleEventType.HasObstacle),
        'x' => Single(0, SingleEventType.HasObstacle),
        'q' => Single(1, SingleEventType.OnlyObstacle),
        'w' => Single(0, SingleEventType.OnlyObstacle),
        '=' or 'd' => Double(areObstacles: false),
        'e' => Double(areObstacles: true),
        _ => null,
    };

    private SingleRideEvent Single(int side, SingleEventType kind)
    {
        // A lone rock is no target, while a target with a rock beside it counts once.
        if (kind != SingleEventType.OnlyObstacle) TotalTargets++;
        lastSides.Add(side);
        if (lastSides.Count > 2) lastSides.RemoveAt(0);
        return new(Beats, side, kind);
    }

    private DoubleRideEvent Double(bool areObstacles)
    {
        if (!areObstacles) TotalTargets += 2;
        return new(Beats, areObstacles);
    }

    /// <summary>Never a third time the same one.</summary>
    private int ChooseSide() => lastSides is [var first, var second] && first == second ? 1 - first : SharedRandom.Range(0, 2);
}
