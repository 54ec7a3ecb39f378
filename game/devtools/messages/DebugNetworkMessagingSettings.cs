namespace DebugNetworkMessaging;

/// <summary>Where tools find the game.</summary>
public class DebugNetworkMessagingSettings : Asset
{
    [Authored] private int serverPort = 32042;

    public int ServerPort => serverPort;
}
