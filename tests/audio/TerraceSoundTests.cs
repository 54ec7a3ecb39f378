/*
 * Checks the resort's music, echoes, clocks, doors and fridges in a simulated world, without
 * anyone listening. xUnit makes a new instance for each test, so the constructor opens the scene
 * afresh and lets 2.2 seconds pass before the test begins, and Dispose ends the world after it.
 * There are two ways to listen: Hear renders samples with one mixer group open and measures them,
 * while IsHeard only asks the audio sources for their state. Tests that need neither read
 * managers, filters or mixer parameters. A guest is moved with world.GoTo, and what should change
 * is read afterwards.
 */
using System.Reflection;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Engine.Synthesis;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Audio;

/// <summary>What a guest hears on the terrace, by measure: nobody listens here.</summary>
public sealed class TerraceSoundTests : IDisposable
{
    /// <summary>
    /// Field initializers run before the constructor's body, so this world exists by the time
    /// Resort.Open is called.
    /// </summary>
    private readonly TestWorld world = new() { IsHeard = true };
    private readonly Mixer mixer;

    public TerraceSoundTests()
    {
        Resort.Open("Resort");
        mixer = AudioManager.Instance.MixerSettings.SpatializerMixer;
        world.Run(2.2f); // the music has begun
    }

    public void Dispose() => world.Dispose();

    private static TeleportZone Zone(string name) => Find<TeleportZone>(name);

    /// <summary>
    /// Goes by the sources' state, not by rendered samples: one playing source with this clip is
    /// enough, but its VolumeScale must be above 0.2, so that one almost faded out counts as
    /// silent. The mixer's volumes aren't consulted.
    /// </summary>
    private static bool IsHeard(string clip) =>
        World.Current.Scenes.FindAll<AudioSourceHelper>().Any(s => s.IsPlaying && s.Clip.Name == clip && s.VolumeScale > 0.2f);

    /// <summary>Decibels of one group of sounds over some seconds, and of what lies above 1500 Hz in it.</summary>
    private (double All, double Highs) Hear(string group, float seconds = 1)
    {
        // The chosen group gets 0 dB and the other three silence. Nothing is put back afterwards,
        // so each call sets all four anew, and a test can measure one group after another.
        foreach (string other in new[] { "AmbVolume", "SFXVolume", "MusicVolume", "VOVolume" }) mixer.Set(other, other == group ? 0 : Decibels.Silence);
        // Three frames go by unrecorded, so that the measured stretch begins after the volumes
        // were changed.
        world.Step(3);
        var sound = new List<float>();
        // Ninety frames count as a second: 4 seconds make 360 rounds, each of which steps the
        // world first and then renders that frame's sound.
        for (int i = 0; i < seconds * 90; i++)
        {
            world.Step();
            sound.AddRange(world.Sound.Render(TestWorld.Frame));
        }
        // The samples come interleaved, left and right in turn, so each pair is averaged into one
        // mono sample.
        float[] mono = [.. sound.Chunk(2).Select(static s => (s[0] + s[1]) / 2)], highs = new float[mono.Length];
        // A simple high-pass: each sample less the average of the eight before it. A steady 0.5
        // gives 0, while a sound that flips between 1 and -1 has an average of 0 and comes through
        // whole. The first eight stay 0, having too few samples before them.
        for (int i = 8; i < mono.Length; i++) highs[i] = mono[i] - mono.AsSpan(i - 8, 8).ToArray().Average();
        return (Levels.Loudness(mono, whole: true), Levels.Loudness(highs, whole: true));
    }

    [Fact]
    public void TheHornIsHeardBesideItAndNotFarAway()
    {
        world.GoTo("Resort/AtTheRailing");
        var near = Hear("MusicVolume", 4);
        world.GoTo("Resort/AtTheStove");
        var far = Hear("MusicVolume", 4);
        Assert.InRange(near.All, -48, -30);
        // The upper limit hangs on the first measure: with -40 near the horn, at most -48 is
        // allowed at the stove. As near.All is at least -48 by now, the limit can't fall below -80
        // and turn the range round.
        Assert.InRange(far.All, -80, near.All - 8);
    }

    [Fact]
    public void ATapeSilencesTheHornUntilItIsTakenOut()
    {
        // Inactive objects are searched too, because the test itself switches the tape on and off.
        var song = World.Current.Scenes.FindAll<ExternalMusic>(includeInactive: true)[0].SceneObject;
        Assert.True(MusicManager.Instance.IsPlaying);
        song.SetActive(true);
        world.Run(1);
        Assert.False(MusicManager.Instance.IsPlaying);
        song.SetActive(false);
        world.Run(0.2f);
        Assert.True(MusicManager.Instance.IsPlaying);
    }

