/*
 * Switches the terminal between holiday and work, and at work lets the owner of the inserted pass
 * choose a task. SetDLCMode sets inDLCMode, then ReflectDLCState brings objects, materials,
 * screens and task selector into line and raises OnChangeDLCMode, either at once or behind a dark
 * screen. The selector is a row of boxes, one for each story task and a last one for endless play,
 * and a box's index is also the slider's snap index. SetStartingTask turns that index into the
 * job's starting flow when the lever is pulled. ListenToMode has to run after the slots are read,
 * because applying a mode looks at them.
 */
using System.Collections;
using System.Globalization;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;

/// <summary>Renderers that look different on holiday and at work.</summary>
public class MaterialSwap
{
    [Authored] public List<Renderer> renderers = [];
    [Authored] public Material mainGameMat, dlcMat;
}

// On holiday or at work; and at work, with which task.
public partial class MuseumTerminalController
{
    private const float SwitchVolume = 0.3f, Swelling = 0.5f;
    private const string EndlessNumber = "<cspace=-0.04><voffset=0.15>oo", EndlessName = "Endless Mode";

    // Set in the template.
    [Authored] private GrabbableHinge dlcSwitch;
    [Authored] private SoundClip dlcSwitchSoundClip;
    [Authored] private MaterialSwap[] materialSwaps = [];
    [Authored] private SceneObject[] turnOnNotInDLCMode = [], turnOnInDLCMode = [];
    /// <summary>
    /// Seconds for the whole change: half goes to fading out and half to fading in.
    /// </summary>
    [Authored] private float dlcSwapTime = 0.5f;

    // A row of tasks that slides along with the slider.
    [Authored] private GrabbableSlider taskSelectionSlider;
    [Authored] private SceneObject[] turnOnWithTaskSlider = [], turnOnNoTaskSlider = [];
    [Authored] private Text taskNameLabel;
    [Authored] private Transform taskSelectionUIBoxContainer;
    [Authored] private TaskSelectionUIBoxController taskSelectionUIBoxPrefab;
    /// <summary>
    /// Used both to lay out the boxes and to slide their container, so that the chosen box ends up
    /// at the container's starting point.
    /// </summary>
    [Authored] private float taskBoxSpacing = 0.08f;

    private readonly List<TaskSelectionUIBoxController> taskSelectionBoxes = [];
    /// <summary>
    /// Changes before the fade begins, so during the fade out it is already ahead of what the room
    /// shows.
    /// </summary>
    private bool inDLCMode;
    /// <summary>
    /// Not null while a fade is under way, which makes LeverPulled ignore the lever.
    /// </summary>
    private Routine dlcSwapRoutine;

    /// <summary>Whenever a mode is applied, also the same one again.</summary>
    public event Action<MuseumTerminalController, bool> OnChangeDLCMode = delegate { };

    public bool IsChangingDLCMode => dlcSwapRoutine is not null;
    /// <summary>
    /// Empty when there is no job manager; the row then has just the endless box.
    /// </summary>
    private static TaskDataReference[] StoryTasks => VEROdiravManager.Instance.Alive is { } job ? job.TaskOrder : [];

    /// <summary>
    /// The handlers are added and the row is built before SetDLCMode, since that call can move the
    /// slider to a snap index and needs the boxes to mark. The row is built once and kept when the
    /// terminal is disabled and enabled again.
    /// </summary>
    private void ListenToMode()
    {
        dlcSwitch.OnHingeActivated += SwitchToWork;
        dlcSwitch.OnHingeDeactivated += SwitchToHoliday;
        taskSelectionSlider.OnAxisValueChanged += SliderMoved;
        taskSelectionSlider.OnSnapIndexSelected += TaskSelected;
        if (taskSelectionBoxes.Count == 0) BuildTaskRow();
        SetDLCMode(false, force: true, instant: true);
    }

    private void StopListeningToMode()
    {
        dlcSwitch.OnHingeActivated -= SwitchToWork;
        dlcSwitch.OnHingeDeactivated -= SwitchToHoliday;
        taskSelectionSlider.OnAxisValueChanged -= SliderMoved;
        taskSelectionSlider.OnSnapIndexSelected -= TaskSelected;
        // Otherwise IsChangingDLCMode could stay true after a fade that was cut short, and hold
        // back the lever.
        dlcSwapRoutine = null;
    }

    private void SwitchToWork(GrabbableHinge lever) => SetDLCMode(true, force: false, instant: false);
    private void SwitchToHoliday(GrabbableHinge lever) => SetDLCMode(false, force: false, instant: false);

