/*
 * Counts completed memory goals, for one area or for the whole game, and shows the name and number
 * on the wrist. Teleports, scene changes, language changes and logged goals all end in
 * RefreshPhysicalDisplay, which works from CurrentArea and the relation found for it.
 * LogGoalCompletion keeps the arriving goal in comingIn, completes it through GoalManager and
 * redraws; a delayed ShowOwnPlace then returns the display to the player's own area. Register
 * makes a watch the manager's ActiveWatch, which the manager asks when it checks how many memories
 * the player has.
 */
using System.Collections;
using System.Globalization;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>An area, and the goal that has all its memories below it, if it has any.</summary>
public class SceneGroupToGoalRelation
{
    /// <summary>
    /// FindRelation compares this exactly, case included, with a scene group name or the name of an
    /// object high in the scene hierarchy.
    /// </summary>
    [Authored] private string sceneGroupID = "";
    [Authored] private GoalData goalWithAllMemories;
    [Authored] private SceneObject[] activeWhenRelevant = [], inactiveWhenRelevant = [];

    /// <summary>What players call it, where that differs.</summary>
    [Authored] private string name = "";

    public string SceneGroupID => sceneGroupID;
    /// <summary>
    /// An empty name falls back to the ID. The result goes through ShowAreaName, so it is
    /// translated only if it matches an entry of englishText.
    /// </summary>
    public string Name => name.Length > 0 ? name : sceneGroupID;
    public GoalData GoalWithAllMemories => goalWithAllMemories;

    /// <summary>
    /// The two lists always get opposite states, so an object in both would end up as the second
    /// loop leaves it.
    /// </summary>
    public void SetState(bool isRelevant)
    {
        foreach (var thing in activeWhenRelevant) thing.SetActive(isRelevant);
        foreach (var thing in inactiveWhenRelevant) thing.SetActive(!isRelevant);
    }
}

/// <summary>The watch that counts memories: those of the area where the player is, or of the whole game.</summary>
public class TidewickWatchController : WristWatch
{
    /// <summary>
    /// Base of three times: the routine in ShowMemory lasts 2 s, the lift of a desktop player's
    /// wrist 4 s, and the arriving goal steers the display for 6 s.
    /// </summary>
    private const float SecondsToShowMemory = 2f;

    /// <summary>
    /// Both the English labels and the keys for translation. Index 0 is the label of the whole-game
    /// count; the position of each entry links it to the arrays in NamesIn.
    /// </summary>
    private static readonly string[] englishText = ["Memories", "Beach", "Forest", "Mountain", "Void", "Galley", "Studio", "Stage", "Playground", "My room", "Boatyard", "Lookout"];

    // Set in the template.
    [Authored] private SceneObject holoPivot;
    [Authored] private Text memorySceneLabel, memoryFractionLabel;
    [Authored] private GoalData allMemoriesInGame;

    /// <summary>Places between the areas.</summary>
    [Authored] private string[] sceneGroupsToUseAllMemoriesCount = [];
    /// <summary>
    /// The first entry with a matching ID wins, so a second one with the same ID would never be
    /// found.
    /// </summary>
    [Authored] private SceneGroupToGoalRelation[] allMemoriesInEachSceneGroup = [];
    [Authored] private ParticleSystem watchMemoryParticles;

    private Font defaultFont;
    private Material defaultFontMaterial;
    private Routine logging;
    /// <summary>
    /// Set while a logged memory steers the display, and cleared by ShowOwnPlace or when the watch
    /// is disabled.
    /// </summary>
    private GoalData comingIn;

    /// <summary>A memory has arrived. Its goal is not complete yet.</summary>
    public event Action<GoalData> OnWatchReceivedPointsForGoal = delegate { };

    /// <summary>
    /// A running logging routine keeps the watch open whatever the base class decides, which is why
    /// FinishLogging must set the field to null and not only stop the routine.
    /// </summary>
    protected override bool MustBeOpen => base.MustBeOpen || logging is not null;

    public static bool IsWorn(WorldItem item) => item != null && item.GetPropertyItem<TidewickWatchController>() is { IsAttachedToParent: true };

    // ---- counts: of complete goals ----

    public int GetGlobalMemoriesComplete() => Count(allMemoriesInGame);
    /// <summary>
    /// An unknown area, or one without a goal, counts as 0.
    /// </summary>
    public int GetMemoriesCompleteInSceneGroup(string sceneGroup) => FindRelation(sceneGroup)?.GoalWithAllMemories is { } all ? Count(all) : 0;
    public int GetMemoriesCompleteInCurrentSceneGroup() => GetMemoriesCompleteInSceneGroup(CurrentArea);

    private static int Count(GoalData goal) => GoalManager.Instance.GetNumCompletedSubgoals(goal, recursive: true, onlyMemories: true);

