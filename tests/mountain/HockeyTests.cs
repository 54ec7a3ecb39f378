/*
 * Plays table hockey against the host, and checks the puck as a thing that can also be carried off
 * or left lying about. The constructor readies the table, Begin starts a match, and PutPuck places
 * the puck in a goal instead of playing it there. Table and Puck search the scene at each use; a
 * puck that has counted is gone and another may follow, so tests that watch a particular one keep
 * it in a local. The state of a match is read from the puck, the texts of the score and the
 * picture on the screen.
 */
using System.Reflection;
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Mountain;

/// <summary>Ice hockey in the lodge's games room, against Birch.</summary>
public sealed class HockeyTests : IDisposable
{
    private readonly TestWorld world = new();

    public HockeyTests()
    {
        Resort.Open("Mountain");
        Complete("WarmLodge");
        world.GoTo("Mountain/Mountain_GamesRoom");
        // The dial is set first, with its events let through. Games is then switched off for a
        // step and on again, so that it is enabled anew with the dial already at 0.
        Find<GrabbableHinge>("Dial").SetSnapIndex(0, suppressEvents: false);
        Find<MountainSportsController>("Games").SceneObject.SetActive(false);
        world.Step();
        Find<MountainSportsController>("Games").SceneObject.SetActive(true);
        world.Run(2f);
    }

    public void Dispose() => world.Dispose();

    private static IceHockeyTableController Table => Find<IceHockeyTableController>("Hockey");
    /// <summary>
    /// Null while there is no puck. SingleOrDefault throws when there are two, so a test with a
    /// stray puck has to search by itself.
    /// </summary>
    private static PuckController Puck => World.Current.Scenes.FindAll<PuckController>().SingleOrDefault();

    private static bool IsOnScreen =>
        Find<BrainControlledModule_Jumbotron>("Screen").Transform.Find("Picture").Get<Renderer>().Material.MainTexture == Assets.Load<Texture>("Mountain/LiveFromTheIce");

    private void Begin()
    {
        world.PushIn(Find<PushableButton>("StartButton"));
        world.Run(2f);
        Assert.True(Puck.Locked);
    }

    private void PutPuck(string zone)
    {
        // The puck is looked up at each call, so after a goal 1.5 seconds must be enough for the
        // next one to come.
        Puck.Pickupable.Rigidbody.SetPose(Find<BaseCollectionZone>(zone).Transform.Position, Quaternion.Identity);
        world.Run(1.5f);
    }

    [Fact]
    public void AMouseMovesTheMallet()
    {
        world.Press(Find<PushableButton>("StartButton"));
        world.Run(2f);
        world.Take(Table.PlayerHandle);
        float fastest = 0f;
        for (int i = 0; i < 60 && fastest < 0.8f; i++)
        {
            world.PointAt(Puck.Transform.Position, 1);
            fastest = Puck.CurrentMovementVector.Length;
        }
        Assert.True(fastest > 0.8f);
        // To all sides, and far beyond the table, up to the host's face.
        foreach (var way in (Vector3[])[new(0f, 0.8f, -1.7f), new(1f, 0f, 0f), new(-1f, 0f, -0.3f), new(0.3f, 0f, -1f), new(0f, 0f, 0.1f)])
        {
            world.PointAt(new Vector3(-6.7f, 0.78f, 1.56f) + way, 60);
            Assert.True(Table.PlayerHandle.isHeld);
        }
    }

    [Theory] // metres from the table's middle: where pucks come to rest, and the host leaves them
    [InlineData(-0.36f, 0.06f)]
    [InlineData(0.36f, 0.06f)]
    [InlineData(0f, 0.02f)]
    [InlineData(0.38f, 0.53f)]
    public void TheMalletReachesAPuckAnywhereOnTheGuestsHalf(float right, float near)
    {
        world.Press(Find<PushableButton>("StartButton"));
        world.Run(2f);
        // The guest's right is towards negative x and near is towards positive z, so 0.38 and 0.53
        // give an offset of (-0.38, 0, 0.53). The puck keeps its own height.
        Puck.Pickupable.Rigidbody.SetPose(MathUtils.SetY(Table.Transform.Position + new Vector3(-right, 0f, near), Puck.Transform.Position.y), Quaternion.Identity);
        var puck = Puck;
        var place = puck.Transform.Position;
        world.Take(Table.PlayerHandle);
        for (int i = 0; i < 6 && puck; i++)
        {
            // Six points on a circle of 12 cm around the puck, 2.4 radians apart: the first lies
            // at (0, 0.12) in x and z, the second at about (0.08, -0.09). The loop ends early when
            // the puck is gone.
            var (aside, ahead) = MathF.SinCos(i * 2.4f);
            world.PointAt(place + (new Vector3(aside, 0f, ahead) * 0.12f), 12);
        }
        Assert.True(!puck || Vector3.Distance(place, puck.Transform.Position) > 0.05f); // struck, or already in the goal
    }

