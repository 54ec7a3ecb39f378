/*
 * Installs programs as inactive copies under their file names, and runs and stops them. RunProgram
 * hides the running programs view by view, shows the new one and appends it to runningPrograms;
 * StopProgram goes down that list to find what to show again. The order of the list thus decides
 * what comes back, and the input handlers walk it too. A stopped program is only deactivated, so
 * it stays installed and can be run again.
 */
using QuillfenVR.UI;

namespace QuillfenVR.Computer;

/// <summary>The programs. Each view shows the one that was started last of those that draw there.</summary>
public partial class ComputerOS
{
    private readonly Dictionary<string, ComputerProgram> programsByFileName = [];

    /// <summary>The oldest first.</summary>
    private readonly List<ComputerProgram> runningPrograms = [];
    private ComputerProgram homeProgram;

    public bool HasProgram(string fileName) => programsByFileName.ContainsKey(fileName);
    public ComputerProgram GetProgram(string fileName) => programsByFileName.GetValueOrDefault(fileName);
    public bool IsProgramRunning(string fileName) => GetProgram(fileName) is { } program && runningPrograms.Contains(program);
    /// <summary>
    /// A copy, so a caller can start or stop programs while going through it.
    /// </summary>
    public ComputerProgram[] GetRunningPrograms() => [.. runningPrograms];

    /// <summary>Keeps a sleeping copy, which wakes when it first runs.</summary>
    public void InstallProgram(SceneObject template)
    {
        var original = SpawnUtils.GetComponentOnBaseTemplate<ComputerProgram>(template);
        if (original == null || HasProgram(original.FileName)) return;

        var program = SpawnUtils.SpawnFromTemplate<ComputerProgram>(original, parent: programsRoot, spawnDeactivated: true);
        program.Transform.SetToDefaultPosRotScale();
        program._SetOS(this);
        programsByFileName[program.FileName] = program;
        if (template == homeProgramPrefab) homeProgram = program;
    }

    public void UninstallProgram(string fileName)
    {
        if (GetProgram(fileName) is not { } program) return;

        StopProgram(program);
        program._SetOS(null);
        programsByFileName.Remove(fileName);
    }

    public void RunProgram(string fileName, params string[] arguments)
    {
        if (GetProgram(fileName) is { } program) RunProgram(program, arguments);
    }

    public void RunProgram(ComputerProgram program, params string[] arguments)
    {
        // A program runs once at a time; new arguments for one that is running are dropped.
        if (runningPrograms.Contains(program)) return;

        if (cursorController != null)
        {
            SetCursorVisible(program.CursorVisibleByDefault);
            cursorController.SetType(ComputerCursorType.Default);
        }
        if (titleBarPrefab != null && program._NeedsTitleBar && program.TitleBar == null)
            program._SetTitleBar(SpawnUtils.SpawnFromTemplate<ComputerProgramTitleBar>(titleBarPrefab, titleBarPrefab.Transform.LocalPosition));
        // Set before activation, so they are there when the program wakes.
        program._SetArguments(arguments);
        program.SceneObject.SetActive(true);
        for (int view = 0; view < CountViews(program); view++)
        {
            if (program.UIContainers[view] == null) continue;

            // The new program is not in the list yet, so it is not hidden with the others.
            foreach (var covered in runningPrograms) Hide(covered, view);
            Show(program, view);
        }
        runningPrograms.Add(program);
        // Comes before OnOpened, as does the entry in the list, so that a program can quit while
        // it is opening.
        program.OnQuit += StopProgram;
        program.OnOpened();
    }

    public void StopProgram(string fileName) => StopProgram(GetProgram(fileName));

    public void StopProgram(ComputerProgram program)
    {
        // -1 covers null, which an unknown file name gives, and a program that is not running.
        int place = program == null ? -1 : runningPrograms.LastIndexOf(program);
        if (place < 0) return;

        program.OnQuit -= StopProgram;
        for (int view = 0; view < CountViews(program); view++)
        {
            if (program.UIContainers[view] == null) continue;

            Hide(program, view);
            // Show fails for a program without a screen in this view, and the search goes on. With
            // A on two views and B on the first alone, stopping C, which covered both, brings back
            // B in view 0 and A in view 1.
            for (int below = place - 1; below >= 0; below--)
                if (Show(runningPrograms[below], view)) break;
        }
        runningPrograms.RemoveAt(place);
        program.SceneObject.SetActive(false);
    }

    /// <summary>
    /// Without a graphics device this is 0 and the program runs unseen; three containers on two
    /// views give 2.
    /// </summary>
    private int CountViews(ComputerProgram program) => graphicsDevice == null ? 0 : Math.Min(program.UIContainers.Length, graphicsDevice.ViewContextCount);

    private bool Show(ComputerProgram program, int view)
    {
        if (ScreenOf(program, view) is not { } screen) return false;

        graphicsDevice.GetViewContext(view).Container.AddChildElement(screen);
        return true;
    }

    private void Hide(ComputerProgram program, int view)
    {
        if (ScreenOf(program, view) is { } screen) graphicsDevice.GetViewContext(view).Container.RemoveChildElement(screen, programsRoot);
    }

    private static UIContainer ScreenOf(ComputerProgram program, int view) =>
        view < program.UIContainers.Length ? program.UIContainers[view].Alive : null;
}
