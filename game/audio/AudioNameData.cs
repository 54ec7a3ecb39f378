using QuillfenVR;

public enum CharacterVoiceType { Male, Female }

/// <summary>How voices say what an item is called.</summary>
public class AudioNameData
{
    [Authored] private WorldItemData worldItemData;
    [Authored] private BotActionData femaleClipData, maleClipData;

    public string Text = "";

    public WorldItemData WorldItemData => worldItemData;

    // A voice that doesn't know the name has the other one say it.
    public BotActionData GetClip() => femaleClipData != null ? femaleClipData : maleClipData;
    public BotActionData GetClip(CharacterVoiceType voice) => voice == CharacterVoiceType.Male && maleClipData != null ? maleClipData : GetClip();
}

/// <summary>The spoken names of all items that have one.</summary>
public class AudioNameDataMatrix : Asset
{
    [Authored] private List<AudioNameData> audioNameDatas = [];

    private readonly Dictionary<WorldItemData, AudioNameData> worldToAudioData = [];

    public List<AudioNameData> AudioNameDatas => audioNameDatas;

    protected override void OnLoaded()
    {
        foreach (var name in audioNameDatas)
            if (name.WorldItemData != null) worldToAudioData.TryAdd(name.WorldItemData, name);
    }

    /// <summary>None, with a warning, for an item whose name nobody has spoken.</summary>
    public AudioNameData GetAudioNameFromWorldItemData(WorldItemData data)
    {
        if (worldToAudioData.TryGetValue(data, out var name)) return name;

        Log.Warning($"{data.Name} does not have a corresponding AudioClip in the audio matrix found in {Name}", this);
        return null;
    }

    public BotActionData GetAudioNameFromWorldItemData(WorldItemData data, CharacterVoiceType voice) => GetAudioNameFromWorldItemData(data)?.GetClip(voice);
}
