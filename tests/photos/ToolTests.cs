/*
 * Tries out the boomerang, the treat launcher and the grabber in the right hand, each made fresh
 * from its template. The constructor opens the square and brings the hand to a known place, from
 * which the scripted moves start. Take grabs a thing and waits until it is really in the hand;
 * tools that are worn are grabbed directly, as they do not stay there. Flights are judged by
 * distance, and success by events.
 */
using QuillfenVR;

namespace Tidewick.Tests.Photos;

/// <summary>What waits at the quay: a boomerang and a grabber.</summary>
public sealed class ToolTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly InteractionHandController hand;

    public ToolTests()
    {
        Resort.Open("Square");
        hand = Rig.Hands[1].InteractionHandController;
        Play("0: { head: { at: [0 1.6 0] } right: { at: [.2 1.2 .4] } }");
        world.Step(10);
    }

    public void Dispose() => world.Dispose();

    private PickupableItem Take(string template)
    {
        var item = Assets.Load<SceneObject>(template).Copy(hand.Transform.Position, Quaternion.Identity).Get<PickupableItem>();
        // The new object gets one step in the world before it is grabbed, and the 40 after that
        // let it reach the hand.
        world.Step();
        hand.GrabGrabbable(item);
        world.Step(40);
        Assert.True(item.IsCurrInHand);
        return item;
    }

    /// <summary>
    /// Both cases move the hand along the same path of about 0.63 metres. Over 400 frames that is a
    /// gentle release, over 12 a throw some 33 times as fast.
    /// </summary>
    [Theory]
    [InlineData(400, false)]
    [InlineData(12, true)]
    public void ABoomerangComesBackIfItIsThrown(int frames, bool flies)
    {
        var boomerang = Take("Photos/Boomerang");
        Play($"0: {{ right: {{ at: [.2 1.4 1] in: {frames} }} }}");
        // Stops two frames short of the end, so the hand is still moving when it lets go and the
        // speed goes into the release.
        world.Step(frames - 2);
        hand.TryRelease(applyReleaseForces: true, forced: true);
        var events = new List<string>();
        WorldEventsManager.Instance.OnEventOccurred += events.Add;
        float farthest = 0f;
        for (int i = 0; i < 230; i++)
        {
            world.Step();
            // The greatest distance is tracked at every step, because a boomerang that has
            // returned is near again at the end.
            farthest = MathF.Max(farthest, Vector3.Distance(boomerang.Transform.Position, hand.Transform.Position));
        }
        Assert.Equal(flies, farthest > 2f);
        Assert.Equal(flies, events.Contains("ENDED:Boomerang")); // which is worth a memory
        // A return means within 1.5 metres of the hand, not caught by it. The slow case only
        // falls, so this is not asked of it.
        if (flies) Assert.True(Vector3.Distance(boomerang.Transform.Position, hand.Transform.Position) < 1.5f);
    }

    [Theory] // of the slider, and how far the treat flies at least and at most
    [InlineData(0f, 0.8f, 2.6f)]
    [InlineData(1f, 4f, 10f)]
    public void ATreatFliesAsFarAsTheSliderSays(float range, float least, float most)
    {
        var launcher = Assets.Load<TreatLauncherTool>("Photos/TreatLauncher").Copy(hand.Transform.Position, Quaternion.Identity);
        world.Step();
        hand.GrabGrabbable(launcher.Get<PickupableItem>());
        world.Step(20);
        Assert.NotNull(launcher.CurrentUser);
        launcher.GetBelow<GrabbableSlider>().SetNormalizedAxisValue(range);
        // Noted before the launch, as both the search for the treat and the distance are measured
        // from here.
        var start = launcher.Transform.Position;
        Play("0: { right: { grip: down } } 20: { right: { grip: up } }");
        world.Step(30);
        // Other popcorn may lie about, so the piece nearest to the launcher is taken as the one
        // just shot.
        var treat = World.Current.Scenes.FindAll<PickupableItem>()
            .Where(static i => i.Name.StartsWith("Popcorn", StringComparison.Ordinal))
            .MinBy(i => Vector3.Distance(i.Transform.Position, start));
        // Stops as soon as the treat is 0.1 below its start, so that rolling on the ground adds
        // little to the distance. The limit of 200 steps ends the loop if it never falls that far.
        for (int i = 0; i < 200 && treat.Transform.Position.y > start.y - 0.1f; i++) world.Step();
        Assert.InRange(Vector3.Distance(treat.Transform.Position, start), least, most);
    }

    [Fact]
    public void WhoPutsOnAToolCanReadAboutIt()
    {
        hand.GrabGrabbable(Assets.Load<PickupableItem>("Photos/BoomerangGlove").Copy(hand.Transform.Position, Quaternion.Identity));
        // No step runs in between: grabbing alone must unlock the entry.
        Assert.Contains("BoomerangGlove", EncyclopediaManager.Instance._UnlockedWorldItemDataNames);
    }

    [Fact]
    public void TheGrabberFishesAThingOutOfReach()
    {
        var rod = Take("Photos/GrabberTool");
        var hook = World.Current.Scenes.FindAll<GrabberHookController>().MinBy(h => Vector3.Distance(h.Transform.Position, rod.Transform.Position));
        List<string> events = [];
        WorldEventsManager.Instance.OnEventOccurred += events.Add;

        Play("0: { right: { trigger: down } }");
        world.Run(1f);
        Play("0: { right: { trigger: up } }");
        world.Run(0.4f);
        Assert.False(hook.AttachItem.HasParent);
        Assert.True(Vector3.Distance(hook.Transform.Position, rod.Transform.Position) > 1f);

        var apple = Assets.Load<SceneObject>("Items/Apple").Copy(hook.Transform.Position, Quaternion.Identity).Get<PickupableItem>();
        // The apple is put on the hook directly, so the test is about reeling in and does not
        // depend on the hook hitting it.
        hook.SetItem(apple);
        Play("0: { right: { trigger: down } }");
        world.Run(4f);
        Assert.True(hook.AttachItem.HasParent);
        // The event names what was caught and is expected once the hook is back on the rod.
        Assert.Contains("FISHED:Apple", events);
    }

    [Fact]
    public void AHookThatIsLostGrowsAgain()
    {
        var rod = Take("Photos/GrabberTool");
        Play("0: { right: { trigger: down } } 60: { right: { trigger: up } }");
        world.Run(1.2f);
        Assert.True(rod.Get<GrabberTool>().IsCast);
        EngineObject.Destroy(Hook().SceneObject);
        // Three steps suffice for the rod to notice the loss, end the cast and grow a hook that is
        // attached again.
        world.Step(3);
        Assert.False(rod.Get<GrabberTool>().IsCast);
        Assert.True(Hook().AttachItem.HasParent);

        // Searched for at each call, since the hook found before the loss is not the one found
        // after it.
        GrabberHookController Hook() =>
            World.Current.Scenes.FindAll<GrabberHookController>().MinBy(h => Vector3.Distance(h.Transform.Position, rod.Transform.Position));
    }

    /// <summary>As on arrival in another scene, where what a hand brings is made anew.</summary>
    [Fact]
    public void ARodPutDownAtOnceLeavesTheHandFree()
    {
        var hand = Rig.Hands[1].InteractionHandController;
        hand.ReGrabGrabbable(Assets.Load<PickupableItem>("Photos/GrabberTool").Copy(hand.GetGrabPointPos(), Quaternion.Identity));
        // No step lies between grab and release, so the release meets a grab that has had no time
        // to finish. The hand must still end up empty and able to interact.
        hand.TryRelease(applyReleaseForces: false, forced: true);
        Assert.Equal((false, true), (hand.IsGrabbableCurrInHand, hand.IsInteractionActive));
    }
}