    [Fact]
    public void EachPlaceHasItsMusicAlsoWhenOneComesBack()
    {
        var heard = new List<string>();
        // The constructor has opened Resort already, so Beach comes first and the second round
        // enters a place that was left before.
        foreach (string place in new[] { "Beach", "Resort" })
        {
            MultiSceneController.Instance.DoSceneGroupTransition(place, 0.1f, 0.1f);
            world.Run(6f);
            heard.Add(MusicManager.Instance.CurrentSongCollection?.CollectionName);
        }
        Assert.Equal(["On the sand", "By the sea"], heard);
    }

    [Fact]
    public void MusicGoesWithTheGuestFromPlaceToPlace()
    {
        var heard = new List<string>();
        // Table and front row come twice, so music must also return after silence and after other
        // music. Each zone answers to the expected name at the same position, and null stands
        // where no collection is current.
        string[] way =
        [
            "GuestRoom/InMyRoom", "Resort/AtTheTable", "Playground/AtTheLauncher", "Square/AtTheFountain", "Galley/AtTheBoard",
            "Stage/InTheFrontRow", "Sports/OnTheCourt", "Studio/AtTheEasel", "Resort/AtTheTable", "Stage/InTheFrontRow",
        ];
        foreach (string zone in way)
        {
            world.GoTo(zone);
            world.Run(5f);
            heard.Add(MusicManager.Instance.CurrentSongCollection?.CollectionName);
        }
        Assert.Equal(["Do not disturb", "By the sea", "Playtime", "On the quay", "On the quay", null, "Playtime", "On the quay", "By the sea", null], heard); // the theatre wants silence
    }

    [Fact]
    public void NoRoomsEchoGoesOutWithTheGuest()
    {
        foreach (string zone in new[] { "Sports/OnTheCourt", "GamesGarden/AtTheDice", "LilyPond/AtTheLilies", "Lounge/AtTheBrass", "Playground/AtTheBalloons" })
        {
            // Back to the stage in each round, so that every zone is compared with the theatre and
            // not with the zone before it.
            world.GoTo("Stage/InTheFrontRow");
            float inside = Echo();
            world.GoTo(zone);
            Assert.NotEqual(inside, Echo());
        }

        // A parameter that can't be read gives -1. Were it missing in both places, -1 would equal
        // -1 and the test would fail rather than pass unnoticed.
        float Echo() => mixer.TryGet("RDecayTime", out float seconds) ? seconds : -1;
    }

    [Fact]
    public void ADrawerIsHeardWhileItMoves()
    {
        var drawer = Find<GrabbableSlider>("Drawer");
        Assert.False(IsHeard("drawer_slides"));
        // Forty small moves take the drawer from 1 to 0.22 (1 - 39/50). It is listened to right
        // after the last one, since 1.3 seconds of rest must be enough to silence it.
        for (int i = 0; i < 40; i++)
        {
            drawer.SetNormalizedAxisValue(1 - (i / 50f));
            world.Step();
        }
        Assert.True(IsHeard("drawer_slides"));
        world.Run(1.3f);
        Assert.False(IsHeard("drawer_slides"));
    }

    [Fact]
    public void AConchCallsAtThePlayersMouth()
    {
        World.Current.Scenes.FindAll<BotInventoryController>().ToList().ForEach(static host => host.Enabled = false); // who would like to have the shell
        var rig = Rig;
        // The left button goes down before the grab and stays down to the end, so the space key is
        // the only input that changes between the three checks.
        Input.Mouse.Report(MouseControl.Left, true);
        world.Step(2);
        var (shell, hand) = (Find<PickupableItem>("Conch"), rig.Hands[1].InteractionHandController);
        shell.Rigidbody.SetPose(hand.GetGrabPointPos(), Quaternion.Identity);
        hand.GrabGrabbable(shell);
        world.Run(1);
        Assert.False(IsHeard("conch_call"));
        Input.Keys.Report(Key.Space, true);
        world.Run(1.5f);
        Assert.True(IsHeard("conch_call"));
        Input.Keys.Report(Key.Space, false);
        world.Run(1.5f);
        Assert.False(IsHeard("conch_call"));
    }

