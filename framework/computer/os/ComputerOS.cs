using System.Collections;
using QuillfenVR.Saving;
using QuillfenVR.UI;

namespace QuillfenVR.Computer;

/// <summary>Runs a computer: starts it up, keeps its devices and programs, and brings keys and pointer to the programs.</summary>
/// <remarks>It is on while its object is active. The main unit switches that, and finds it by its identity.</remarks>
[Needs(typeof(UniqueObject))]
public partial class ComputerOS : Component
{
    /// <summary>Keeps running when the main unit is switched off.</summary>
    [Authored] private bool isGlobal;

    /// <summary>Runs from the start, without a main unit.</summary>
    [Authored] private bool isPrebooted;
    [Authored] private bool onlyShowBootScreenOnce;
    [Authored] private ComputerBootScreen bootScreen;

    /// <summary>Points at the primary view.</summary>
    [Authored] private UIStandardInput uiInput;
    [Authored] private ComputerCursorController cursorController;

    /// <summary>Where installed programs hang, and what they show while it is covered.</summary>
    [Authored] private Transform programsRoot;
    [Authored] private SceneObject titleBarPrefab;

    /// <summary>Runs after each start.</summary>
    [Authored] private SceneObject homeProgramPrefab;
    [Authored] private SceneObject[] additionalProgramPrefabs = [];

    private Routine bootCoroutine;
    private bool bootScreenAlreadyShown;
    private OpenProgram[] programsToOpen = [];

    /// <summary>A program as a saved game keeps it.</summary>
    [SaveAndLoadSupportedClass]
    public class OpenProgram
    {
        [SaveAndLoad] public string FileName;
        [SaveAndLoad] public string[] Arguments;
        [SaveAndLoad] public string[] Page;
    }

    public event Action<ComputerOS> OnShutdown;

    public bool IsGlobal => isGlobal;
    public UIStandardInput UIInput => uiInput;
    public ComputerCursorController CursorController => cursorController;

    /// <summary>Its first picture is still to come.</summary>
    public bool IsStarting => bootCoroutine is not null;

    /// <summary>Switched on, in a place where nobody is: it goes on as soon as somebody comes back.</summary>
    public bool IsAsleep => SceneObject.ActiveSelf && !SceneObject.ActiveInHierarchy;

    /// <summary>The home program is always there.</summary>
    public OpenProgram[] OpenPrograms
    {
        get => programsToOpen.Length > 0 ? programsToOpen
            : [.. runningPrograms.Where(p => p != homeProgram).Select(static p => new OpenProgram { FileName = p.FileName, Arguments = p.Arguments, Page = p.Page })];
        set => programsToOpen = value ?? [];
    }

    public void Shutdown() => SceneObject.SetActive(false);

    protected override void OnCreated()
    {
        foreach (var device in AllBelow<ComputerDevice>(includeInactive: true)) InstallDevice(device);
        if (bootScreen != null) bootScreen.SceneObject.SetActive(false);
        if (cursorController != null) cursorController.SceneObject.SetActive(false);
        if (programsRoot == null) programsRoot = Transform;
        if (homeProgramPrefab != null) InstallProgram(homeProgramPrefab);
        foreach (var template in additionalProgramPrefabs) InstallProgram(template);
        if (!isPrebooted) SceneObject.SetActive(false);
    }

    protected override void OnEnabled()
    {
        if (runningPrograms.Count == 0) bootCoroutine = Start(Boot());
        if (uiInput == null) return;

        uiInput.OnPointerEnteredInteractiveElement += PointerEntered;
        uiInput.OnPointerExitedInteractiveElement += PointerLeft;
    }

    protected override void OnDisabled()
    {
        if (uiInput != null)
        {
            uiInput.OnPointerEnteredInteractiveElement -= PointerEntered;
            uiInput.OnPointerExitedInteractiveElement -= PointerLeft;
        }
        Stop(bootCoroutine);
        bootCoroutine = null;
        if (IsAsleep) return;

        programsToOpen = [];
        for (int i = runningPrograms.Count - 1; i >= 0; i--) StopProgram(runningPrograms[i]);
        OnShutdown?.Invoke(this);
    }

    private IEnumerator Boot()
    {
        // The main unit hands over the displays and speakers meanwhile.
        yield return null;
        yield return null;
        if (bootScreen != null && programsToOpen.Length == 0 && !(onlyShowBootScreenOnce && bootScreenAlreadyShown))
        {
            bootScreenAlreadyShown = true;
            yield return ShowBootScreen();
        }
        bootCoroutine = null;
        if (homeProgram != null) RunProgram(homeProgram, []);
        foreach (var open in programsToOpen)
        {
            if (GetProgram(open.FileName) is not { } program) continue;

            RunProgram(program, open.Arguments);
            if (open.Page.Length > 0) program.Page = open.Page;
        }
        programsToOpen = [];
    }

    private IEnumerator ShowBootScreen()
    {
        try
        {
            bootScreen._SetOS(this);
            bootScreen.SceneObject.SetActive(true);
            bootScreen.Play();
            while (bootScreen.IsPlaying) yield return null;
        }
        finally
        {
            if (bootScreen) bootScreen.SceneObject.SetActive(false);
        }
    }
}
