/*
 * Plays through the ice cream stand in a simulated world: scoops go from tub to cone and are
 * sauced, sprinkled, licked away or tipped out. xUnit builds a new instance per test, so the
 * constructor opens the resort and only then moves the player to the stand, and Dispose ends that
 * world. Some tests go through mouse and keys, others force scoops straight onto the cone's
 * AttachPoint to skip the handling. Licking and falling off take simulated time, so the world is
 * stepped or run before those results are checked.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Food;

/// <summary>A guest with a mouse at the weather tower's ice cream.</summary>
public sealed class IceCreamTests : IDisposable
{
    private readonly TestWorld world = new();

    public IceCreamTests()
    {
        Resort.Open("Overlook");
        world.GoTo("Lookout/AtTheIceCream");
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void TwoScoopsWithSauceAreLickedAway()
    {
        var cone = Find<AttachPoint>("Hole1").LastAttachedItem.Get<IceCreamConeController>();
        foreach (string flavour in (string[])["Mint", "Strawberry"])
        {
            world.Take(Find<Transform>(flavour).Find("Stack").Get<AttachPoint>().LastAttachedItem);
            // The first pass finds no top scoop and aims just above the cone itself; the second
            // aims 0.05 above the Mint scoop, so that Strawberry lands on it.
            world.PointAt(cone.GetTopScoop() is { } top ? top.Transform.ToWorldPoint(new(0f, 0.05f, 0f)) : cone.Transform.ToWorldPoint(new(0f, 0.07f, 0f)), 150);
            world.HoldButton(false);
            world.Run(0.3f);
            Assert.Equal($"IceCream_{flavour}", cone.GetTopScoop().WorldItem.Data.Name);
        }
        // ConvertAll makes a list of its own, so both scoops can still be asked about once they
        // have left the cone: index 0 is Mint, index 1 is Strawberry on top.
        var scoops = cone.AttachPoint.AttachedPoints.ConvertAll(static p => p.AttachItem);

        world.Take(Find<WorldItem>("BerrySauce"));
        world.PointAt(scoops[1].Transform.Position, 110);
        world.HoldKey(Key.E, 1.8f);
        Assert.True(IceCreamConeController.IsInTopScoopWithSauceWID(cone.WorldItem, Assets.Load<WorldItemData>("Lookout/BerrySauce")));
        world.PutOn(Find<Transform>("IceCreamCounter").ToWorldPoint(new(-0.2f, 0.92f, 0.1f)));

        world.PointAt(cone.Transform.ToWorldPoint(new(0f, 0.1f, 0f)), 110);
        world.HoldButton(true);
        Input.Keys.Report(Key.Space, true);
        // Space stays down from here on. The loop ends with the very step in which the top scoop
        // goes, so the next line can tell whether the lower one went with it.
        for (int i = 0; i < 200 && scoops[1]; i++) world.Step();
        Assert.True(scoops[0]); // one after the other
        world.Run(1.5f);
        Assert.False(scoops[0]);
    }

    [Fact]
    public void ScoopsShowWhatIsMixedIntoTheirTub()
    {
        var (mint, vanilla) = (Find<Transform>("Mint").Find("Stack").Get<AttachPoint>(), Find<Transform>("Vanilla").Find("Stack").Get<AttachPoint>());
        var scoop = mint.LastAttachedItem;
        var chips = scoop.Get<TiledColorSetter>().TargetRowColumn;
        // A scoop shows the same tile as its tub, and the Vanilla scoop another one; without that
        // difference the last check would prove nothing.
        Assert.Equal(chips, mint.AttachItem.Get<TiledColorSetter>().TargetRowColumn);
        Assert.NotEqual(chips, vanilla.LastAttachedItem.Get<TiledColorSetter>().TargetRowColumn);

        // Vanilla's own scoop has to go first, to leave its place to the one from Mint.
        vanilla.DestroyChildren(playEffects: false);
        scoop.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        scoop.ForceAttachTo(vanilla, playEffects: false, mute: true);
        Assert.Equal(chips, scoop.Get<TiledColorSetter>().TargetRowColumn);
    }

    /// <summary>Without a pull first.</summary>
    [Fact]
    public void AHandThatGoesTakesTheConeAlong()
    {
        var cone = Find<AttachPoint>("Hole1").LastAttachedItem;
        world.Take(cone);
        // Taken but not yet pulled, the cone is in the hand and still hangs in its hole.
        Assert.True(cone.HasParent);
        world.GoTo("Lookout/AtTheFan");
        Assert.True(!cone.HasParent && cone.Get<PickupableItem>().IsCurrInHand);
    }

    [Fact]
    public void WhoReachesForAScoopInTheStandTakesTheWholeIceCream()
    {
        var cone = Find<AttachPoint>("Hole1").LastAttachedItem;
        var scoop = SpawnUtils.SpawnFromTemplate<AttachItem>(Assets.Load<SceneObject>("Lookout/MintScoop"), cone.Transform.Position);
        scoop.ForceAttachTo(cone.Get<IceCreamConeController>().AttachPoint, playEffects: false, mute: true);
        world.Step(5);
        world.Take(scoop);
        // The hand reached for the scoop, yet the cone is what it holds, and the scoop is still
        // attached.
        Assert.True(scoop.HasParent && cone.Get<PickupableItem>().IsCurrInHand);
        cone.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        // No step lies between the detaching and this check, so the redirect has to be cleared
        // within the detach call itself.
        Assert.Null(scoop.GrabbableItem.RedirectGrabbable); // the other hand may have it
    }

    [Fact]
    public void ATapIsOneLick()
    {
        var cone = Find<AttachPoint>("Hole1").LastAttachedItem;
        var scoops = cone.Get<IceCreamConeController>().AttachPoint;
        for (int i = 0; i < 3; i++)
            SpawnUtils.SpawnFromTemplate<AttachItem>(Assets.Load<SceneObject>("Lookout/MintScoop"), cone.Transform.Position).ForceAttachTo(scoops, playEffects: false, mute: true);
        world.Take(cone);
        world.PointAt(cone.Transform.Position, 90); // near the face
        world.Run(0.5f);
        Input.Keys.Report(Key.Space, true);
        // Two steps make a tap. The key is up again before the long wait, since a held one goes on
        // to the next scoop, as in the first test.
        world.Step(2);
        Input.Keys.Report(Key.Space, false);
        world.Run(2f);
        // Three left would mean no lick, and one that a single tap counted twice.
        Assert.Equal(2, scoops.NumAttachments);
    }

    [Fact]
    public void SprinklesStayOnTheScoopBelow()
    {
        var cone = Find<AttachPoint>("Hole2").LastAttachedItem.Get<IceCreamConeController>();
        var scoop = SpawnUtils.SpawnFromTemplate<AttachItem>(Assets.Load<SceneObject>("Lookout/MintScoop"), cone.Transform.Position);
        scoop.ForceAttachTo(cone.AttachPoint, playEffects: false, mute: true);
        world.Step(5);
        Find<SprinklesEmitter>().DispenseSprinkles();
        world.Run(1f);
        // Both the state and the visible child are checked, as either could be set without the
        // other.
        Assert.True(scoop.Get<SprinkleableItem>().IsSprinkled && scoop.Transform.Find("Whole/Sprinkles").SceneObject.ActiveInHierarchy);
    }

    [Fact]
    public void ATippedConeLosesItsScoops()
    {
        var cone = Assets.Load<IceCreamConeController>("Lookout/IceCone").Copy(new(0f, 1.5f, 0f), Quaternion.Identity);
        // Kinematic, the cone hangs in the air where it is put, so only the rotation below can
        // cost it scoops.
        cone.Get<Body>().IsKinematic = true;
        for (int i = 0; i < 3; i++)
        {
            var scoop = Assets.Load<SceneObject>("Lookout/MintScoop");
            SpawnUtils.SpawnFromTemplate<AttachItem>(scoop, cone.Transform.Position).ForceAttachTo(cone.AttachPoint, playEffects: false, mute: true);
        }
        world.Run(1.2f);
        // Upright it keeps its three scoops for the whole 1.2 seconds, which rules out that they
        // drop by themselves.
        Assert.Equal(3, cone.AttachPoint.AttachedPoints.Count);
        cone.Transform.Rotation = Quaternion.AngleAxis(75f, Vector3.Right);
        world.Run(0.1f);
        // They go one by one: 3 become 2 within a tenth of a second, and the rest need some of the
        // next 0.8.
        Assert.Equal(2, cone.AttachPoint.AttachedPoints.Count);
        world.Run(0.8f);
        Assert.False(cone.AttachPoint.HasChildren);
        // With its last scoop gone, the cone itself can be eaten.
        Assert.True(cone.Get<EdibleItem>().Enabled);
    }
}
