/*
 * Tests what makes music around the disc jockey's desk: the mixing station, the turntable, the
 * record burner and player, the party show and a radio. The constructor opens the zone and lets it
 * run for a second, so each test starts from the same settled room. Most tests press buttons or
 * move sliders, hinges and discs, let time pass, and then read which sources play and which lights
 * are active. Station, turntable and party compete for one place on the air, so several tests
 * start one to see another fall silent.
 */
using System.Runtime.CompilerServices;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Music;

/// <summary>At the disc jockey's desk, with a mouse.</summary>
public sealed class LoungeTests : IDisposable
{
    private readonly TestWorld world = new();

    public LoungeTests()
    {
        Resort.Open("Resort/AtTheDecks");
        world.Run(seconds: 1);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void ASongIsMixedWithTheSliders()
    {
        var station = Find<DJStationController>();
        var layers = station.AllBelow<DJSliderController>();
        world.Press(station.Transform.Find("Play/Button").Get<PushableButton>());
        Assert.True(station.IsPlaying);
        // Every layer runs from the start, silent ones too. Mixing changes only how loud each is,
        // which keeps them in step when one joins late.
        Assert.All(layers, static l => Assert.True(l.GetBelow<AudioSourceHelper>().IsPlaying));

        // A silent layer joins in.
        var horns = layers.Single(static l => l.Name == "Horns");
        var source = horns.GetBelow<AudioSourceHelper>();
        Assert.Equal(0f, source.VolumeScale, 0.02f);
        world.PointAt(horns.Transform.Position, 60);
        world.HoldButton(true);
        // Drags the slider while the button is held. The range that follows is wide because the
        // mouse decides only roughly where it stops.
        world.PointAt(horns.Transform.Position + (Vector3.Up * 0.2f), 40);
        world.HoldButton(false);
        Assert.InRange(source.VolumeScale, 0.6f, 1f);

        world.Press(station.Transform.Find("Stop/Button").Get<PushableButton>());
        Assert.False(station.IsPlaying);
        Assert.All(layers, static l => Assert.False(l.GetBelow<AudioSourceHelper>().IsPlaying));
    }

    [Fact]
    public void ADiscPlaysUnderTheNeedleAndBackwardsUnderTheHand()
    {
        var table = Find<DJTurntableController>();
        var (plate, needle) = (table.Transform.Find("Plate").Get<GrabbableHinge>(), table.Transform.Find("Needle").Get<GrabbableHinge>());
        var (forwards, backwards) = (table.Transform.Find("Forwards").Get<AudioSourceHelper>(), table.Transform.Find("Backwards").Get<AudioSourceHelper>());
        // The needle is lowered on an empty plate first, to show that it makes no sound without a
        // disc.
        needle.LockUpper();
        world.Step(5);
        Assert.False(forwards.IsPlaying);
        needle.Unlock(applyForce: true);
        // Locked at its other end, so the needle is out of the way while the disc is put on.
        needle.LockLower();

        world.Take(Find<WorldItem>("BellDisc"));
        world.PutOn(plate.Transform.Position);
        world.Step(30);
        Assert.Equal("BellDisc", plate.GetBelow<AttachPoint>().FirstAttachedItem?.Name);
        needle.LockUpper();
        world.Run(seconds: 1);
        Assert.True(forwards.IsPlaying && !backwards.IsPlaying);
        float before = plate.NormalizedAxisValue;
        world.Run(seconds: 0.5f);
        // The plate turns once in the length of the clip, so half a second moves it by 0.5 divided
        // by that length. Repeat deals with passing the end of a turn: from 0.95 to 0.05 the
        // difference is -0.9, which becomes 0.1.
        Assert.Equal(0.5f / forwards.Clip.Length, Maths.Repeat(plate.NormalizedAxisValue - before, 1f), 0.02f);

        var edge = plate.Transform.Position + (Vector3.Right * 0.1f);
        world.PointAt(edge, 60);
        world.HoldButton(true);
        Assert.True(plate.IsHeld);
        bool wasBackwards = false;
        for (int i = 0; i < 20; i++)
        {
            // Moves the hand 0.008 further along the edge in each frame, against the way the disc
            // turns, up to 0.152 in all.
            world.PointAt(edge + (Vector3.Forward * (0.008f * i)), 1);
            // Gathered over all the frames, because the backwards sound need not be heard in each
            // of them; one frame with it alone is enough.
            wasBackwards |= backwards.IsPlaying && !forwards.IsPlaying;
        }
        Assert.True(wasBackwards);
        world.HoldButton(false);
        // Taken while the clip is still in the source, before the needle is lifted, and held
        // weakly so that the test doesn't keep it in memory itself.
        var copy = CopyOn(backwards);
        needle.Unlock(applyForce: true);
        world.Step(5);
        Assert.False(forwards.IsPlaying || backwards.IsPlaying);
        GC.Collect();
        Assert.False(copy.IsAlive, "Each disc that has played stays in memory");

        // Without inlining, the strong reference to the clip lives only in this function's own
        // frame and is gone when it returns. Inlined, it might linger in the test's frame and keep
        // the clip alive through the collection.
        [MethodImpl(MethodImplOptions.NoInlining)]
        static WeakReference CopyOn(AudioSourceHelper source) => new(source.Clip);
    }

    [Fact]
    public void APerformanceIsBurnedAndPlayedAgain()
    {
        var station = Find<DJStationController>();
        PushableButton ButtonOf(string name) => station.Transform.Find($"{name}/Button").Get<PushableButton>();
        world.Press(ButtonOf("Record"));
        // The song's time is still zero after the press, since the station counts in before it
        // records.
        Assert.True(station.IsRecording && station.SongTime == 0f);
        world.Run(seconds: 4);
        var onAir = station.Transform.Find("OnAir/Glow").SceneObject;
        Assert.True(onAir.ActiveSelf);
        // Silences every layer, so that whatever is heard on the disc after this moment must come
        // from the pad.
        foreach (var layer in station.AllBelow<DJSliderController>()) layer.Get<GrabbableSlider>().SetNormalizedAxisValue(0f);
        world.Press(ButtonOf("Double"));
        world.Press(ButtonOf("Namer"));
        // Read after the sliders are down and before the pad is pressed; it marks where on the
        // disc the search for the pad begins.
        float silentUntil = station.SongTime;
        world.Press(ButtonOf("Pad1"));
        world.Run(seconds: 1);
        world.Press(ButtonOf("Stop"));
        float length = station.SongTime;
        Assert.False(onAir.ActiveSelf);
        // Gives the burner a few frames to put the finished disc on its attach point.
        world.Step(10);

        var disc = station.GetBelow<DJRecordBurner>().GetBelow<AttachPoint>().FirstAttachedItem;
        var record = ((DJStationCDData)disc.Get<AudioCD>().CDData).RecordData;
        Assert.Equal(length, record.trackSections.Single().musicClip.Length, 0.05f);
        var drum = record.trackSections.Single().musicClip;
        var samples = new float[drum.SampleCount * drum.Channels];
        drum.Read(samples, 0);
        // The first half second, from before the sliders went down. Samples of the channels lie
        // side by side, so a number of moments has to be multiplied by the channels.
        Assert.True(samples.Take(drum.Rate / 2 * drum.Channels).Max() > 0.05f, "The song isn't on the disc");
        // Rounded to a whole moment before multiplying by the channels: 1.5 seconds at a rate of
        // 1000 with two channels skips 3000 samples.
        Assert.True(samples.Skip((int)(silentUntil * drum.Rate) * drum.Channels).Max() > 0.05f, "The pad isn't on the disc");
        Assert.Equal("Duck", record.ItemNameEventGroup.audioNameDatas.Single().WorldItemData.Name);
        // The time in the song at which "Double" was pressed; the disc must switch the chorus on
        // at the same point.
        float doubled = record.ChorusButtonEventGroup.times.Single();

        var player = Find<DJRecordPlayer>();
        var horn = player.Transform.Find("Horn").Get<AudioSourceHelper>();
        disc.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        Assert.NotNull(disc.ForceAttachTo(player.GetBelow<AttachPoint>(), playEffects: false, mute: true));
        world.Run(seconds: 0.9f);
        Assert.False(horn.IsPlaying); // the needle is on its way
        // The needle takes about a second to arrive. At 0.9 + doubled the song is thus still just
        // short of the chorus, and 0.2 later it is just past it.
        world.Run(doubled);
        Assert.True(horn.IsPlaying && !horn.Get<ChorusFilter>().Enabled);
        world.Run(seconds: 0.2f);
        Assert.True(horn.Get<ChorusFilter>().Enabled);
        disc.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        // Taking the disc off must stop the horn within two frames, without waiting for the
        // needle.
        world.Step(2);
        Assert.False(horn.IsPlaying);
        disc.ForceAttachTo(player.GetBelow<AttachPoint>(), playEffects: false, mute: true);
        // The full length plus the needle's second and a little more, counted from putting the
        // disc on again, so the record plays from its beginning to its end.
        world.Run(length + 1.1f);
        Assert.False(horn.IsPlaying || player.Transform.Find("Notes").SceneObject.ActiveSelf);
    }

    [Fact]
    public void WhoLeavesAtOnceFindsTheRecordBurned()
    {
        var station = Find<DJStationController>();
        world.Press(station.Transform.Find("Record/Button").Get<PushableButton>());
        world.Run(seconds: 6); // of which it counts in for three
        world.Press(station.Transform.Find("Stop/Button").Get<PushableButton>());
        // Switched off without a single step after the stop, so the burner has no frame in which
        // to finish its work at leisure.
        station.SceneObject.SetActive(false);
        Assert.IsType<DJStationCDData>(
            station.GetBelow<DJRecordBurner>(includeInactive: true)
                .GetBelow<AttachPoint>(includeInactive: true).FirstAttachedItem.Get<AudioCD>().CDData);
    }

    [Fact]
    public void ARecordKeepsEachMoveOfAKnobOnce()
    {
        var record = new DJRecordData();
        record.RecordWoosherDialEvent(0.4f, 1f, release: false);
        // Same value and same release as before, so it adds nothing. The third call has the same
        // value too, but its release differs, and it is kept.
        record.RecordWoosherDialEvent(0.4f, 2f, release: false);
        record.RecordWoosherDialEvent(0.4f, 3f, release: true);
        var copy = new DJRecordData(record);
        // Cleared after the copy was made: the copy must own its lists, or it would be emptied
        // along with the record.
        record.Clear();
        Assert.Empty(record.WoosherDialEventGroup.times);
        Assert.Equal([1f, 3f], copy.WoosherDialEventGroup.times);
        Assert.Equal([false, true], copy.WoosherDialEventGroup.releaseValues);
        // An event is due strictly after its time: the one at 1 is due at 1.01 but not at 1. Index
        // 2 lies past the two entries and is simply never due, so a player may run off the end.
        Assert.True(copy.WoosherDialEventGroup.IsDue(0, 1.01f) && !copy.WoosherDialEventGroup.IsDue(0, 1f) && !copy.WoosherDialEventGroup.IsDue(2, 9f));
    }

    [Fact]
    public void ADialChoosesWhatItsPadPlays()
    {
        var pad = Find<DJDialSelectedPadController>();
        var dial = pad.Transform.Parent.Find("Picker/Chooser").Get<GrabbableHinge>();
        var played = new List<string>();
        pad.OnDrumPadButtonPressed += clip => played.Add(clip.Name);
        foreach (int choice in new[] { 0, 3 })
        {
            // Events aren't suppressed, because the pad has to hear of the new choice.
            dial.SetSnapIndex(choice, suppressEvents: false);
            world.Press(pad.GetBelow<PushableButton>());
        }
        Assert.Equal(["duck_squeaks", "tin_moos"], played);
    }

    /// <summary>What was used last has its way, on the disc as at the desk.</summary>
    [Fact]
    public void ADiscWaversAsTheDeskDid()
    {
        var player = Find<DJRecordPlayer>();
        var chorus = player.Transform.Find("Horn").Get<ChorusFilter>();
        var record = new DJRecordData();
        record.RecordVibeDialEvent(0.9f, 1f);
        record.RecordChorusButtonEvent(2f);
        record.RecordVibeDialEvent(0.8f, 3f);
        record.RecordVibeDialEvent(0f, 4f);
        float[] dry = new float[5];
        for (int i = 0; i < dry.Length; i++)
        {
            // Each tick falls half a second after a possible event, so exactly one new event, or
            // none, lies between two ticks, and none coincides with one.
            player.TickVibeDialEvents(record, i + 0.5f);
            player.TickChorusButtonEvents(record, i + 0.5f);
            // With the filter off its Dry value says nothing, so -1 stands for off.
            dry[i] = chorus.Enabled ? chorus.Dry : -1f;
        }
        // Off before the first event; the vibe dial gives 0, the button at 2 takes over with 0.5,
        // the dial at 3 takes it back, and the dial at 0 switches the filter off.
        Assert.Equal([-1f, 0f, 0.5f, 0f, -1f], dry);
    }

    [Fact]
    public void APartyLastsAsLongAsItsSong()
    {
        world.Press(Find<PushableButton>("PartyButton"));
        world.Run(seconds: 6);
        var show = Find<DEMO_PartyMusicPlayer>();
        var lights = Find<ParticleSystem>("Show").SceneObject;
        var floor = Find<DJStationController>().Transform.Parent.Find("Floor/Lights").SceneObject;
        Assert.True(lights.ActiveInHierarchy && floor.ActiveSelf);
        // Switching the show off in mid-party must also put out the floor's lights, which hang
        // elsewhere in the scene, beside the station.
        show.SceneObject.SetActive(false);
        Assert.False(lights.ActiveSelf || floor.ActiveSelf);
    }

    [Theory]
    [InlineData("Play")]
    [InlineData("Record")]
    public void ThereIsOneSongAtATime(string button)
    {
        var station = Find<DJStationController>();
        var play = station.Transform.Find($"{button}/Button").Get<PushableButton>();
        var lights = Find<ParticleSystem>("Show").SceneObject;
        world.Press(play);
        // Holds for "Record" as well, though its count-in isn't over yet: the station takes its
        // place on the air from the press.
        Assert.True(station.IsPlaying);
        world.Press(Find<PushableButton>("PartyButton"));
        world.Run(seconds: 3);
        Assert.True(lights.ActiveSelf && !station.IsPlaying);
        world.Press(play);
        world.Run(seconds: 2);
        Assert.True(!lights.ActiveSelf && station.IsPlaying);
    }

    [Fact]
    public void ADiscAndThePartyTakeTurns()
    {
        var table = Find<DJTurntableController>();
        var sound = table.Transform.Find("Forwards").Get<AudioSourceHelper>();
        var lights = Find<ParticleSystem>("Show").SceneObject;
        // Attached directly, as only the sound matters here. The disc lies ready under a raised
        // needle and doesn't yet disturb the party.
        Find<AttachItem>("BellDisc").ForceAttachTo(table.GetBelow<AttachPoint>(), playEffects: false, mute: true);
        world.Press(Find<PushableButton>("PartyButton"));
        world.Run(seconds: 3);
        // Lowering the needle, not putting on the disc, is what ends the party.
        table.Transform.Find("Needle").Get<GrabbableHinge>().LockUpper();
        world.Run(seconds: 2);
        Assert.True(sound.IsPlaying && !lights.ActiveSelf);
        world.Press(Find<PushableButton>("PartyButton"));
        world.Run(seconds: 3);
        Assert.True(lights.ActiveSelf && !sound.IsPlaying);
    }

    [Fact]
    public void AnotherPushEndsTheParty()
    {
        var lights = Find<ParticleSystem>("Show").SceneObject;
        foreach (bool isOn in new[] { true, false, true })
        {
            // The same button starts and ends the party, hence on, off and on again.
            world.Press(Find<PushableButton>("PartyButton"));
            world.Run(seconds: 6);
            Assert.Equal(isOn, lights.ActiveSelf);
        }
    }

    [Fact]
    public void APlateOnThePartysButtonPushesItNoMoreThanOnce()
    {
        var button = Find<PushableButton>("PartyButton");
        int pushes = 0;
        button.OnButtonPushed += _ => pushes++;
        Assets.Load<PickupableItem>("Items/Plate").Copy(button.Transform.Position + (Vector3.Up * 0.08f), Quaternion.Identity);
        world.Run(seconds: 6);
        // The plate may miss or be too light, so no push is fine too; what must not happen is a
        // push for each bounce or for lying there.
        Assert.InRange(pushes, 0, 1);
    }

    [Fact]
    public void WhoComesBackMayBeginAnotherParty()
    {
        var button = Find<PushableButton>("PartyButton").WorldItem;
        var lights = Find<ParticleSystem>("Show").SceneObject;
        button.Report(WorldEvents.BUTTON_PUSHED);
        world.Run(seconds: 2);
        world.GoTo("Square/AtTheFountain");
        world.Run(seconds: 3); // confetti would fly now
        world.GoTo("Lounge/AtTheDecks");
        // A party still thought to be running would be ended by this push, as a second push does,
        // and the lights would stay dark.
        button.Report(WorldEvents.BUTTON_PUSHED);
        world.Run(seconds: 2);
        Assert.True(lights.ActiveSelf);
    }

    [Fact]
    public void TheRadioGoesFromStationToStation()
    {
        var radio = Find<Radio>();
        var on = radio.Transform.Find("On").SceneObject;
        // Four stations, then off: the fifth call below leaves every source silent.
        for (int i = 0; i < 4; i++)
        {
            radio.NextStation();
            world.Run(seconds: 0.8f);
            Assert.True(on.ActiveSelf);
            // Just one source may play, so the station before must have stopped when the next
            // began.
            Assert.Single(radio.AllBelow<AudioSourceHelper>(), static s => s.IsPlaying);
        }
        radio.NextStation();
        world.Run(seconds: 0.8f);
        Assert.False(on.ActiveSelf || radio.AllBelow<AudioSourceHelper>().Any(static s => s.IsPlaying));
    }

    [Fact]
    public void TheRadiosDialGlowsInTheHandWhereverThatGoes()
    {
        // The button stays down for the rest of the test, so the hand keeps hold of the radio
        // while the scenes change.
        world.HoldButton(true);
        Rig.Hands[1].InteractionHandController.GrabGrabbable(Find<Radio>().Get<PickupableItem>());
        MultiSceneController.Instance.DoSceneGroupTransition("Void", fadeOutDuration: 0.05f, fadeInDuration: 0.05f);
        world.Run(seconds: 1.5f);
        Assert.True(Find<Radio>().Transform.Find("Dial").SceneObject.ActiveSelf);
    }
}
