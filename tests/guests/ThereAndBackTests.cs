/*
 * Returns to the same places again and again and checks that loose things neither move, vanish nor
 * multiply. The first test goes through three scene groups for five rounds, visits their zones and
 * gathers each difference in one list, which is asserted at the end so that a failure shows them
 * all. The second goes back and forth between two zones and checks after each return that the same
 * three balls still exist.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Guests;

/// <summary>Who comes back finds all as it was: in its place, whole, and no more of it than before.</summary>
public sealed class ThereAndBackTests
{
    private const int Rounds = 5;
    private const float Unmoved = 0.05f, Near = 4f; // metres

    [Fact]
    public void AllIsAsItWas()
    {
        using var world = new TestWorld();
        Resort.Open("Resort");
        var places = new Dictionary<PickupableItem, Vector3>();
        var numbers = new Dictionary<string, int>();
        var changes = new List<string>();
        for (int round = 0; round < Rounds; round++)
        {
            foreach (string group in new[] { "Mountain", "Overlook", "Geyser" }) // nothing builds itself there
            {
                Assert.NotNull(MultiSceneController.Instance.DoSceneGroupTransition(group, 0.05f, 0.05f));
                world.RunUntil(() => Resort.IsOpen && MultiSceneController.Instance.CurrentSceneGroup.Name == group);
                world.Step(30);
                var zones = world.Scenes.Active.Roots[0].AllBelow<TeleportZone>(includeInactive: true)
                    .Where(static z => z.PointType == TeleportZone.TeleportPointTypes.TeleportZone && z.GenerateRoomTrigger)
                    .ToArray();
                // With three zones, round 0 visits 0, 1, 2 and round 1 visits 1, 2, 0.
                for (int i = 0; i < zones.Length; i++)
                {
                    // Each round ends elsewhere, and what happens only some times a second comes at another moment.
                    var zone = zones[(i + round) % zones.Length];
                    Assert.NotNull(TeleportManager.Instance.Teleport(zone, instant: true));
                    world.Step(20 + round);
                    LookAround($"{group}/{zone.Name} in round {round}");
                }
                int number = world.Scenes.Active.Roots.Sum(static r => r.AllBelow<Transform>(includeInactive: true).Count(static t => t.GetAbove<MeltableItem>(includeInactive: true) is null));
                // The first round's count is stored and stays the yardstick; TryAdd fails in later
                // rounds, and only then are the numbers compared.
                if (!numbers.TryAdd(group, number) && number != numbers[group])
                    changes.Add($"{group} holds {number} objects instead of {numbers[group]} in round {round}");
            }
        }
        Assert.True(changes.Count == 0, string.Join('\n', changes));

        void LookAround(string at)
        {
            // Only bodies that have come to rest within 4 m of the head are recorded. TryAdd keeps
            // the first place, so small shifts add up over the rounds until they exceed 5 cm.
            foreach (var item in world.Scenes.FindAll<PickupableItem>())
                if (item.Rigidbody is { IsKinematic: false, IsAsleep: true } && Vector3.Distance(item.Transform.Position, Rig.Head.Transform.Position) < Near)
                    places.TryAdd(item, item.Transform.Position);
            foreach (var (item, place) in places)
            {
                // A destroyed item counts as false and is reported as gone; one that is merely
                // inactive is skipped but stays recorded.
                if (item && (!item.SceneObject.ActiveInHierarchy || Vector3.Distance(item.Transform.Position, place) < Unmoved)) continue;

                changes.Add($"{at}: {(item ? $"{item.Name} moved from {place} to {item.Transform.Position}" : $"what lay at {place} is gone")}");
                // Reported once, then forgotten; an item that still exists can be recorded again
                // where it next rests.
                places.Remove(item);
            }
        }
    }

    [Fact]
    public void WhatLiesOnABenchStaysWholeWhenOneComesFromHigherUp()
    {
        using var world = new TestWorld();
        Resort.Open("Summit");
        world.GoTo("Summit/AtTheSnowFort");
        PickupableItem[] balls = [.. world.Scenes.FindAll<PickupableItem>().Where(static i => i.Name.StartsWith("FortBall", StringComparison.Ordinal))];
        // Without this, an empty array would let Assert.All pass.
        Assert.Equal(3, balls.Length);
        // The two waits run through six pairs, four times each: i = 4 waits 21 steps above and 21
        // at the fort.
        for (int i = 0; i < 24; i++) // what floats up to a hand is chosen anew every few frames
        {
            TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>("Summit/OnTheSkis"), instant: true);
            world.Step(20 + (i % 3));
            TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>("Summit/AtTheSnowFort"), instant: true);
            world.Step(20 + (i / 3 % 2));
            Assert.All(balls, static b => Assert.True(b));
        }
    }
}
