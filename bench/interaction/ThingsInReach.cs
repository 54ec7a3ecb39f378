using QuillfenVR;

namespace Tidewick.Bench;

/// <summary>Two hands in a cloud of 300 things that they could grab, against the physics step of the same scene.</summary>
public sealed class ThingsInReach : Benchmark
{
    private const int Side = 7, Count = 300;
    private const float Gap = 0.016f;

    private World world;
    private InteractionHandController[] hands;

    public override string Name => $"Both hands with {Count} things in reach | physics step of the scene";
    public override double Target => 1;

    public override void Prepare()
    {
        world = new World();
        Resort.Open("Empty");
        hands = [.. Rig.Hands.Select(h => h.InteractionHandController)];
        var middle = new Vector3(0, 1.2f, 0.4f);
        Input.Headset.Mover = headset =>
        {
            headset.LeftHand.Report(middle, Quaternion.Identity);
            headset.RightHand.Report(middle, Quaternion.Identity);
        };
        world.Step(1 / 90f);
        var grabPoint = hands[0].GetGrabPointPos();
        var template = Assets.Load<SceneObject>("Items/Item");
        for (int i = 0; i < Count; i++)
        {
            var place = new Vector3((i % Side) - 3, (i / Side % Side) - 3, (i / Side / Side) - 3) * Gap;
            var thing = template.Copy(grabPoint + place, Quaternion.Identity);
            thing.Get<Body>().IsKinematic = true;
            thing.Add<SphereCollider>().Radius = 0.006f;
            thing.Get<PhysicsItem>().AddCollider(thing.Get<SphereCollider>(), recalculate: true);
            thing.Add<InteractableColliderPointer>().SetGrabbableItem(thing.Get<GrabbableItem>());
        }
        for (int i = 0; i < 30; i++) world.Step(1 / 90f);
        int found = hands[0].GetBelow<HandBaseCollectionZone>().ActivePhysicsItemsTriggerInfo.Count;
        if (found < Count * 9 / 10) throw new InvalidOperationException($"Only {found} of {Count} things are in reach");
    }

    public override void Ours()
    {
        foreach (var hand in hands)
        {
            hand.OnFrame();
            hand.OnLateFrame();
        }
    }

    public override void Bare() => world.Physics.Step(1 / 90f);
}
