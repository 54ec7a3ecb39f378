/*
 * Checks the museum terminal, where a pass in the reader picks a saved holiday and a lever starts
 * it. The constructor prepares a save in slot 0 in a temporary folder and then travels to the
 * museum, so GuestPass1 stands for a holiday already begun and GuestPass2 for an empty one. Tests
 * insert passes and pull levers, by code or with the mouse, and then look at the scene, the save
 * index or the files. Dispose puts the old folder back.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Museum;

/// <summary>The desk where a visit begins.</summary>
public sealed class CheckInTests : IDisposable
{
    /// <summary>
    /// Read before the constructor changes the path, so that Dispose can restore it.
    /// </summary>
    private readonly string home = Folders.Persistent;
    private readonly string folder = Directory.CreateTempSubdirectory("player").FullName;
    private readonly TestWorld world;

    public CheckInTests()
    {
        // Has to come before the world is made and anything is saved, or the test would work in
        // the real player's folder.
        Folders.Persistent = folder;
        world = new();
        ContinueSavedGame.Slot = 0;
        Resort.Open("Resort");
        Complete("WatchOnWrist");
        Complete("RangTheBell");
        // Saved at once and not in the background, so the two finished tasks are on disk before
        // the trip to the museum.
        SaveStateManager.Instance.SaveFullSaveState(allowAsync: false);
        world.TravelTo("TravelMuseum");
    }

    public void Dispose()
    {
        // The world goes first, while its folder is still in place; only then is the path restored
        // and the folder deleted.
        world.Dispose();
        Folders.Persistent = home;
        Directory.Delete(folder, recursive: true);
    }

    private static MuseumTerminalController Terminal => Find<MuseumTerminalController>();

    private void Insert(string pass, AttachPoint slot)
    {
        // A result of null means that the slot didn't take the pass, and the test stops here.
        Assert.NotNull(Find<AttachItem>(pass).ForceAttachTo(slot, playEffects: false, mute: true));
        world.Step(5);
    }

    private void Pull(GrabbableHinge lever)
    {
        // 0 is down and 1 is up. Each move takes 0.2 seconds and is given 0.5, so the lever is at
        // the top again when this returns.
        lever.TweenToNormalizedAxisValue(0f, 0.2f);
        world.Run(seconds: 0.5f);
        lever.TweenToNormalizedAxisValue(1f, 0.2f);
        world.Run(seconds: 0.5f);
    }

    private static AttachPoint Slot => Terminal.Transform.Find("Reader/Slot").Get<AttachPoint>();
    private static GrabbableHinge StartLever => Terminal.Transform.Find("Start/Lever").Get<GrabbableHinge>();

    /// <summary>Metres beside the slot, over it, and behind it.</summary>
    [Theory]
    [InlineData(0f, 0.1f, 0f)] // where the pass is going to stand
    [InlineData(0f, -0.07f, -0.1f)]
    [InlineData(-0.09f, 0.08f, 0f)] // past it, over the sea
    public void WhoPointsAtTheReaderMeansItsSlot(float aside, float up, float behind)
    {
        world.Take(Find<AttachItem>("GuestPass2"));
        // The offsets turn with the terminal, so they mean the same wherever it stands. In each
        // row the pass must end up in the slot and not where the pointer was.
        world.PutOn(Slot.Transform.Position + Terminal.Transform.ToWorldDirection(new(aside, up, behind)));
        Assert.Equal("GuestPass2", Slot.FirstAttachedItem?.Name);
    }

    [Fact]
    public void WhatIsHeldStaysInTheHoliday()
    {
        world.TravelTo("Resort");
        var mug = Find<PickupableItem>("Mug");
        var place = mug.Transform.Position;
        world.Take(mug);
        world.Travel("Square/ToTheCheckIn");
        Assert.Equal("TravelMuseum", World.Current.Scenes.Active.Name);
        Assert.All(Rig.Hands, static h => Assert.False(h.InteractionHandController.IsGrabbableCurrInHand));

        // The button was still down from taking the mug. Back in the resort the same mug must be
        // at its old place, neither lost nor in a hand.
        world.HoldButton(false);
        world.TravelTo("Resort");
        Assert.True(mug.IsActive);
        Assert.InRange(Vector3.Distance(place, mug.Transform.Position), 0f, 0.02f);
    }

    [Fact]
    public void EachPassIsAHoliday()
    {
        Assert.True(Terminal.DoesPassportHaveMainGameStarted(0));
        Assert.False(Terminal.DoesPassportHaveData(1));

        // The gate goes on with the holiday that was last open, so it is open without a pass and
        // shuts as soon as another pass is in the reader.
        Assert.True(IsGateOpen());
        Insert("GuestPass2", Slot);
        Assert.False(IsGateOpen()); // it leads to the last holiday
        Pull(StartLever);
        world.Run(seconds: 5);
        Assert.Equal("Resort", MultiSceneController.Instance.CurrentSceneGroup.Name);
        Assert.Equal(1, SaveStateManager.Instance.SaveStateIndex);
        // The bell was rung in slot 0 only. Finding it undone here and done below, with the other
        // pass, shows that the two saves are kept apart.
        Assert.False(IsDone("RangTheBell"));

        world.TravelTo("TravelMuseum");
        Insert("GuestPass1", Slot);
        Pull(StartLever);
        world.Run(seconds: 5);
        Assert.Equal("Resort", MultiSceneController.Instance.CurrentSceneGroup.Name);
        Assert.True(IsDone("RangTheBell"));

        static bool IsGateOpen() =>
            TeleportManager.Instance.IsLinkBetweenZonesActive(Assets.Load<TeleportZoneData>("TravelMuseum/OnTheJetty"), Assets.Load<TeleportZoneData>("TravelMuseum/ToTheHoliday"));
    }

    [Fact]
    public void PulledWithoutAPassTheLeverComesUpAgain()
    {
        StartLever.TweenToNormalizedAxisValue(0f, 0.2f);
        world.Run(seconds: 0.3f);
        // Checked soon after the pull, to be sure that the lever really went down before it is
        // expected at the top.
        Assert.InRange(StartLever.NormalizedAxisValue, 0f, 0.5f);

        world.Run(seconds: 1f);
        Assert.True(StartLever.IsUpperLocked);
    }

    [Fact]
    public void AMouseIsEnoughToGoToWork()
    {
        Transform desk = Terminal.Transform, work = desk.Find("Switch"), start = desk.Find("Start");
        world.Take(Find<PickupableItem>("GuestPass1"));
        world.PutOn(Slot.Transform.Position);
        world.Take(work.Find("Lever").Get<GrabbableHinge>());
        // Levers are dragged to a point beside them, given in the space of their own stand, just
        // as a guest would move them.
        world.PutOn(work.ToWorldPoint(new(0.2f, 0.1f, 0f)));
        world.Run(seconds: 1f);
        world.Take(StartLever);
        world.PutOn(start.ToWorldPoint(new(0f, 0.1f, -0.3f)));
        world.Run(seconds: 5f);
        Assert.Equal("VEROdirav", MultiSceneController.Instance.CurrentSceneGroup.Name);
    }

    [Fact]
    public void WhoHasWorkedChoosesTheTask()
    {
        world.TravelTo("VEROdirav");
        var job = VEROdiravManager.Instance;
        job.MarkStoryTaskComplete(job.TaskOrder[0].Data);
        job.RefreshCurrentTaskIndex();
        // The terminal is to show this progress, so it is saved before leaving.
        SaveStateManager.Instance.SaveFullSaveState(allowAsync: false);
        world.TravelTo("TravelMuseum");
        Insert("GuestPass1", Slot);
        Terminal.SetDLCMode(true, force: false, instant: true);
        world.Step(5);

        var tasks = Terminal.Transform.Find("Tasks");
        var slider = tasks.Find("Slider").Get<GrabbableSlider>();
        // Task 0 is done, so the slider starts at 1. The mouse then drags it one further, and the
        // lever must start the task at index 2, not the one that would come next.
        Assert.Equal(1, slider.CurrentSnapIndex);
        world.Take(slider);
        world.PointAt(tasks.ToWorldPoint(new(-0.06f, -0.08f, 0f)), 90);
        world.HoldButton(false);
        Pull(StartLever);
        world.Run(seconds: 5f);
        Assert.Equal("VEROdirav", MultiSceneController.Instance.CurrentSceneGroup.Name);
        Assert.Same(job.TaskOrder[2], job.NextTaskToRun);
    }

    [Fact]
    public void WorkHasSongsOfItsOwn()
    {
        var heard = new List<string>();
        // Subscribed only after the arrival, so the list holds just what the switch sets off: down
        // brings Boatyard, up brings Waiting.
        Find<MusicSource>("Music").OnSongPlayedInMusicSource += (_, songs, _) => heard.Add(songs.Name);
        var lever = Terminal.Transform.Find("Switch/Lever").Get<GrabbableHinge>();
        foreach (float way in new[] { 0f, 1f, 0f })
        {
            lever.TweenToNormalizedAxisValue(way, 0.2f);
            world.Run(seconds: 3);
        }
        Assert.Equal(["Boatyard", "Waiting", "Boatyard"], heard);
    }

    [Fact]
    public void TheShredderAsksTwice()
    {
        var lever = LayIntoShredder("GuestPass1");
        Pull(lever);
        world.Run(seconds: 4f);
        // The first pull only asks. The second one deletes the data, and with it the folder of the
        // save.
        Assert.True(Terminal.DoesPassportHaveData(0));
        Pull(lever);
        world.Run(seconds: 4f);
        Assert.False(Terminal.DoesPassportHaveData(0));
        Assert.False(Directory.Exists(Path.Combine(SaveLoadHelper.GetUserSaveDirectory(), "Save0")));
    }

    [DrawingFact]
    public void TheGuestLooksOutOfTheShredderUntilTheEnd()
    {
        using var device = GraphicsDevice.Open(16, 16, "Test", isHidden: true);
        // Nothing needs to be drawn to the window; the device is there so that the photo's texture
        // can be filled and read.
        using var drawing = new WorldDrawing(World.Current, device) { IsSkipped = true };
        var lever = LayIntoShredder("GuestPass1");
        var photo = (RenderTarget)Find<SavePassController>("GuestPass1").GetBelow<Engine.Picture>().Texture;
        GPUPaint.ClearRenderTexture(photo, Color.Red);
        Pull(lever);
        world.Run(seconds: 4f);
        Pull(lever);
        Assert.True(Find<SavePassController>("GuestPass1"));
        // Checked right after the second pull and not 4 seconds later: while the pass is being
        // shredded it must still exist and show the same picture, here plain red.
        Assert.Equal(Color.Red, Tests.Picture.In(photo));
    }

    [Fact]
    public void BehindTheGateNothingIsLeftOfAShreddedHoliday()
    {
        world.TravelTo("Resort");
        var mug = Find<PickupableItem>("Mug");
        var place = mug.Transform.Position;
        // Moved up by 1 so that its place differs from that of a new holiday. At the end the old
        // mug must be destroyed and another stand where this one first stood.
        mug.Transform.Position += Vector3.Up;
        world.TravelTo("TravelMuseum");
        var lever = LayIntoShredder("GuestPass1");
        for (int i = 0; i < 2; i++)
        {
            // Pulled twice, since the first pull doesn't delete anything yet.
            Pull(lever);
            world.Run(seconds: 4f);
        }
        world.HoldButton(true);
        var hand = Rig.Hands[1].InteractionHandController;
        var photo = SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("Photos/CameraPicture"), hand.GetGrabPointPos(), parent: hand.SceneObject.GetTransientSceneRoot());
        photo.Get<CameraPicture>().PictureTexture = new SaveableTexture(new Texture(4, 4), TextureTags.None);
        hand.GrabGrabbable(photo);
        world.Travel("TravelMuseum/ToTheHoliday");
        Assert.False(mug);
        // The photo isn't part of the shredded holiday: it must come along in the hand with its
        // picture.
        Assert.True(hand.CurrGrabbedItem?.Get<CameraPicture>().Texture);
        Assert.Equal("AtTheTable", TeleportManager.Instance.CurrentZone.Name); // where every holiday begins
        Assert.InRange(Vector3.Distance(place, Find<PickupableItem>("Mug").Transform.Position), 0f, 0.02f);
    }

    /// <returns>What is to be pulled then.</returns>
    private GrabbableHinge LayIntoShredder(string pass)
    {
        // Opens the lid, lays the pass into the holder and shuts the lid again with a click, each
        // with time to finish. The lever is returned unpulled, so the caller decides how often to
        // pull.
        var shredder = Terminal.Transform.Find("Shredder");
        var lid = shredder.Find("Lid").Get<GrabbableHinge>();
        lid.TweenToNormalizedAxisValue(1f, 0.2f);
        world.Run(seconds: 0.5f);
        Insert(pass, shredder.Find("Holder").Get<AttachPoint>());
        world.Click(lid.Transform.ToWorldPoint(lid.Get<BoxCollider>().Center)); // which the pass doesn't hide
        world.Run(seconds: 1f);
        return shredder.Find("Riser/Lever").Get<GrabbableHinge>();
    }
}
