/*
 * Flips a single control with each pull and shows its state by a material. On or off is kept in
 * Active and not in the lever's place, so Show puts the lever to 0 even when the control is done.
 */
using QuillfenVR;

/// <summary>Each pull turns it on or off.</summary>
public class GeyserControlSection_Lever : GeyserControlSection
{
    [Authored] private GrabbableHinge lever;
    [Authored] private Material activeMat, inactiveMat;
    [Authored] private MeshRenderer rendererToChangeWhenActiveChanges;

    protected override void OnEnabled() => lever.OnHingeActivated += Toggle;
    protected override void OnDisabled() => lever.OnHingeActivated -= Toggle;

    protected override float[] Parts => [Active ? 1f : 0f];

    protected override void Show(int part, float progress)
    {
        rendererToChangeWhenActiveChanges.SharedMaterial = activeMat;
        lever.Restore(0f);
    }

    private void Toggle(GrabbableHinge pulled)
    {
        // A lever moved by Restore is not a pull, and counting it would turn a restored control
        // off again.
        if (pulled.IsBeingRestored) return;

        bool activated = !Active;
        rendererToChangeWhenActiveChanges.SharedMaterial = activated ? activeMat : inactiveMat;
        Become(activated);
    }
}
