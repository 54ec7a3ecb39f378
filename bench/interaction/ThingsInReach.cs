/*
 * Measures what two hands cost per frame amid many grabbable things. Prepare holds both hands at
 * one point, packs the things round the grab point and makes sure that they are noticed. Move then
 * calls the hands' frame methods directly, so the rest of the world's step stays out of the time.
 */
using QuillfenVR;

namespace Tidewick.Bench;

/// <summary>Two hands in a cloud of 300 things that they could grab: a frame of both.</summary>
public sealed class ThingsInReach : Limit
{
    /// <summary>
    /// A cube of 7 has 343 cells, enough for the 300 things.
    /// </summary>
    private const int Side = 7, Count = 300;
    private const float Gap = 0.016f;

    private InteractionHandController[] hands;

    public override double Most => 0.2;

    public override IEnumerable<(string Name, double Value)> Measure()
    {
        Prepare();
        // Skip stands before Order, so it drops the earliest 2000 runs and not the quickest.
        double[] times = [.. Enumerable.Range(0, 3000).Select(_ => ThreadTime.Of(Move)).Skip(2000).Order()]; // by then the runtime has compiled all for good
        yield return ($"both hands with {Count} things in reach", times[times.Length / 2]);
    }

    private void Prepare()
    {
        var world = new World();
        Resort.Open("Empty");
        hands = [.. Rig.Hands.Select(h => h.InteractionHandController)];
        var middle = new Vector3(0, 1.2f, 0.4f);
        Input.Headset.Mover = headset =>
        {
            headset.LeftHand.Report(middle, Quaternion.Identity);
            headset.RightHand.Report(middle, Quaternion.Identity);
        };
        // Lets the hands reach the reported place before the grab point is read from them.
        world.Step(1 / 90f);
        var grabPoint = hands[0].GetGrabPointPos();
        var template = Assets.Load<SceneObject>("Items/Item");
        for (int i = 0; i < Count; i++)
        {
            // Thing 0 sits at (-3, -3, -3) * 0.016, thing 299 at (2, -3, 3) * 0.016. Neighbours
            // are 0.016 apart and their spheres 0.012 wide, so these do not touch.
            var place = new Vector3((i % Side) - 3, (i / Side % Side) - 3, (i / Side / Side) - 3) * Gap;
            var thing = template.Copy(grabPoint + place, Quaternion.Identity);
            thing.Get<Body>().IsKinematic = true;
            thing.Add<SphereCollider>().Radius = 0.006f;
            thing.Get<PhysicsItem>().AddCollider(thing.Get<SphereCollider>(), recalculate: true);
            thing.Add<InteractableColliderPointer>().SetGrabbableItem(thing.Get<GrabbableItem>());
        }
        for (int i = 0; i < 30; i++) world.Step(1 / 90f);
        // Guards the result: with fewer than 270 things in the first hand's zone the time would be
        // that of an easier case, so it throws.
        int found = hands[0].GetBelow<HandBaseCollectionZone>().ActivePhysicsItemsTriggerInfo.Count;
        if (found < Count * 9 / 10) throw new InvalidOperationException($"Only {found} of {Count} things are in reach");
    }

    private void Move()
    {
        foreach (var hand in hands)
        {
            hand.OnFrame();
            hand.OnLateFrame();
        }
    }
}
