using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.SceneManagement;

/// <summary>Lets a brain light a party.</summary>
public class BrainControlledModule_DemoParty : BrainControlledModule
{
    /// <summary>Seconds before each cannon, and after the last.</summary>
    [Authored] private float delay = 2f;
    [Authored] private Demo_PartyController PartyControls;

    public void Confetti(BrainEffectInstance requestingEffect)
    {
        if (IsActive) Start(ConfettiRoutine(requestingEffect));
        else Complete(requestingEffect); // all have gone
    }

    public void PlayAllEffects(BrainEffectInstance requestingEffect)
    {
        PartyControls.PlayeAllEffects();
        Complete(requestingEffect);
    }

    /// <summary>The next confetti comes out of cannons that were paused.</summary>
    public void PauseEffects(BrainEffectInstance requestingEffect)
    {
        PartyControls.PauseAllEffects();
        Complete(requestingEffect);
    }

    public void TurnOnLights(BrainEffectInstance requestingEffect)
    {
        PartyControls.SetLights(areOn: true);
        Complete(requestingEffect);
    }

    public void KillTheLights(BrainEffectInstance requestingEffect)
    {
        PartyControls.SetLights(areOn: false);
        Complete(requestingEffect);
    }

    public void EndDemo(BrainEffectInstance requestingEffect)
    {
        Complete(requestingEffect);
        if (FenPlatformManager.CurrentPlatform == PlatformType.PSVR) MultiSceneController.Instance.DoSceneGroupTransition(Scenes.BLANK);
        else World.Current.Quit();
    }

    private IEnumerator ConfettiRoutine(BrainEffectInstance requestingEffect)
    {
        try
        {
            yield return Wait.Seconds(delay);

            for (int i = 0; i < PartyControls.ConfettiCount; i++)
            {
                PartyControls.ThrowConfetti(i);
                yield return Wait.Seconds(delay);
            }
        }
        finally
        {
            Complete(requestingEffect); // also when all have left meanwhile, or there would never be another party
        }
    }
}
