using QuillfenVR.Brain;

/// <summary>Lets a brain put another menu on the phone.</summary>
public class BrainControlledModule_PhoneSet : BrainControlledModule
{
    [Authored] private PhoneSetController phoneSet;

    public void SetOverridePhoneTree(BrainEffectInstance requestingEffect, PhoneOptionData startData)
    {
        phoneSet.SetOverridePhoneTree(startData);
        Complete(requestingEffect);
    }
}
