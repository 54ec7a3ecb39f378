using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

/// <summary>Where the game begins.</summary>
public static class Resort
{
    private const float Frame = 1f / 90f;
    private const int MostFrames = 1000;

    /// <summary>The player has arrived, and sees where.</summary>
    public static bool IsOpen => MultiSceneController.Instance is { CurrentSceneGroup: not null, IsChangingScene: false }
        && QuillfenVRStorage.Instance.MasterHMDAndInputController.ScreenFader.CurrentAlpha == 0f;

    /// <summary>The hosts babble, so a new player has their words shown: in the system's language, if the game has it.</summary>
    private static void ChooseCaptionLanguage()
    {
        if (Settings.Has(CaptionManager.PLAYER_PREFS_CAPTION_LANGUAGE_KEY)) return;

        string language = CaptionManager.SystemLanguageToCultureCode(Culture.SystemLanguage);
        bool isKnown = Assets.Load<CaptionLibraryData>($"{nameof(CaptionLibraryData)}-{language}") != null;
        Settings.Set(CaptionManager.PLAYER_PREFS_CAPTION_LANGUAGE_KEY, isKnown ? language : "en-US");
    }

    /// <summary>Starts the game in its loading scene, and runs it until the player stands in the first place: nobody need watch that.</summary>
    /// <param name="sceneGroup">Where to begin instead of the usual place.</param>
    public static void Open(string sceneGroup = null)
    {
        LayerSettings.Apply(Physics.Layers);
        ChooseCaptionLanguage();
        RuntimeOverridesManager.Overrides = new RuntimeOverrides { LoadSceneGroup = sceneGroup };
        if (World.Current.Scenes.Load(Scenes.LOADING) is not { } loading) return;

        World.Current.Scenes.Active = loading;
        if (Drawing.Current is { } drawing) drawing.IsResting = true;
        for (int i = 0; i < MostFrames && !IsOpen; i++) World.Current.Step(Frame);
        if (Drawing.Current is { } rested) rested.IsResting = false;
        if (!IsOpen) Log.Error("The game doesn't find its way out of the loading scene");
    }
}
