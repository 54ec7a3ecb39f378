using QuillfenVR;

/// <summary>Has the ranger hold the badge of a part of the forest, for who works on what comes after it.</summary>
public class ForestCompleteSubGoalCheatTool : Component
{
    [Authored] private SceneObject fishingBadge, botanyBadge, camperBadge, safetyBadge, birdWatchingBadge;
    [Authored] private UniqueObjectData forestRangerBotUnique;

    public void CompleteFishing() => Hold(fishingBadge);
    public void CompleteBotany() => Hold(botanyBadge);
    public void CompleteCamper() => Hold(camperBadge);
    public void CompleteSafety() => Hold(safetyBadge);
    public void CompleteBirdWatching() => Hold(birdWatchingBadge);

    private void Hold(SceneObject badge) => UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(forestRangerBotUnique).SpawnPrefabIntoInventory(null, badge);
}
