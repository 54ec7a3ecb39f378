using QuillfenVR;

/// <summary>Turned to its end, it puts the player back into the middle of the place, looking ahead.</summary>
public class BackpackRecenterDial : Component
{
    [Authored] private GrabbableHinge recenterHinge;

    protected override void OnEnabled() => recenterHinge.OnUpperLocked += Recenter;
    protected override void OnDisabled() => recenterHinge.OnUpperLocked -= Recenter;

    private void Recenter(GrabbableHinge hinge, bool isInitial)
    {
        if (hinge.IsHeld) hinge.Grabbable.CurrInteractableHand.TryRelease(applyReleaseForces: false, forced: true);
        Rig.Recenter();
        GetAbove<BackpackController>().Stow();
        hinge.ForceHingeDeactivated();
    }
}
