using QuillfenVR;

/// <summary>An area's notices: first what is worth a visit, then, once a party is being prepared, who of the hosts will come.</summary>
public class AreaBulletinBoardController : GoalListener
{
    [Authored] private Renderer boardRenderer;
    [Authored] private SpriteRenderer attractionSpriteRenderer, botTrackerSpriteRenderer;
    [Authored] private SceneObject checkmarkRoot;

    /// <summary>One for each guest, in the order of their goals.</summary>
    [Authored] private SpriteRenderer[] checkmarkSprites = [];
    [Authored] private GoalData startedPartyPrepGoal;
    [Authored] private GoalData[] botPartyGoals = [];

    public void Init(Material boardMaterial, Sprite attractionImage, Sprite botTrackerImage, GoalData[] partyGoals)
    {
        if (boardMaterial != null) boardRenderer.SharedMaterial = boardMaterial;
        (attractionSpriteRenderer.Sprite, botTrackerSpriteRenderer.Sprite, botPartyGoals) = (attractionImage, botTrackerImage, partyGoals);
        Refresh(immediate: true);
    }

    protected override void Refresh(bool immediate)
    {
        bool isBeingPrepared = GoalManager.Instance.IsGoalCompleted(startedPartyPrepGoal);
        attractionSpriteRenderer.Enabled = !isBeingPrepared;
        botTrackerSpriteRenderer.Enabled = isBeingPrepared;
        checkmarkRoot.SetActive(isBeingPrepared);
        for (int i = 0; i < checkmarkSprites.Length; i++)
            checkmarkSprites[i].Enabled = i < botPartyGoals.Length && GoalManager.Instance.IsGoalCompleted(botPartyGoals[i]);
    }
}

/// <summary>Puts a board up in an area, with its pictures and guests.</summary>
public class AreaBulletinBoardPrefabIniter : ComponentTemplateIniter<AreaBulletinBoardController>
{
    [Authored] private Material boardMaterial;
    [Authored] private Sprite attractionSprite, botTrackerSprite;

    /// <summary>Has a goal below it for each guest.</summary>
    [Authored] private GoalData botGuestListGoal;

    protected override void Init(AreaBulletinBoardController copy) => copy.Init(boardMaterial, attractionSprite, botTrackerSprite, botGuestListGoal.Subgoals);
}
