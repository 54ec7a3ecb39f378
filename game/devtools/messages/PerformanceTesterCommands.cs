namespace DebugNetworkMessaging;

/// <summary>What a tool can ask of who measures the game's speed.</summary>
public static class PerformanceTesterCommands
{
    public const string Channel = "PerformanceTester", RunCommand = "run", StatusCommand = "status";

    public static void SendRunCommand(DebugMessageClient client) => client.SendMessage(Channel, RunCommand);
    public static void SendStatusCommand(DebugMessageClient client) => client.SendMessage(Channel, StatusCommand);
}
