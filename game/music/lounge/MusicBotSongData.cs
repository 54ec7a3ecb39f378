/// <summary>What hosts who make music do in a song.</summary>
public class MusicBotSongData : Asset
{
    [Authored] private BotActionData[] botActions = [];

    public BotActionData[] BotActions => botActions;
}
