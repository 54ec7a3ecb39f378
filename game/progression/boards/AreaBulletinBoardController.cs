using QuillfenVR;

/// <summary>An area's notices: first what is worth a visit, then, once a party is being prepared, who of the hosts will come.</summary>
public class AreaBulletinBoardController : Component
{
    [Authored] private Renderer boardRenderer;
    [Authored] private SpriteRenderer attractionSpriteRenderer, botTrackerSpriteRenderer;
    [Authored] private SceneObject checkmarkRoot;

    /// <summary>One for each guest, in the order of their goals.</summary>
    [Authored] private SpriteRenderer[] checkmarkSprites = [];
    [Authored] private GoalData startedPartyPrepGoal;
    [Authored] private GoalData[] botPartyGoals = [];

    protected override void OnCreated()
    {
        foreach (var checkmark in checkmarkSprites) checkmark.Enabled = false;
        TickThoseWhoCome();
        ShowParty(GoalManager.Instance.IsGoalCompleted(startedPartyPrepGoal));
    }

    protected override void OnEnabled() => GoalManager.Instance.OnGoalCompleted += GoalCompleted;

    protected override void OnDisabled()
    {
        if (GoalManager.Instance) GoalManager.Instance.OnGoalCompleted -= GoalCompleted;
    }

    public void Init(Material boardMaterial, Sprite attractionImage, Sprite botTrackerImage, GoalData[] partyGoals)
    {
        if (boardMaterial != null) boardRenderer.SharedMaterial = boardMaterial;
        (attractionSpriteRenderer.Sprite, botTrackerSpriteRenderer.Sprite, botPartyGoals) = (attractionImage, botTrackerImage, partyGoals);
        TickThoseWhoCome();
    }

    private void ShowParty(bool isBeingPrepared)
    {
        attractionSpriteRenderer.Enabled = !isBeingPrepared;
        botTrackerSpriteRenderer.Enabled = isBeingPrepared;
        checkmarkRoot.SetActive(isBeingPrepared);
    }

    private void TickThoseWhoCome()
    {
        for (int i = 0; i < botPartyGoals.Length; i++)
            if (GoalManager.Instance.IsGoalCompleted(botPartyGoals[i])) checkmarkSprites[i].Enabled = true;
    }

    private void GoalCompleted(GoalData goal)
    {
        if (goal == startedPartyPrepGoal) ShowParty(true);
        for (int i = 0; i < botPartyGoals.Length; i++)
            if (botPartyGoals[i] == goal) checkmarkSprites[i].Enabled = true;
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
