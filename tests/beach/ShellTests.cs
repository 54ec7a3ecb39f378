/*
 * Tries out what lies at the water's edge with simulated mouse and keys: the shells that sound,
 * the one that tells a story, the hermit crabs, the crab maker and the surf. The constructor opens
 * the zone and lets it run for a second; tests then point, hold, release and wait, since the
 * results come only as the world runs. One test saves and goes on in a second world, so the
 * helpers search the current world instead of keeping objects.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Beach;

/// <summary>What lies along the water's edge.</summary>
public sealed class ShellTests : IDisposable
{
    private const int Slot = 5;

    /// <summary>
    /// Not readonly: the test that saves puts a second world here, and Dispose then ends that one.
    /// </summary>
    private TestWorld world = new();

    public ShellTests()
    {
        Resort.Open("Beach/AtTheShells");
        world.Run(seconds: 1);
    }

    public void Dispose()
    {
        ContinueSavedGame.Slot = -1;
        SaveLoadHelper.DeleteSaveState(Slot);
        world.Dispose();
    }

    [Fact]
    public void ThePaintedSongIsPlayedWithTheMouse()
    {
        var crab = Find<ShellNoteSequenceDetector>("ShellRow").Transform.Find("Crab/Body");
        float hidden = crab.Position.y;
        // Six strokes for a song of five: Green, Yellow, Blue, White, Red. The song is checked as
        // undone before each stroke, so the wrong first one must neither finish it nor spoil the
        // rest.
        foreach (string shell in new[] { "Red", "Green", "Yellow", "Blue", "White", "Red" }) // the first is a mistake
        {
            world.PointAt(Find<MusicGameShellNote>(shell).Transform.GetBelow<MeshRenderer>().Bounds.center, 80);
            Assert.False(IsDone("ShellSongPlayed"));
            world.HoldButton(true);
            world.HoldButton(false);
            world.Run(0.3f);
        }
        Assert.True(IsDone("ShellSongPlayed"));
        Assert.True(crab.Position.y > hidden + 0.5f);
        world.Run(4f);
        Assert.Equal(hidden, crab.Position.y, 0.01f);
    }

    [Fact] // on its way back from the shell's side, the mallet rose past it
    public void AStrokeSoundsOnceAlsoFromTheSide()
    {
        var shell = Find<MusicGameShellNote>("White");
        int hits = 0;
        shell.OnShellHit += (_, _, _) => hits++;
        world.Take(Find<PickupableItem>("Mallet"));
        // Two strokes from beside the shell, at different heights, must give two hits in all; a
        // stroke that sounded twice would make three.
        foreach (float up in new[] { -0.04f, 0f })
        {
            world.PointAt(shell.Transform.GetBelow<MeshRenderer>().Bounds.center + shell.Transform.ToWorldDirection(new Vector3(-0.07f, up, 0.025f)), 40);
            world.HoldKey(Key.E, 0.03f);
            world.Run(0.6f);
        }
        Assert.Equal(2, hits);
    }

    [Fact]
    public void AShellBeforeTheFaceTellsItsStory()
    {
        world.Take(Find<SeashellStoryController>("TalkingShell"));
        world.Run(1f);
        // Being held isn't enough; the story is told while Space is down as well.
        Assert.False(IsTelling());
        Input.Keys.Report(Key.Space, true);
        world.Run(2f);
        Assert.True(IsTelling());
        Input.Keys.Report(Key.Space, false);
        world.HoldButton(false);

        static bool IsTelling() => World.Current.Scenes.FindAll<AudioSourceHelper>().Any(static s => s.IsPlaying && s.Clip.Name.StartsWith("shell_"));
    }

    [Fact]
    public void AHermitCrabWithoutItsHouseStaysSo()
    {
        var crab = Find<HermitCrabController>("SnailCrab");
        Assert.True(HermitCrabController.HasShell(crab.WorldItem));
        // Lifting the crab gently and letting go must leave its house on, as the next step takes
        // the house from its attach point.
        world.PointAt(crab.Transform.ToWorldPoint(new(0f, 0.03f, -0.08f)), 110);
        world.HoldButton(true);
        Assert.True(crab.GrabbableItem.IsCurrInHand);
        world.HoldButton(false);
        world.Run(0.5f);

        var house = crab.ShellAttachPoint.FirstAttachedItem;
        world.Take(house);
        Assert.True(house.PickupableItem.IsCurrInHand);
        world.PutOn(Find<HermitCrabController>("SpireCrab").Transform.Position + new Vector3(0.1f, 0f, -0.2f));
        Assert.False(HermitCrabController.HasShell(crab.WorldItem));

        // Counted before saving, so that the comparison shows whether the reopened beach has
        // gained or lost any.
        int[] brought = CountWhatTheSeaBrings();
        SavedGame.Save(Slot);
        world.Dispose();
        world = SavedGame.Open("Beach/AtTheShells", Slot, day: 1, seconds: 1f);
        Assert.Equal(brought, CountWhatTheSeaBrings());
        // Found by name again, since the crabs from before belonged to the disposed world.
        Assert.Equal([false, true], new[] { "SnailCrab", "SpireCrab" }.Select(static n => HermitCrabController.HasShell(Find<WorldItem>(n))));
    }

    [Fact]
    public void AShakenCrabLosesItsHouse()
    {
        var crab = Find<HermitCrabController>("SnailCrab");
        world.PointAt(crab.Transform.ToWorldPoint(new(0f, 0.03f, -0.08f)), 110);
        world.HoldButton(true);
        var held = crab.Transform.Position;
        Assert.True(HermitCrabController.HasShell(crab.WorldItem));
        var aside = Rig.HMDCamera.Transform.Right * 0.35f;
        // Carries the crab 1.05 to one side in 45 steps, about 0.023 a step, and it keeps its
        // house.
        world.PointAt(held - (3f * aside), 45); // briskly, as one carries it to the table, and back
        world.PointAt(held, 45);
        Assert.True(HermitCrabController.HasShell(crab.WorldItem));
        // Swings between 0.35 on either side in 12 steps, so 0.7 at about 0.058 a step, two and a
        // half times as fast as the carrying, and with five turns.
        for (int i = 0; i < 6; i++) world.PointAt(held + (i % 2 == 0 ? aside : -aside), 12);
        Assert.False(HermitCrabController.HasShell(crab.WorldItem));
    }

    [Fact]
    public void TwoShellsMakeAThird()
    {
        var maker = Find<CrabCreatorController>("CrabMaker").Transform;
        foreach (var (shell, nest) in new[] { ("DottedHouse", "B"), ("EmptyHouse", "A") })
        {
            // Pushed with no shell in the nests and then with one; neither may make anything.
            Push();
            Assert.Empty(Bred()); // one is missing yet
            world.Take(Find<PickupableItem>(shell));
            world.PutOn(maker.Find(nest).Position);
        }
        world.Run(3f);
        Push();
        // Follows the first push at once, and Single below shows that it adds no second shell.
        Push(); // too soon
        Assert.Single(Bred());

        void Push() => world.Click(maker.Find("Push/Button").Position);

        static ColorableGradientItem[] Bred() =>
            [.. World.Current.Scenes.FindAll<ColorableGradientItem>().Where(static s => s.Name.StartsWith("BredHouse", StringComparison.Ordinal))];
    }

    /// <summary>
    /// Gives one count for each kind, in this fixed order, so two arrays can be compared directly.
    /// </summary>
    private static int[] CountWhatTheSeaBrings() =>
        [.. new[] { "Shell", "Conch", "Starfish" }.Select(static kind => World.Current.Scenes.FindAll<PickupableItem>().Count(i => i.WorldItem.Data.Name == kind))];

    [Fact]
    public void OneThatLiesOnItsBackHopsUp()
    {
        var crab = Find<HermitCrabController>("SpireCrab");
        // The house goes first, so that the bare crab is what is laid on its back.
        crab.ShellAttachPoint.DestroyChildren(playEffects: false);
        crab.Get<Body>().SetPose(crab.Transform.Position + (Vector3.Up * 0.08f), Quaternion.Euler(0f, 0f, 180f));
        world.Run(2f);
        // Up.y is 1 when upright and -1 when upside down; after two seconds the crab hasn't
        // righted itself yet.
        Assert.True(crab.Transform.Up.y < 0.25f);
        world.Run(5f);
        Assert.True(crab.Transform.Up.y > 0.9f);
    }

    [Fact]
    public void TheSurfBringsNewShellsForThoseThatAreTaken()
    {
        var surf = Find<SeashellCollectingController>();
        world.Run(3f);
        var zone = surf.GetBelow<BaseCollectionZone>();
        int before = Count();
        Assert.True(before >= 2);
        // Copied to an array first, because Shells() reads the zone's live list, which may change
        // as shells are moved out of it.
        foreach (var shell in Shells().ToArray()) shell.Get<Body>().Position += new Vector3(-4f, 1f, 0f);
        world.Run(2f);
        Assert.True(Count() >= 2);

        int Count() => Shells().Count();
        IEnumerable<WorldItem> Shells() =>
            zone.ActivePhysicsItemsTriggerInfo.Select(static i => i.PhysicsItem.WorldItem).Where(static i => i.Data.Name == "Shell");
    }
}
