using QuillfenVR;

/// <summary>Each pull turns it on or off.</summary>
public class GeyserControlSection_Lever : GeyserControlSection
{
    [Authored] private GrabbableHinge lever;
    [Authored] private Material activeMat, inactiveMat;
    [Authored] private MeshRenderer rendererToChangeWhenActiveChanges;

    protected override void OnEnabled() => lever.OnHingeActivated += Toggle;
    protected override void OnDisabled() => lever.OnHingeActivated -= Toggle;

    private void Toggle(GrabbableHinge pulled)
    {
        bool activated = !Active;
        rendererToChangeWhenActiveChanges.SharedMaterial = activated ? activeMat : inactiveMat;
        Become(activated);
    }
}
