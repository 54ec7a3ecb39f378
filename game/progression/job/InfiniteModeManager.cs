using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>A line of a guest, which may have the name of an item in its middle.</summary>
public class InfiniteVOLine
{
    [Authored] public string Text = "", suffixText = "", Id = "";
    [Authored] public BotActionData actionData, suffixActionData;
    [Authored] public bool isProcedural;

    /// <summary>Who says it, from 1 on.</summary>
    [Authored] public int guestBotNumber;

    public List<BotActionData> GetStitchedSentence(BotActionData middle, out int botNumber)
    {
        botNumber = Math.Max(guestBotNumber - 1, 0);
        return isProcedural ? [.. new[] { actionData, middle, suffixActionData }.Where(static a => a != null)] : [actionData];
    }
}

/// <summary>What a guest may answer on one occasion.</summary>
public class InfiniteResponseVOList
{
    [Authored] public string ResponseName = "";
    [Authored] public List<InfiniteVOLine> voLines = [];

    /// <summary>Another line each time, not one for the whole task.</summary>
    [Authored] public bool variatePerTask;

    private InfiniteVOLine lastLine;

    /// <summary>Never twice the same in a row.</summary>
    public InfiniteVOLine GetNonRepeatInfiniteVoLine()
    {
        var others = voLines.FindAll(l => l.Id != lastLine?.Id);
        return lastLine = MathUtils.Random(others.Count > 0 ? others : voLines);
    }
}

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
}

/// <summary>Prepares endless tasks: who asks, what they want, and what they say to it.</summary>
public class InfiniteModeManager : Component
{
    // Set in the template.
    [Authored] private AudioNameDataMatrix audioNameMatrix;

    /// <summary>Said of an item that has no spoken name.</summary>
    [Authored] private BotActionData fallbackProceduralBotActionData;
    [Authored] private UniqueObjectData[] guestBotUniques = [];

    private readonly Dictionary<string, InfiniteVOLine> currentTaskResponses = [];
    private readonly Dictionary<string, ElementSequence<InfiniteVOLine>> currentTaskVariatingResponses = [];
    private InfiniteBotProfile botProfile;

    /// <summary>One for each collection of the task.</summary>
    public List<WorldItemData> CurrentWorldItemDatas { get; } = [];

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

        static bool IsNeutral(InfiniteBotProfile profile) => profile.Name.StartsWith("Non", StringComparison.Ordinal);
    }

    private void AddResponses(InfiniteBotProfile profile)
    {
        foreach (var response in profile.ResponseList)
        {
            if (response.voLines.Count == 0) continue;

            if (response.variatePerTask) currentTaskVariatingResponses.TryAdd(response.ResponseName, new([.. response.voLines]));
            else if (!currentTaskResponses.ContainsKey(response.ResponseName)) currentTaskResponses[response.ResponseName] = response.GetNonRepeatInfiniteVoLine();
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
        if (line.isProcedural && item != null) name = audioNameMatrix.GetAudioNameFromWorldItemData(item, botProfile.VoiceType) ?? fallbackProceduralBotActionData;
        actions = line.GetStitchedSentence(name, out int number);
        bot = FindGuest(number < guestBotUniques.Length ? number : 0);
        return true;
    }

    private Bot FindGuest(int number) =>
        MathUtils.IsIndexInRange(guestBotUniques, number) ? UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(guestBotUniques[number]) : null;
}

/// <summary>Lets the brains of endless tasks speak through their guests.</summary>
public class BrainControlledModule_InfiniteMode : BrainControlledModule
{
    [Authored] private InfiniteModeManager infiniteModeManager;

    [BrainEffectOutcomes("True", "False")]
    public void DetermineIfWIDIsInWIDCollection(BrainEffectInstance requestingEffect, WorldItemDataCollection collection, WorldItemData item) =>
        Complete(requestingEffect, collection.Contains(item, topLevelSearch: true) ? "True" : "False");

    [BrainEffectOutcomes("Finished", "Interrupted", "Skipped")]
    public void PlayBotsTaskResponse(BrainEffectInstance requestingEffect, string response, WorldItemData item) => PlayTaskResponseFromBot(requestingEffect, response, item, null);

    /// <param name="speaker">None is the guest whom the line belongs to.</param>
    [BrainEffectOutcomes("Finished", "Interrupted", "Skipped")]
    public void PlayTaskResponseFromBot(BrainEffectInstance requestingEffect, string response, WorldItemData item, UniqueObjectData speaker)
    {
        if (infiniteModeManager.TryGetBotResponse(response, item, out var actions, out var bot))
        {
            if (speaker != null && UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(speaker) is { } other && other) bot = other;
            if (bot != null && bot.PlayBotActionDataList(actions, BotVoiceController.VOImportance.OverrideAllSpeakers, BotVoiceController.VOType.Normal))
            {
                RegisterCallback(new BrainCallback_PlayBotActionList(requestingEffect, AutoUnregisterCallbackAndComplete, bot.VoiceController, actions));
                return;
            }
        }
        Complete(requestingEffect, "Skipped");
    }
}