    /// <summary>
    /// Does nothing once a slot is being started, or when the mode is already on and force is not
    /// set. With instant, force also keeps the switch sound quiet; without instant it just gets
    /// past that check, because ChangeBehindCurtain passes false on.
    /// </summary>
    public void SetDLCMode(bool isOn, bool force, bool instant)
    {
        if (!CanChangeGameLoadingState || (isOn == inDLCMode && !force)) return;

        inDLCMode = isOn;
        // A second flip during a fade gives up the first one, so that two fades do not both apply
        // the mode.
        Stop(dlcSwapRoutine);
        dlcSwapRoutine = null;
        if (instant) ReflectDLCState(force);
        else dlcSwapRoutine = Start(ChangeBehindCurtain());
    }

    private IEnumerator ChangeBehindCurtain()
    {
        var fader = Rig.ScreenFader;
        var cover = fader.FadeOut(dlcSwapTime / 2f, isSceneLoad: false, FadeContext.Script, FadePriority.OverrideAll);
        try
        {
            yield return cover;
            // Waits for the fade out, so that nobody sees objects and materials jump.
            ReflectDLCState(force: false);
            yield return fader.FadeIn(dlcSwapTime / 2f, isSceneLoad: false, FadeContext.Script, FadePriority.OverrideAll);
            dlcSwapRoutine = null;
        }
        finally
        {
            // In the finally, so that the cover made by FadeOut is given back even if the routine
            // is disposed or throws before its fade in. The fader itself may be gone by then.
            if (fader) fader.Uncover(cover, dlcSwapTime / 2f);
        }
    }

    private void ReflectDLCState(bool force)
    {
        foreach (var thing in turnOnNotInDLCMode) thing.SetActive(!inDLCMode);
        foreach (var thing in turnOnInDLCMode) thing.SetActive(inDLCMode);
        foreach (var swap in materialSwaps)
            foreach (var renderer in swap.renderers) renderer.SharedMaterial = inDLCMode ? swap.dlcMat : swap.mainGameMat;
        if (!force) AudioManager.Instance.Play(dlcSwitchSoundClip, MiscAudioDataManager.Instance.Get2DAudioPreset, Transform.Position, SwitchVolume);
        myWorldItem.Report(inDLCMode ? WorldEvents.ACTIVATED : WorldEvents.DEACTIVATED);
        RefreshScreens();
        RefreshTaskSelector();
        // Raised after the terminal has been refreshed, so listeners find screens and selector
        // already in the new mode.
        OnChangeDLCMode(this, inDLCMode);
        CaptionManager.Instance?.SetGameMode(inDLCMode);
    }

    // ---- with which task ----

    private void BuildTaskRow()
    {
        int count = StoryTasks.Length;
        // One more than the tasks, for endless play. With 4 tasks and limits 0 and 1 the snaps are
        // 0, 0.25, 0.5, 0.75 and 1.
        var snaps = new float[count + 1];
        for (int i = 0; i <= count; i++)
        {
            var box = taskSelectionUIBoxPrefab.Copy(taskSelectionUIBoxContainer);
            box.Transform.LocalPosition = new Vector3(taskBoxSpacing * i, 0f, 0f);
            box.SetText(i < count ? (i + 1).ToString(CultureInfo.InvariantCulture) : EndlessNumber);
            taskSelectionBoxes.Add(box);
            // Without tasks the single snap sits at the lower limit; the check avoids dividing
            // zero by zero.
            snaps[i] = Maths.Lerp(taskSelectionSlider.LowerLimit, taskSelectionSlider.UpperLimit, count == 0 ? 0f : (float)i / count);
        }
        taskSelectionSlider.SetSnapValues(snaps);
    }

    /// <summary>Who has got past the first task may choose; others begin with it.</summary>
    private void RefreshTaskSelector()
    {
        // Null without a pass, and also for a pass whose kind belongs to no slot.
        var summary = InsertedPass is { } pass && SlotOf(pass) is var slot and >= 0 ? slots[slot] : null;
        bool isFreeplay = ProgressionManager.IsFreeplay;
        // A negative task index counts as past the first task, and is shown below as endless play.
        // In freeplay index 0 may choose too.
        bool isOffered = inDLCMode && summary is not null && (isFreeplay || summary.CurrentTaskIndex != 0);
        foreach (var thing in turnOnNoTaskSlider) thing.SetActive(!isOffered);
        foreach (var thing in turnOnWithTaskSlider) thing.SetActive(isOffered);
        if (!isOffered) return;

        var tasks = StoryTasks;
        // Events stay on so that TaskSelected can update the label and SliderMoved the row.
        taskSelectionSlider.SetSnapIndex(summary.CurrentTaskIndex < 0 ? tasks.Length : summary.CurrentTaskIndex, suppressEvents: false);
        // A story box is finished when the save lists its task; the endless box, which has no
        // task, when the save has at least one star.
        for (int i = 0; i < taskSelectionBoxes.Count; i++)
            taskSelectionBoxes[i].SetIsFinished(i < tasks.Length ? summary.CompletedTasks.Contains(tasks[i].ResourcesHandle) : summary.StarCount > 0);
    }

