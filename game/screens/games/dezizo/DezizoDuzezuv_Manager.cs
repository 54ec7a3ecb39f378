/*
 * Runs the menu of the castle game: it lays out a row of level slots, lets the stick slide along
 * them and starts the chosen level. OnEnabled shows the menu, builds the slots, writes the texts
 * and then starts Menu_Async, which polls the stick once a frame until a level is chosen and hands
 * that level to Game_Async. The selected index ties slots, prefabs and best times together, so the
 * three must stay equally long and in the same order. At least one level is needed, because the
 * texts read the selected entry straight away.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A falling-block game against sandcastles: whoever fills their rows washes them away. The best time for each castle is kept.</summary>
public partial class DezizoDuzezuv_Manager : PropertyItem
{
    private const string LevelPrefix = "DezizoDuzezuv_Level_";
    private const float MenuCameraSize = 8f;

    [Authored] private DezizoDuzezuv_Grid grid;
    [Authored] private VirodidevContentController contentController;
    [Authored] private Camera _camera;
    [Authored] private SceneObject menuUIRoot, gameUIRoot;

    // The menu: a row of castles.
    [Authored] private Text menuBestTimeText, levelNameText;
    [Authored] private Transform levelSlotsRoot;
    [Authored] private SceneObject levelSlotPrefab;
    [Authored] private float levelSlotOffset = 25f, tweenSelectionTime = 0.2f, nonSelectedLevelScale = 0.8f;
    [Authored] private DezizoDuzezuv_Level[] levelPrefabs = [];

    [Authored] private ClipPlayer transitionAnimation;
    [Authored] private AnimationClip transitionInClip, transitionOutClip;
    [Authored] private SoundClip musicClip, changeSelectionClip, chooseLevelClip;

    /// <summary>How far the stick has to be pushed to count.</summary>
    [Authored] private float minDirectionForInput = 0.65f, minDirectionForDownInput = 0.8f;

    private readonly List<Transform> levelSlots = [];
    /// <summary>
    /// Index into levelPrefabs, levelSlots and bestTimes alike. It isn't reset in OnEnabled, so the
    /// menu reopens on the castle that was selected last.
    /// </summary>
    private int currentLevelSelection;
    private Routine tweenSelectionRoutine;

    /// <summary>Seconds for each level; 0 for one that nobody has completed.</summary>
    [SaveAndLoad] private float[] bestTimes = [];

    public DezizoDuzezuv_Grid Grid => grid;

    private float BestTime => bestTimes[currentLevelSelection];

    /// <summary>
    /// BestTime indexes the array without a check, so it needs one entry per level before the menu
    /// reads it. Resizing keeps times at their index and gives new levels 0; reordering
    /// levelPrefabs would therefore hand a time to another castle.
    /// </summary>
    protected override void FlexibleAwake() => FitBestTimes();

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // Loading can bring in an array of another length, so it is fitted again before the text
        // reads from it.
        FitBestTimes();
        RefreshMenuText();
    }

    /// <summary>A saved game may come from a day with more levels, or fewer.</summary>
    private void FitBestTimes() => Array.Resize(ref bestTimes, levelPrefabs.Length);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        contentController.PlayAudio(musicClip, loop: true, 0);
        ShowMenu();
        LayOutLevels();
        RefreshMenuText();
        // Jumps to the last frame of the clip that leads out of black, so that a transition broken
        // off earlier doesn't leave the menu dark.
        transitionAnimation.SetToNormalizedTimeAndSample(transitionInClip, 1f);
        Start(Menu_Async());
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        LeaveLevel();
    }

    private void ShowMenu()
    {
        gameUIRoot.SetActive(false);
        menuUIRoot.SetActive(true);
        // The parent comes first, since the position below is meant relative to the menu.
        _camera.Transform.SetParent(menuUIRoot.Transform);
        _camera.Transform.LocalPosition = new Vector3(0f, 0f, -10f);
        _camera.OrthographicSize = MenuCameraSize;
    }

    private void LayOutLevels()
    {
        // Runs at each opening, so the slots of the last one have to go before new ones are added.
        foreach (var slot in levelSlots) Destroy(slot.SceneObject);
        levelSlots.Clear();
        for (int i = 0; i < levelPrefabs.Length; i++)
        {
            var slot = SpawnUtils.SpawnFromTemplate(levelSlotPrefab, parent: levelSlotsRoot).Transform;
            slot.LocalPosition = new Vector3(i * levelSlotOffset, 0f, 0f);
            slot.LocalScale = Vector3.One * (i == currentLevelSelection ? 1f : nonSelectedLevelScale);
            var iconRoot = slot.Find("LevelIconRoot");
            SpawnUtils.SpawnFromTemplate(levelPrefabs[i].IconPrefab, iconRoot.Position, iconRoot.Rotation, iconRoot).Transform.LocalScale = Vector3.One;
            levelSlots.Add(slot);
        }
    }

    private IEnumerator Menu_Async()
    {
        while (true)
        {
            yield return null;
            var stick = ConsoleGame.Stick;
            bool isSliding = tweenSelectionRoutine is { IsRunning: true }, isAside = MathF.Abs(stick.x) > minDirectionForInput;
            // Pushing up chooses. At rest a sideways push wins, so a stick at (0.7, 0.7) moves the
            // selection; during a slide sideways pushes are ignored, and the same stick chooses.
            if (stick.y > minDirectionForInput && (isSliding || !isAside)) break;
            if (isSliding || !isAside) continue;

            // Stops at both ends instead of going round: with three levels, a push right on index
            // 2 gives 3, clamped back to 2, and the unchanged selection is skipped without sound
            // or slide.
            int selection = Math.Clamp(currentLevelSelection + (stick.x >= 0f ? 1 : -1), 0, levelSlots.Count - 1);
            if (selection == currentLevelSelection) continue;

            currentLevelSelection = selection;
            ConsoleGame.Buzz();
            contentController.PlayAudio(changeSelectionClip, loop: false, 2);
            tweenSelectionRoutine = Start(TweenSelection_Async());
        }
        // A level can be chosen in the middle of a slide; the index was already changed when the
        // slide began, so the new castle is the one that starts.
        Stop(tweenSelectionRoutine);
        ConsoleGame.Buzz(0.5f);
        contentController.PlayAudio(chooseLevelClip, loop: false, 1);
        gameRoutine = Start(Game_Async(levelPrefabs[currentLevelSelection])).WaitForGuest();
    }

    private IEnumerator TweenSelection_Async()
    {
        try
        {
            yield return ConsoleGame.SlideRow(levelSlotsRoot, levelSlots, currentLevelSelection, levelSlotOffset, 1f, nonSelectedLevelScale, tweenSelectionTime);
        }
        finally
        {
            // The name and time change when the slide is over, not when it begins. Being in the
            // finally block, this also happens if the slide ends by an error.
            RefreshMenuText();
        }
    }

    private void RefreshMenuText()
    {
        levelNameText.Value = StringUtils.SplitIntoWordsByCase(levelPrefabs[currentLevelSelection].Name.Replace(LevelPrefix, "")).ToUpperInvariant();
        // Zero marks a level not yet completed and shows as N/A; a time of 83.456 shows as 83.5.
        menuBestTimeText.Value = "BEST TIME:\n<size=8>" + (BestTime <= 0f ? "N/A" : $"{BestTime:0.0}");
    }

    private IEnumerator Transition_Async(bool toBlack) => transitionAnimation.PlayThrough(toBlack ? transitionOutClip : transitionInClip);
}
