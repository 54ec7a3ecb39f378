using QuillfenVR;

/// <summary>A trophy on a base like all others, with something of its own on it.</summary>
public class SeaLifeDioramaTrophyController : Component
{
    [Authored] private Transform contentRoot;
    [Authored] private PhysicsItem physicsItem;
    [Authored] private HighlightModel highlightModel;

    public void Setup(SceneObject contentTemplate)
    {
        var content = SpawnUtils.SpawnFromTemplate(contentTemplate, parent: contentRoot);
        content.Transform.SetToDefaultPosRotScale();
        physicsItem.AddColliders(content.AllBelow<Collider>(includeInactive: true), recalculate: true);
        highlightModel.AddChild(content.Get<HighlightModel>());
    }
}
