using System.Collections;
using QuillfenVR;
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

/// <summary>A button that sets a place back to how it was.</summary>
public class ResetSceneButton : Component
{
    [Authored] private PushableButton button;

    protected override void OnEnabled() => button.OnButtonPushed += Button_OnButtonPushed;
    protected override void OnDisabled() => button.OnButtonPushed -= Button_OnButtonPushed;

    private void Button_OnButtonPushed(PushableButton pushed)
    {
        var scene = World.Current.Scenes.Active;
        World.Current.Scenes.Unload(scene);
        World.Current.Scenes.Load(scene.Name);
    }
}
