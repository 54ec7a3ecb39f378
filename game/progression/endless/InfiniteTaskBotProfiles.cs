using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Who may ask for a kind of endless task, and for what.</summary>
public class InfiniteTaskBotProfiles
{
    [Authored] public BrainData brainTemplate;
    [Authored] public List<InfiniteBotProfile> botProfiles = [];
    [Authored] public WorldItemDataCollection taskItemCollection;
}
