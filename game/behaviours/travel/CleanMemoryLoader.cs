using System.Collections;
using QuillfenVR.SceneManagement;

/// <summary>From the empty scene, in which nothing of the last game is left, back into the game.</summary>
public class CleanMemoryLoader : Component
{
    private const float SecondsToArrive = 0.5f;

    [Authored] private string sceneGroupToLoad;

    protected override void OnStarted() => Start(Load());

    private IEnumerator Load()
    {
        Log.Info("Blank Scene start");
        yield return null;

        Log.Info("Blank Scene Frame 1: clearing all goal states");
        while (MultiSceneController.Instance.HasChangedSceneGroupRecently(SecondsToArrive)) yield return null;
        yield return MultiSceneController.Instance.DoSceneGroupTransition(sceneGroupToLoad);
    }
}