    [Fact]
    public void TheCabinsClockIsHeardThroughItsOpenDoor()
    {
        var door = Find<GrabbableHinge>("CabinDoor");
        var clock = Find<AudioSourceHelper>("Clock");
        // Numbers are copied here, not the components, so they still tell of the closed door after
        // the clock has changed.
        var muffled = (clock.VolumeScale, clock.Get<LowPassFilter>().Cutoff);
        door.SetNormalizedAxisValue(0.5f);
        world.Step(2);
        Assert.Equal(((0.35f, 900f), (1f, 22000f)), (muffled, (clock.VolumeScale, clock.Get<LowPassFilter>().Cutoff)));

        world.GoTo("Resort/InTheCabin");
        // With the door shut again, the clock can be clear only because the guest is inside. Once
        // outside, the same closed door must give exactly the first values.
        door.LockLower();
        world.Step(2);
        Assert.Equal((1f, 22000f), (clock.VolumeScale, clock.Get<LowPassFilter>().Cutoff)); // it hangs before one's eyes
        world.GoTo("Resort/InTheCorner");
        Assert.Equal(muffled, (clock.VolumeScale, clock.Get<LowPassFilter>().Cutoff));
    }

    [Fact]
    public void ADoorIsHeardWhileItMoves()
    {
        var door = Find<GrabbableHinge>("FridgeDoor");
        door.TweenToNormalizedAxisValue(0.9f, 0.8f);
        world.Run(0.5f);
        Assert.True(IsHeard("door_swings"));
        world.Run(2f);
        Assert.False(IsHeard("door_swings"));
    }

    [Fact]
    public void ADuckSqueaksInTheHand()
    {
        Play("0: { right: { at: [.3 1.2 .4] grip: down } }");
        world.Run(0.2f);
        var hand = Rig.Hands[1].InteractionHandController;
        var duck = Find<PickupableItem>("Duck");
        // The duck is laid at the grab point, read after the hand has had 0.2 seconds to follow
        // the script, and is then grabbed by a call.
        duck.Rigidbody.SetPose(hand.GetGrabPointPos(), Quaternion.Identity);
        hand.GrabGrabbable(duck);
        world.Step(2);
        Assert.True(IsHeard("duck_squeaks"));
    }

    [Fact]
    public void TheCabinsTubeBringsTheKitchen()
    {
        Assert.DoesNotContain(World.Current.Scenes.FindAll<AudioSourceHelper>(), static s => s.IsPlaying && s.Name.StartsWith("InterdimensionalAudioSource_"));
        world.GoTo("Resort/InTheCabin");
        var coffee = Assert.Single(World.Current.Scenes.FindAll<AudioSourceHelper>(), static s => s.IsPlaying && s.Name.StartsWith("InterdimensionalAudioSource_"));
        Assert.Equal("percolator", coffee.Clip.Name);
        var tube = Find<InterdimensionalAudioTube>().Transform;
        // The sound must come from near a point 0.8 up the tube's own axis, with 0.3 to spare.
        Assert.InRange(Vector3.Distance(coffee.Transform.Position, tube.ToWorldPoint(new(0, 0.8f, 0))), 0, 0.3f);

        world.GoTo("Resort/AtTheTable");
        // The same source object is asked each time: it has to stop when the guest leaves and play
        // again on return, so a fresh source in its place would not do.
        Assert.False(coffee.IsPlaying);
        world.GoTo("Resort/InTheCabin");
        Assert.True(coffee.IsPlaying);
    }

    [Fact]
    public void AllGoesOnWhenTheHeadsetIsBackOn()
    {
        world.GoTo("Resort/InTheCabin");
        var lent = AudioManager.Instance.PlayLooping(Assets.Load<SoundClip>("clock"), Rig.Head.Transform);
        string[] before = Loops();
        Assert.Contains("InterdimensionalAudioSource_Percolator", before);

        Input.Headset.IsWorn = false;
        world.Run(0.5f);
        Assert.Empty(Loops());
        Input.Headset.IsWorn = true;
        world.Run(0.5f);
        Assert.Equal(before, Loops());
        // Names alone can't tell which object plays, so the borrowed source is asked itself.
        Assert.True(lent.IsPlaying);

        // Sorted by name, so the order in which sources are found doesn't matter. Equal names stay
        // in the list, so a loop that came back twice would show.
        static string[] Loops() =>
            [.. World.Current.Scenes.FindAll<AudioSourceHelper>().Where(static s => s.IsPlaying && s.Loop).Select(static s => s.Name).Order(StringComparer.Ordinal)];
    }

