/*
 * Checks how the platform manager derives hardware, performance level and platform from the
 * headset's description, the build asset and boot.config, and how a load task, the time scale and
 * an object that depends on controllers behave. The values under test are static, so each test
 * sets Runtime or writes its content first and reads afterwards. Every case gets its own
 * TestWorld, but boot.config lies in the program's folder and has to be removed separately.
 */
using QuillfenVR;

namespace Tidewick.Tests.Platform;

public sealed class PlatformTests : IDisposable
{
    private const string BootConfig = "boot.config";

    private readonly TestWorld world = new();

    public void Dispose()
    {
        // File.Delete does nothing when the file is absent, so tests that never wrote it can pass
        // here too. A file left behind would spoil the case that needs it to be missing.
        File.Delete(Path.Combine(Folders.Program, BootConfig));
        world.Dispose();
    }

    [Theory] // the headset's system and model; hardware
    [InlineData("lighthouse", "Vive. MV", HardwareType.Vive)]
    [InlineData("lighthouse", "My Vive X", HardwareType.Vive)]
    [InlineData("lighthouse", "Index", HardwareType.Vive)]
    [InlineData("lighthouse", "Great Index", HardwareType.SteamVRCompatible)]
    [InlineData("holographic", "Vive MV", HardwareType.WindowsMR)]
    [InlineData("oculus", "Quest 2", HardwareType.Rift)]
    [InlineData("", "", HardwareType.SteamVRCompatible)]
    public void AHeadsetIsKnownByItsModel(string system, string model, HardwareType hardware)
    {
        // The system alone doesn't decide under lighthouse: "My Vive X" still counts as a Vive,
        // while "Index" does so only without "Great" before it. With holographic, the system wins
        // over a Vive model.
        FenPlatformManager.Runtime = new() { TrackingSystem = system, ModelNumber = model };
        Assert.Equal(hardware, FenPlatformManager.GetRuntimeHardwareType(PlatformType.SteamVR));
    }

    [Theory] // platform of the build, kind of controller; hardware, performance, and whether the player can walk
    [InlineData(PlatformType.Oculus, 0, HardwareType.Quest, PerformanceLevel.VeryLowMobile, true)]
    [InlineData(PlatformType.Pico, 5, HardwareType.PicoNeo3, PerformanceLevel.Standard, true)]
    [InlineData(PlatformType.Pico, 6, HardwareType.Pico4, PerformanceLevel.VeryLowMobile, true)]
    [InlineData(PlatformType.PSVR, 0, HardwareType.PSVR, PerformanceLevel.BelowAverage, true)]
    [InlineData(PlatformType.Daydream, 0, HardwareType.DaydreamView, PerformanceLevel.VeryLowMobile, true)]
    public void ABuildKnowsWhatItRunsOn(PlatformType platform, int controller, HardwareType hardware, PerformanceLevel level, bool isRoomScale)
    {
        // The platform comes from the asset and the kind of controller from Runtime. It tells the
        // two Pico rows apart: 5 gives PicoNeo3 at Standard, 6 gives Pico4 at VeryLowMobile.
        world.WriteContent("FenBuildInfo.asset", $"FenBuildInfo: {{ CurrentPlatform: {platform} }}");
        FenPlatformManager.Runtime = new() { IsMobile = true, ControllerType = controller };
        Assert.Equal((hardware, level, isRoomScale), (FenPlatformManager.CurrentHardware, FenPlatformManager.GetPerformanceLevel(), FenPlatformManager.IsRoomScale));
    }

