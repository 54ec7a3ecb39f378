/*
 * Plays through the tools on the square: the grabber and its ladder, the trash can and the
 * boomerang glove. Most steps are scripted input followed by enough time for physics and
 * animation, after which the state of the objects or of the teleport zones is checked. Where luck
 * would decide, as with the throw at the ring, the test sets the position itself. The ladder's
 * journey is tested apart from pulling it down, by completing its goal directly.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Photos;

/// <summary>The ladder that a hook pulls down, and the can that swallows what nobody needs.</summary>
public sealed class QuayToolTests : IDisposable
{
    private readonly TestWorld world = new();

    public QuayToolTests()
    {
        Resort.Open("Square");
        world.Step(5);
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Looked up at each use, so it comes from the teleport manager of the world that the current
    /// test runs in.
    /// </summary>
    private static TeleportZone Nest => TeleportManager.Instance.GetZoneByData(Assets.Load<TeleportZoneData>("Square/InTheNest"));

    [Fact]
    public void AHookBringsTheLadderDown()
    {
        world.GoTo("Square/AtTheQuay");
        Assert.DoesNotContain(Nest, TeleportManager.Instance.GetReachableZones());

        var hand = Rig.Hands[1].InteractionHandController;
        var rod = Find<GrabberTool>().Get<PickupableItem>();
        Play("0: { head: { at: [0 1.6 0] } right: { at: [.2 1.2 .4] } }");
        hand.GrabGrabbable(rod);
        world.Step(40);
        // The throw takes two parts: holding the trigger for a second, then letting it go. Once
        // the hook is out, holding the trigger again reels it in.
        Play("0: { right: { trigger: down } }");
        world.Run(1f);
        Play("0: { right: { trigger: up } }");
        world.Step(10);

        var ring = Find<FallingLadderController>().Transform.Find("Rolled/Ring").Get<AttachPoint>();
        // The scene may hold several hooks; the one nearest to the rod in hand is taken as its
        // own.
        var hook = World.Current.Scenes.FindAll<GrabberHookController>().MinBy(h => Vector3.Distance(h.Transform.Position, rod.Transform.Position));
        // Emptied first, because the hook is meant to latch on to the ring and may have caught
        // something in flight.
        hook.SetItem(null); // what it met on its way
        hook.AttachItem.Rigidbody.SetPose(ring.Transform.Position, Quaternion.Identity); // a good throw
        world.Step(20);
        Assert.True(hook.IsLatched);
        Play("0: { right: { trigger: down } }");
        // Four seconds of reeling have to do everything at once: pull the ladder down, unlatch the
        // hook and bring it back to the rod.
        world.Run(4f);
        Assert.True(hook.AttachItem.HasParent && !hook.IsLatched); // home
        Assert.True(IsDone("LadderDown"));
        Assert.Contains(Nest, TeleportManager.Instance.GetReachableZones());
    }

    [Fact]
    public void WithoutWeightAHookFliesStraightAtTheMark()
    {
        world.GoTo("Square/AtTheQuay");
        // Without gravity the path does not bend, so the velocity a few steps after the throw can
        // be compared with the straight line to the mark.
        Physics.Gravity = Vector3.Zero;
        var rod = Find<GrabberTool>();
        world.Take(rod);
        var hook = World.Current.Scenes.FindAll<GrabberHookController>().MinBy(h => Vector3.Distance(h.Transform.Position, rod.Transform.Position));
        var mark = Find<FallingLadderController>().Transform.Position;
        world.PointAt(mark, 100);
        Input.Keys.Report(Key.E, true);
        world.Run(1f);
        // Measured while E is still down, thus from where the hook starts. After the release it
        // would already be on its way.
        var way = mark - hook.Transform.Position;
        Input.Keys.Report(Key.E, false);
        world.Step(5);
        Assert.True(rod.IsCast);
        Assert.InRange(Vector3.Angle(way, hook.AttachItem.Rigidbody.Velocity), 0f, 10f);
    }

    [Fact]
    public void TheLadderLeadsUpAndDown()
    {
        Complete("LadderDown");
        // Completing the goal replaces the pull with the hook here, and the links to the nest are
        // enabled by hand to match.
        TeleportManager.Instance.SetEnabledStateOfAllLinksGoingToZone(Nest.TeleportZoneData, true);
        world.GoTo("Playground/AtTheLauncher"); // it hangs there when one comes back
        world.GoTo("Square/AtTheQuay");
        var ladder = Find<TeleportEnvironmentConnection>("Down").Transform;
        // A point low on the ladder, clicked from the quay, leads up. The later click, 0.8 above
        // the ladder's origin, leads down again from the nest.
        Click(ladder.ToWorldPoint(new Vector3(0f, -1.2f, 0f)));
        Assert.Equal(Nest, TeleportManager.Instance.CurrentZone);
        Click(ladder.ToWorldPoint(new Vector3(0.2f, 0.8f, 0.08f))); // what one holds on to
        Assert.Equal("AtTheQuay", TeleportManager.Instance.CurrentZone.Name);

        world.GoTo("Square/InTheNest");
        // The second way down: walking with W held, without a click on the ladder.
        Play("0: { keys: { W: down } }");
        world.Run(2.5f);
        Assert.Equal("AtTheQuay", TeleportManager.Instance.CurrentZone.Name);
    }

    private void Click(Vector3 place)
    {
        world.Click(place);
        world.Run(1.5f);
    }

    [Fact]
    public void TheTrashCanSparesWhatWouldBeMissed()
    {
        var can = Find<TrashCan>().Transform;
        var (apple, camera, only) = (Drop("Items/Apple"), Drop("Photos/TelephotoLens"), Drop("Items/Lemon"));
        // The three differ in what protects them: the apple has nothing, the lens is stowed as a
        // tool and the lemon is marked unique. Only the apple may vanish, hence (false, true,
        // true).
        camera.GetPropertyItem<StowableItem>().SetStowBehaviour(StowBehaviour.Tool);
        only.Add<UniqueObject>();
        world.Run(1.5f);
        // An engine object converts to false once it is destroyed.
        Assert.Equal((false, true, true), ((bool)apple, (bool)camera, (bool)only));

        WorldItem Drop(string template)
        {
            var item = Assets.Load<SceneObject>(template).Copy(can.Position + (Vector3.Up * 0.7f), Quaternion.Identity);
            // Some templates bring this component along and some do not; adding it only where it
            // is missing avoids a second one.
            if (!item.TryGet<StowableItem>(out _)) item.Add<StowableItem>();
            return item.Get<WorldItem>();
        }
    }

    [Theory] // metres above the can's foot, and towards the guest's far side of it
    [InlineData(0.13f, 0f)]
    [InlineData(0.45f, 0.15f)]
    public void WhoPointsIntoTheTrashCanThrowsThingsAway(float height, float ahead)
    {
        world.GoTo("Square/AtThePost");
        var (can, plane) = (Find<TrashCan>().Transform, Find<PickupableItem>("Airmail"));
        // The apple takes the place of the paper plane, which is then destroyed at once so that it
        // is not in the way when the apple is taken.
        var apple = Assets.Load<PickupableItem>("Items/Apple").Copy(plane.Transform.Position + (Vector3.Up * 0.02f), Quaternion.Identity);
        EngineObject.DestroyNow(plane.SceneObject);
        world.Run(0.5f);
        world.Take(apple);
        // The height is added alone and the offset runs level, because the direction from the
        // camera to the can loses its y before it is normalized. With 0.15 the point lies beyond
        // the can's middle as the guest sees it.
        world.PutOn(can.Position + (Vector3.Up * height) + (MathUtils.SetY(can.Position - Rig.CameraTransform.Position, 0f).Normalized * ahead));
        world.Run(1f);
        Assert.False(apple);
    }

    [Fact]
    public void TheGloveThrowsCatchesAndGoesHome()
    {
        var hand = Rig.Hands[1].InteractionHandController;
        var glove = Find<BoomerangDispenserTool>();
        var boomerang = glove.GetBelow<BoomerangController_Tool>();
        Play("0: { head: { at: [0 1.6 0] } right: { at: [.2 1.3 .4] } }");
        world.Step(10);
        hand.GrabGrabbable(glove.Get<PickupableItem>());
        world.Step(20);
        Assert.NotNull(glove.CurrentUser);
        // The glove is worn, not held: it has a user, yet the hand counts as empty and could grab
        // something else.
        Assert.Null(hand.CurrGrabbedItem);

        Play("0: { right: { grip: down } } 10: { right: { grip: up } }");
        // Checked twice on one flight: more than 2 metres away after 1.2 seconds, and back on the
        // glove 2 seconds later.
        world.Run(1.2f);
        Assert.True(Vector3.Distance(boomerang.Transform.Position, glove.Transform.Position) > 2f);
        world.Run(2f);
        Assert.Same(glove.SceneObject, boomerang.Get<AttachItem>().ParentItem.SceneObject);

        // A machine may swallow it on its way.
        Play("0: { right: { grip: down } } 10: { right: { grip: up } }");
        world.Run(1.2f);
        // Destroyed in mid-flight, the boomerang can never come back, so the glove has to supply
        // another.
        EngineObject.DestroyNow(boomerang.SceneObject);
        world.Run(0.5f);
        Assert.NotNull(glove.GetBelow<BoomerangController_Tool>());

        // A short pull of the trigger takes the glove off, and it stows itself on an attach point
        // instead of dropping.
        Play("0: { right: { trigger: down } } 5: { right: { trigger: up } }");
        world.Step(10);
        Assert.Null(glove.CurrentUser);
        Assert.True(glove.IsStowed && glove.Get<AttachItem>().HasParent);
    }
}