    /// <summary>The place in the scene where the player stands, if its memories are counted by themselves; else the whole group of scenes.</summary>
    private string CurrentArea
    {
        get
        {
            // Climbs until the parent is a root object: from Root/Beach/Pier/Zone it goes from
            // Zone to Pier to Beach and stops there. A zone that is itself a root stays as it is.
            // The name found counts only if a relation has it; otherwise the scene group's name is
            // used, or null if there is no group.
            var zone = TeleportManager.Instance?.CurrentZone;
            var place = zone ? zone.Transform : null;
            while (place?.Parent?.Parent != null) place = place.Parent;
            return place != null && FindRelation(place.Name) != null ? place.Name : MultiSceneController.Instance.CurrentSceneGroup?.Name;
        }
    }

    private SceneGroupToGoalRelation FindRelation(string sceneGroup) => Array.Find(allMemoriesInEachSceneGroup, r => r.SceneGroupID == sceneGroup);

    // ---- life ----

    protected override bool Register()
    {
        var manager = TidewickWatchManager.Instance;
        // Only one watch can be the active one; a second is refused and leaves the first in place.
        if (manager.ActiveWatch) return false;

        manager._SetActiveWatch(this);
        return true;
    }

    protected override void Unregister()
    {
        // A watch that was refused in Register must not clear the entry of the one that is active,
        // hence the comparison. The manager may already be gone at shutdown.
        if (TidewickWatchManager.Instance.Alive is { } manager && ReferenceEquals(manager.ActiveWatch, this)) manager._SetActiveWatch(null);
    }

    protected override void FlexibleAwake()
    {
        (defaultFont, defaultFontMaterial) = (memorySceneLabel.Font, memorySceneLabel.SharedMaterial);
        // The defaults are read above, before any display change, because ShowAreaName later
        // replaces the font for some languages and needs these to go back.
        SetParticlesActive(false);
        base.FlexibleAwake();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        MultiSceneController.Instance.OnSceneGroupTransitionEnded += ArrivedElsewhere;
        TeleportManager.Instance.OnTeleport += WentElsewhere;
        CaptionManager.Instance?.OnCaptionLanguageChanged += LanguageChanged;
        RefreshPhysicalDisplay();
    }

    protected override void OnDisabled()
    {
        MultiSceneController.Instance?.OnSceneGroupTransitionEnded -= ArrivedElsewhere;
        TeleportManager.Instance?.OnTeleport -= WentElsewhere;
        CaptionManager.Instance?.OnCaptionLanguageChanged -= LanguageChanged;
        FinishLogging();
        // The delayed call would otherwise reach a disabled watch. As it is also what clears
        // comingIn, that has to happen here by hand, or the next OnEnabled would still draw for
        // the old memory.
        TimeManager.CancelInvoke(ShowOwnPlace);
        comingIn = null;
        base.OnDisabled();
    }

    private void ArrivedElsewhere(SceneGroupDefinition from, SceneGroupDefinition to) => ShowOwnPlace();
    private void WentElsewhere(TeleportZone to, TeleportZone from) => ShowOwnPlace();
    private void LanguageChanged(CaptionLibraryData language) => RefreshPhysicalDisplay();

    // ---- display ----

    protected override void ShowHologram(bool shown) => holoPivot.SetActive(shown);

    private void RefreshPhysicalDisplay()
    {
        string here = CurrentArea;
        var area = FindRelation(here);
        var memories = area?.GoalWithAllMemories;
        // The total is shown without a known place, in the listed places between areas, and while
        // a memory arrives that isn't among the direct subgoals of this area's goal. A Forest
        // memory logged at the Beach thus shows the total, a Beach memory the Beach count.
        bool countsAll = here is null || sceneGroupsToUseAllMemoriesCount.Contains(here)
            || (comingIn != null && memories?.Subgoals.Contains(comingIn) != true); // another place gets it
        // All relations first, then the player's own: the later call wins, so the current area
        // stays relevant even when the total isn't shown.
        foreach (var relation in allMemoriesInEachSceneGroup) relation.SetState(countsAll);
        area?.SetState(true);
        ShowAreaName(countsAll ? englishText[0] : area?.Name ?? here);
        // An area without a goal keeps its name but shows no number, rather than 0.
        memoryFractionLabel.Value = countsAll ? Number(GetGlobalMemoriesComplete()) : memories is null ? "" : Number(Count(memories));
    }

    private static string Number(int count) => count.ToString(CultureInfo.InvariantCulture);

