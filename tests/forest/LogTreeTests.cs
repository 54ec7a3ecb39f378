/*
 * Tests the tree by the tree machine: chopping a log, the axe that sticks in the trunk and is
 * replaced when lost, the lever of the cell and the squirrel's round. Each test starts one second
 * after the place is opened. Tree and Logs search the current scenes anew whenever they are read,
 * so they stay right after objects are made or destroyed.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Forest;

/// <summary>The tree beside the tree machine: firewood for an axe, nuts behind bars, and the squirrel that they belong to.</summary>
public sealed class LogTreeTests : IDisposable
{
    private readonly TestWorld world = new();

    public LogTreeTests()
    {
        Resort.Open("Forest/AtTheTreeMachine");
        world.Run(1f);
    }

    public void Dispose() => world.Dispose();

    private static Transform Tree => Find<LogSpawnerTreeController>().Transform;
    /// <summary>
    /// Counts only active logs less than 3 from the tree, so firewood lying elsewhere does not
    /// matter.
    /// </summary>
    private static int Logs =>
        World.Current.Scenes.FindAll<WorldItem>()
            .Count(static i => i.Name == "FireLog" && i.IsActive && Vector3.Distance(i.Transform.Position, Tree.Position) < 3f);

    [Fact]
    public void ThreeBlowsWithTheAxeGiveALog()
    {
        world.Take(Find<Axe>());
        var trunk = Tree.ToWorldPoint(new Vector3(-0.05f, 1.5f, -0.18f));
        world.PointAt(trunk, 120);
        for (int i = 0; i < 3; i++)
        {
            // Checked before each blow, so neither the first nor the second may give a log.
            Assert.Equal(0, Logs);
            world.HoldKey(Key.E, 0.3f);
            world.Run(0.5f);
        }

        // Who leaves while it rustles has not struck for nothing.
        var tree = Tree.SceneObject;
        // The two seconds switched off bring no log. It comes between 0.5 and 1.2 seconds after
        // the tree is back.
        tree.SetActive(false);
        world.Run(2f);
        tree.SetActive(true);
        world.Run(0.5f);
        Assert.Equal(0, Logs);
        world.Run(0.7f);
        Assert.Equal(1, Logs);
    }

    [Theory]
    [InlineData(1.2f)]
    [InlineData(1.9f)]
    public void AnAxeLetGoAnywhereAtTheTrunkSticksInIt(float height)
    {
        var axe = Find<Axe>();
        world.Take(axe);
        // Aims beside the trunk first, so the axe is brought to it from the side at either height.
        world.PointAt(Tree.ToWorldPoint(new(0.8f, 1.5f, -0.8f)), 60);
        world.PutOn(Tree.ToWorldPoint(new(-0.05f, height, -0.18f)));
        world.Run(1f);
        Assert.True(axe.Get<AttachItem>().HasParent);
    }

    [Fact]
    public void ALostAxeIsReplacedInTheTrunk()
    {
        // Destroyed at once, so the axe found after the journey can only be a new one.
        EngineObject.DestroyNow(Find<Axe>().SceneObject);
        world.TravelTo("Overlook");
        world.TravelTo("Forest", Assets.Load<TeleportZoneData>("Forest/AtTheTreeMachine"));
        Assert.True(Find<Axe>().Get<AttachItem>().HasParent);
    }

    [Fact]
    public void TheLeverOpensTheCellAndShutsItAgain()
    {
        var door = Tree.Find("Cell/Hinge/Door");
        var lever = Tree.Find("Cell/Lever").Get<GrabbableHinge>();
        Assert.Equal(0f, Turned(), 1f);
        lever.SetNormalizedAxisValue(1f);
        world.Run(1f);
        Assert.Equal(112f, Turned(), 2f);
        lever.SetNormalizedAxisValue(0f);
        world.Run(1f);
        Assert.Equal(0f, Turned(), 1f);

        // The absolute value makes the direction in which the door swings irrelevant.
        float Turned() => MathF.Abs(AngleUtils.NormalizedAngle(door.LocalRotation.EulerAngles.y));
    }

    [Fact]
    public void TheSquirrelRidesItsRounds()
    {
        // The squirrel is found through its turning part, whose parent is the object that travels.
        var squirrel = World.Current.Scenes.FindAll<RotateBySpeed>().Single(static w => w.Transform.Parent.Name == "Squirrel").Transform.Parent;
        var start = squirrel.Position;
        world.Run(8f);
        Assert.InRange(Vector3.Distance(squirrel.Position, start), 2f, 9f);
        // At 8 seconds it must be away from the start, and at 18.5 within 2 of it again, which
        // takes a closed round.
        world.Run(10.5f);
        Assert.InRange(Vector3.Distance(squirrel.Position, start), 0f, 2f);
    }
}
