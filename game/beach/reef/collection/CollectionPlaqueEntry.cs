using QuillfenVR;

/// <summary>What a plaque shows and says of a goal, before and after it is reached.</summary>
public class CollectionPlaqueEntry
{
    [Authored] private GoalData goalData;
    [Authored] private SceneObject contentWhenLocked, contentWhenUnlocked;
    [Authored] private SoundClip lockedVO, unlockedVO;

    public GoalData GoalData => goalData;
    public SceneObject ContentWhenLocked => contentWhenLocked;
    public SceneObject ContentWhenUnlocked => contentWhenUnlocked;
    public SoundClip LockedVO => lockedVO;
    public SoundClip UnlockedVO => unlockedVO;
    public bool IsUnlocked => GoalManager.Instance.IsGoalCompleted(goalData);
}