    [Fact]
    public void FridgesHumAlsoForWhoComesBack()
    {
        foreach (string zone in new[] { "Resort/AtTheStove", "GuestRoom/InMyRoom", "Resort/AtTheStove", "GuestRoom/InMyRoom" })
        {
            world.GoTo(zone);
            // Exactly one hum is allowed: a fridge that stays silent fails here, and so does one
            // left humming beside the next.
            Assert.Single(World.Current.Scenes.FindAll<AudioSourceHelper>(), static s => s.IsPlaying && s.Clip.Name == "fridge_hums");
        }
    }

    [Fact]
    public void ATubeBringsTheSoundsOfAnotherPlace()
    {
        var (here, there) = (Zone("AtTheStove"), Zone("InTheCorner"));
        // Tube and source are made inactive and switched on only when their fields are filled, so
        // that they don't start up half set.
        var tube = Sleeping<InterdimensionalAudioTube>();
        Set(tube, "inputData", there.TeleportZoneData);
        Set(tube, "outputZoneData", here.TeleportZoneData);
        Set(tube, "distanceScale", 2f);
        var source = Sleeping<InterdimensionalAudioSource>();
        var bell = source.Add<AudioSourceHelper>();
        Set(source, "source", bell);
        source.Transform.Position = there.Transform.ToWorldPoint(new(1, 0, 2));
        tube.SceneObject.SetActive(true);
        source.SceneObject.SetActive(true);
        bell.Loop = true;
        bell.Play(Assets.Load<SoundClip>("clock"));
        // The guest isn't in the tube's output zone yet, so nothing is copied although the bell
        // rings.
        Assert.Null(Copy());

        world.GoTo("Resort/AtTheStove");
        // The bell hangs at (1, 0, 2) as seen from its own zone, and its copy must have the same
        // place as seen from the stove's zone.
        Assert.InRange(Vector3.Distance(Copy().Transform.Position, here.Transform.ToWorldPoint(new(1, 0, 2))), 0, 0.01f);
        Assert.Equal(bell.MaxDistance * 2, Copy().MaxDistance);
        bell.Stop();
        world.Step(2);
        Assert.Null(Copy());

        // Finds the copy by the name of the source's object, which Sleeping takes from the type.
        // Null means that none is playing, and more than one makes SingleOrDefault throw.
        static AudioSourceHelper Copy() =>
            World.Current.Scenes.FindAll<AudioSourceHelper>()
                .SingleOrDefault(static s => s.IsPlaying && s.Name == $"InterdimensionalAudioSource_{nameof(InterdimensionalAudioSource)}");
        // The fields are private and found by name at run time, so renaming one breaks this test
        // without a compiler error: GetField returns null and SetValue throws.
        static void Set(object of, string field, object value) =>
            of.GetType().GetField(field, BindingFlags.Instance | BindingFlags.NonPublic)!.SetValue(of, value);
        static T Sleeping<T>() where T : Component, new()
        {
            var thing = new SceneObject(typeof(T).Name);
            thing.SetActive(false);
            return thing.Add<T>();
        }
    }

    [Fact]
    public void TheCabinKeepsTheSeaOut()
    {
        world.GoTo("Resort/AtTheRailing");
        var outside = Hear("AmbVolume", 2);
        world.GoTo("Resort/InTheCabin");
        world.Run(1f); // the door falls shut
        var inside = Hear("AmbVolume", 2);
        Assert.InRange(outside.All, -50, -28);
        Assert.True(inside.All < outside.All - 4, $"{outside} {inside}");
        // The highs must fall further than the whole, for that is what dull means: from -40 and
        // -50 outside, inside must lie below -44 and -62.
        Assert.True(inside.Highs < outside.Highs - 12, $"{outside} {inside}");
    }

    [Theory]
    [InlineData("Resort/AtTheTable")]
    [InlineData("Square/AtTheFountain")] // from where the terrace is asleep
    public void TheCabinDullsTheMusic(string before)
    {
        world.GoTo(before);
        world.GoTo("Resort/InTheCabin");
        world.Run(3f);
        float inside = Cutoff();
        world.GoTo("Resort/AtTheTable");
        // Inside, the filter must have come to rest at exactly 500 after three seconds. Outside,
        // anything above 1000 will do, as no time is given to it.
        Assert.Equal((500f, true), (inside, Cutoff() > 1000));

        // Single throws unless exactly one music source is playing, so a fade between two songs
        // has to be over by the time this is read.
        static float Cutoff() => MusicManager.Instance.AllBelow<AudioSourceHelper>().Single(static s => s.IsPlaying).Get<LowPassFilter>().Cutoff;
    }
}
