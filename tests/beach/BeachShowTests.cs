/*
 * Checks the performers of the beach: the crab band that answers tunes, the dancing crabs of a
 * demo, and the dolphins called by a lever. Band tests play notes by clicking, with a mallet, or
 * by hitting the xylophone's bars directly, and then watch the singer S1 rise or the sign move on.
 * The demo test sets the game mode before it opens the beach and steers the show through shared
 * variables. Dispose puts the mode back, as it is static.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Beach;

/// <summary>Who performs on the beach.</summary>
public sealed class BeachShowTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose()
    {
        FenBuildInfo.GameMode = ProgressionManager.GameModes.Normal; // outlives a test
        world.Dispose();
    }

    private void Play(string song)
    {
        foreach (string note in song.Split(' '))
        {
            // Bars are numbered from 1 in the order of the list: E is at index 2 and so B3, and C2
            // at index 7 is B8. A note missing from the list gives B0, which isn't a bar of the
            // song.
            world.Click(Find<MusicGameShellNote>($"B{Array.IndexOf(["C", "D", "E", "F", "G", "A", "B", "C2"], note) + 1}").Transform.Position, frames: 50);
        }
    }

    [Fact]
    public void TheBandHearsAllItsSongsBack()
    {
        Resort.Open("Beach/UnderThePalms");
        world.Run(seconds: 1);
        var (sign, singer) = (Find<Engine.Text>("Progress"), Find<CoconutCrab>("S1").Transform.Find("Body"));
        float below = singer.Position.y;
        Play("E D C"); // nobody is there yet
        // This is the band's first song, but played too early it must not count.
        Assert.Equal("1 of 4", sign.Value);
        world.Run(3.5f);
        // These four notes call the band. The singer then has to rise by more than 0.3, which the
        // other band tests use as their sign too.
        Play("G F E B");
        world.Run(1f);
        Assert.True(singer.Position.y > below + 0.3f);
        // The last note is the high C instead of the low one, so the sign must still say "1 of 4"
        // when the loop starts.
        Play("E D C2"); // nearly
        var signs = new List<string>();
        foreach (string song in new[] { "E D C", "C E G", "G G A G", "E G C2 A" })
        {
            // Noted before each song is played, so the list shows which song was due and proves
            // that each one moved the sign on by one.
            signs.Add(sign.Value);
            Play(song);
        }
        Assert.Equal(["1 of 4", "2 of 4", "3 of 4", "4 of 4"], signs);
        world.Run(2f);
        Assert.Equal("Free\nPlay!", sign.Value);
        Assert.True(IsDone("CrabBand"));
        // With all songs done, the singer is back down to within 0.05 of where it began.
        Assert.Equal(below, singer.Position.y, 0.05f);
    }

    [Fact] // for a while the other hand had the pointer, and the button is up since
    public void TheBandHearsAMalletThatWaitedAside()
    {
        Resort.Open("Beach/UnderThePalms");
        world.Run(seconds: 1);
        world.Take(Find<PickupableItem>("BandMallet"));
        // Presses and releases the right button twice, with the main button up after each change,
        // so the mallet has been put aside and brought back by the time it plays.
        foreach (bool isDown in new[] { true, false, true, false })
        {
            Input.Mouse.Report(MouseControl.Right, isDown);
            world.Step(20);
            world.HoldButton(false);
        }
        var singer = Find<CoconutCrab>("S1").Transform.Find("Body");
        float below = singer.Position.y;
        // The same call as G F E B, written as bar names.
        foreach (string bar in new[] { "B5", "B4", "B3", "B7" })
        {
            world.PointAt(Find<MusicGameShellNote>(bar).Transform.Position, 60);
            // With the pointer resting on the bar, a short press of the key makes the stroke. The
            // pause after it keeps the strokes apart.
            world.HoldKey(Key.E, 0.1f);
            world.Run(0.3f);
        }
        world.Run(1f);
        Assert.True(singer.Position.y > below + 0.3f);
    }

    [Fact]
    public void TheBandHearsEachNoteOnceHoweverOftenItsGuestHasBeenAway()
    {
        Resort.Open("Beach/UnderThePalms");
        world.Run(seconds: 1);
        foreach (string place in new[] { "Resort", "Beach", "Resort", "Beach" })
        {
            MultiSceneController.Instance.DoSceneGroupTransition(place, optionalLinkedZoneData: place == "Beach" ? Assets.Load<TeleportZoneData>("Beach/UnderThePalms") : null);
            // The transition takes many frames, so the loop waits until the place is open and is
            // also the one asked for.
            world.RunUntil(() => Resort.IsOpen && MultiSceneController.Instance.CurrentSceneGroup.Name == place);
        }
        world.Run(seconds: 1);
        var (xylophone, singer) = (Find<XylophoneController>("HandXylophone"), Find<CoconutCrab>("S1").Transform.Find("Body"));
        float below = singer.Position.y;
        // If earlier visits left a listener behind, each stroke would be heard more than once and
        // the call would no longer be G F E B.
        foreach (string note in new[] { "G", "F", "E", "B" })
        {
            // The result tells whether the stroke was accepted, so a refused one fails here and
            // not only at the singer.
            Assert.True(xylophone.HitByMallet(xylophone.Transform.Find(note).Get<Collider>(), 1f));
            world.Run(0.3f);
        }
        world.Run(1f);
        Assert.True(singer.Position.y > below + 0.3f);
    }

    [Fact]
    public void OutsideDemosCrabsOnlySit()
    {
        Resort.Open("Beach/AtTheWater");
        world.Run(seconds: 1);
        // Inactive objects are searched too: outside a demo the dancers must be gone, not merely
        // hidden.
        Assert.Empty(World.Current.Scenes.FindAll<CrabWaitForDanceParty>(includeInactive: true));
        Assert.True(Find<SetStateInDemoMode>("CrabParty").Transform.Find("Lagoon").Get<ClipPlayer>().IsPlayingClip("crabsits"));
    }

    [Fact]
    public void ADemoEndsWithADance()
    {
        // The mode has to be set before the beach opens. It shows in the bin's label below, which
        // counts to 4 and not to 8.
        FenBuildInfo.GameMode = ProgressionManager.GameModes.Demo;
        Resort.Open("Beach/AtTheWater");
        world.Run(seconds: 1);
        var (crab, music) = (Find<CrabWaitForDanceParty>("Sun"), FinaleMusicController.Instance);
        var shared = QuillfenVR.Brain.BrainManager.Instance.GlobalVariableListStatus;
        bool Dances() => crab.Get<ClipPlayer>().IsPlayingClip("crabdances");
        Assert.Equal("0 out of 4\n Recycled", Find<BeachTrashController>("RecyclingBin").GetBelow<Engine.Text>().Value);
        // Fails if either the dance or the music has begun early; the check at the end likewise
        // wants both to have stopped.
        Assert.False(Dances() || music.IsMusicPlaying);
        // The show has no method to call here: one shared variable starts it and another stops it.
        shared.SetVariable("DemoStartPartySequence", true);
        world.Run(seconds: 1);
        Assert.True(Dances() && music.IsMusicPlaying);
        shared.SetVariable("DemoStopAllCoroutines", true);
        world.Run(seconds: 1);
        Assert.False(Dances() || music.IsMusicPlaying);
    }

    [Fact]
    public void TheBandHearsWhatIsCarriedToIt()
    {
        Resort.Open("Beach/UnderThePalms");
        world.Run(seconds: 1);
        var (bars, singer) = (Find<XylophoneController>("HandXylophone"), Find<CoconutCrab>("S1").Transform.Find("Body"));
        float below = singer.Position.y;
        foreach (string note in new[] { "G", "F", "E", "B" })
        {
            bars.HitByMallet(bars.Transform.Find(note).Get<Collider>(), 2f);
            world.Run(0.4f);
        }
        world.Run(1f);
        Assert.True(singer.Position.y > below + 0.3f);

        // The band sings a song, note by note on its board, which is empty until the next one.
        var notes = Find<CoconutCrabManager>().Transform.Find("Board/Row").Children.ToArray();
        world.Run(2f);
        // Two seconds on, at least one note of the song is showing; three seconds later the board
        // must be empty again.
        Assert.Contains(notes, static n => n.SceneObject.ActiveSelf);
        world.Run(3f);
        Assert.DoesNotContain(notes, static n => n.SceneObject.ActiveSelf);
    }

    [Theory]
    [InlineData(-1f, 0f, false)] // to the bottom and on, with the button held
    [InlineData(-0.16f, 0f, true)]
    [InlineData(-0.16f, 0.5f, false)]
    public void ADolphinLeapsForARing(float down, float back, bool letsGo)
    {
        Resort.Open("Beach/AtTheDolphins");
        world.Run(seconds: 1);
        var lever = Find<GrabbableHinge>("Lever");
        world.PointAt(lever.Transform.ToWorldPoint(new Vector3(0f, 0.25f, -0.03f)), 110);
        world.HoldButton(true);
        Push(down);
        // Covers both kinds of row: pushed all the way down, the lever frees itself though the
        // button is still held, while at -0.16 it must still be in the hand.
        Assert.Equal(down == -1f, !lever.IsHeld);
        // A push of 0 moves nothing but still takes its 30 frames, so the first two rows wait
        // here.
        Push(back);
        if (letsGo) world.HoldButton(false);
        float highest = float.MinValue;
        // Dolphins exist only while they leap, so they are looked up afresh every 0.1 seconds for
        // 4 seconds. If none appears, the height stays at float.MinValue and the range check
        // fails.
        for (int i = 0; i < 40; i++)
        {
            world.Run(0.1f);
            foreach (var dolphin in World.Current.Scenes.FindAll<DolphinController>()) highest = MathF.Max(highest, dolphin.Transform.Position.y);
        }
        Assert.InRange(highest, 1f, 2f);
        Assert.True(IsDone("DolphinLeap"));
        Assert.Empty(World.Current.Scenes.FindAll<DolphinController>());

        // Spreads the way over 30 frames, in halves of the picture's height: -1 moves the mouse by
        // half the height in all, -0.16 by 8 percent of it.
        void Push(float up) => world.PushMouse(new(0f, up / 30f * Rig.HMDCamera.PixelHeight * 0.5f), frames: 30);
    }
}