    [Theory] // what the file beside the program says
    [InlineData("FEN-XR-PLATFORM=1", PlatformType.Oculus, false)]
    [InlineData("fen-xr-platform=1\nother=7\nfen-xr-platform=2", PlatformType.SteamVR, true)]
    [InlineData("fen-xr-platform=-1", PlatformType.SteamVR, false)]
    [InlineData(null, PlatformType.SteamVR, false)]
    public void AFileChoosesForBuildsThatCanDoBoth(string text, PlatformType platform, bool isViveport)
    {
        // PC is the build that leaves the choice to the file. Keys match in either case, and the
        // last of two equal keys wins: 1 followed by 2 gives SteamVR with Viveport, not Oculus.
        world.WriteContent("FenBuildInfo.asset", "FenBuildInfo: { CurrentPlatform: PC }");
        if (text is not null) File.WriteAllText(Path.Combine(Folders.Program, BootConfig), text);
        Assert.Equal((platform, isViveport), (FenPlatformManager.CurrentPlatform, FenPlatformManager.IsViveport));
        // A missing file still yields SteamVR, but reading the platform logs an error, which would
        // otherwise be unexpected.
        if (text is null) world.ExpectError("Failed to load boot.cfg!");
    }

    [Fact]
    public void AFailedTaskDoesntHoldUpTheStart()
    {
        var task = new FailingTask();
        // Init hands over the controller before the task starts. The exception from DoTask must
        // end up as a logged error with the status Finished, since a task that never finished
        // would hold up the start.
        task.Init(world.Make<LoadController>());
        task.StartTask();
        world.Step(2);
        world.ExpectError("could not find a task list"); // this platform has none
        world.ExpectError("no disk");
        Assert.Equal(LoadTask.LoadTaskStatus.Finished, task.Status);
    }

    [Fact]
    public void APauseKeepsThePaceThatTheWindowHasSet()
    {
        // The storage has to be spawned before its Instance is read below.
        SpawnUtils.SpawnFromTemplate(Assets.Load<QuillfenVRStorage>("Core/Storage"));
        Time.StepLength = 1f / 60f;
        var timeScale = QuillfenVRStorage.Instance.TimeScaleLens;
        foreach (float slow in new[] { 0f, 0.5f })
        {
            // Adding and removing the wish must bring the step back to exactly 1/60. A scale of 0
            // is tried as well, because it can't be undone by dividing by it.
            var wish = new LensRequest<float>(this, slow);
            timeScale.AddRequest(wish);
            timeScale.RemoveRequest(wish);
            Assert.Equal(1f / 60f, Time.StepLength);
        }
    }

    [Theory] // what the hands hold, then whether the object ends up active
    [InlineData(ControllerModel.Knuckles, ControllerModel.Quest, false)]
    [InlineData(ControllerModel.Quest, ControllerModel.Knuckles, true)]
    [InlineData(ControllerModel.Knuckles, ControllerModel.Unknown, true)]
    [InlineData(ControllerModel.Quest, ControllerModel.Unknown, false)]
    [InlineData(ControllerModel.Unknown, ControllerModel.Unknown, true)]
    public void TheRightControllerCountsWhereItIsKnown(ControllerModel left, ControllerModel right, bool isActive)
    {
        // The template is loaded while the content folder is still the test's own. After the
        // switch below, "Buttons" would be sought in the game's content.
        world.WriteContent("Buttons.template", "KnucklesConditionalObjectState: { activationStateIfDetected: yes }");
        var template = Assets.Load<SceneObject>("Buttons");
        Folders.Content = null; // the game's own has the hands
        Assets.Reset();
        LayerSettings.Apply(Physics.Layers);
        SpawnUtils.SpawnFromTemplate(Assets.Load<QuillfenVRStorage>("Core/Storage"));
        foreach (var (hand, model) in Rig.Hands.Zip([left, right]))
        {
            hand.DebugModeEnabled = true;
            hand.GetDebugTrackedController().PlayedModel = model;
        }
        // The copy is made after both hands have their models, so its state is decided by them.
        // The left hand counts only if the right is Unknown: Knuckles and Unknown leave it active,
        // Knuckles and Quest don't. With both Unknown it stays active.
        var picture = template.Copy();
        world.Step();
        Assert.Equal(isActive, picture.ActiveSelf);
    }

    /// <summary>
    /// Fails at once inside DoTask; its message is the text by which the test recognises the logged
    /// error.
    /// </summary>
    private sealed class FailingTask : LoadTask
    {
        public override void DoTask() => throw new IOException("no disk");
    }
}
