using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>Where the game begins.</summary>
public static class Resort
{
    private const float Frame = 1f / 90f;
    private const int MostFrames = 1000;

    private static Task<(ShaderVariantInfoList Picture, ShaderVariantInfoList Play)> firstShaders;
    private static Task firstPlaces;

    /// <summary>On the very first start, the places are built once there is a picture for who waits for them.</summary>
    private static TaskCompletionSource screenIsUp;

    /// <summary>The player has arrived, and sees where.</summary>
    public static bool IsOpen => HasArrived && Rig.ScreenFader.CurrentAlpha == 0f;

    private static bool HasArrived => MultiSceneController.Instance is { CurrentSceneGroup: not null, IsChangingScene: false };

    /// <summary>The hosts babble, so a new player has their words shown: in the system's language, if the game has it.</summary>
    private static void ChooseCaptionLanguage()
    {
        if (Settings.Has(CaptionManager.PLAYER_PREFS_CAPTION_LANGUAGE_KEY)) return;

        string language = CaptionManager.SystemLanguageToCultureCode(Culture.SystemLanguage);
        bool isKnown = Assets.Load<CaptionLibraryData>($"{nameof(CaptionLibraryData)}-{language}") != null;
        Settings.Set(CaptionManager.PLAYER_PREFS_CAPTION_LANGUAGE_KEY, isKnown ? language : "en-US");
    }

    /// <summary>Builds what <see cref="Open"/> will wake, on another thread: there is time for that while a window opens.</summary>
    /// <param name="place">As for <see cref="Open"/>.</param>
    /// <param name="isWatched">A player sits before the window.</param>
    public static void Prepare(string place = null, bool isWatched = false)
    {
        screenIsUp = isWatched && QuillfenShaderWarmUp.IsNeeded ? new() : null;
        // Everything waits for this one. What reading comes to next takes its time, too, and can be made ready beside it.
        var listed = Task.Run(static () => Assets.Listed);
        Task.Run(static () => ClassTable.Find(nameof(Component)));
        Task.Run(static () => Shader.Lit);
        Task.Run(static () => World.Current);
        Task.Run(static () => BrainModuleClassLookup.Find(typeof(BrainControlledModule_Core).FullName));
        Machine.GetGoing();
        string first = place is not null && SceneList.Shipped.Contains(place) ? place : Scenes.RESORT;
        Task.Run(PhysicsWorld.Rehearse);
        firstShaders = listed.ContinueWith(
            static _ => (Assets.Load<ShaderVariantInfoList>("Loading/FirstPicture"), Assets.Load<ShaderVariantInfoList>("Loading/FirstPlay")),
            TaskScheduler.Default);
        listed.ContinueWith(_ => SceneList.Announce(Scenes.LOADING, first), TaskScheduler.Default);
        firstPlaces = Task.WhenAll(firstShaders, screenIsUp?.Task ?? Task.CompletedTask).ContinueWith(_ => SceneList.BuildAhead(Scenes.LOADING, first), TaskScheduler.Default);
    }

    /// <summary>The game can't run beside the thread that prepares it. So drawing gets ready meanwhile.</summary>
    private static void FinishPreparing()
    {
        if (screenIsUp is not null)
        {
            Guard.Run(static () => WarmUpScreen.Open(Assets.Load<WarmUpScreen>("Loading/GettingReady")));
            screenIsUp.SetResult();
        }
        if (WorldDrawing.Current is { } drawing && firstShaders.GetAwaiter().GetResult() is ({ } picture, { } play))
        {
            drawing.WarmUp();
            foreach (var variant in picture.VariantInfos) drawing.Prepare(variant.shader, variant.keywords);
            // What is seen only later would make the game stutter then. Who waits before a bar anyway has it made beside the reading of places.
            if (WarmUpScreen.Current is null) PrepareBetweenFrames(drawing, play.VariantInfos);
            else
            {
                foreach (var variant in play.VariantInfos.TakeWhile(static _ => !firstPlaces.IsCompleted))
                {
                    drawing.Prepare(variant.shader, variant.keywords);
                    WarmUpScreen.Current.Advance(0.005f);
                }
            }
        }
        while (WarmUpScreen.Current is { } screen && !firstPlaces.Wait(100)) screen.Advance(0.02f);
        firstPlaces.GetAwaiter().GetResult();
    }

    /// <summary>One after each picture from the second on: the first one shouldn't wait for them, nor share the memory's pace with them.</summary>
    private static void PrepareBetweenFrames(WorldDrawing drawing, IReadOnlyList<ShaderVariantInfo> variants)
    {
        int next = -1;
        drawing.World.OnAfterDrawing += PrepareNext;

        void PrepareNext()
        {
            if (drawing.IsResting || drawing.IsSkipped) return;

            if (next >= 0 && next < variants.Count) drawing.Prepare(variants[next].shader, variants[next].keywords);
            if (++next >= variants.Count || drawing != WorldDrawing.Current) drawing.World.OnAfterDrawing -= PrepareNext;
        }
    }

    /// <summary>Starts the game in its loading scene, and runs it until the player stands in the first place: nobody need watch that.</summary>
    /// <param name="place">Where to begin instead of the usual place: a group of scenes, or a place or zone
    /// in one, such as "Resort/Square" or, in the first group, "Square".</param>
    public static void Open(string place = null)
    {
        if (firstPlaces is not null) Guard.Run(FinishPreparing);
        firstPlaces = null;
        LayerSettings.Apply(Physics.Layers);
        ChooseCaptionLanguage();
        bool isScene = place is null || SceneList.Shipped.Contains(place);
        string[] way = isScene ? [place] : place.Contains('/') ? place.Split('/') : [Scenes.RESORT, place];
        RuntimeOverridesManager.Overrides = new RuntimeOverrides { LoadSceneGroup = way[0] };
        if (World.Current.Scenes.Load(Scenes.LOADING) is not { } loading) return;

        World.Current.Scenes.Active = loading;
        if (WorldDrawing.Current is { } drawing) drawing.IsResting = true;
        for (int i = 0; i < MostFrames && !HasArrived; i++)
        {
            World.Current.Step(Frame);
            WarmUpScreen.Current?.Advance(0.04f);
        }
        WarmUpScreen.Close();
        if (!HasArrived) Log.Error("The game doesn't find its way out of the loading scene");
        else if (!isScene) GoTo(way[1]);
        if (WorldDrawing.Current is { } rested) rested.IsResting = false;
    }

    /// <summary>Puts the player into a zone of the present scene, or the first of a place there.</summary>
    public static void GoTo(string place)
    {
        var root = World.Current.Scenes.Active.Roots[0].Transform;
        var zone = Array.Find(root.Find($"{place}/Zones")?.AllBelow<TeleportZone>() ?? [], static z => z.PointType != TeleportZone.TeleportPointTypes.SceneLink)
            ?? Array.Find(root.AllBelow<TeleportZone>(includeInactive: true), z => z.Name == place);
        if (zone == null)
        {
            Log.Error($"There is no place called {place}");
            return;
        }
        TeleportManager.Instance.Teleport(zone, instant: true);
        for (int i = 0; i < MostFrames && (i < 2 || TeleportManager.Instance.IsTeleporting || !IsOpen); i++) World.Current.Step(Frame);
    }
}
