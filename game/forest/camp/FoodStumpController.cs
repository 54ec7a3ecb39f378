using QuillfenVR;

/// <summary>A tree stump with tools for the fire in it. Its lever says which.</summary>
public class FoodStumpController : SetsBehindDoor
{
    [Authored] private GrabbableHinge chooseHinge;
    [Authored] private SceneObject[] toolsets = [];

    protected override LimitedIndirectGrabbableController Selector => chooseHinge;
    protected override SceneObject[] Sets => toolsets;
}
