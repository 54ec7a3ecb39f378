/*
 * Replaces the value of one assigned Text with the string it is given, then completes the effect.
 */
using QuillfenVR.Brain;

/// <summary>Writes texts for a brain.</summary>
public class BrainControlledModule_Scrivel : BrainControlledModule
{
    [Authored] private Text textmeshToControl;

    public void SetText(BrainEffectInstance requestingEffect, string text)
    {
        textmeshToControl.Value = text;
        Complete(requestingEffect);
    }
}
