/*
 * Feeds things to the balloon machine, works its pump and follows what comes out. The constructor
 * opens the playground and finds the machine and its pump, which the helpers share: Feed fixes a
 * copy of a thing to the nozzle, Pump moves the handle, and MakeBalloon does both and returns the
 * result. A balloon therefore exists only after enough strokes on something fed before.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Toys;

/// <summary>The machine that makes balloons of things, and what becomes of those.</summary>
public sealed class BalloonTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly BalloonMakingMachine machine;
    private readonly GrabbableSlider pump;

    public BalloonTests()
    {
        Resort.Open("Playground");
        world.GoTo("Playground/AtTheBalloons");
        machine = Find<BalloonMakingMachine>();
        pump = machine.GetBelow<GrabbableSlider>();
    }

    public void Dispose() => world.Dispose();

    private static InteractionHandController Hand => Rig.Hands[1].InteractionHandController;

    /// <summary>Puts a thing on the nozzle.</summary>
    private WorldItem Feed(string name)
    {
        var nozzle = machine.GetBelow<AttachPoint>();
        var item = Assets.Load<WorldItem>(name).Copy(nozzle.Transform.Position, Quaternion.Identity);
        var relations = machine.GetBelow<AttachItemAssimilator>().RelationsToAdd;
        // A copied item may lack what it needs to hang on an attach point. Assimilating it with
        // the machine's own relations comes first, as the result's AttachItem is what is fixed to
        // the nozzle.
        AttachItemAssimilator.Assimilate(item, relations, AttachItemAssimilationMode.NeedsAllRelations)
            .AttachItem.ForceAttachTo(nozzle, playEffects: false, mute: true);
        world.Step(5);
        return item;
    }

    /// <summary>
    /// A stroke is the handle all the way to 1 and back to 0, with steps after each so that the
    /// machine sees both ends.
    /// </summary>
    private void Pump(int strokes)
    {
        for (int i = 0; i < strokes; i++)
        {
            pump.SetNormalizedAxisValue(1f);
            world.Step(10);
            pump.SetNormalizedAxisValue(0f);
            world.Step(5);
        }
    }

    private BalloonItem MakeBalloon(string of)
    {
        Feed(of);
        Pump(strokes: 4);
        return Find<BalloonItem>();
    }

    [Fact]
    public void AThingSwellsStrokeByStrokeAndShrinksAgain()
    {
        var duck = Feed("Items/Duck");
        float size = duck.Transform.WorldScale.x;
        // One stroke makes it larger by more than a fifth but isn't enough for a balloon. Left
        // alone, it goes back to its size.
        Pump(strokes: 1);
        Assert.True(duck.Transform.WorldScale.x > size * 1.2f);
        world.Run(seconds: 3);
        Assert.Equal(size, duck.Transform.WorldScale.x, 0.01f);
        Assert.Empty(world.Scenes.FindAll<BalloonItem>());
    }

    [Theory] // where one points: at the nozzle's neck, into its mouth, and over it
    [InlineData("BalloonDuck", 0.81f)]
    [InlineData("BalloonDuck", 0.87f)]
    [InlineData("BalloonDuck", 0.94f)]
    [InlineData("BalloonBanana", 0.87f)]
    [InlineData("PartyPopper", 0.87f)]
    public void WhatIsPutOnTheNozzleStaysThereUntilItIsTaken(string name, float height)
    {
        var thing = Find<PickupableItem>(name);
        world.Take(thing);
        world.PutOn(machine.Transform.ToWorldPoint(new(0f, height, 0f)));
        // A thing that got no AttachItem gives null here and so fails the comparison instead of
        // throwing.
        Assert.Equal(machine.GetBelow<AttachPoint>(), thing.Get<AttachItem>()?.ParentPoint);

        world.Take(thing);
        Assert.Equal(thing.PhysicsItem, Hand.CurrGrabbedItem.PhysicsItem);
    }

    [Fact]
    public void AFullBalloonFloatsOnItsStringAndComesAlong()
    {
        var balloon = MakeBalloon("Items/Duck");
        Assert.Equal("Duck Balloon", balloon.WorldItem.ItemName);
        Assert.True(balloon.Replica.HasContent);
        world.Run(seconds: 3);
        var handle = balloon.Handle;
        Assert.InRange(balloon.Transform.Position.y - handle.Transform.Position.y, 0.4f, 0.8f);

        Hand.GrabGrabbable(handle.PhysicsItem.GrabbableItem);
        world.GoTo("Playground/AtTheGears");
        Assert.InRange(Vector3.Distance(balloon.Transform.Position, handle.Transform.Position), 0.05f, 0.8f);
        // A kinematic body would no longer float, so this is checked after the walk and again
        // after the change of scenes, along with the length of the string.
        Assert.False(balloon.Get<Body>().IsKinematic);

        MultiSceneController.Instance.DoSceneGroupTransition("Beach");
        world.Run(seconds: 6);
        Assert.InRange(Vector3.Distance(balloon.Transform.Position, handle.Transform.Position), 0.05f, 0.8f);
        Assert.False(balloon.Get<Body>().IsKinematic);
    }

    [Fact]
    public void ALivingThingGetsOutIntoTheHand()
    {
        var balloon = MakeBalloon("Beach/Starfish");
        world.Run(seconds: 3);
        // An engine object counts as false once it is destroyed. The balloon outlasts three
        // seconds alone, and is gone only after a hand has held it.
        Assert.True(balloon);

        Hand.GrabGrabbable(balloon.GrabbableItem);
        world.Run(seconds: 2);
        Assert.False(balloon);
        Assert.Equal("Starfish", Hand.CurrGrabbedItem.Name);
    }

    [Fact]
    public void OfAPuffedUpFishTheWholeBalloonLightsUpUnderAHand()
    {
        var fish = Assets.Load<WorldItem>("DiveSite/PufferFish").Copy(Vector3.Up, Quaternion.Identity);
        fish.Transform.Find("Grown/Ball").SceneObject.SetActive(true);
        var balloon = Assets.Load<BalloonItem>("Playground/ShapedBalloon").Copy(Vector3.Up * 2f, Quaternion.Identity);
        // The copied shape must be among the renderers that light up, and Clear must take it out
        // again, or the highlight would keep a renderer that is gone.
        balloon.Replica.CopyFrom(fish.Transform, fish.Transform);
        Assert.Single(balloon.Get<HighlightModel>().SkinnedMeshRenderers);
        balloon.Replica.Clear();
        Assert.Empty(balloon.Get<HighlightModel>().SkinnedMeshRenderers);
    }
}
