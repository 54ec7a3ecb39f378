using QuillfenVR;

/// <summary>A waffle of something that never was in an iron.</summary>
public class WafflePrefabIniter : ComponentTemplateIniter<WaffleItem>
{
    [Authored] private WorldItem sourceItemPrefab;

    protected override void Init(WaffleItem copy) => copy.RenderItemToWaffle(SpawnUtils.SpawnFromTemplate(sourceItemPrefab), instant: true);
}
