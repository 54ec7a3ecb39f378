using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Where the game begins.</summary>
public static class Resort
{
    private const float Frame = 1f / 90f;
    private const int MostFrames = 1000;

    /// <summary>The player has arrived, and sees where.</summary>
    public static bool IsOpen => MultiSceneController.Instance is { CurrentSceneGroup: not null, IsChangingScene: false }
        && QuillfenVRStorage.Instance.MasterHMDAndInputController.ScreenFader.CurrentAlpha == 0f;

    /// <summary>Starts the game in its loading scene, and runs it until the player stands in the first place: nobody need watch that.</summary>
    /// <param name="sceneGroup">Where to begin instead of the usual place.</param>
    public static void Open(string sceneGroup = null)
    {
        LayerSettings.Apply(Physics.Layers);
        RuntimeOverridesManager.Overrides = new RuntimeOverrides { LoadSceneGroup = sceneGroup };
        if (World.Current.Scenes.Load(Scenes.LOADING) is not { } loading) return;

        World.Current.Scenes.Active = loading;
        if (Drawing.Current is { } drawing) drawing.IsResting = true;
        for (int i = 0; i < MostFrames && !IsOpen; i++) World.Current.Step(Frame);
        if (Drawing.Current is { } rested) rested.IsResting = false;
        if (!IsOpen) Log.Error("The game doesn't find its way out of the loading scene");
    }
}
