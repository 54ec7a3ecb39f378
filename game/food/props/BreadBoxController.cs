using QuillfenVR;

/// <summary>A box of bread: its bar says of which kind.</summary>
public class BreadBoxController : SetsBehindDoor
{
    [Authored] private GrabbableSlider slider;
    [Authored] private SceneObject[] collectionGroups = [];

    protected override LimitedIndirectGrabbableController Selector => slider;
    protected override SceneObject[] Sets => collectionGroups;

    /// <summary>It opens for whoever comes to it first.</summary>
    protected override void OnStarted()
    {
        collectionGroups.SetActive(false);
        SetTargetIndex(Math.Max(0, slider.InitialSnapIndex));
    }
}
