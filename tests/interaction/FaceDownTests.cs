/*
 * Gives a duck six attach points and checks that only the one facing down is active, whichever way
 * the duck is turned. While it hangs from the shrub maker its FaceDownAttachController is off, so
 * that the point in use stays the same; detaching switches the controller on again.
 */
using QuillfenVR;

namespace Tidewick.Tests.Interaction;

/// <summary>Things that hang by whichever side is down.</summary>
public sealed class FaceDownTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void OnlyTheSideThatIsDownHangs()
    {
        Resort.Open("Forest/Garden");
        world.Run(3f);
        var relation = Assets.Load<AttachRelationData>("Forest/OnShrubMaker");
        var maker = world.FindAt<AttachPoint>("Garden").First(p => p.HasAllowedRelation(relation, AttachRelationRole.Parent));
        var duck = Assets.Load<WorldItem>("Items/Duck").Copy(maker.Transform.Position + (Vector3.Up * 2f), Quaternion.Identity);
        // Kinematic, so the duck keeps each pose instead of falling.
        duck.Get<PickupableItem>().Rigidbody.IsKinematic = true;
        var points = AttachItemAllFacesAssimilator.Assimilate(duck, [relation], AttachItemAssimilationMode.NeedsAllRelations);
        Assert.Equal(6, points.Distinct().Count());

        var hanging = duck.Get<AttachItem>();
        // The last two are 5 and 10 degrees off a quarter turn; at 10 degrees the lowest side
        // still has a y of about -0.98, within the limit of -0.9 below.
        Quaternion[] ways = [Quaternion.Identity, Quaternion.AngleAxis(180f, Vector3.Right), Quaternion.AngleAxis(95f, Vector3.Forward), Quaternion.AngleAxis(-80f, Vector3.Right)];
        HashSet<AttachPoint> lowest = [];
        foreach (var way in ways)
        {
            duck.Get<PickupableItem>().Rigidbody.SetPose(duck.Transform.Position, way);
            world.Step(2);
            var point = Assert.Single(points, static p => p.SceneObject.ActiveSelf);
            Assert.True(point.Transform.Forward.y < -0.9f);
            lowest.Add(point);
        }
        // Four entries mean that each pose chose another point.
        Assert.Equal(ways.Length, lowest.Count);

        // While it hangs, it stays as it is.
        Assert.Equal(hanging.ForceAttachTo(maker, playEffects: false, mute: true)?.ChildPoint, points.Single(static p => p.SceneObject.ActiveSelf));
        Assert.False(duck.Get<FaceDownAttachController>().Enabled);
        hanging.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        Assert.True(duck.Get<FaceDownAttachController>().Enabled);
    }
}
