using QuillfenVR;

/// <summary>An orb for one goal: a question mark until the player has begun, then a host's face, and a party hat at the end.</summary>
public class GoalMarker : Component
{
    private const float Dim = 0.3f;
    private static readonly PropertyName Bottom = new("_Color"), Top = new("_Color2");

    [Authored] private GoalData goal;

    /// <summary>Whose face colours it wears; white without one.</summary>
    [Authored] private BotCostumeData botCostume;
    [Authored] private Renderer rim, orb;
    [Authored] private Material rimNotStartedMaterial, rimInProgressMaterial, rimCompleteMaterial;
    [Authored] private SpriteRenderer picture;
    [Authored] private Sprite botFaceTex, questionMarkTex;
    [Authored] private SceneObject partyHat;

    protected override void OnEnabled() => Refresh();

    public void Setup(GoalData inGoal, BotCostumeData inBotCostume)
    {
        (goal, botCostume) = (inGoal, inBotCostume);
        Refresh();
    }

    private void Refresh()
    {
        if (goal == null)
        {
            Log.Warning($"No goal set on {Name}", this);
            SceneObject.SetActive(false);
            return;
        }
        bool isComplete = GoalManager.Instance.IsGoalCompleted(goal);
        bool hasBegun = isComplete || GoalManager.Instance.IsGoalInProgress(goal);
        rim.SharedMaterial = isComplete ? rimCompleteMaterial : hasBegun ? rimInProgressMaterial : rimNotStartedMaterial;
        picture.Sprite = hasBegun ? botFaceTex : questionMarkTex;
        partyHat.SetActive(isComplete);

        var (top, bottom) = botCostume == null ? (Color.White, Color.White) : (botCostume.TopScreenColor, botCostume.BottomScreenColor);
        orb.Material.SetColor(Top, hasBegun ? top : Dimmed(top));
        orb.Material.SetColor(Bottom, hasBegun ? bottom : Dimmed(bottom));
    }

    private static Color Dimmed(Color color) => new(color.r - Dim, color.g - Dim, color.b - Dim, color.a);
}

/// <summary>Puts a marker up in a scene, for a goal.</summary>
public class GoalMarkerPrefabIniter : ComponentTemplateIniter<GoalMarker>
{
    [Authored] private GoalData goal;
    [Authored] private BotCostumeData botCostume;

    protected override void Init(GoalMarker copy) => copy.Setup(goal, botCostume);
}
