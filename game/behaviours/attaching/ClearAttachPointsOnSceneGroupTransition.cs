/*
 * Empties a set of attach points whenever a scene group transition ends in one of the named
 * groups. A routine waits for MultiSceneController to exist before it subscribes; disabling ends
 * that wait and undoes the subscription.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Some things don't come along everywhere: in certain places these points arrive empty.</summary>
public class ClearAttachPointsOnSceneGroupTransition : Component
{
    [Authored] private AttachPoint[] points = [];
    [Authored] private string[] sceneGroupsToClearFor = [];

    private bool areEventsAttached;

    protected override void OnEnabled() => Start(Connect());

    /// <summary>The player may be there before the places are.</summary>
    private IEnumerator Connect()
    {
        while (!MultiSceneController.Instance) yield return null;

        areEventsAttached = true;
        MultiSceneController.Instance.OnSceneGroupTransitionEnded += SceneGroups_OnTransitionEnded;
    }

    protected override void OnDisabled()
    {
        // Stops a wait still going on, which could otherwise subscribe after this was disabled.
        StopRoutines();
        // False if the wait never ended, when there is nothing to undo.
        if (areEventsAttached) MultiSceneController.Instance?.OnSceneGroupTransitionEnded -= SceneGroups_OnTransitionEnded;
        areEventsAttached = false;
    }

    private void SceneGroups_OnTransitionEnded(SceneGroupDefinition from, SceneGroupDefinition to)
    {
        if (to == null || !sceneGroupsToClearFor.Contains(to.Name)) return;

        foreach (var point in points) point.DestroyChildren(playEffects: true);
    }
}
