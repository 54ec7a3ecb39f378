using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Done while every switch rests at its right end.</summary>
public class GeyserControlSection_Switches : GeyserControlSection
{
    public class Switch
    {
        public GrabbableHinge switchController;

        /// <summary>Its right end.</summary>
        public LimitedIndirectGrabbableController.LockingPosition lockPosition;
        public MeshRenderer switchRenderer;

        internal bool activated;
    }

    [Authored] private List<Switch> switches = [];
    [Authored] private Material activeMaterial, inActiveMaterial;
    [Authored] private SoundClip lightOnSound;

    protected override void OnEnabled()
    {
        foreach (var each in switches)
        {
            if (each.lockPosition == LimitedIndirectGrabbableController.LockingPosition.Lower)
            {
                each.switchController.OnLowerLocked += Activated;
                each.switchController.OnLowerUnlocked += Deactivated;
            }
            else if (each.lockPosition == LimitedIndirectGrabbableController.LockingPosition.Upper)
            {
                each.switchController.OnUpperLocked += Activated;
                each.switchController.OnUpperUnlocked += Deactivated;
            }
        }
    }

    protected override void OnDisabled()
    {
        foreach (var each in switches)
        {
            each.switchController.OnLowerLocked -= Activated;
            each.switchController.OnLowerUnlocked -= Deactivated;
            each.switchController.OnUpperLocked -= Activated;
            each.switchController.OnUpperUnlocked -= Deactivated;
        }
    }

    protected override float[] Parts => [.. switches.Select(static s => s.activated ? 1f : 0f)];

    protected override void Show(int part, float progress)
    {
        var each = switches[part];
        (each.activated, each.switchRenderer.SharedMaterial) = (true, activeMaterial);
        each.switchController.Restore(each.lockPosition == LimitedIndirectGrabbableController.LockingPosition.Upper ? 1f : 0f);
    }

    private void Activated(GrabbableHinge hinge, bool isInitial)
    {
        if (!isInitial) Light(hinge, on: true);
    }

    private void Deactivated(GrabbableHinge hinge) => Light(hinge, on: false);

    private void Light(GrabbableHinge hinge, bool on)
    {
        var thrown = switches.Find(s => s.switchController == hinge);
        if (thrown.activated == on) return;

        thrown.activated = on;
        thrown.switchRenderer.SharedMaterial = on ? activeMaterial : inActiveMaterial;
        if (!Become(switches.TrueForAll(static s => s.activated)) && on) AudioManager.Instance.Play(lightOnSound, hinge.Transform.Position);
    }
}
