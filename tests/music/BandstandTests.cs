/*
 * Checks the lounge's instruments by playing them through simulated mouse and key input, or
 * directly through their controllers, and counting the notes that sound. Each test first calls
 * Arrive, which opens a zone, lets it settle for a second and then begins to count notes in a
 * shared field. Some tests set that field back to zero halfway, so that a later check covers a
 * single stretch of play. What happens in the world happens while frames are stepped, so the order
 * of input, stepping and checking is part of every measurement.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Music;

/// <summary>On the bandstand, with a mouse.</summary>
public sealed class BandstandTests : IDisposable
{
    private readonly TestWorld world = new();
    /// <summary>
    /// Raised by the handler that Arrive adds, for a note of whichever instrument; a test that
    /// plays or meets several sounds has to zero it before the stretch it measures.
    /// </summary>
    private int notes;

    public void Dispose() => world.Dispose();

    private void Arrive(string zone)
    {
        Resort.Open($"Resort/{zone}");
        world.Run(seconds: 1);
        // Subscribed after the second of settling, so that notes sounding during arrival don't
        // enter the count.
        LiveMusic.OnNote += _ => notes++;
    }

    [Theory]
    [InlineData("Lounge/AtTheStrings")]
    [InlineData("Lounge/AtTheBrass")]
    public void TheTableAmongTheInstrumentsHasRoomForADisc(string zone)
    {
        // The disc is picked up at the decks, so the test starts there and carries it to the zone
        // under test.
        Arrive("AtTheDecks");
        var disc = Find<WorldItem>("BellDisc");
        world.Take(disc);
        world.Travel(zone);
        world.HoldButton(false);
        world.Run(1f);
        // Measured in the rig's own space, so the same range of heights serves both zones. A disc
        // that found no free spot and fell to the floor would lie far below 0.9.
        Assert.InRange(Rig.Origin.ToLocalPoint(disc.Transform.Position).y, 0.9f, 1f);
    }

    [Theory]
    [InlineData("Harmonica", "[-600 0]", "[1200 0]")]
    [InlineData("Kazoo", "[0 600]", "[0 -1200]")]
    [InlineData("TallTrombone", "[0 600]", "[0 -1200]")]
    [InlineData("SlideTrombone", "[0 600]", "[0 -1200]")]
    public void TheMousePlaysAScaleAtTheLips(string instrument, string toLowest, string toHighest)
    {
        Arrive("AtTheBrass");
        world.Take(Find<WorldItem>(instrument));
        // The second push is twice as long as the first and opposite to it, so it crosses the
        // whole range from the lowest end. It is timed to begin at 190, after the 180 that are
        // played here, so the count can be zeroed between reaching the lowest note and starting
        // the scale.
        Play($"0: {{ keys: {{ Space: down }} }} 100: {{ mouse: {{ push: {toLowest} in: 20 }} }} 190: {{ mouse: {{ push: {toHighest} in: 160 }} }}", 180);
        notes = 0;
        // The sweep ends at 190 + 160 = 350, and 180 + 190 = 370 have passed after this step, so
        // the whole scale is counted.
        world.Step(190);
        Assert.InRange(notes, 5, 8);

        Play("0: { keys: { Space: up } }", 60);
        // Zeroed only after the key has been up for a while, so a last note sounding during the
        // release isn't held against the silence that follows.
        notes = 0;
        world.Run(seconds: 1);
        Assert.Equal(0, notes);
    }

    [Theory]
    [InlineData("Trumpet")]
    [InlineData("ColorTrombone")]
    public void EachPullOfTheTriggerIsANote(string instrument)
    {
        Arrive("AtTheBrass");
        world.Take(Find<WorldItem>(instrument));
        Play("0: { keys: { Space: down } }", 120);
        // Space alone must not sound these two, unlike the instruments of the scale test, which
        // play for as long as it is down.
        Assert.Equal(0, notes);
        for (int i = 1; i <= 3; i++)
        {
            Play("0: { keys: { E: down } } 20: { keys: { E: up } }", 45);
            // The count is never zeroed here, so comparing it with i shows both that each pull
            // adds one note and that letting go of E adds none.
            Assert.Equal(i, notes);
        }
    }

    [Fact]
    public void OtherMusicMakesRoomForAWhile()
    {
        Arrive("AtTheStrings");
        world.Take(Find<WorldItem>("Ukulele"));
        // Read anew at each call, since the value changes while the world runs; a variable would
        // keep the first reading.
        float Loudness() => MusicManager.Instance.volumeModifierLens;
        float before = Loudness();
        Play("0: { keys: { E: down } } 60: { keys: { E: up } }", 90);
        Assert.InRange(notes, 1, 3);
        Assert.True(Loudness() < before * 0.1f);
        world.Run(seconds: 2);
        // Two seconds after playing, the music is still held down; two more seconds later it must
        // be back at exactly its former value, not merely near it.
        Assert.True(Loudness() < before * 0.1f);
        world.Run(seconds: 2);
        Assert.Equal(before, Loudness());
    }

    [Fact]
    public void TheTableRepeatsWhatItHasHeard()
    {
        Arrive("AtTheBrass");
        var table = Find<TromboneTableController>();
        var slide = table.GetBelow<GrabbableSlider>();
        world.Press(table.GetBelow<PushableButton>());
        world.Step(60);
        Assert.Equal("Recording", table.GetBelow<Engine.Text>().Value);

        table.StartListening();
        foreach (float way in new[] { 0f, 0.5f, 1f })
        {
            // The slider's two ends and its middle give 7, 4 and 0, so a higher slider value means
            // a lower note number. Each position is held for 30 frames so that it is heard as a
            // note of its own.
            slide.SetNormalizedAxisValue(way);
            world.Step(30);
        }
        table.StopListening();
        Assert.Equal([7, 4, 0], table.RecordedNotes.Select(static n => n.Note));
        // A remainder of exactly zero shows that times are snapped to a grid of 0.25: 0.5 passes,
        // 0.52 does not.
        Assert.All(table.RecordedNotes, static n => Assert.Equal(0f, n.Time % 0.25f));

        // The count starts when the label leaves "Recording", so the three notes that follow come
        // from the table's playback and not from the slider.
        world.RunUntil(() => table.GetBelow<Engine.Text>().Value != "Recording");
        notes = 0;
        world.Run(seconds: 3.9f);
        Assert.Equal(3, notes);
        table.StartListening(); // locked meanwhile
        world.Step(5);
        Assert.Equal(3, notes);

        world.GoTo("Square/AtTheFountain");
        world.GoTo("Lounge/AtTheBrass");
        // Leaving and coming back must reset the table's mode, though it is the same table object
        // that is asked.
        Assert.Equal("Free Mode", table.GetBelow<Engine.Text>().Value);
    }

    [Fact]
    public void ASongIsKnownUnlessOneStopsInItsMiddle()
    {
        Arrive("AtTheStrings");
        var listener = Find<SongListener>();
        var piano = listener.Get<PlayNoteInPitch>();
        int heard = 0;
        void Heard() => heard++;
        listener.RegisterSong("CDE", Heard);
        // The same handler is registered twice on purpose: each registration counts by itself, so
        // one playing of the song raises heard by two.
        listener.RegisterSong("CDE", Heard);
        foreach (int note in new[] { 0, 1 }) piano.PlayNote(note, piano.Transform);
        // Four seconds is long enough for the first two notes to be forgotten, so the third
        // doesn't complete the song.
        world.Run(seconds: 4);
        piano.PlayNote(2, piano.Transform);
        Assert.Equal(0, heard);

        foreach (int note in new[] { 0, 1, 2 }) piano.PlayNote(note, piano.Transform);
        Assert.Equal(2, heard);
        // Takes away one of the two registrations. The next note therefore adds one, from 2 to 3,
        // which shows that the other is still in place.
        listener.DeregisterSong("CDE", Heard);
        piano.PlayNote(3, piano.Transform); // still remembers it
        Assert.Equal(3, heard);
        listener.DeregisterSong("CDE", Heard);
    }

    [Fact]
    public void TheMousePlaysATuneKeyByKey()
    {
        Arrive("AtTheStrings");
        int heard = 0;
        var piano = Find<PianoController>();
        piano.Get<SongListener>().RegisterSong("EGGECDE", () => heard++);
        // Keys are numbered from C, so 3553123 is E G G E C D E, the song registered above.
        foreach (char key in "3553123")
        {
            world.Click(piano.Transform.Find($"Key{key}/Key").Position, frames: 25);
        }
        // One song and seven notes: a click that struck a neighbouring key or sounded twice would
        // upset one of the two numbers.
        Assert.Equal((1, 7), (heard, notes));
    }

    [Fact]
    public void TheStringSoundsWhenItIsLetGo()
    {
        Arrive("AtTheStrings");
        var bass = Find<UprightBassController>();
        world.PointAt(bass.Transform.ToWorldPoint(new Vector3(0f, 1.1f, -0.05f)), 90);
        world.HoldButton(true);
        // Pulls the string sideways while the button is down; the pull itself must be silent, and
        // the one note comes with the release.
        Play("0: { mouse: { push: [-40 0] in: 20 } }", 30);
        Assert.Equal(0, notes);
        world.HoldButton(false);
        world.Step(5);
        Assert.Equal(1, notes);
    }

    [Fact]
    public void BeatsAreEvenlyLong()
    {
        Arrive("AtTheBrass");
        var metronome = Find<MetronomeController>();
        world.Press(metronome.GetBelow<PushableButton>());
        Assert.True(metronome.MetronomeOn);
        float before = metronome.currentBeat;
        world.Run(seconds: 3);
        float middle = metronome.currentBeat;
        world.Run(seconds: 3);
        Assert.Equal(middle - before, metronome.currentBeat - middle, 0.13f);
        // Three seconds at 100 a minute are 5 beats, and currentBeat moves on by 0.5 for each,
        // which makes 2.5.
        Assert.Equal(2.5f, middle - before, 0.13f); // 100 a minute, in quarters of an eighth each
    }

    [Fact]
    public void WhoPlaysForAWhileIsCheered()
    {
        Arrive("AtTheStrings");
        var crowd = Find<LoungeAudience>().Transform.Find("Cheer").Get<AudioSourceHelper>();
        var maraca = Find<WorldItem>("Maraca").Get<LiveMusic>();
        for (int i = 0; i < 15; i++) maraca.PlayNote();
        // The pause is what is tested: the single note after it must not be added to the fifteen
        // before it, or the crowd would cheer at once.
        world.Run(seconds: 5);
        maraca.PlayNote(); // after a pause one begins anew
        world.Run(seconds: 0.5f);
        Assert.False(crowd.IsPlaying);
        // These follow the single note by half a second, so they carry on the run it began, and
        // now the cheer must come.
        for (int i = 0; i < 15; i++) maraca.PlayNote();
        world.Run(seconds: 0.5f);
        Assert.True(crowd.IsPlaying);
    }

    [Fact]
    public void AButtonBringsABandToPlayAlongWith()
    {
        Arrive("AtTheStrings");
        Find<WorldItem>("BandButton").Report(WorldEvents.BUTTON_PUSHED);
        world.Run(seconds: 0.5f);
        var speaker = Find<SpeakerSystemController>().Transform.Find("Left/Voice").Get<AudioSourceHelper>();
        Assert.True(speaker.IsPlaying);
        world.GoTo("Square/AtTheFountain");
        world.GoTo("Lounge/AtTheStrings");
        // Leaving the lounge ends the band, so the next push has to start it anew rather than find
        // it playing.
        Assert.False(speaker.IsPlaying);
        Find<WorldItem>("BandButton").Report(WorldEvents.BUTTON_PUSHED);
        world.Run(seconds: 0.5f);
        Assert.True(speaker.IsPlaying); // at once, though the first song would still go on
    }
}
