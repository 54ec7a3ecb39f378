using QuillfenVR;

/// <summary>A box of bread: its bar says of which kind.</summary>
public class BreadBoxController : SetsBehindDoor
{
    [Authored] private GrabbableSlider slider;
    [Authored] private SceneObject[] collectionGroups = [];

    protected override LimitedIndirectGrabbableController Selector => slider;
    protected override SceneObject[] Sets => collectionGroups;
}
