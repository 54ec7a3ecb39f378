using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>What the sea has put into one bucket.</summary>
public class BucketCatch(int dataIndex, PickupableItem find) : SegmentData(dataIndex)
{
    public PickupableItem Find { get; } = find;
    public bool IsTaken { get; set; }
}

/// <summary>Buckets on a chain that come up out of the water, each with a find in it.</summary>
public class BucketLift : LoopingTrack
{
    [Authored] private PickupableItem[] finds = [];

    protected override SegmentData MakeSegmentData(int dataIndex) => new BucketCatch(dataIndex, MathUtils.Random(finds));
}

/// <summary>One bucket on the chain. Its find is a part of it until a hand takes it out.</summary>
public class LiftBucket : TrackSegment, IStocksItself
{
    [Authored] private Transform inside;

    private PickupableItem find;

    private BucketCatch Catch => (BucketCatch)SegmentData;

    public override void Load(SegmentData segmentData)
    {
        Empty();
        base.Load(segmentData);
        if (Catch.IsTaken) return;

        find = Catch.Find.Copy(inside.Position, inside.Rotation, inside);
        find.PhysicsItem.RemoveRigidbody();
        find.OnGrabbed += Taken;
    }

    private void Taken(GrabbableItem item, InteractionHandController hand)
    {
        find.OnGrabbed -= Taken;
        find = null;
        Catch.IsTaken = true;
        item.Transform.SetParent(this.GetTransientSceneRoot());
        item.PhysicsItem.RestoreRigidbody();
    }

    private void Empty()
    {
        if (!find) return;

        find.OnGrabbed -= Taken;
        Destroy(find.SceneObject);
        find = null;
    }
}
