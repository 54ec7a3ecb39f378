using QuillfenVR.Brain;

/// <summary>Lets brains gather all birds over one place.</summary>
public class BrainControlledModule_Birds : BrainControlledModule
{
    private const float Round = 9f; // seconds

    /// <summary>All there are, unless some are named.</summary>
    [Authored] private Bird[] Birds = [];
    [Authored] private BirdLocationNode FinaleNode;

    public void StartBirdFinale(BrainEffectInstance requestingEffect)
    {
        if (Birds.Length == 0) Birds = [.. World.Current.Scenes.FindAll<Bird>()];
        for (int i = 0; i < Birds.Length; i++)
        {
            Birds[i].EnterFinalePattern(FinaleNode);
            Birds[i].SetFlyDuration(Round);
            Birds[i].SetFlyPos(i * Round / Birds.Length);
        }
        Complete(requestingEffect);
    }
}
