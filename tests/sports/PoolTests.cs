/*
 * Plays the pool's ball games with Skip from the handing over of a ball to its return, and checks
 * above all that no ball is lost or doubled on the way. A game begins when Skip gets a ball into
 * his inventory: first ActiveSport is set while he talks, then GameRunning turns true, and after
 * the end ActiveSport is null again; Begin, Win and the waits follow these stages. Tests about
 * saving write to one slot, dispose the world and open a second one from it. Distances are mostly
 * measured from Here, the zone in which the player stands.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Sports;

/// <summary>Ball games at the pool, against Skip.</summary>
public sealed class PoolTests : IDisposable
{
    private const int Slot = 6;

    private TestWorld world;

    public PoolTests() => Open(-1);

    public void Dispose()
    {
        // The slot is static and outlives the world, so it goes back to -1 for the next test, and
        // the saved state is deleted with it.
        world.Dispose();
        ContinueSavedGame.Slot = -1;
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    private void Open(int slot)
    {
        // The field is overwritten, so whoever calls this again must dispose the old world first.
        // The slot has to be set before the resort opens, which is when a saved state is taken up;
        // -1 starts without one.
        world = new TestWorld();
        ContinueSavedGame.Slot = slot;
        Resort.Open("Sports");
        world.GoTo("Sports/AtThePool");
    }

    private static SportsStationController Station => Find<SportsStationController>();
    private static SportController Sport => Station.ActiveSport;
    private static Vector3 Here => TeleportManager.Instance.CurrentZone.Position;
    /// <summary>
    /// Nearest to the player first, so index 0 is the ball within easiest reach.
    /// </summary>
    private static PickupableItem[] Balls(string name) =>
        [.. World.Current.Scenes.FindAll<PickupableItem>().Where(b => b.Name == name).OrderBy(static b => Vector3.Distance(b.Transform.Position, Here))];

    /// <summary>
    /// Fails unless exactly one ball of this name is within 1.6 of the player; some tests call it
    /// for this check alone.
    /// </summary>
    private static PickupableItem BallHere(string name) => Assert.Single(Balls(name), static b => Vector3.Distance(b.Transform.Position, Here) < 1.6f);

    private void Begin(string ball)
    {
        Station.SportsBot.InventoryController.AddItemToInventory(Balls(ball)[0].WorldItem, instant: true); // pulled along the shelf, it would push others off
        // The pattern also copes with a null sport, as it is until Skip has taken the ball.
        world.RunUntil(static () => Sport is { GameRunning: true });
    }

    /// <summary>Follows the nearest ball with the pointer until it has been batted to where it counts.</summary>
    private void Bat() => world.RunUntil(() =>
    {
        // Balls 2.2 or farther out are left alone. If none is near, the pointer waits at a spot
        // ahead, so that MinBy has something to choose; otherwise it goes to the ball nearest to a
        // point 1.5 up and 0.4 ahead.
        var near = World.Current.Scenes.FindAll<BattedBall>()
            .Select(static b => b.Get<Body>().WorldCenterOfMass)
            .Where(static b => b.z < Here.z + 2.2f)
            .DefaultIfEmpty(Here + new Vector3(0f, 1.5f, 2f));
        world.PointAt(near.MinBy(static b => Vector3.Distance(b, Here + new Vector3(0f, 1.5f, 0.4f))), 1);
        return Sport.Score > 0;
    });

    [Fact]
    public void AMouseHandsOverTheBallAndRallies()
    {
        world.Take(Balls("BigBall")[0]);
        world.PointAt(Station.SportsBot.Transform.Position, 100);
        world.RunUntil(static () => Sport != null);
        world.HoldButton(false);
        world.RunUntil(static () => Sport.GameRunning);
        Bat();

        // Who holds the ball ends the game.
        var ball = Find<BattedBall>().Get<PickupableItem>();
        // Hand 1 seizes the ball in play, and the very next line wants the game stopped, with no
        // step in between.
        Rig.Hands[1].InteractionHandController.ReGrabGrabbable(ball);
        Assert.False(Sport.GameRunning);
        world.RunUntil(static () => Sport == null);
        world.Run(2f);
        // The striped ball may come back under either name, so both are searched, and together
        // they must give one ball in reach.
        var back = Assert.Single(Balls("Ball").Concat(Balls("BigBall")), static b => Vector3.Distance(b.Transform.Position, Here) < 1.6f);
        Assert.True(back.Transform.Position.y > Here.y + 0.5f); // on the tray
    }

    [Fact]
    public void AClickAtTheBallIsASlap()
    {
        Begin("BigBall");
        var ball = Find<BattedBall>().Get<Body>();
        for (int i = 0; i < 1500 && Sport.Score < 3; i++)
        {
            // While the ball is kinematic the pointer waits at a fixed spot ahead instead of
            // following it.
            world.PointAt(ball.IsKinematic ? Here + new Vector3(0f, 1.5f, 2f) : ball.WorldCenterOfMass, 1);
            // The button is down only while the ball comes towards the guest and is within 1.1, so
            // it is released between two slaps and the next one is a new click.
            Input.Mouse.Report(MouseControl.Left, ball.Velocity.z < 0f && Vector3.Distance(ball.WorldCenterOfMass, Here + new Vector3(0f, 1.5f, 0f)) < 1.1f);
            Assert.True(Sport is { GameRunning: true });
            if (i > 90) Assert.InRange(Rig.HMDCamera.WorldToViewport(Station.SportsBot.VoiceController.VoiceAudioSourcHelper.Transform.Position).y, 0f, 1f); // eyes stay on him, however high it flies
        }
        Assert.Equal(3, Sport.Score);
    }

    [Fact]
    public void TheBallThatGoesFirstComesBackFromTheSea()
    {
        static PickupableItem[] Striped() => [.. Balls("BigBall"), .. Balls("Ball"), .. Balls("Ball2")];
        // The striped balls go into the sea, 12 out and 1 down. The volleyball is no use for a
        // first game, so one of them has to be brought back.
        foreach (var ball in Striped()) ball.Rigidbody.SetPose(Here + new Vector3(0f, -1f, 12f), Quaternion.Identity);
        Station.SportsBot.InventoryController.AddItemToInventory(Balls("Volleyball")[0].WorldItem);
        world.Run(1f);
        Assert.Contains(Striped(), static b => Vector3.Distance(b.Transform.Position, Here) < 1.6f);
    }

    [Fact]
    public void BallsAreBattedOverTheNetWithoutHoldingThem()
    {
        // Without this step a volleyball starts no game, since the striped ball comes first.
        Station.UnlockSport(0);
        Begin("Volleyball");
        Bat();
        Sport.GameComplete();
        world.Run(2f);
        Assert.Empty(World.Current.Scenes.FindAll<BattedBall>());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void SkipIsWhereGuestsReachHimBetweenTwoGames(bool isOver)
    {
        Station.UnlockSport(0);
        // Two rounds, as the second must also work from what the first left behind. If isOver is
        // false, the guest walks out of a running game.
        for (int i = 0; i < 2; i++)
        {
            Begin("Volleyball");
            world.Run(1f);
            if (isOver)
            {
                Sport.GameComplete();
                world.RunUntil(static () => Sport == null);
                world.Run(0.1f);
            }
            world.GoTo("Square/AtTheFountain");
            world.Run(2f);
            world.GoTo("Sports/AtThePool");
            world.Run(4f);
            var home = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(Assets.Load<UniqueObjectData>("Sports/SkipAtHome")).Transform.Position;
            Assert.InRange(MathUtils.SetY(Station.SportsBot.Transform.Position - home, 0f).Length, 0f, 0.2f);
        }
    }

    [Fact]
    public void WhoLeavesBeforeAGameBeginsGetsBackTheOneBall()
    {
        Station.UnlockSport(0);
        Station.SportsBot.InventoryController.AddItemToInventory(Balls("Netball")[0].WorldItem);
        world.RunUntil(static () => Sport != null);
        world.Run(0.3f); // he still talks
        world.GoTo("Sports/OnTheCourt");
        world.RunUntil(static () => Sport == null);
        world.Run(3f);
        // Counted over the whole world, so a copy left elsewhere would fail as well.
        Assert.Single(Balls("Netball"));
    }

    /// <summary>The place falls asleep while he still talks, or right after he has put the ball away.</summary>
    [Theory]
    [InlineData(0.3f)]
    [InlineData(3f)]
    public void WhoLeavesForAnotherPlaceBeforeAGameBeginsAndQuitsThereHasTheOneBall(float secondsOfTalk)
    {
        Station.UnlockSport(0);
        Station.SportsBot.InventoryController.AddItemToInventory(Balls("Netball")[0].WorldItem);
        world.RunUntil(static () => Sport != null);
        world.Run(secondsOfTalk);
        world.GoTo("Square/AtTheFountain");
        world.Run(1f);
        // Saved from another place, with the pool left behind; the old world must be gone before
        // the next is opened from the slot.
        SavedGame.Save(Slot);
        world.Dispose();

        Open(Slot);
        world.Run(3f);
        BallHere("Netball");
    }

    [Theory]
    [InlineData("Volleyball")]
    [InlineData("Ball")]
    public void WhoDoesNothingScoresNothing(string ball)
    {
        if (ball != "Ball") Station.UnlockSport(0);
        Begin(ball);
        // The score is looked at twice a second, at most 50 times, and the loop ends early if the
        // game is over.
        for (float time = 0f; time < 25f && Sport != null; time += 0.5f)
        {
            Assert.Equal(0, Sport.Score);
            world.Run(0.5f);
        }
    }

    [Theory]
    [InlineData("Basketball")]
    [InlineData("Netball")]
    [InlineData("Volleyball")]
    [InlineData("Disk")]
    public void TheBallLiesInTheTrayForTheNextGame(string ball)
    {
        Station.UnlockSport(0);
        for (int i = 0; i < 3; i++)
        {
            Begin(ball);
            world.Run(1f);
            Sport.GameComplete();
            world.RunUntil(static () => Sport == null);
            world.Run(5f);
            // Taken relative to the player, so that the ranges describe the tray as a box: 0.43 to
            // either side, 0.64 to 1 high and 0.36 to 0.96 ahead.
            var back = BallHere(ball).Transform.Position - Here;
            Assert.InRange(back.x, -0.43f, 0.43f);
            Assert.InRange(back.y, 0.64f, 1f);
            Assert.InRange(back.z, 0.36f, 0.96f);
        }

        // A mouse gets it there, and hands it over again.
        world.Take(BallHere(ball));
        world.PointAt(Station.SportsBot.Transform.Position, 100);
        world.RunUntil(static () => Sport != null);
    }

    [Fact]
    public void BallsOfOneGameAfterTheOtherAllStayInReach()
    {
        Station.UnlockSport(0);
        string[] balls = ["BigBall", "Volleyball", "Basketball", "Netball"];
        foreach (string ball in balls)
        {
            Begin(ball);
            world.Run(1f);
            Sport.GameComplete();
            world.RunUntil(static () => Sport == null);
            world.Run(5f);
        }
        // The striped ball is left out, as it need not come back under the name it had.
        foreach (string ball in balls[1..])
        {
            var back = Assert.Single(Balls(ball)).Transform.Position - Here;
            Assert.True(back.y > 0.6f && back.Length < 1.6f, $"{ball} lies on no shelf, but {back} from the guest");
        }
    }

    /// <summary>Skip comes along to the dance floor. From there he would throw too far.</summary>
    [Theory]
    [InlineData("Volleyball", 0.2f)] // it still flies to him
    [InlineData("Volleyball", 1f)] // he explains
    [InlineData("Netball", 12f)]
    [InlineData("Volleyball", 56f)] // he says how it went
    [InlineData("Coconut", 1f)]
    public void WhoLeavesForTheDanceFloorFindsTheBallAtThePoolAndSkipTakesItAgain(string ball, float secondsThere)
    {
        Station.UnlockSport(0);
        var hands = Station.SportsBot.InventoryController;
        hands.AddItemToInventory(Balls(ball)[0].WorldItem);
        // A fixed time and not a wait for a state, so that the rows leave at different stages of
        // the same hand-over or game.
        world.Run(secondsThere);
        world.GoTo("Sports/AtTheDance");
        world.Run(3f);
        world.GoTo("Sports/AtThePool");
        world.Run(6f);
        world.Take(BallHere(ball));
        world.PointAt(Station.SportsBot.Transform.Position, 100);
        world.RunUntil(() => hands.CurrentInventory.Count == 1);
    }

    [Fact]
    public void AtTheBasketSkipHoldsOutWhatHeIsGiven()
    {
        world.GoTo("Sports/AtTheBasket");
        world.Run(4f);
        var hands = Station.SportsBot.InventoryController;
        var ball = Balls("Basketball")[0].WorldItem;
        hands.AddItemToInventory(ball);
        world.Run(3f);
        // Here he keeps the ball in his hand instead of starting a sport; going to the pool has to
        // make him give it back.
        Assert.True(hands.IsHoldingOut(ball));

        // Or the next game would clear it away.
        world.GoTo("Sports/AtThePool");
        world.Run(2f);
        Assert.False(hands.IsHoldingOut(ball));
        BallHere("Basketball");
    }

    [Theory]
    [InlineData(0.1f)]
    [InlineData(0.4f)]
    public void WhatSkipIsHandedAtTheBasketBeginsNoGameAtThePool(float secondsThere)
    {
        Station.UnlockSport(0);
        world.GoTo("Sports/AtTheBasket");
        world.Run(4f);
        Station.SportsBot.InventoryController.AddItemToInventory(Balls("Basketball")[0].WorldItem);
        // So short a stay that he has hardly taken the ball when the guest is at the pool, where
        // the same ball would start a game.
        world.Run(secondsThere);
        world.GoTo("Sports/AtThePool");
        world.Run(2f);
        Assert.Null(Sport);
        Assert.Empty(Station.SportsBot.InventoryController.CurrentInventory);
        BallHere("Basketball");
    }

    [Theory]
    [InlineData(null, true)]
    [InlineData("Square/AtTheFountain", false)] // where the guest goes meanwhile
    [InlineData("Sports/AtTheDance", true)] // right after it
    public void WhatAGameKnocksOffTheShelvesLiesThereAgain(string leavesFor, bool isOver)
    {
        Station.UnlockSport(0);
        var balls = new[] { Balls("Basketball")[0], Balls("Netball")[0] };
        var places = Array.ConvertAll(balls, static b => b.Transform.Position);
        Begin("Volleyball");
        // Two game balls are needed, one for the place of each ball knocked off.
        world.RunUntil(static () => World.Current.Scenes.FindAll<BattedBall>().Length > 1);
        balls[0].Rigidbody.SetPose(Here + new Vector3(0f, 0.6f, 3f), Quaternion.Identity); // into the pool
        balls[1].Rigidbody.SetPose(Here + new Vector3(1.8f, 0.2f, 0f), Quaternion.Identity);
        var tossed = World.Current.Scenes.FindAll<BattedBall>();
        for (int i = 0; i < balls.Length; i++) tossed[i].Get<Body>().SetPose(places[i] + new Vector3(0.02f, 0f, 0.02f), Quaternion.Identity); // and takes their place
        world.Run(1f);
        balls[1].Rigidbody.Velocity = new Vector3(2f, 2f, 0f);
        if (isOver) Sport.GameComplete();
        if (leavesFor is not null)
        {
            world.Run(0.2f);
            world.GoTo(leavesFor);
            world.Run(1f);
            world.GoTo("Sports/AtThePool");
        }
        // In the fountain row nothing calls GameComplete, so leaving alone has to end the game.
        world.RunUntil(static () => Sport == null);
        world.Run(2f);
        for (int i = 0; i < balls.Length; i++) Assert.InRange(Vector3.Distance(places[i], balls[i].Transform.Position), 0f, 0.05f);
    }

    [Theory]
    [InlineData("Basketball", 0f, 2.35f, 3.5f)]
    [InlineData("Disk", -1.1f, 1.1f, 2.9f)]
    [InlineData("Netball", -0.55f, 1.3f, 4.8f)]
    public void AFlickOfTheMouseScores(string ball, float x, float y, float z)
    {
        Station.UnlockSport(0);
        Begin(ball);
        for (int i = 0; i < 5 && Sport.Score == 0; i++)
        {
            // After a throw the tray may be empty for a while, so the flick has to wait until a
            // ball lies still there.
            world.RunUntil(() => Balls(ball).Any(InTray));
            world.FlickAt(Array.Find(Balls(ball), InTray), Here + new Vector3(x, y, z));
            world.Run(0.5f);
        }
        Assert.True(Sport.Score > 0);

        // The guest leaves in the middle of it: Skip puts everything away, and gives back the ball.
        world.GoTo("Sports/OnTheCourt");
        world.RunUntil(static () => Sport == null);
        world.Run(3f);
        Assert.Single(Balls(ball), static b => Vector3.Distance(b.Transform.Position, Station.Transform.Position) < 4f);

        // Slower than 0.1 and inside a box before the player: a resting ball 0.8 up and 0.7 ahead
        // counts, one that still rolls does not.
        static bool InTray(PickupableItem b) =>
            b.Rigidbody is { Velocity.Length: < 0.1f }
            && MathF.Abs(b.Transform.Position.x - Here.x) < 0.5f
            && b.Transform.Position.z - Here.z is > 0.2f and < 1.1f
            && b.Transform.Position.y > Here.y + 0.6f;
    }

    [Fact]
    public void ADiskFliesStraightAtTheFarthestTarget()
    {
        Station.UnlockSport(0);
        Begin("Disk");
        var raft = Station.Transform.Find("Disks/Props/Raft/Five/Inside");
        for (int i = 0; i < 5 && Sport.Score < 5; i++)
        {
            world.Run(1.5f);
            world.Take(Balls("Disk").MinBy(static b => Vector3.Distance(b.Transform.Position, Here)));
            for (int frame = 0; frame < 60; frame++) world.PointAt(raft.Position, 1); // it swims
            // The disk gets its speed from the push of the mouse, so the button is released right
            // after the ten frames, while the hand is still moving.
            world.PushMouse(new(0f, 28f), frames: 10);
            world.HoldButton(false);
        }
        Assert.True(Sport.Score >= 5);
    }

    [Fact]
    public void TheStripedBallComesFirstAndTwoSportsMakeAMemory()
    {
        var hands = Station.SportsBot.InventoryController;
        hands.AddItemToInventory(Balls("Volleyball")[0].WorldItem);
        world.Run(1.5f);
        // No striped ball has been played yet, so he starts no sport and hands the volleyball
        // back.
        Assert.Null(Sport);
        world.RunUntil(() => hands.CurrentInventory.Count == 0);

        Win("BigBall");
        Assert.Empty(Station.GetSportsBeaten()); // that was only to get to know each other
        Win("Netball");
        Win("Volleyball");
        // Two wins fill the first set, so the index moves on to 1 and the count in the new set
        // begins at 0.
        Assert.Equal((1, 0), (Station.CurrentSportSetIndex, Station.NumSportsBeatInCurrentSet));
        Assert.Single(World.Current.Scenes.FindAll<MemoryTrophy>());
        SavedGame.Save(Slot);
        world.Dispose();

        Open(Slot);
        world.Run(1f);
        Assert.Equal(["NetGame", "Volley"], Station.GetSportsBeaten().Select(static s => s.Name));
        Assert.Equal(2, World.Current.Scenes.FindAll<SportsBoardSlotController>().Count(static s => s.IsFilled));
        Assert.Equal(50, Station.GetSportsBeaten()[0].HighScore);
    }

    /// <summary>The host has it, and the game has others; neither may change what lies there the next day.</summary>
    [Theory]
    [InlineData("BigBall")]
    [InlineData("Netball")]
    public void WhoQuitsInTheMiddleStillHasTheBall(string ball)
    {
        Station.UnlockSport(0);
        int count = Balls(ball).Length;
        Station.SportsBot.InventoryController.AddItemToInventory(Balls(ball)[0].WorldItem, instant: true);
        // Fewer balls than before means that the scenes no longer hold his, so the saved state has
        // to account for it in some other way.
        world.RunUntil(() => Balls(ball).Length < count); // he has put it away
        SavedGame.Save(Slot);
        world.Dispose();

        Open(Slot);
        world.Run(1f);
        Assert.Equal(count, Balls(ball).Length);
        // The second save falls into a running game, when the game's own balls are about and must
        // not be added to the count.
        Begin(ball);
        world.Run(2f);
        SavedGame.Save(Slot);
        world.Dispose();

        Open(Slot);
        world.Run(1f);
        Assert.Equal(count, Balls(ball).Length);
    }

    /// <summary>He takes it and talks for a while, and puts it away only then.</summary>
    [Theory]
    [InlineData("BigBall", false)]
    [InlineData("Netball", false)]
    [InlineData("Netball", true)]
    public void WhoQuitsBeforeTheGameBeginsHasTheOneBallBeforeThem(string name, bool isTalking)
    {
        Station.UnlockSport(0);
        var ball = Balls(name)[0].WorldItem;
        // Kind and count are read now, because the ball belongs to a world that is gone after the
        // reopening.
        var kind = ball.Data;
        int count = AllOf(kind).Length;
        Station.SportsBot.InventoryController.AddItemToInventory(ball);
        world.RunUntil(() => isTalking ? Sport != null : AttachItem.IsItemAttachedToParent(ball));
        SavedGame.Save(Slot);
        world.Dispose();

        Open(Slot);
        world.Run(1f);
        Assert.Equal(count, AllOf(kind).Length);
        Assert.Contains(AllOf(kind), static b => Vector3.Distance(b.Transform.Position, Here) < 1.6f);
        Assert.Empty(Station.SportsBot.InventoryController.CurrentInventory);
    }

    private static WorldItem[] AllOf(WorldItemData kind) => [.. World.Current.Scenes.FindAll<WorldItem>().Where(i => i.Data == kind)];

    [Fact]
    public void WhoQuitsDuringTheRallyHasTheOneBallBeforeThem()
    {
        static PickupableItem[] Striped() => [.. Balls("BigBall"), .. Balls("Ball"), .. Balls("Ball2")];
        int count = Striped().Length;
        Begin("BigBall");
        world.Run(1f);
        SavedGame.Save(Slot);
        world.Dispose();

        Open(Slot);
        world.Run(3f);
        Assert.Equal(count, Striped().Length);
        var given = Striped().First(static b => Vector3.Distance(b.Transform.Position, Here) < 1.6f);
        Assert.False(given.Rigidbody.HangsInAir);
    }

    private void Win(string ball)
    {
        Begin(ball);
        // The score is set by hand to skip the play. Completing the game only begins its end,
        // hence the wait of up to 30 seconds for a null sport.
        Sport.SetScore(50);
        Sport.GameComplete();
        world.RunUntil(static () => Sport == null, 30f);
        world.Run(0.5f);
    }

    [Fact]
    public void WithACoconutOnePlaysCatch()
    {
        Station.UnlockSport(0);
        Station.SportsBot.InventoryController.AddItemToInventory(Balls("Coconut")[0].WorldItem);
        // Catch is recorded as done without leaving an active sport behind, and the coconut does
        // not stay in his inventory.
        world.RunUntil(static () => IsDone("CatchPlayed"));
        world.Run(2f);
        Assert.Null(Sport);
        Assert.Empty(Station.SportsBot.InventoryController.CurrentInventory);
    }

    [Fact]
    public void TheSealHeadsBackWhatFallsAndSoDoesTheGuest()
    {
        var (ball, seal) = (Balls("BigBall")[0].Rigidbody, Station.Transform.Find("Heading/Seal"));
        ball.SetPose(seal.Position + new Vector3(0.5f, 2f, 0f), Quaternion.Identity);
        ball.Velocity = Vector3.Zero;
        // Dropped from 2 above, the ball has to be headed to rise faster than 2. A z below -2 then
        // means towards the guest, and above 2 away from them.
        world.RunUntil(() => ball.Velocity.y > 2f, 2f);
        Assert.True(ball.Velocity.z < -2f);
        // It has to fall first, or the wait for the guest's header would already be met by the
        // seal's.
        world.RunUntil(() => ball.Velocity.y < -1f, 2f);
        world.RunUntil(() => ball.Velocity.y > 2f, 2f);
        Assert.True(ball.Velocity.z > 2f && Vector3.Distance(MathUtils.SetY(ball.Position, 0f), MathUtils.SetY(Here, 0f)) < 0.6f);

        // Nobody stirs: before long it is there to be taken again.
        world.Run(15f);
        var back = ball.Position - Here;
        Assert.True(back is { x: > -0.6f and < 0.6f, y: > 0.6f and < 1.1f, z: > 0.3f and < 1.1f }, $"the ball is {back} from the guest");

        Station.UnlockSport(0);
        Begin("Netball");
        Assert.False(seal.IsActive);
    }

    [Theory]
    [InlineData("Volleyball")]
    [InlineData("Basketball")]
    [InlineData("Netball")]
    public void TheSealHeadsBackWhatAMouseThrowsAtIt(string name)
    {
        var (ball, seal) = (Balls(name)[0], Station.Transform.Find("Heading/Seal"));
        // Aimed 0.5 above the seal; the ball must be on its way back, faster than 2, within a
        // second.
        world.FlickAt(ball, seal.Position + (Vector3.Up * 0.5f));
        world.RunUntil(() => ball.Rigidbody.Velocity.z < -2f, 1f);
    }
}
