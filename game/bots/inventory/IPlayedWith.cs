/// <summary>A toy or an instrument. Who is in the middle of a game or a song offers it to nobody, wherever it points.</summary>
public interface IPlayedWith
{
    bool IsPlayed { get; }
}
