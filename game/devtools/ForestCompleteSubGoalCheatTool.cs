using QuillfenVR;

/// <summary>Has the ranger hold the badge of a part of the forest, for who works on what comes after it. The keys 1 to 5 do so, too.</summary>
public class ForestCompleteSubGoalCheatTool : Component
{
    [Authored] private SceneObject fishingBadge, botanyBadge, camperBadge, safetyBadge, birdWatchingBadge;
    [Authored] private UniqueObjectData forestRangerBotUnique;

    public void CompleteFishing() => Hold(fishingBadge);
    public void CompleteBotany() => Hold(botanyBadge);
    public void CompleteCamper() => Hold(camperBadge);
    public void CompleteSafety() => Hold(safetyBadge);
    public void CompleteBirdWatching() => Hold(birdWatchingBadge);

    protected override void OnFrame()
    {
        var keys = Input.Keys;
        if (keys[Key.Digit1].WentDown) CompleteFishing();
        if (keys[Key.Digit2].WentDown) CompleteBotany();
        if (keys[Key.Digit3].WentDown) CompleteCamper();
        if (keys[Key.Digit4].WentDown) CompleteSafety();
        if (keys[Key.Digit5].WentDown) CompleteBirdWatching();
    }

    private void Hold(SceneObject badge) =>
        UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(forestRangerBotUnique).SpawnPrefabIntoInventory(null, badge);
}
