using QuillfenVR;

/// <summary>A fish in a colour of its own.</summary>
public class FishControllerPrefabIniter : ComponentTemplateIniter<FishController>
{
    [Authored] private FishController.FishColoring coloring;

    protected override void Init(FishController copy) => copy.SetColoring(coloring, false);
}