    /// <summary>The box under the slider swells.</summary>
    private void SliderMoved(LimitedIndirectGrabbableController slider)
    {
        if (IsEnteringSimulation) return;

        int last = taskSelectionBoxes.Count - 1;
        // The slider's place counted in boxes. With 5 boxes, a value of 0.625 gives 2.5: the row
        // moves left by 2.5 spacings, boxes 2 and 3 both grow to 1.25, and the others stay at 1.
        float at = Math.Clamp(slider.NormalizedAxisValue, 0f, 1f) * last;
        taskSelectionUIBoxContainer.LocalPosition = MathUtils.SetX(taskSelectionUIBoxContainer.LocalPosition, -taskBoxSpacing * at);
        for (int i = 0; i <= last; i++)
        {
            float size = 1f + (Swelling * Math.Clamp(1f - MathF.Abs(at - i), 0f, 1f));
            taskSelectionBoxes[i].Transform.LocalScale = new Vector3(size, size, 1f);
        }
    }

    /// <summary>
    /// An index past the last task means endless play. Once a slot is being started the label stays
    /// as it was.
    /// </summary>
    private void TaskSelected(GrabbableSlider slider, int index)
    {
        if (!IsEnteringSimulation) taskNameLabel.Value = index < StoryTasks.Length ? StoryTasks[index].Header : EndlessName;
    }

    /// <summary>
    /// LeverPulled calls this in either mode. An inactive slider means index 0, the first task; if
    /// there are no tasks at all, even 0 leads to endless play.
    /// </summary>
    private void SetStartingTask()
    {
        if (VEROdiravManager.Instance.Alive is not { } job) return;

        var tasks = StoryTasks;
        int index = taskSelectionSlider.IsActive ? taskSelectionSlider.CurrentSnapIndex : 0;
        if (index < tasks.Length) job.SetStartingTaskFlow(VEROdiravManager.ProgressionMode.StoryTasks, tasks[index]);
        else job.SetStartingTaskFlow(VEROdiravManager.ProgressionMode.InfiniteTasks, null);
    }
}

/// <summary>A task in the row.</summary>
public class TaskSelectionUIBoxController : Component
{
    [Authored] private SpriteRenderer enableForUnfinishedTask;
    [Authored] private Text taskNumberText;
    [Authored] private Color finishedTextColor = Color.White, unfinishedTextColor = Color.Black;

    public void SetText(string text) => taskNumberText.Value = text;

    /// <summary>
    /// The sprite is there for unfinished tasks alone, so the text changes colour to suit what is
    /// behind it.
    /// </summary>
    public void SetIsFinished(bool isFinished)
    {
        enableForUnfinishedTask.Enabled = !isFinished;
        taskNumberText.Color = isFinished ? finishedTextColor : unfinishedTextColor;
    }
}

/// <summary>Lets brains wait for the terminal's switch.</summary>
public class BrainControlledModule_MuseumTerminal : BrainControlledModule
{
    [Authored] private MuseumTerminalController museumTerminalController;

    /// <summary>
    /// Completes and unregisters through the module once the terminal reports the wanted mode.
    /// </summary>
    public void WaitForDLCModeChange(BrainEffectInstance requestingEffect, bool isOn) =>
        RegisterCallback(new BrainCallback_MuseumTerminal(requestingEffect, AutoUnregisterCallbackAndComplete, museumTerminalController, isOn));
}

/// <summary>Waits until a mode is applied, even if it already was.</summary>
public class BrainCallback_MuseumTerminal : BrainCallback
{
    /// <summary>
    /// Hears the event rather than reading the mode. As SetDLCMode stays silent for a mode that is
    /// already on, a wait for the present mode ends with a forced change, or after switching away
    /// and back.
    /// </summary>
    public BrainCallback_MuseumTerminal(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, MuseumTerminalController terminal, bool isOn)
        : base(effect, complete) =>
        Listen<Action<MuseumTerminalController, bool>>((_, mode) => FinishIf(mode == isOn), h => terminal.OnChangeDLCMode += h, h => terminal.OnChangeDLCMode -= h);
}
