using QuillfenVR;

/// <summary>Makes buns that come with a sausage.</summary>
public class CompletedHotDogPrefabIniter : ComponentTemplateIniter<HotdogBunController>
{
    [Authored] private AttachItem wienerPrefab;

    protected override void Init(HotdogBunController bun) => bun.ComeWith(wienerPrefab);
}
