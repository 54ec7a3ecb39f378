/// <summary>How a guest talks about tasks.</summary>
public class InfiniteBotProfile : Asset
{
    [Authored] private CharacterVoiceType voiceType;
    [Authored] private List<InfiniteResponseVOList> responseList = [];

    /// <summary>Has what this one lacks.</summary>
    [Authored] private InfiniteBotProfile globalBotProfile;

    public CharacterVoiceType VoiceType => voiceType;
    public List<InfiniteResponseVOList> ResponseList => responseList;
    public InfiniteBotProfile GlobalBotProfile => globalBotProfile;

    /// <summary>With an empty list when there is none of that name.</summary>
    public bool TryGetResponseList(string responseName, out InfiniteResponseVOList list)
    {
        var found = responseList.Find(r => r.ResponseName == responseName);
        list = found ?? new();
        return found is not null;
    }
}
