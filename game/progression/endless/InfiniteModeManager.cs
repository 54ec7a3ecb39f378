using QuillfenVR;

/// <summary>Prepares endless tasks: who asks, what they want, and what they say to it.</summary>
/// <remarks>Here: the task. How guests look stands beside it.</remarks>
public partial class InfiniteModeManager : Component
{
    /// <summary>Profiles of this family go with all others.</summary>
    private const string Neutral = "Non";

    // Set in the template.
    [Authored] private AudioNameDataMatrix audioNameMatrix;

    /// <summary>Said of an item that has no spoken name.</summary>
    [Authored] private BotActionData fallbackProceduralBotActionData;
    [Authored] private UniqueObjectData[] guestBotUniques = [];
    [Authored] private UniqueObjectData deliveryBotUnique;

    private readonly Dictionary<string, InfiniteVOLine> currentTaskResponses = [];
    private readonly Dictionary<string, ElementSequence<InfiniteVOLine>> currentTaskVariatingResponses = [];
    private InfiniteBotProfile botProfile;

    /// <summary>One for each collection of the task.</summary>
    public List<WorldItemData> CurrentWorldItemDatas { get; } = [];
    public DeliveryBotController DeliveryBot { get; private set; }

    // Who was here when the player left is gone by the next visit.
    protected override void OnEnabled()
    {
        if (screenColors is not null) SendGuestsAway();
    }

    protected override void OnStarted()
    {
        if (UniqueObjectManager.Instance.UniqueObjectExists(deliveryBotUnique))
            DeliveryBot = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<DeliveryBotController>(deliveryBotUnique);
        PrepareGuests();
    }

    public void InitializeTask(TaskData task)
    {
        currentTaskResponses.Clear();
        currentTaskVariatingResponses.Clear();
        ChooseProfile(task.BotProfiles);
        for (var profile = botProfile; profile != null; profile = profile == botProfile ? profile.GlobalBotProfile : null) AddResponses(profile);
        CurrentWorldItemDatas.Clear();
        foreach (var collection in task.WorldItemCollections) CurrentWorldItemDatas.Add(collection.GetRandomRecursive());
    }

    /// <summary>Profiles of one family share the first two letters of their names. The same family doesn't come twice in a row.</summary>
    private void ChooseProfile(List<InfiniteBotProfile> profiles)
    {
        if (profiles.Count == 0) return;

        var others = botProfile == null ? profiles : profiles.FindAll(p => IsNeutral(p) || IsNeutral(botProfile) || p.Name[..2] != botProfile.Name[..2]);
        botProfile = MathUtils.Random(others.Count > 0 ? others : profiles);

        static bool IsNeutral(InfiniteBotProfile profile) => profile.Name.StartsWith(Neutral, StringComparison.Ordinal);
    }

    private void AddResponses(InfiniteBotProfile profile)
    {
        foreach (var response in profile.ResponseList)
        {
            if (response.voLines.Count == 0) continue;

            if (response.VariatePerTask && currentTaskVariatingResponses.TryAdd(response.ResponseName, new([.. response.voLines]))) continue;
            if (!currentTaskResponses.ContainsKey(response.ResponseName)) currentTaskResponses[response.ResponseName] = response.GetNonRepeatInfiniteVoLine();
        }
    }

    /// <summary>False when nobody knows what to say.</summary>
    public bool TryGetBotResponse(string responseName, WorldItemData item, out List<BotActionData> actions, out Bot bot)
    {
        (actions, bot) = (null, FindGuest(0));
        if (!currentTaskResponses.TryGetValue(responseName, out var line))
        {
            if (!currentTaskVariatingResponses.TryGetValue(responseName, out var lines)) return false;

            line = lines.GetNext();
        }
        BotActionData name = null;
        if (line.isProcedural && item != null)
            name = audioNameMatrix.GetAudioNameFromWorldItemData(item, botProfile.VoiceType) ?? fallbackProceduralBotActionData;
        actions = line.GetStitchedSentence(name, out int number);
        if (MathUtils.IsIndexInRange(guestBotUniques, number)) bot = FindGuest(number);
        return true;
    }

    private Bot FindGuest(int number) =>
        MathUtils.IsIndexInRange(guestBotUniques, number) ? UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(guestBotUniques[number]) : null;
}