    [Fact]
    public void WhoClicksAgainWhereTheyBeganTheMatchTakesTheMallet()
    {
        world.Press(Find<PushableButton>("StartButton"));
        world.Run(2f);
        // The test hasn't moved the pointer since Press, so the button goes down where the start
        // button was clicked.
        world.HoldButton(true);
        world.Run(0.7f);
        Assert.Equal(Table.PlayerHandle.Pickupable, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
    }

    [Theory] // with something else on the guest's half
    [InlineData(false, 90f)]
    [InlineData(true, 90f)]
    [InlineData(false, 60f)]
    public void TheHostPlaysBack(bool isMugThere, float displayRate)
    {
        world.DisplayRate = displayRate;
        Begin();
        if (isMugThere) Find<PickupableItem>("Mug").Rigidbody.SetPose(Find<BaseCollectionZone>("YourHalf").Transform.Position, Quaternion.Identity);
        for (int i = 0; i < 40; i++) // his first strike doesn't bring it away
        {
            // Put back on the same spot in the host's half every tenth of a second for 4 seconds,
            // so that he can strike it repeatedly; after that it has up to 5 seconds to cross the
            // middle.
            Puck.Pickupable.Rigidbody.SetPose(Table.IceCollider.Transform.Position + new Vector3(0.2f, 0.793f, -0.2f), Quaternion.Identity);
            world.Run(0.1f);
        }
        float half = Table.IceCollider.Transform.Position.z;
        for (int i = 0; i < 10 && Puck.Transform.Position.z < half; i++) world.Run(0.5f);
        Assert.True(Puck.Transform.Position.z > half);
    }

    [Fact]
    public void APuckGlidesIntoTheGoalWhereTheMalletStaysOut()
    {
        Begin();
        var goal = Find<BaseCollectionZone>("NearGoal").Transform.Position;
        Table.PlayerHandle.PutAt(Table.PlayerHandle.Transform.Position + new Vector3(0.25f, 0f, 0f));
        var puck = Puck;
        puck.Pickupable.Rigidbody.SetPose(MathUtils.SetY(Vector3.Lerp(goal, Table.Transform.Position, 0.4f), puck.Transform.Position.y), Quaternion.Identity);
        // Sets a private field by its name, so renaming currentMovementVector makes GetField
        // return null and this line throw. The vector is level and of length 1, and points from
        // the table's middle to the goal.
        typeof(PuckController).GetField("currentMovementVector", BindingFlags.Instance | BindingFlags.NonPublic).SetValue(puck, MathUtils.SetY(goal - Table.Transform.Position, 0f).Normalized);
        world.Run(0.8f);
        Assert.False(puck, "It counted");
    }

    [Fact]
    public void AMatchHasOnePuckWhateverElseTheGuestLeftOnTheMountain()
    {
        var left = SpawnUtils.SpawnFromTemplate<PuckController>(Assets.Load<SceneObject>("Mountain/HockeyPuck"), Find<GrabbableHinge>("Dial").Transform.Position + new Vector3(0f, 0.3f, -0.4f));
        world.Press(Find<PushableButton>("StartButton"));
        world.Run(2f);
        // Single also proves that the match brought exactly one puck of its own.
        var inPlay = World.Current.Scenes.FindAll<PuckController>().Single(p => p != left);
        world.Take(inPlay);
        world.PointAt(Find<GrabbableHinge>("Dial").Transform.Position + Vector3.Up, 60);
        world.Run(1f);
        Assert.False(inPlay, "There is another one on the ice");
        Assert.Equal(2, World.Current.Scenes.FindAll<PuckController>().Length);
        Assert.True(left);
    }

    [Fact]
    public void WhatLiesOnItsSideCanBeTakenOnceItHasSunkAndRisenAgain()
    {
        var (table, mug, dial) = (Table, Find<PickupableItem>("Mug"), Find<GrabbableHinge>("Dial"));
        mug.Rigidbody.SetPose(table.Transform.Position + new Vector3(0.46f, 0.88f, 0f), Quaternion.Identity);
        world.Run(1f);
        // The first click on the dial sends the table down and the second brings it back, with 5
        // seconds for each.
        foreach (bool isUp in (bool[])[false, true])
        {
            world.Click(dial);
            world.Run(5f);
            Assert.Equal(isUp, table.IsActive);
        }
        world.Take(mug);
    }

    [Fact]
    public void ThreeGoalsWin()
    {
        Begin();
        for (int i = 0; i < 3; i++) PutPuck("FarGoal");
        world.Run(3f);
        Assert.Null(Puck);
        Assert.True(IsDone("HockeyWon"));
        Assert.Equal("Human\nWon!", Find<Engine.Text>("VictoryAt").Value);
        Begin();
        Assert.Equal("Victory At", Find<Engine.Text>("VictoryAt").Value);
        PutPuck("NearGoal");
        Assert.Equal(("0", "1"), (Find<Engine.Text>("You").Value, Find<Engine.Text>("Host").Value));
        // Who leaves has given up.
        var place = Table.Transform.Parent.Parent.SceneObject;
        // Switching off the place around the table ends the running match: once it is back there
        // is no puck, and 5 seconds later the screen no longer shows the ice.
        place.SetActive(false);
        world.Run(0.5f);
        place.SetActive(true);
        world.Run(1f);
        Assert.Null(Puck);
        world.Run(4f);
        Assert.False(IsOnScreen);
        Begin();
        Assert.True(IsOnScreen);
    }
}

/// <summary>A guest has packed the puck, and unpacks it on the sunny deck.</summary>
public sealed class PackedPuckTests
{
    [Fact]
    public void IsAThingLikeOthersFarFromItsTable()
    {
        using var world = new TestWorld();
        Resort.Open("Overlook");
        var puck = SpawnUtils.SpawnFromTemplate<PuckController>(Assets.Load<SceneObject>("Mountain/HockeyPuck"), Rig.Origin.ToWorldPoint(new(0.3f, 0.3f, 0.3f)));
        world.Run(1f);
        // Begin expects the puck at the table to be locked; one spawned at the overlook must not
        // be.
        Assert.False(puck.Locked);
    }
}
