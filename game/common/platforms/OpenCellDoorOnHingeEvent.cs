using QuillfenVR;

/// <summary>A lever that moves the door of a cell, wherever that is.</summary>
public class OpenCellDoorOnHingeEvent : Component
{
    [Authored] private UniqueObjectData cellDoorUniqueObjectData;

    /// <summary>One of the door's clips.</summary>
    [Authored] private string nameOfAnimationToUse = "";
    [Authored] private GrabbableHinge hinge;

    /// <summary>The door opens only when the lever is thrown back.</summary>
    [Authored] private bool toggleOnHingeDeactivated;

    private ClipPlayer animatorToUse;

    protected override void OnStarted() => animatorToUse = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<ClipPlayer>(cellDoorUniqueObjectData);

    protected override void OnEnabled()
    {
        if (toggleOnHingeDeactivated) hinge.OnHingeDeactivated += Hinge_OnMoved;
        else hinge.OnHingeActivated += Hinge_OnMoved;
    }

    protected override void OnDisabled()
    {
        hinge.OnHingeDeactivated -= Hinge_OnMoved;
        hinge.OnHingeActivated -= Hinge_OnMoved;
    }

    private void Hinge_OnMoved(GrabbableHinge lever) => animatorToUse.Play(nameOfAnimationToUse);
}
