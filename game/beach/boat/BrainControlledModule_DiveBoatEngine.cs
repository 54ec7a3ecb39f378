/*
 * Shows and hides an engine for brain effects, with an animation for each way. Revealing completes
 * its effect at once, while stowing runs a routine that completes it at the end. Both share
 * isRevealed, through which a reveal can break off a stowing under way.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Brings an engine up, and lowers it again.</summary>
public class BrainControlledModule_DiveBoatEngine : BrainControlledModule
{
    /// <summary>The engine itself, or what spawns it.</summary>
    [Authored] private SceneObject engine;
    [Authored] private ClipPlayer engineAnimation;
    [Authored] private AnimationClip revealAnimation, stowAnimation;

    private DiveBoatEngineController engineController;
    private bool isRevealed;

    protected override void OnCreated()
    {
        base.OnCreated();
        // The field may name a spawner; from here on it holds the spawned object instead, which is
        // the one that gets hidden.
        if (engine.TryGet(out SceneObjectTemplateSpawner spawner)) engine = spawner.SpawnObject();
        engineController = engine.Get<DiveBoatEngineController>();
        if (engineController) engineController.SceneObject.SetActive(false);
        else
            Log.Error("BrainControlledModule_DiveBoatEngine: engine object (or the object it spawns) requires a DiveBoatEngineController. Talk to Hobb for help.", this);
    }

    public void RevealEngine(BrainEffectInstance requestingEffect)
    {
        // A second reveal plays nothing again, but its effect is still completed.
        if (!isRevealed)
        {
            isRevealed = true;
            engineAnimation.PlayForwards(revealAnimation);
            if (engineController) engineController.SceneObject.SetActive(true);
        }
        Complete(requestingEffect);
    }

    public void StowEngine(BrainEffectInstance requestingEffect)
    {
        // With nothing to stow, or no active component to run the routine, the effect is completed
        // straight away.
        if (isRevealed && IsActive) Start(Stow(requestingEffect));
        else Complete(requestingEffect);
    }

    private IEnumerator Stow(BrainEffectInstance effect)
    {
        isRevealed = false;
        try
        {
            engineAnimation.PlayForwards(stowAnimation);
            // A reveal sets the flag and ends the wait early: with a stowing of 2 seconds and a
            // reveal after 0.5, the loop stops there and the engine stays on.
            for (float end = Time.Now + stowAnimation.Length; !isRevealed && Time.Now < end;) yield return null;
        }
        finally
        {
            if (!isRevealed && engineController) engineController.SceneObject.SetActive(false);
            Complete(effect); // also when the guest has gone farther meanwhile
        }
    }
}
