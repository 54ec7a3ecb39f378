/*
 * Plays through the guest room's computer with its screen, keyboard, mouse, drive, printer,
 * speakers, fuse and mail. The constructor opens the scene, teleports to the desk and lets a
 * second pass, and xUnit builds a new instance for each test, so every test has its own world.
 * StartUp switches the computer by its button. After that a test either clicks through the scene,
 * with OnScreen turning a UI element into a point on the picture, or sends events straight to a
 * button with Press. Effects take simulated time, hence the Run and Step calls before checks.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Computer;
using QuillfenVR.Teleportation;
using QuillfenVR.UI;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Computer;

/// <summary>The computer in the guest room, used by somebody with a mouse.</summary>
public sealed class DeskTests : IDisposable
{
    private readonly TestWorld world = new();

    public DeskTests()
    {
        Resort.Open("GuestRoom");
        var zone = Find<TeleportZone>("AtMyDesk");
        TeleportManager.Instance.Teleport(zone, instant: true);
        world.Run(1f);
    }

    public void Dispose() => world.Dispose();

    private static ComputerOS System => Find<ComputerOS>("System");
    private static Vector3 Above(Component thing) => thing.Transform.Position + (Vector3.Up * 0.02f);

    /// <summary>
    /// Gives the world point at which an element of the computer's desktop appears on the display.
    /// The position in the view context is divided by the context's size and shifted by a half,
    /// because the picture's local space has its origin in the middle: an element at a quarter of
    /// the width and the full height lands at (-0.25, 0.5).
    /// </summary>
    private static Vector3 OnScreen(UIElement element)
    {
        var context = System.GraphicsDevice.PrimaryViewContext;
        Vector2 place = (Vector2)context.Transform.ToLocalPoint(element.Transform.Position), size = context.CalculateUnitSize();
        return Find<BasicComputerDisplayController>("Display")
            .GetBelow<Engine.Picture>().Transform.ToWorldPoint(new Vector3((place.x / size.x) - 0.5f, (place.y / size.y) - 0.5f, 0f));
    }

    /// <summary>
    /// Works as a switch: a second call turns the computer off again. The four seconds leave time
    /// for starting, so programs can be used right afterwards.
    /// </summary>
    private void StartUp()
    {
        world.Click(Above(Find<PushableButton>("PowerButton")));
        world.Run(4f);
    }

    /// <summary>
    /// Bypasses mouse and screen by handing the button a press and a release, so it needs no aiming
    /// but doesn't show that the button can be reached. The path starts at the program's own
    /// transform, and the two steps let the program react.
    /// </summary>
    private void Press(ComputerProgram program, string path)
    {
        var button = program.Transform.Find(path).Get<UIButton>();
        button.HandleInteractionEvent(default, new UIInteractionEvent(UIInteractionEventType.PointerDown));
        button.HandleInteractionEvent(default, new UIInteractionEvent(UIInteractionEventType.PointerUp));
        world.Step(2);
    }

    /// <summary>Whoever comes back finds it as it was.</summary>
    [Fact]
    public void TheComputerReportsOnceThatItWasSwitchedOn()
    {
        // The collector and its switch are static, so they are reset in the finally block;
        // otherwise later tests would report into this list.
        var sent = new List<string>();
        (AnalyticsManager.ANALYTICS_ENABLED, AnalyticsManager.Collector) = (true, (name, _) => sent.Add(name));
        try
        {
            StartUp();
            world.GoTo("Resort/AtTheRailing");
            world.Run(2f);
            world.GoTo("GuestRoom/AtMyDesk");
            world.Run(2f);
        }
        finally
        {
            (AnalyticsManager.ANALYTICS_ENABLED, AnalyticsManager.Collector) = (false, null);
        }
        // Other events may be in the list; just this name has to occur exactly once, although the
        // room was left and entered again.
        Assert.Single(sent, AnalyticsEvents.RESORT_LOADED);
    }

    /// <summary>
    /// Looks at the whole hierarchy, so it is also false when the button itself is on but something
    /// above it is hidden.
    /// </summary>
    private static bool CanMend => System.GetProgram("diskdoctor").Transform.Find("Main/Mend").SceneObject.ActiveInHierarchy;

    [Fact]
    public void WhoArrivesSeesTheScreenAndWhatWakesIt()
    {
        var eyes = Rig.HMDCamera;
        foreach (string name in new[] { "Screen", "PowerButton" })
        {
            var seen = eyes.Transform.ToLocalPoint(Find<Transform>(name).Position);
            // Height over distance is the tangent of the angle off the line of sight; divided by
            // the tangent of half the field of view it is 0 at the centre and 1 at the edge. With
            // a view of 90 degrees, half a unit up at one unit away gives 0.5, and the limit of
            // 0.8 keeps a margin.
            Assert.InRange(MathF.Abs(seen.y / seen.z) / MathF.Tan(eyes.FieldOfView * 0.5f * Maths.ToRadians), 0f, 0.8f);
        }
    }

    [Fact]
    public void WhoComesBackFromAfarSeesWhatTheScreenShowsNow()
    {
        StartUp();
        var screen = Find<BasicComputerDisplayController>("Display").GetScreenRenderer();
        var (picture, room) = (screen.SharedMaterial.MainTexture, System.Transform.Parent.Parent.Parent.SceneObject);
        Go("InMyBed");
        Assert.NotSame(picture, screen.SharedMaterial.MainTexture);
        // The way back happens while the room is inactive, so the display has to catch up once it
        // is active again.
        room.SetActive(false); // as from farther off
        Go("AtMyDesk");
        room.SetActive(true);
        world.Run(0.2f);
        Assert.Same(picture, screen.SharedMaterial.MainTexture);

        void Go(string zone)
        {
            TeleportManager.Instance.Teleport(Find<TeleportZone>(zone), instant: true);
            world.Run(0.2f);
        }
    }

    [Fact]
    public void AScreenThatWasOffDuringAWalkShowsNoPictureOfAComputerThatIsOff()
    {
        StartUp();
        var display = Find<BasicComputerDisplayController>("Display");
        // Both teleports and the computer's switching off happen while the display is disabled, so
        // on its return it must choose its material from the present state, not from what it
        // showed last.
        display.Enabled = false;
        foreach (string zone in new[] { "InMyBed", "AtMyDesk" })
        {
            TeleportManager.Instance.Teleport(Find<TeleportZone>(zone), instant: true);
            world.Run(0.2f);
        }
        Find<ComputerController>("Computer").Enabled = false;
        display.Enabled = true;
        Assert.Equal("ScreenWithoutPicture", display.GetScreenRenderer().SharedMaterial.Name);
    }

    [Fact]
    public void WhatTheComputerReadsOutIsAlsoWritten()
    {
        StartUp();
        System.RunProgram("web");
        var web = System.GetProgram("web");
        Press(web, "Terms/Read");
        world.Run(1f);
        Assert.Single(CaptionManager.Instance.GetActiveCaptions(), static c => c.Text.Contains("web"));
        Press(web, "Terms/Agree");
        world.Run(0.5f);
        Assert.Empty(CaptionManager.Instance.GetActiveCaptions());
    }

    [Fact]
    public void PrintsASouvenirAndMendsADisk()
    {
        Find<ComputerController>("Computer").Enabled = true;
        world.Run(4f);

        System.RunProgram("web");
        var web = System.GetProgram("web");
        Press(web, "Terms/Agree");
        ((ComputerProgram_WebBrowser)web).GoToPage("sand.wick");
        Press(web, "Pages/Beach/Print");
        Assert.True(System.GetDevice<ComputerItemPrinterDevice>().IsPrintingItem);
        System.StopProgram(web);

        // What is let go on top of the drive finds the slot.
        var drive = Find<FloppyDriveController>("Drive");
        var disk = World.Current.Scenes.FindAll<FloppyDiskController>().First(static d => d.DiskData.Name == "GullSongs");
        world.Take(disk);
        world.PutOn(drive.Transform.ToWorldPoint(new Vector3(0f, 0.07f, 0.03f)));
        world.Run(2f);
        Assert.Equal(disk, drive.CurrentDisk);
        System.RunProgram("diskdoctor");
        Assert.True(CanMend);
        world.Click(drive.Transform.Find("Eject/Button").Position);
        world.Run(2f);
        Assert.Null(drive.CurrentDisk);
        System.RunProgram("diskdoctor");
        Assert.False(CanMend);
        // It sticks out, and there the hand finds it.
        world.Take(disk);
        // The disk is in the hand and is pulled 0.3 above the drive; having no parent there shows
        // that the slot has let go of it.
        world.PointAt(drive.Transform.Position + (Vector3.Up * 0.3f), 60);
        Assert.False(disk.AttachItem.HasParent);
        world.PutOn(drive.Transform.ToWorldPoint(new Vector3(0f, 0.07f, 0.03f)));
        world.Run(2f);
        Assert.Equal(disk, drive.CurrentDisk);
        // The program isn't run again here, so the one already open has to notice the returned
        // disk by itself.
        Assert.True(CanMend);
        var doctor = System.GetProgram("diskdoctor");
        Press(doctor, "Main/Mend");
        Press(doctor, "Proof/Faces/Gull");
        // Mending takes its time and closes the program at the end, so the wait is long and both
        // results are checked together.
        world.Run(25f);
        Assert.Equal((FloppyDiskController.DiskRepairState.Patched, false), (disk.RepairState, doctor.IsRunning));
    }

    [Fact]
    public void WhatIsPrintedDoesntPushTheButtonBesideThePrinter()
    {
        StartUp();
        System.GetDevice<ComputerItemPrinterDevice>().PrintFromPrefab(Assets.Load<SceneObject>("GuestRoom/Pillow"));
        world.Run(8f);
        // Had the pillow pushed the power button on its way out, the computer would have been
        // switched off by now.
        Assert.True(Find<ComputerController>("Computer").Enabled);
    }

    [Fact]
    public void WithoutItsFuseTheScreenOnlyBlinks()
    {
        var display = Find<BasicComputerDisplayController>("Display");
        Assert.True(display.IsActive);
        var fuse = Find<AttachItem>("ScreenFuse");
        // As when a saved game is loaded: out, and in again at once.
        fuse.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        // No step runs between taking the fuse out and putting it back, and the screen must stay
        // on through that.
        fuse.ForceAttachTo(Find<AttachItem>("FuseSocket").Transform.Find("Place").Get<AttachPoint>(), playEffects: false, mute: true);
        Assert.True(display.IsActive);

        fuse.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        Assert.False(display.IsActive);

        world.Click(Find<PushableButton>("ScreenButton"));
        // The button still answers without the fuse, by an alert material that may not be there at
        // one fixed moment, so the test waits up to two seconds for it.
        world.RunUntil(() => display.GetScreenRenderer().SharedMaterial.Name == "ScreenAlert", seconds: 2f);
        Assert.False(display.IsActive);

        // With it, the screen waits for its button.
        fuse.ForceAttachTo(Find<AttachItem>("FuseSocket").Transform.Find("Place").Get<AttachPoint>(), playEffects: false, mute: true);
        world.Step(15);
        Assert.False(display.IsActive);
        world.Click(Find<PushableButton>("ScreenButton"));
        world.Step(15);
        Assert.True(display.IsActive);
    }

    [Fact]
    public void AScreenThatWentDarkWithoutItsFuseLightsUpWithTheComputer()
    {
        var (display, fuse) = (Find<BasicComputerDisplayController>("Display"), Find<AttachItem>("ScreenFuse"));
        // Has to be read while the fuse is attached, as it is needed to put the fuse back in the
        // same place.
        var socket = fuse.ParentPoint;
        fuse.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        StartUp();
        Assert.False(display.IsActive);
        StartUp(); // off again
        fuse.ForceAttachTo(socket, playEffects: false, mute: true);
        // Three presses in all: on without the fuse, off, and on with it. The screen needs no
        // press of its own button this time, since the start of the computer lights it.
        StartUp();
        Assert.NotNull(display.GetScreenRenderer().SharedMaterial.MainTexture);
    }

    [Fact]
    public void StartsTypesAndClicks()
    {
        Complete("PillowThrown");
        StartUp();
        Assert.True(System.IsActive);
        Assert.Single(System.GetRunningPrograms());

        var typed = new List<int>();
        System.KeyboardDevice.OnKeyDown += typed.Add;
        foreach (string key in new[] { "1", "7", "0", "Enter" })
            world.Click(Find<BasicComputerKeyboardController>("Keyboard").Transform.Find($"Keys/{key}/Cap").Position);
        // Digits arrive as their character codes, so '1' is 49, and the Enter key arrives as
        // ComputerKeys.Return; the order counts as well.
        Assert.Equal(['1', '7', '0', ComputerKeys.Return], typed);

        var display = Find<BasicComputerDisplayController>("Display");
        world.Click(Find<PushableButton>("ScreenButton"));
        Assert.False(display.IsActive);
        world.Click(Find<PushableButton>("ScreenButton"));
        Assert.NotNull(display.GetScreenRenderer().SharedMaterial.MainTexture);

        // The turtle's pointer follows the player's. It takes one click to take hold of it, and one for each button.
        var turtle = Find<PositionalGrabbableController>("Mouse");
        world.Click(Above(turtle));
        Assert.True(turtle.IsCurrInHand);
        Assert.False(System.IsProgramRunning("quiz"));
        world.Click(OnScreen(Find<UIButton>("Quiz")));
        Assert.True(System.IsProgramRunning("quiz"));
        world.Click(OnScreen(System.GetProgram("quiz").TitleBar.CloseButton));
        Assert.False(System.IsProgramRunning("quiz"));

        // Who clicks on the screen at once takes it by that, and clicks there.
        typed.Clear();
        world.Click(Find<BasicComputerKeyboardController>("Keyboard").Transform.Find("Keys/1/Cap").Position);
        Assert.False(turtle.IsCurrInHand);
        world.Click(OnScreen(Find<UIButton>("Quiz")));
        Assert.True(turtle.IsCurrInHand);
        // The one click has two effects: the turtle is in hand at once, while the click on the
        // icon gets 40 steps to go through.
        world.Step(40);
        Assert.True(System.IsProgramRunning("quiz"));
        world.Click(OnScreen(System.GetProgram("quiz").TitleBar.CloseButton));
        Assert.False(System.IsProgramRunning("quiz"));

        // It is let go when the player turns to something else, such as a key.
        typed.Clear();
        world.Click(Find<BasicComputerKeyboardController>("Keyboard").Transform.Find("Keys/1/Cap").Position);
        Assert.Equal(['1'], typed);
        world.Click(Above(turtle));
        Assert.True(turtle.IsCurrInHand);
        world.PointAt(Find<Transform>("Bed").Position, 90);
        Assert.False(turtle.IsCurrInHand);
    }

    [Fact]
    public void APillowThatIsPutDownIsNoPassword()
    {
        var goal = Assets.Load<GoalData>("Goals/PillowThrown");
        var pillow = Find<PickupableItem>("Pillow-3");
        world.PointAt(pillow.Transform.Position, 250);
        world.Take(pillow);
        // Lets the pillow go a little lower and to the side, without a swing, so the goal has to
        // tell this from a throw.
        world.PutOn(pillow.Transform.Position + new Vector3(0.1f, -0.1f, 0.2f));
        world.Run(1f); // it takes its time beside the other pillows
        Assert.False(pillow.IsCurrInHand || goal.IsComplete);

        world.Take(pillow);
        world.PointAt(pillow.Transform.Position + new Vector3(0f, 0.4f, 0.3f), 60);
        // The button is released right after the mouse was pushed, so the pillow leaves the hand
        // in motion; that is the difference from the first half.
        world.PushMouse(new(0f, 26f), frames: 10);
        world.HoldButton(false);
        world.Run(1f);
        Assert.True(goal.IsComplete);
    }

    [Fact]
    public void SpeakersCanBeUnplugged()
    {
        StartUp();
        var speakers = World.Current.Scenes.FindAll<BasicComputerSpeakerController>().ToArray();
        Assert.Equal(2, speakers.Length);
        Assert.All(speakers, static s => Assert.True(Plays(s)));
        var item = speakers[0].Get<AttachItem>();
        var socket = item.ParentPoint;
        item.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        Assert.False(Plays(speakers[0]));
        Assert.True(Plays(speakers[1]));
        item.ForceAttachTo(socket, playEffects: false, mute: true);
        Assert.True(Plays(speakers[0]));

        // Plays one sound and asks whether a source below this speaker sounds. Everything is
        // stopped before returning, or a sound from one check could still be heard in the next.
        static bool Plays(BasicComputerSpeakerController speaker)
        {
            System.SoundDevice.PlaySound(2, Assets.Load<SoundClip>("Sounds/computer_starts"), 1f, 1f, 0f, looping: false);
            bool isHeard = speaker.AllBelow<QuillfenVR.Audio.AudioSourceHelper>().Any(static s => s.IsPlaying);
            System.SoundDevice.StopAllSounds();
            return isHeard;
        }
    }

    [Fact]
    public void TheGiftInAnEmailIsTakenByHand()
    {
        Complete("PillowThrown");
        while (EmailManager.Instance.GetAllEmailRecords().Count < 4) EmailManager.Instance.SendNextEmailToPlayer();
        StartUp();
        world.Click(Above(Find<PositionalGrabbableController>("Mouse")));
        world.Click(OnScreen(Find<UIButton>("Mail")));
        var mail = System.GetProgram("email");
        // The list puts the newest mail on top, so the first entry belongs to the last record, the
        // one checked below.
        world.Click(OnScreen(mail.GetBelow<Widget_EmailEntry>().Button)); // Dune sends a shell
        world.Click(OnScreen(mail.Transform.Find("Thread/Attachment/Print").Get<UIButton>()));
        Assert.True(EmailManager.Instance.GetAllEmailRecords()[^1].WasAttachmentDownloaded);
        world.Run(3f);
        world.Take(Find<ItemPrinterController>("Printer").GetBelow<AttachPoint>().FirstAttachedItem);
        world.PutOn(Rig.Origin.ToWorldPoint(new(-1f, 0f, 0.6f)));

        world.Click(Find<BasicComputerKeyboardController>("Keyboard").Transform.Find("Keys/0/Cap").Position);
        Assert.StartsWith("Dear Dune,", mail.Transform.Find("Thread/Compose/Words").Get<Engine.Text>().Value);
    }
}
