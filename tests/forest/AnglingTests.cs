using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Forest;

/// <summary>Somebody with a mouse and the rod that lies on the river's bank.</summary>
public sealed class AnglingTests : IDisposable
{
    private const int MostCasts = 60;

    private readonly TestWorld world = new();

    public AnglingTests()
    {
        Resort.Open("Forest/AtTheRiver");
        world.Run(4f); // until the first fish are here
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void TheFishThatIsPointedAtIsCaughtAndWeighed()
    {
        List<string> events = [];
        WorldEventsManager.Instance.OnEventOccurred += events.Add;
        var rod = Find<GrabberTool>().Get<PickupableItem>();
        world.Take(rod);
        SwitchHands();
        world.HoldButton(false);
        SwitchHands(); // from now on the hand keeps the rod without the button
        for (int i = 0; i < MostCasts && rod.AllBelow<FishController>().Length == 0; i++)
        {
            foreach (var hook in rod.AllBelow<AttachPoint>()) hook.ForceDetachChildren(playEffects: false); // driftwood goes back into the river
            Transform fish;
            for (int wait = 0; (fish = FindFishAhead()) is null && wait < 400; wait++) world.Run(0.1f); // one passes every few seconds
            Follow(fish, 60);
            Input.Keys.Report(Key.E, true);
            Follow(fish, 120);
            Input.Keys.Report(Key.E, false);
            world.Run(1f);
            world.HoldKey(Key.E, 3f);
            world.Step(5);
        }
        Assert.Contains(events, static e => e.StartsWith("FISHED:", StringComparison.Ordinal));
        Assert.True(rod.IsCurrInHand && rod.Get<GrabberTool>().Catch != null, "The catch tears the rod away");

        // The other hand takes it off, as the hint says, and keeps it until the next click.
        var caught = rod.AllBelow<FishController>().Single();
        Assert.Equal(Lesson.Unhook, World.Current.Scenes.FindAll<DesktopPlayer>().Single().FindLesson());
        SwitchHands();
        world.Run(2f);
        Assert.True(caught.GrabbableItem.IsCurrInHand, "The other hand can't take the fish");
        Assert.True(rod.IsCurrInHand, "The other hand took the rod");

        var scale = world.FindAt<BrainControlledModule_RiverFishScale>("River").Single();
        world.PointAt(scale.FishAttach.Transform.Position, 150);
        world.HoldButton(true);
        world.PutOn(scale.FishAttach.Transform.Position);
        Assert.Equal(scale.FishAttach.AttachItem, caught.Get<AttachItem>().ParentAttachment?.ParentItem);

        // There it eats what is held over it, and takes its colour.
        var bait = Find<EdibleItem>("LemonBait");
        world.PointAt(bait.Transform.Position, 150);
        world.HoldButton(true);
        world.Run(1f);
        Assert.True(bait.GrabbableItem.IsCurrInHand);
        world.PointAt(caught.Transform.Position, 200);
        world.Run(1f);
        Assert.Equal(FishController.FishColoring.Yellow, caught.Coloring);

        // The rod stands beside the player now, and the arm that holds it keeps out of the view.
        world.Run(1f);
        var head = Rig.Head.Transform;
        var elbow = head.ToLocalPoint(rod.CurrInteractableHand.AllBelow<Sleeve>().Single().Transform.ToWorldPoint(new Vector3(0f, 0f, -0.75f)));
        Assert.True(elbow.x > elbow.z, $"The elbow is at {elbow}");
    }

    [Fact]
    public void ARodThatWasHeldAsideIsLaidWhereThePlayerPoints()
    {
        var rod = Find<GrabberTool>().Get<PickupableItem>();
        var ledge = Rig.Origin.ToWorldPoint(new(-0.3f, 0.92f, 0.82f));
        world.Take(rod);
        world.PointAt(ledge, 150);
        SwitchHands();
        world.HoldButton(false);
        world.Run(1f);
        SwitchHands();
        world.Run(1f);
        world.HoldButton(true);
        world.HoldButton(false);
        world.Run(2f);
        Assert.False(rod.IsCurrInHand);
        Assert.InRange(Rig.Origin.ToLocalPoint(rod.Transform.Position).y, 0.5f, 1.2f); // on the uneven bank, not at the player's feet
    }

    private void SwitchHands()
    {
        Input.Mouse.Report(MouseControl.Right, true);
        world.Step(3);
        Input.Mouse.Report(MouseControl.Right, false);
        world.Step(3);
    }

    private void Follow(Transform fish, int frames)
    {
        for (int i = 0; i < frames; i++) world.PointAt(fish.Position, 1);
    }

    private static Transform FindFishAhead()
    {
        var head = Rig.Head.Transform;
        return World.Current.Scenes.FindAll<FishController>().Select(static f => f.Transform)
            .Where(f => f.Position.y < head.Position.y && f.Position.z > head.Position.z + 1.5f && f.Position.x < head.Position.x + 2f)
            .MinBy(f => Vector3.Distance(f.Position, head.Position));
    }
}
