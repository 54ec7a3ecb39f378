using QuillfenVR.Brain;

/// <summary>Lets a brain end the demo.</summary>
public class BrainControlledModule_Demo : BrainControlledModule
{
    public void EndDemo(BrainEffectInstance requestingEffect)
    {
        Complete(requestingEffect);
        World.Current.Quit();
    }
}
