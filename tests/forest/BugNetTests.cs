/*
 * Follows a butterfly net from the grip to the catch and beyond: held by any of four parts it bags
 * a butterfly for the ranger, and it must also survive a journey, topple when set upright and
 * become solid again after a swing. Each test gets a fresh world, opens a scene and lets time run
 * before it looks things up. Scripts count in frames, and Play without a duration leaves it to the
 * next Run or Step to carry them out.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Forest;

/// <summary>The net of the glade.</summary>
public sealed class BugNetTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory] // wherever it is taken
    [InlineData("NetHandle", 90)] // from farther away, as many frames would startle it
    [InlineData("Second")]
    [InlineData("Hoop")]
    [InlineData("Belly")]
    public void CatchesAButterflyForTheRangerWithTheMouse(string grip, int frames = 60)
    {
        Resort.Open("Forest/InTheGlade");
        world.Run(seconds: 1);
        // The button goes down at 110 and never up, so the net stays in the hand while the last
        // aim sweeps it onto the butterfly.
        Play($$"""
            5: { mouse: { push: [-60 -90] in: 30 } }
            50: { mouse: { aim: {{grip}} in: 30 } }
            110: { mouse: { left: down } }
            130: { mouse: { push: [0 60] in: 20 } }
            170: { mouse: { aim: SunButterfly in: {{frames}} } }
            """);
        var critter = Find<CritterController>("SunButterfly");
        // The handlers are added before the world runs on, so neither the catch nor the release
        // can be missed.
        string caughtBy = null;
        bool isFree = false;
        critter.Get<AttachItem>().OnDetachedFromParent += (_, _) => isFree = true;
        critter.Get<AttachItem>().OnAttachedToParent += (item, _) => caughtBy = item.ParentItem.Name;
        world.Run(seconds: 4);
        Assert.Equal("BugNet", caughtBy);
        var hand = Rig.Hands[1].InteractionHandController;
        // Whichever part was pointed at, the hand must end up within 0.08 of the handle.
        Assert.Equal(0f, Vector3.Distance(hand.CurrGrabbedItem.Transform.Find("NetHandle").Position, hand.GetGrabPointPos()), 0.08f);

        // The ranger keeps it, at the latest when she is shown the net.
        Play("0: { mouse: { aim: TheFern in: 60 } }");
        world.Run(seconds: 3);
        Assert.True(isFree);
        Assert.True(IsDone("SunKept"));
        world.Run(seconds: 3);
        var ranger = Find<CritterCollector>().Transform.Position;
        Assert.InRange(Vector3.Distance(critter.Transform.Position, ranger), 0f, 1.5f); // it has left the bag
    }

    [Fact]
    public void TheRangerKeepsWhatTheBareHandHoldsOut()
    {
        Resort.Open("Forest/InTheGlade");
        world.Run(seconds: 1);
        var critter = world.Scenes.FindAll<CritterController>().First(static c => c.Name == "SunButterfly");
        world.Take(critter);
        Assert.Equal(CritterState.Held, critter.CurrentState);
        Play("0: { mouse: { aim: TheFern in: 60 } }");
        world.Run(seconds: 3);
        // The test never lets go of the butterfly itself, so its leaving the hand is the ranger's
        // doing.
        Assert.NotEqual(CritterState.Held, critter.CurrentState);
        Assert.True(IsDone("SunKept"));
    }

    [Fact]
    public void TakenToTheSquareItLeavesNoGripBehind()
    {
        Resort.Open("Forest/InTheGlade");
        world.Run(seconds: 1);
        world.Take(Find<Collider>("NetHandle"));
        world.Travel("Forest/ToTheSquare");
        world.Run(seconds: 1);
        Assert.Equal("BugNet", Rig.Hands[1].InteractionHandController.CurrGrabbedItem?.Name);
        // A grip left behind in the glade would have another parent, or none. Inactive ones are
        // searched too, so a hidden one can't slip by.
        Assert.All(
            world.Scenes.FindAll<PickupableItem>(includeInactive: true).Where(static g => g.Name == "Second"),
            static grip => Assert.Equal("BugNet", grip.Transform.Parent?.Name));
    }

    [Fact]
    public void LetGoUprightItFalls()
    {
        Resort.Open("Forest/AtTheRiver");
        world.Step(30);
        // A tilt of 1.5 degrees is nearly upright. Below, an Up.y under 0.7 means that it leans by
        // more than about 45 degrees.
        var net = Assets.Load<PickupableItem>("Forest/BugNet").Copy(Rig.Origin.Position + new Vector3(0f, 0.36f, -0.9f), Quaternion.Euler(1.5f, 0f, 0f));
        world.Run(seconds: 3);
        Assert.True(net.Transform.Up.y < 0.7f, $"It stands {net.Transform.Up}");
    }

    [Fact]
    public void AfterAFastSwingItIsSolidWhereThereIsRoom()
    {
        Resort.Open("Forest/AtTheRiver");
        MoveHand("0: { head: { at: [0 1.6 0] } right: { at: [.2 1.6 .4] turn: [0 0 0] } }", 30);
        var hand = Rig.Hands[1].InteractionHandController;
        var net = Assets.Load<PickupableItem>("Forest/BugNet").Copy(hand.Transform.Position, Quaternion.Identity);
        hand.GrabGrabbable(net);
        world.Step(40);
        var hoop = net.Transform.Find("Head/Hoop").Get<Collider>();
        // The block reaches from 0.75 to 1.05 to the right of the hoop, and the hand then moves
        // 0.9 that way, from 0.2 to 1.1. So the swing ends with the hoop inside the block, where
        // it may not be solid.
        new SceneObject("Block", null, hoop.Transform.Position + (Vector3.Right * 0.9f)).Add<BoxCollider>().Size = new(0.3f, 0.3f, 0.3f);

        MoveHand("0: { right: { at: [1.1 1.6 .4] in: 8 } }", 70);
        Assert.False(hoop.Enabled);
        // The way back takes 90 frames instead of 8 and ends in free space, where the collider has
        // to be on again.
        MoveHand("0: { right: { at: [.2 1.6 .4] in: 90 } }", 100);
        Assert.True(hoop.Enabled);

        void MoveHand(string script, int frames)
        {
            Play(script);
            world.Step(frames);
        }
    }
}