    private void ShowAreaName(string name)
    {
        (memorySceneLabel.Font, memorySceneLabel.SharedMaterial) = (defaultFont, defaultFontMaterial);
        // Case and outer spaces are ignored: " beach " gives 1, which is "Plage" in fr-FR. A name
        // that isn't listed gives -1 and is shown unchanged in the default font.
        int place = Array.FindIndex(englishText, t => t.Equals(name.Trim(), StringComparison.OrdinalIgnoreCase));
        if (place >= 0 && CaptionManager.Instance.Alive is { } captions)
        {
            name = NamesIn(captions.CurrentCultureCode)[place];
            if (captions.CurrentCultureCode is "ja-JP" or "ko-KR" or "zh-CN")
            {
                memorySceneLabel.Font = captions.CurrentFontAsset;
                if (captions.CurrentFontStandardMaterial is { } own) memorySceneLabel.SharedMaterial = own; // else it keeps its place before the card
            }
        }
        memorySceneLabel.Value = name;
    }

    /// <summary>
    /// Each array needs the length and order of englishText, since it is read with an index found
    /// there: 4 is "Void" and, in de-DE, "Leere". A new area needs an entry in all of them. Other
    /// cultures get English.
    /// </summary>
    private static string[] NamesIn(string culture) => culture switch
    {
        "fr-FR" => ["Souvenirs", "Plage", "Forêt", "Montagne", "Néant", "Cuisine", "Atelier", "Scène", "Aire de jeux", "Ma chambre", "Chantier naval", "Belvédère"],
        "de-DE" => ["Erinnerungen", "Strand", "Wald", "Berg", "Leere", "Kombüse", "Atelier", "Bühne", "Spielplatz", "Mein Zimmer", "Bootswerft", "Ausguck"],
        "ja-JP" => ["メモリー", "ビーチ", "森", "山", "虚無", "ギャレー", "スタジオ", "舞台", "遊び場", "わたしの部屋", "ボートヤード", "展望台"],
        "ko-KR" => ["메모리", "해변", "숲", "산", "공허", "갤리", "스튜디오", "무대", "놀이터", "내 방", "보트야드", "전망대"],
        "zh-CN" => ["回忆", "海滩", "森林", "山", "虚空", "厨房", "画室", "舞台", "游乐场", "我的房间", "船坞", "瞭望台"],
        "es-MX" => ["Recuerdos", "Playa", "Bosque", "Montaña", "Vacío", "Cocina", "Taller", "Escenario", "Parque", "Mi cuarto", "Astillero", "Mirador"],
        _ => englishText,
    };

    // ---- a memory comes in ----

    /// <summary>Streams while the memory is on its way.</summary>
    public void SetParticlesActive(bool b)
    {
        watchMemoryParticles.IsEmissionOn = b;
        // Only switching on lifts the wrist; switching off leaves a lift that is under way to run
        // out.
        if (b) LiftIntoView(SecondsToShowMemory * 2f);
    }

    /// <summary>Who plays without a headset would hardly see their wrist.</summary>
    public void LiftIntoView(float seconds)
    {
        if (Rig.TryGet(out DesktopPlayer player)) player.ShowWrist(seconds);
    }

    /// <summary>Shows the player what they have done, and completes it.</summary>
    public void LogGoalCompletion(GoalData goalData)
    {
        if (goalData == null) return;

        if (goalData.GivesMemory)
        {
            // Ends the routine of an earlier memory, which would otherwise clear the field of the
            // new one too soon.
            FinishLogging();
            if (IsActive) logging = Start(ShowMemory(goalData));
            comingIn = goalData;
            // Restarts the wait. With memories at 0 s and 4 s, the display returns at 10 s, not at
            // 6 s in the middle of the second.
            TimeManager.CancelInvoke(ShowOwnPlace);
            TimeManager.Invoke(ShowOwnPlace, SecondsToShowMemory * 3f);
            RefreshOpen();
            AnalyticsManager.CustomEvent("Memory_Gained", ["Memory_Name", "Total_Memories_Obtained", "Play_Time_So_Far"],
                [goalData.FriendlyName, Number(GetGlobalMemoriesComplete()), PlayTimeTrackingManager.Instance.TotalTimePlayed.ToString(CultureInfo.InvariantCulture)]);
        }
        else Log.Error($"A GoalData was logged with the watch but it is not supposed to grant a memory ({goalData.Name})", goalData);

        // Reached by goals without a memory too, after the error is logged. Completion comes
        // before the redraw so that the number includes the new memory.
        if (!GoalManager.Instance.IsGoalCompleted(goalData)) GoalManager.Instance.CompleteGoal(goalData);
        RefreshPhysicalDisplay();
    }

    private IEnumerator ShowMemory(GoalData goal)
    {
        OnWatchReceivedPointsForGoal(goal);
        yield return Wait.Seconds(SecondsToShowMemory);
        FinishLogging();
    }

    private void FinishLogging()
    {
        Stop(logging);
        logging = null;
    }

    private void ShowOwnPlace()
    {
        comingIn = null;
        RefreshPhysicalDisplay();
    }
}

/// <summary>Notices watches.</summary>
public class TidewickWatchCollectionZone : GenericPropertyItemCollectionZone<TidewickWatchController>;
