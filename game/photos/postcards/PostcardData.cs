using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>A postcard that wants a photo: a hint, what the photo must show, and what is said once it does.</summary>
public class PostcardData : Asset
{
    [Authored] private string flavorText = "";
    [Authored] private Sprite hintSprite;
    [Authored] private BotActionData successVO;

    /// <summary>The photo must have been taken from one of these; none means from anywhere.</summary>
    [Authored] private TeleportZoneData[] validTeleportZones = [];

    /// <summary>So many things the photo must show, whatever they are.</summary>
    [Authored] private int optionalTotalNumRequiredItems;
    [Authored] private PostcardSubject[] requiredSubjects = [];
    [Authored] private GoalData subgoal;

    public string FlavorText => flavorText;
    public Sprite HintSprite => hintSprite;
    public BotActionData SuccessVO => successVO;
    public TeleportZoneData[] ValidTeleportZones => validTeleportZones;
    public int TotalNumRequiredItems => optionalTotalNumRequiredItems;
    public PostcardSubject[] RequiredSubjects => requiredSubjects;
    public GoalData Subgoal => subgoal;
    public bool IsComplete => subgoal != null && subgoal.IsComplete;

    /// <summary>Whether a photo is what this postcard wants.</summary>
    public bool IsFulfilledBy(CameraPicture photo) =>
        (validTeleportZones.Length == 0 || Array.Exists(validTeleportZones, photo.WasTakenFromZone))
        && (photo.Subjects?.Length ?? 0) >= optionalTotalNumRequiredItems
        && Array.TrueForAll(requiredSubjects, wanted => wanted.IsIn(photo));
}
