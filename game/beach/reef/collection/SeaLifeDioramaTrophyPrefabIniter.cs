using QuillfenVR;

/// <summary>Says what stands on a trophy's base.</summary>
public class SeaLifeDioramaTrophyPrefabIniter : ComponentTemplateIniter<SeaLifeDioramaTrophyController>
{
    [Authored] private SceneObject contentPrefab;

    protected override void Init(SeaLifeDioramaTrophyController copy) => copy.Setup(contentPrefab);
}
