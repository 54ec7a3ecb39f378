/*
 * Lets brains switch scene groups, turn single scenes on and off, and quit. ChangeSceneGroup and
 * Quit ask for their work and complete at once. ActivateScene and DeactivateScene look the scene
 * up first: with nothing to do they complete right away, otherwise they register a callback that
 * asks for the work and ends the effect on the scene's event.
 */
using QuillfenVR.Brain;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>Lets brains change what is loaded.</summary>
public class BrainControlledModule_SceneManagement : BrainControlledModule
{
    public void ChangeSceneGroup(BrainEffectInstance requestingEffect, string sceneGroupName, TeleportZoneData destinationTeleportZone,
        float fadeOutLength, float fadeInLength, bool cleanUpExistingScenes, bool allowHeldItemsToBeKept)
    {
        MultiSceneController.Instance.DoSceneGroupTransition(sceneGroupName, fadeOutLength, fadeInLength, destinationTeleportZone,
            cleanUpExistingScenes: cleanUpExistingScenes, allowHeldItemsToBeKept: allowHeldItemsToBeKept);
        // The transition has only been asked for; the brain goes on without waiting for the fades
        // or the loading.
        Complete(requestingEffect);
    }

    [BrainEffectSettings(Comment = "Activates a named scene within the currently loaded SceneGroup. This effect will complete only once the activation is finished.")]
    public void ActivateScene(BrainEffectInstance requestingEffect, string sceneName)
    {
        var scene = MultiSceneController.Instance.GetSceneController(sceneName);
        // A missing scene and an active one are only logged and fall through to Complete, so
        // neither leaves the effect waiting.
        if (scene == null) Log.Error($"SceneController for {sceneName} is null!");
        else if (scene.IsActivated) Log.Info($"SceneController for {sceneName} was already active!");
        else
        {
            RegisterCallback(new BrainCallback_SceneActivate(requestingEffect, AutoUnregisterCallbackAndComplete, scene));
            return;
        }
        Complete(requestingEffect);
    }

    [BrainEffectSettings(Comment = "Deactivates a named scene within the currently loaded SceneGroup. This effect will complete only once the deactivation is finished.")]
    public void DeactivateScene(BrainEffectInstance requestingEffect, string sceneName)
    {
        var scene = MultiSceneController.Instance.GetSceneController(sceneName);
        // A scene that is missing or already off counts as done, and unlike in ActivateScene
        // nothing is logged.
        if (scene == null || !scene.IsActivated) Complete(requestingEffect);
        else RegisterCallback(new BrainCallback_SceneDeactivate(requestingEffect, AutoUnregisterCallbackAndComplete, scene));
    }
}

/// <summary>Has a scene activated, and waits for it. The activation goes on when nobody waits any more.</summary>
public class BrainCallback_SceneActivate(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, SceneController scene) : BrainCallback(effect, complete)
{
    /// <summary>
    /// Listening comes before the request, so an activation that finishes at once is still heard.
    /// Both steps wait for registration because RegisterCallback refuses a callback that has
    /// already completed.
    /// </summary>
    public override void WasRegistered()
    {
        Listen<Action<SceneController>>(_ => Finish(), h => scene.OnActivationComplete += h, h => scene.OnActivationComplete -= h);
        MultiSceneController.Instance.ActivateScene(scene.SceneName);
    }
}

/// <summary>Has a scene switched off, and waits for it.</summary>
public class BrainCallback_SceneDeactivate(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, SceneController scene) : BrainCallback(effect, complete)
{
    /// <summary>
    /// Keeps the same order as the activation: listen first, then ask.
    /// </summary>
    public override void WasRegistered()
    {
        Listen<Action<SceneController>>(_ => Finish(), h => scene.OnDeactivationComplete += h, h => scene.OnDeactivationComplete -= h);
        MultiSceneController.Instance.DeactivateScene(scene.SceneName);
    }
}

/// <summary>Lets brains end the game.</summary>
public class BrainControlledModule_Application : BrainControlledModule
{
    public void Quit(BrainEffectInstance requestingEffect)
    {
        World.Current.Quit();
        Complete(requestingEffect);
    }
}
