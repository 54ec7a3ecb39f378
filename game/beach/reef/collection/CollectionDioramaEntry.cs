using QuillfenVR;

/// <summary>A goal, and what stands on the shelf for it.</summary>
public class CollectionDioramaEntry
{
    [Authored] private GoalData goalData;
    [Authored] private SceneObject trophyPrefab;

    public GoalData GoalData => goalData;
    public SceneObject TrophyPrefab => trophyPrefab;
}
