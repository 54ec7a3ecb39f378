/*
 * Checks the two memory games of the garden, one with stones that are hit and one with crystals
 * that are held to stones. Arrive goes to a zone and returns the game nearest to the head, which
 * the tests then play by dropping bodies on the targets or with the simulated mouse. Hit and
 * Repeat play whole patterns, while the mouse tests listen to OnHit and compare the order of
 * touches, so that a double or a stray one shows. A finished game opens the way to the mast, which
 * IsMastOpen reads from the link between the two zones.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Toys;

/// <summary>Stones that show which of them to hit.</summary>
public sealed class SimonTests : IDisposable
{
    private readonly TestWorld world = new();

    public SimonTests() => Resort.Open("GamesGarden");

    public void Dispose() => world.Dispose();

    private static bool IsMastOpen =>
        TeleportManager.Instance.IsLinkBetweenZonesActive(Assets.Load<TeleportZoneData>("GamesGarden/AtTheStones"), Assets.Load<TeleportZoneData>("GamesGarden/OnTheMast"));

    /// <summary>
    /// The garden has more than one of these games, so the player has to be at the zone before the
    /// nearest one is chosen.
    /// </summary>
    private SimpleSimonGame Arrive(string zone)
    {
        world.GoTo("GamesGarden/" + zone);
        return world.Scenes.FindAll<SimpleSimonGame>().MinBy(static g => Vector3.Distance(g.Transform.Position, Rig.Head.Transform.Position));
    }

    /// <summary>
    /// Sends the body down on the stone's head from 0.25 above. At 2 m/s it needs about an eighth
    /// of a second, so the 0.25 s that are run are enough for one hit.
    /// </summary>
    private void Hit(SimonTarget stone, Body with)
    {
        var head = stone.Transform.Find("Head").Position;
        with.SetPose(head + (Vector3.Up * 0.25f), Quaternion.Identity);
        with.Velocity = Vector3.Down * 2f;
        world.Run(seconds: 0.25f);
        with.SetPose(head + new Vector3(0f, 0.3f, 0f) + (stone.Transform.Forward * 1.5f), Quaternion.Identity); // or it would fall on it once more
        with.Velocity = Vector3.Zero;
    }

    /// <summary>Each time one entry more, up to the whole pattern.</summary>
    private void Repeat(SimpleSimonGame game, int first, int[] pattern, Action<int> hit)
    {
        // With first = 2 and the pattern 2, 3, 0 this hits 2, 3 and then 2, 3, 0. With first = 1
        // it would begin with 2 alone.
        for (int length = first; length <= pattern.Length; length++)
            foreach (int stone in pattern[..length]) hit(stone);
        // Waits only once the game is complete, for its closing routines to end, and for no more
        // than 400 steps. After an earlier pattern it returns at once.
        for (int i = 0; i < 400 && game.AnyRoutinesActive && game.IsComplete; i++) world.Step();
    }

    [Fact]
    public void WhoRepeatsAllTheySingMakesTheFlowerBloom()
    {
        var game = Arrive("AtTheStones");
        var ball = world.Scenes.FindAll<Body>().Where(static b => b.Name == "Ball").MinBy(b => Vector3.Distance(b.Position, game.Transform.Position));
        int completed = 0;
        game.OnCompletedGame += () => completed++;

        Assert.False(IsMastOpen);

        // A wrong one, and it begins anew.
        Hit(game.Targets[2], ball);
        // The pattern goes on with 3 after 2, so 0 is the mistake.
        Hit(game.Targets[0], ball);

        // Nor does it go on in the middle for who asks to hear it again.
        Hit(game.Targets[2], ball);
        // Asking again drops the 2 that was just hit. If it still counted, the 2 that Repeat
        // begins with would be taken for a wrong second entry.
        game.ShowHint();
        foreach (int[] pattern in (int[][])[[2, 3, 0], [1, 0, 2, 3], [1, 2, 3, 0, 2]])
        {
            // Checked before each of the three patterns, so the game must not be complete after
            // the first or the second.
            Assert.False(game.IsComplete);
            Repeat(game, 2, pattern, i => Hit(game.Targets[i], ball));
        }
        Assert.True(game.IsComplete);
        world.Run(seconds: 2f);
        Assert.True(IsMastOpen);
        world.GoTo("GamesGarden/OnTheMast");
        // The event must come once for the whole game, not once for each pattern.
        Assert.Equal(1, completed);
        game.ShowHint();
        // A finished game has nothing more to show, so asking for a hint must not start the
        // singing again.
        Assert.False(game.AnyRoutinesActive);
        Assert.InRange(game.Transform.Parent.Find("Flower/Bloom").LocalScale.x, 0.9f, 1.2f);
    }

    [Fact]
    public void TheySingForWhoArrivesAndNotForWhoLeaves()
    {
        var game = Arrive("AtTheCrystals");
        world.Run(seconds: 8f);
        game = Arrive("AtTheStones");
        // Nothing sings at the very moment of arrival; it starts within the next 0.7 s, when the
        // player can see it.
        Assert.False(game.AnyRoutinesActive);
        world.Run(seconds: 0.7f);
        Assert.True(game.AnyRoutinesActive);
        world.Run(seconds: 4f);
        world.GoTo("GamesGarden/AtTheDice");
        world.Run(seconds: 0.7f);
        // The song was under way after four seconds, so leaving has to break it off.
        Assert.False(game.AnyRoutinesActive);
    }

    [Theory]
    [InlineData("AtTheStones")]
    [InlineData("AtTheCrystals")]
    public void WhoAsksToHearItAgainSeesThemAll(string zone)
    {
        var game = Arrive(zone);
        world.Click(world.Scenes.FindAll<PushableButton>().MinBy(b => Vector3.Distance(b.Transform.Position, Rig.Head.Transform.Position)));
        Assert.True(game.AnyRoutinesActive);
        world.Run(seconds: 1f);
        // Across the view x runs from 0 to 1, so each stone's top has to be inside it with a
        // margin of 5 percent at both sides.
        Assert.All(game.Targets, static t => Assert.InRange(Rig.HMDCamera.WorldToViewport(t.Top).x, 0.05f, 0.95f));
    }

    /// <summary>
    /// The numbers after the height are the stones to tap. The double 0 makes sure that two taps in
    /// a row count as two, and 0.03 s is a press of only a few frames.
    /// </summary>
    [Theory]
    [InlineData(true, 0.4f, 0.96f, 2, 3, 0, 0, 1)]
    [InlineData(true, 0.4f, 0.96f, 2, 1, 3, 1, 0, 2)]
    [InlineData(true, 0.03f, 0.96f, 2, 3, 0, 0, 1)]
    [InlineData(false, 0.1f, 0.96f, 2, 3, 0, 0, 1)]
    [InlineData(false, 0.1f, 0.5f, 3, 0, 3, 0)]
    public void AMouseTapsStones(bool withStick, float seconds, float height, params int[] stones)
    {
        var game = Arrive("AtTheStones");
        var tapped = new List<int>();
        foreach (var stone in game.Targets) stone.OnHit += (hit, _) => tapped.Add(game.Targets.ToList().IndexOf(hit));
        // The stick is taken from beside this game, as there may be others in the garden.
        if (withStick) world.Take(world.Scenes.FindAll<XylophoneStickController>().First(s => s.Transform.Parent == game.Transform.Parent));
        foreach (int stone in stones)
        {
            world.PointAt(game.Targets[stone].Transform.Position + (Vector3.Up * height), 110);
            Press(withStick, true);
            world.Run(seconds);
            Press(withStick, false);
            world.Run(0.4f);
        }
        // Compares order and number, so a tap that counts twice or hits a neighbor fails too.
        Assert.Equal(stones, tapped);
    }

    [Fact]
    public void WithAMouseOneTouchOfACrystalCountsOnce()
    {
        var game = Arrive("AtTheCrystals");
        var touched = new List<int>();
        foreach (var stone in game.Targets) stone.OnHit += (hit, _) => touched.Add(game.Targets.ToList().IndexOf(hit));
        foreach (int stone in (int[])[1, 3, 0])
        {
            // A crystal is looked up anew for each stone, since one that has touched may be broken
            // by now.
            world.Take(CrystalFor(stone));
            world.PutOn(game.Targets[stone].Transform.Position + (Vector3.Up * 0.85f));
        }
        Assert.Equal([1, 3, 0], touched);
        world.Run(2f);
        Assert.Equal(4, world.Scenes.FindAll<BreakableItem>().Count(static c => c.Name.StartsWith("Crystal", StringComparison.Ordinal))); // each is back in its bed
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void ACrystalThatIsHeldAtItsStoneAndBroughtBackCountsOnce(int stone)
    {
        var game = Arrive("AtTheCrystals");
        var touched = new List<int>();
        foreach (var target in game.Targets) target.OnHit += (hit, _) => touched.Add(game.Targets.ToList().IndexOf(hit));
        var crystal = CrystalFor(stone);
        var nest = crystal.Transform.Position;
        world.Take(crystal);
        // Places at the stone's tip, in its own space: from the side, from straight above it, and
        // at two heights.
        foreach (var spot in (Vector3[])[new(-0.07f, 0.83f, 0f), new(-0.05f, 0.8f, 0f), new(0f, 0.8f, 0f), new(-0.05f, 1.05f, 0f), new(0.05f, 1.05f, 0f)])
        {
            // Each visit is counted by itself, so the failure of one spot isn't hidden by the
            // next.
            touched.Clear();
            world.PointAt(game.Targets[stone].Transform.ToWorldPoint(spot), 30);
            world.Step(40);
            world.PointAt(nest, 30);
            world.Step(30);
            Assert.Equal([stone], touched);
        }
        world.PointAt(game.Targets[stone].Transform.ToWorldPoint(new(0f, 0.6f, 0f)), 30);
        // Cleared after the crystal was brought in, so only touches on the way back are counted.
        touched.Clear();
        world.HoldButton(false); // the hand brings it back, past the tip
        world.Run(2f);
        Assert.Empty(touched);
    }

    [Fact]
    public void ACrystalThatIsLedPastAStoneDoesNotTouchIt()
    {
        var game = Arrive("AtTheCrystals");
        var touched = new List<int>();
        foreach (var target in game.Targets) target.OnHit += (hit, _) => touched.Add(game.Targets.ToList().IndexOf(hit));
        var (yellow, purple) = (game.Targets[1].Transform, game.Targets[3].Transform);
        world.Take(CrystalFor(3));
        world.PointAt(yellow.ToWorldPoint(new(0f, 0.85f, 0f)), 3); // the hand has not come to it when the pointer goes on
        // The hand follows the pointer with a delay, so it passes near the yellow stone without
        // having been meant for it.
        world.PointAt(purple.ToWorldPoint(new(0f, 0.85f, 0f)), 110);
        world.Step(30);
        Assert.Equal([3], touched);
    }

    /// <summary>
    /// A stone's index is also the number of its color. Crystals whose item is switched off can't
    /// be picked up and are passed over.
    /// </summary>
    private CrystalColorItem CrystalFor(int stone) =>
        world.Scenes.FindAll<CrystalColorItem>().First(c => c.Get<PickupableItem>() is { Enabled: true } && CrystalColorItem.IsColor(c.WorldItem, (CrystalColor)stone));

    /// <summary>
    /// With the stick in hand the tap is the E key, and with an empty hand the left button.
    /// </summary>
    private static void Press(bool use, bool isDown)
    {
        if (use) Input.Keys.Report(Key.E, isDown);
        else Input.Mouse.Report(MouseControl.Left, isDown);
    }

    [Fact]
    public void AStoneListensOnlyToCrystalsOfItsColor()
    {
        var game = Arrive("AtTheCrystals");
        Body Crystal(int color)
        {
            CrystalColorItem crystal = null;
            for (int i = 0; i < 300 && crystal == null; i++) // those that fell are broken, and others have to grow
            {
                world.Step();
                crystal = world.Scenes.FindAll<CrystalColorItem>()
                    .FirstOrDefault(c => c.Get<PickupableItem>() is { Enabled: true } && CrystalColorItem.IsColor(c.WorldItem, (CrystalColor)color));
            }
            // One that still sits in its bed has to be detached first, or it would not move freely
            // when it is thrown.
            if (crystal.Get<AttachItem>() is { HasParent: true } item) item.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            return crystal.Get<Body>();
        }
        Hit(game.Targets[1], Crystal(1));
        Hit(game.Targets[1], Crystal(1));
        // The first pattern is 1, 3. The wrong color spoils the round, so the two hits that follow
        // start it over from 1.
        Hit(game.Targets[3], Crystal(0)); // the right stone, but not its color
        Hit(game.Targets[1], Crystal(1));
        Hit(game.Targets[3], Crystal(3));
        // The next pattern is repeated from its first entry on: 0, then 0, 2, then 0, 2, 1. Each
        // hit asks for a fresh crystal, because the last one may have broken.
        Repeat(game, 1, [0, 2, 1], i => Hit(game.Targets[i], Crystal(i)));
        Assert.True(game.IsComplete);
    }
}
