/*
 * Plays the climbing wall with the mouse or directly through the hands, and checks the distance
 * climbed, the key rock and the end of a climb. Open must come first in each test, since it goes
 * to the wall and finds the component that the helpers read. FindNext picks the highest rock
 * within reach, or null if none fits; while there is no key rock, any rock in reach will do.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Mountain;

/// <summary>The wall that never ends.</summary>
public sealed class ClimbingWallTests : IDisposable
{
    private readonly TestWorld world = new();
    private ClimbingWall wall;

    public void Dispose() => world.Dispose();

    private void Open()
    {
        Resort.Open("Summit");
        world.Run(1f);
        world.GoTo("Summit/OnTheWall");
        wall = Find<ClimbingWall>();
    }

    /// <summary>
    /// Looked up anew on each call and without inactive rocks, so a result may be out of date once
    /// the wall has moved.
    /// </summary>
    private ClimbingRock[] Rocks() => [.. wall.AllBelow<ClimbingRock>().Where(static r => r.IsActive)];

    /// <summary>
    /// Measured from the rig's origin, not from the wall, so it tells whether a hand can reach the
    /// rock.
    /// </summary>
    private static float HeightOf(ClimbingRock rock) => Rig.Origin.ToLocalPoint(rock.Transform.Position).y;

    private static GrabbableItem Grip(ClimbingRock rock) => rock.GetBelow<GrabbableItem>(includeInactive: true);

    /// <summary>Within comfortable reach, and higher than some.</summary>
    private ClimbingRock FindNext(bool matches) => Rocks()
        .Where(r => Grip(r) is { IsCurrInHand: false } && HeightOf(r) is > 0.85f and < 1.9f)
        .Where(r => wall.KeyRockData is not { } key || key.CheckForMatchingShapeOrColor(r.Data) == matches)
        .MaxBy(static r => r.Transform.Position.y);

    [Fact]
    public void AMouseClimbsHandOverHandToTheFirstMemory()
    {
        Open();
        SharedRandom.Seed(3); // now and then, no rock within reach fits
        var goal = Assets.Load<GoalData>("Goals/WallClimbed");
        int pulls = 0;
        // Turns in which no rock fits count towards the 150 as well, so the loop ends even if the
        // climb gets stuck.
        for (; pulls < 150 && !GoalManager.Instance.IsGoalCompleted(goal); pulls++)
        {
            if (FindNext(matches: true) is not { } rock)
            {
                world.Run(0.1f);
                continue;
            }
            world.PointAt(Grip(rock).Transform.Position, 45);
            world.HoldButton(true);
            world.Step(10);
            // With the button held, the pointer goes down to 0.25 above the wall's own position
            // and takes the rock along; letting go there leaves the hand free for the next one.
            world.PointAt(MathUtils.SetY(rock.Transform.Position, wall.Transform.Position.y + 0.25f), 45);
            world.HoldButton(false);
            // Once, after the first pull: the rocks within reach must be inside the view from top
            // to bottom, or a mouse couldn't point at them.
            if (pulls == 0) Assert.All(Rocks().Where(r => HeightOf(r) is > 0.8f and < 2f), static r => Assert.InRange(Rig.HMDCamera.WorldToViewport(r.Transform.Position).y, 0f, 1f));
        }
        Assert.True(wall.CurrentDistance >= 25f, $"{wall.CurrentDistance} m after {pulls} pulls");
        // Holds only if no greater height was on record before this climb.
        Assert.Equal(wall.HighestDistanceThisSession, wall.HighestDistanceEverReached);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhoLooksAtTheOptionsHangsThereUntilTheyLeave(bool leaves)
    {
        Open();
        Rig.Hands[1].InteractionHandController.GrabGrabbable(Grip(FindNext(matches: true)));
        wall.MoveTrack(2f);
        // The first Escape opens the options and takes the rock out of the hand; the second one
        // closes them.
        world.Press(Key.Escape);
        world.Run(1f);
        Assert.False(Rig.Hands[1].InteractionHandController.IsGrabbableCurrInHand);
        float height = wall.CurrentDistance;
        world.Press(Key.Escape);
        if (leaves) world.GoTo("Summit/AtTheClimbingWall");
        // Time enough to fall. Whoever stayed must hang at exactly the same height, though no hand
        // holds a rock; whoever left starts again from 0.
        world.Run(5f);
        Assert.Equal(leaves ? 0f : height, wall.CurrentDistance);
    }

    [Fact]
    public void AWrongRockBreaksOffAndTheClimberFalls()
    {
        Open();
        var ends = new List<bool>();
        wall.OnGameCompleted += (_, gotOffGround) => ends.Add(gotOffGround);
        var hands = Rig.Hands;
        var first = FindNext(matches: true);
        hands[0].InteractionHandController.GrabGrabbable(Grip(first));
        Assert.True(wall.IsPlaying);

        wall.MoveTrack(0.6f);
        // Wrong means that it shares neither shape nor colour with the key rock, which is the one
        // gripped first.
        var wrong = Rocks().First(r => !first.Data.CheckForMatchingShapeOrColor(r.Data));
        var grip = Grip(wrong);
        hands[1].InteractionHandController.GrabGrabbable(grip);
        // The wrong grip costs both holds, the good one too. Its rock can't be gripped any more,
        // and the key rock stays the last right one.
        Assert.All(hands, static h => Assert.Null(h.InteractionHandController.CurrGrabbedItem));
        Assert.False(grip.Enabled);
        Assert.Same(first.Data, wall.KeyRockData);

        // After the fall the game has ended just once, the key is cleared, and the broken rock can
        // be gripped again.
        world.Run(6f);
        Assert.Single(ends);
        Assert.Equal(0f, wall.CurrentDistance);
        Assert.Null(wall.KeyRockData);
        Assert.All(Rocks(), static r => Assert.True(Grip(r) is { Enabled: true }));
    }
}
