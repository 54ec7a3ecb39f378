using System.Text.Json;

namespace DebugNetworkMessaging;

/// <summary>What a tool says to the game, or the game to a tool.</summary>
/// <param name="Channel">Who is to hear it.</param>
public readonly record struct DebugMessage(string Channel, string Type, params string[] Data)
{
    public static DebugMessage Parse(string line) => JsonSerializer.Deserialize<DebugMessage>(line);

    /// <summary>One line of JSON.</summary>
    public override string ToString() => JsonSerializer.Serialize(new DebugMessage(Channel ?? "", Type ?? "", Data ?? []));
}
