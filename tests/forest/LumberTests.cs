/*
 * Drives the lumber yard's chopping block, log launcher, splitter, press and targets with a
 * simulated mouse and tracked hands. xUnit makes a new instance for each case, so the constructor
 * opens the yard in a fresh world and gives it 2 seconds before the test begins, and Dispose ends
 * that world. A test finds its station through At, acts on it, runs the world on, and then reads
 * attach points, item names or the time scale. The stations answer over several frames, so the
 * waits belong to what is tested.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Forest;

/// <summary>Chopping, pressing, throwing, and trees of one's own design.</summary>
public sealed class LumberTests : IDisposable
{
    private readonly TestWorld world = new();

    public LumberTests()
    {
        // The field's initializer has already made the world by now, so the resort opens inside
        // it.
        Resort.Open("Forest/LumberYard");
        world.Run(2f);
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// First throws when no component in the yard has that name, so a renamed station fails here
    /// and not in a later assertion.
    /// </summary>
    private T At<T>(string name) where T : Component => world.FindAt<T>("LumberYard").First(c => c.Name == name);

    [Fact]
    public void TheMouseChopsALogAndTakesThePrize()
    {
        var block = At<TestOfStrengthChop>("TestOfStrength").GetBelow<AttachPoint>();
        var log = block.FirstAttachedItem;
        world.PointAt(log.Transform.Position + (Vector3.Up * 0.1f), 90);
        world.Run(2f);
        Assert.True(log); // who only looks at it chops nothing
        world.HoldButton(true);
        world.Run(0.1f);
        world.HoldButton(false);
        world.Run(2f);
        Assert.False(log);
        // The prize takes the log's place on the same attach point. Which of the five it is
        // depends on the blow, and that is left to the tests of speed below.
        var prize = block.FirstAttachedItem.Get<PickupableItem>();
        Assert.Contains(prize.WorldItem.Data.Name, (string[])["Splinter", "WoodSpoon", "SpinningTop", "WoodBear", "WoodTrophy"]);

        world.Take(prize);
        world.PointAt(At<Component>("LumberYard").Transform.ToWorldPoint(new(0f, 1f, 0.7f)), 120);
        // The prize is let go away from the block, whose place is then empty, and within 2 seconds
        // a new log must stand there.
        world.HoldButton(false);
        world.Run(2f);
        Assert.Equal("ChopLog", block.FirstAttachedItem.WorldItem.Data.Name);

        // Who overlooks a prize may chop again all the same.
        log = block.FirstAttachedItem;
        world.PointAt(log.Transform.Position + (Vector3.Up * 0.1f), 120);
        world.HoldButton(true);
        world.Run(0.1f);
        world.HoldButton(false);
        // The log just struck is a ChopLog itself, so without the first half this wait would be
        // over before anything was chopped.
        world.RunUntil(() => !log && block.FirstAttachedItem is { } next && next.WorldItem.Data.Name == "ChopLog");
    }

    [Fact]
    public void TheMouseChopsALogInTheAir()
    {
        world.Press(At<LogLauncher>("LogLauncher").GetBelow<PushableButton>());
        var log = Find<ChoppableLog>();
        int chops = 0;
        // The log is gone once it is chopped through, perhaps in the middle of a round, so each
        // use asks again whether it still exists.
        while (log)
        {
            for (int i = 0; i < 30 && log; i++) world.PointAt(log.Transform.ToWorldPoint(new(0f, 0.1f, 0f)), 1);
            // Moves 0.6 aside, so that the next round comes at the log with a new stroke instead
            // of resting on it.
            if (log) world.PointAt(log.Transform.Position + new Vector3(0.6f, 0f, 0f), 15);
            // Read only while the log exists. If the third chop destroys it during the aiming
            // above, the count stays at the 2 of the round before.
            if (log) chops = log.NumberOfChops;
        }
        Assert.InRange(chops, 2, 8);
    }

    [Theory] // frames of the hand's way through half a metre, and what the log becomes
    [InlineData(90, "Splinter WoodSpoon")]
    [InlineData(5, "WoodBear WoodTrophy")]
    public void TheFasterTheHandTheBetterThePrize(int frames, string prizes)
    {
        var block = At<TestOfStrengthChop>("TestOfStrength").GetBelow<AttachPoint>();
        TrackedPlayer.Reach(block.Transform.Position + (Vector3.Up * 0.65f), 40, grip: false);
        world.Run(1f);
        // From 0.65 down to 0.15 above the block in 90 frames is about 0.006 a frame, in 5 frames
        // 0.1. That difference alone must decide the prize.
        TrackedPlayer.Reach(block.Transform.Position + (Vector3.Up * 0.15f), frames, grip: false);
        world.Run(3f);
        // Looks for the item's name within the row's text, so either of the two will do, while a
        // log left whole is a ChopLog and fails.
        Assert.Contains(block.FirstAttachedItem.WorldItem.Data.Name, prizes);
    }

    [Theory] // frames of the mouse's way down
    [InlineData(40, "Splinter WoodSpoon")]
    [InlineData(5, "WoodBear WoodTrophy")]
    public void TheFasterTheMouseTheBetterThePrize(int frames, string prizes)
    {
        var block = At<TestOfStrengthChop>("TestOfStrength").GetBelow<AttachPoint>();
        world.PointAt(block.Transform.Position + (Vector3.Up * 0.15f), 60);
        world.Run(1f); // the hand is raised
        // Taken once the hand is up, so that only the turn of the head during the stroke is
        // measured.
        var sight = Rig.Head.Transform.Forward;
        // The doubled braces come out single: 5 frames give "0: { mouse: { push: [0 -200] in: 5 }
        // }".
        Play($"0: {{ mouse: {{ push: [0 -200] in: {frames} }} }}");
        world.Run(4f);
        Assert.InRange(Vector3.Angle(sight, Rig.Head.Transform.Forward), 0f, 12f); // the eyes don't follow the hand down to the ground
        Assert.Contains(block.FirstAttachedItem.WorldItem.Data.Name, prizes);
    }

    [Fact]
    public void ThereIsOnePrizeAlsoAfterAWalk()
    {
        var block = At<TestOfStrengthChop>("TestOfStrength").GetBelow<AttachPoint>();
        world.GoTo("Forest/AtTheRiver");
        world.GoTo("Forest/AtTheLumberYard");
        // Splinters may lie about already, so the test compares two counts. Leaving and coming
        // back must not make one log yield two prizes.
        int before = Prizes();
        // Breaks the log directly, with no blow that could have a strength.
        block.FirstAttachedItem.Get<BreakableItem>().Break();
        world.Run(0.5f);
        Assert.Equal(before + 1, Prizes());

        int Prizes() => world.FindAt<PickupableItem>("LumberYard").Count(static i => i.WorldItem.Data.Name == "Splinter");
    }

    [Fact]
    public void ThereIsFirewoodInLogsUntilTheCampFireHasBurned()
    {
        var block = At<LogSplitterController>("LogSplitter").GetBelow<AttachPoint>();
        Split();
        Assert.Equal("FireLog", Assert.Single(block.Attachments).ChildItem.WorldItem.Data.Name);

        // Until this goal is done, splitting gives a single FireLog, as asserted above. From here
        // on the outcome is drawn by chance.
        Complete("FireBurned");
        var firewood = block.FirstAttachedItem;
        // Clears the block by hand: the firewood is detached first and then set down half a metre
        // higher and a metre off.
        firewood.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        firewood.PickupableItem.Rigidbody.SetPose(firewood.Transform.Position + new Vector3(0f, 0.5f, -1f), Quaternion.Identity);
        world.Run(3f);
        var found = new HashSet<string>();
        for (int seed = 0; seed < 12; seed++)
        {
            // Works on a copy of the list, since destroying a piece takes it off the block while
            // the loop is running.
            foreach (var piece in block.Attachments.ToArray()) EngineObject.DestroyNow(piece.ChildItem.SceneObject);
            block.ForceRefill(immediate: true, playAudio: false);
            // Seeded right before the split, so that neither the refill nor an earlier round has a
            // say in what this seed brings.
            SharedRandom.Seed(seed);
            Split();
            found.Add($"{block.Attachments.Count} {block.FirstAttachedItem.WorldItem.Data.Name}");
        }
        // The set keeps each outcome once, as the number of pieces and the name of the first.
        // Twelve seeds must bring all three kinds and no other, and sorting makes up for the set
        // having no order.
        Assert.Equal(["1 SpinningTop", "1 WoodBear", "4 WoodPlank"], found.Order());

        void Split()
        {
            block.FirstAttachedItem.Get<BreakableItem>().Break();
            world.Run(0.5f);
        }
    }

    [Fact]
    public void ALogFliesSlowlyUntilSomebodyLeaves()
    {
        var launcher = At<LogLauncher>("LogLauncher");
        var slowDown = QuillfenVRStorage.Instance.TimeScaleLens;
        // The normal step, kept to show later that the slow motion restores the length of the
        // physics step as well as the time scale.
        float step = Time.StepLength;
        Launch();
        Assert.Equal(0.25f, (float)slowDown);
        world.Run(1.5f);
        Assert.InRange(World.Current.Scenes.FindAll<ChoppableLog>().Single().Transform.Position.y - launcher.Transform.Position.y, 1.3f, 2f);
        Launch();
        Assert.Single(World.Current.Scenes.FindAll<ChoppableLog>()); // one at a time

        // Switching the launcher off in mid-flight must end the slow motion at once, with no frame
        // run in between, and take the log away.
        launcher.SceneObject.SetActive(false);
        Assert.Equal((1f, step), ((float)slowDown, Time.StepLength));
        Assert.Empty(World.Current.Scenes.FindAll<ChoppableLog>());

        launcher.SceneObject.SetActive(true);
        // A shaken globe slows the world down, too, and one of the two ends first.
        SimulationTimeManager.Instance.SetTimeIsSlowed(true, 2f);
        Launch();
        Assert.Single(World.Current.Scenes.FindAll<ChoppableLog>());
        // Long enough for both slowdowns to end. Whichever ends last must leave the normal scale
        // and step, not the slowed values that it may have met when it began.
        world.Run(5f);
        Assert.Equal((1f, step), ((float)slowDown, Time.StepLength));

        void Launch() => world.PushIn(launcher.GetBelow<PushableButton>());
    }

    [Fact]
    public void ThePressMakesWoodEvenOfShrubs()
    {
        var cone = At<PickupableItem>("Pinecone");
        cone.Add<ShrubItem>();
        world.Step(3);
        Assert.NotNull(At<WoodMaker>("WoodMaker").GetBelow<AttachItemAssimilator>().Assimilate(cone.WorldItem));
        Assert.NotNull(cone.Get<AttachItem>().ForceAttachTo(At<AttachPoint>("Plate"), playEffects: false, mute: true));
        // Swings the press to the end of its hinge, which is what a hand on the lever would do.
        At<WoodMaker>("WoodMaker").GetBelow<GrabbableHinge>().TweenToNormalizedAxisValue(1f, tweenTime: 0.2f);
        world.Run(1f);
        Assert.Equal("Pine Cone", cone.WorldItem.ItemName);
        Assert.Contains(cone.AllBelow<MeshRenderer>(), static r => r.IsActive && r.SharedMaterial?.Name == "WoodTest");
        // Unlike the check above, this one takes in inactive renderers too, so leaves that are
        // merely hidden would fail it.
        Assert.DoesNotContain(cone.AllBelow<MeshRenderer>(), static r => r.SharedMaterial?.Name == "Leaves");
    }

    [Fact]
    public void TargetsComeOneByOne()
    {
        for (int i = 1; i <= 4; i++)
        {
            // Single is part of the test: two targets at once would throw. The labels must run
            // from 1 to 4, and after the fourth none may follow.
            var target = world.FindAt<LogTarget>("LumberYard").Single();
            Assert.Equal($"{i}", target.Label.Value);
            target.Breakable.Break();
            world.Step(2);
        }
        Assert.Empty(world.FindAt<LogTarget>("LumberYard"));
    }
}
