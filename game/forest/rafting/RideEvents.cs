/// <summary>What comes down the river to be there on a beat.</summary>
public abstract record RideEvent(int BeatIndex);

public enum SingleEventType { NoObstacle, HasObstacle, OnlyObstacle }

/// <param name="ColorIndex">0 on the left, 1 on the right.</param>
/// <param name="EventType">A rock beside a target is on the other side.</param>
public sealed record SingleRideEvent(int BeatIndex, int ColorIndex, SingleEventType EventType) : RideEvent(BeatIndex);

/// <summary>Something on both sides.</summary>
public sealed record DoubleRideEvent(int BeatIndex, bool AreObstacles) : RideEvent(BeatIndex);

/// <summary>A section of the music.</summary>
public sealed record RaftingMusicEvent(int BeatIndex, StereoMusicPair MusicPairClip, bool IsEnd)
{
    /// <summary>Seconds.</summary>
    public float Length { get; set; }
}
