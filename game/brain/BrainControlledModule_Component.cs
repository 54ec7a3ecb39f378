using QuillfenVR.Brain;

/// <summary>Switches components on and off for a brain.</summary>
public class BrainControlledModule_Component : BrainControlledModule
{
    [Authored] private Component[] components = [];

    public void SetComponentsActive(BrainEffectInstance requestingEffect, bool state)
    {
        foreach (var component in components) component.Enabled = state;
        Complete(requestingEffect);
    }
}
