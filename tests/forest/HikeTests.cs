/*
 * Walks the trail, the lost woods and their surroundings by teleporting between zones, and checks
 * what changes behind the player. On the trail, the north and south zones swap the scenery while
 * the player ends up in the same zone. In the woods, links between zones close and open again.
 * Tests open their own starting place, since there are two, and then move with Go, which waits
 * until the journey is over.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Forest;

/// <summary>The trail that is walked without a step, and the woods that close behind one.</summary>
public sealed class HikeTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    private static TeleportZoneData Zone(string name) => Assets.Load<TeleportZoneData>($"Hiking/{name}");
    private static TeleportManager Ways => TeleportManager.Instance;

    /// <summary>
    /// The teleport is not instant, so two seconds are allowed for it. Callers check zone, scenery
    /// and fader directly afterwards and rely on that wait.
    /// </summary>
    private void Go(string zone)
    {
        Ways.Teleport(Zone(zone), instant: false);
        world.Run(seconds: 2);
    }

    [Fact]
    public void PathsLeadToOtherSceneryAndWhatLiesThereWaits()
    {
        Resort.Open("Hiking/OnTheTrail");
        world.Run(seconds: 1);
        var hike = Find<HikeController>();
        var berry = Find<PickupableItem>("Berry1");
        var spot = berry.Transform.Position;
        // There is no spot to the south at the start, and the path that would lead there must be
        // hidden as well.
        Assert.Null(hike.CurrentHikeSpot.GetHikeSpotInDirection(HikeDirection.South));
        Assert.False(hike.GetPathInDirection(HikeDirection.South).ActiveInHierarchy);

        Go("TrailNorth");
        Assert.Equal("AtThePond", hike.CurrentHikeSpot.Name);
        // The current zone is the one where the walk began, not TrailNorth: only the hike spot has
        // changed.
        Assert.Equal(Zone("OnTheTrail"), Ways.CurrentZoneData);
        Assert.False(berry.SceneObject.ActiveInHierarchy);
        Assert.Equal(0f, Rig.ScreenFader.CurrentAlpha);

        // Pebbles lie ready for who would like to knock at a frog's.
        var pebble = Find<PickupableItem>("Pebble1");
        Assert.InRange(pebble.Transform.Position.y - hike.Transform.Position.y, 0.6f, 0.7f);
        var frog = world.Scenes.FindAll<AnswersKnock>()[0].Transform;
        var seat = frog.Position;
        pebble.Rigidbody.Position = seat + (Vector3.Up * 0.5f);
        world.Run(0.4f);
        // Measured at a single moment, 0.4 seconds after the pebble is let go, when the frog must
        // still be raised.
        Assert.True(frog.Position.y > seat.y + 0.02f);

        Go("TrailSouth");
        Assert.Equal("AtTheCrossroads", hike.CurrentHikeSpot.Name);
        Assert.True(berry.SceneObject.ActiveInHierarchy);
        // The berry was switched off with its scenery. On return it must lie where it was, without
        // having rolled or fallen.
        Assert.InRange(Vector3.Distance(spot, berry.Transform.Position), 0f, 0.05f);

        // Leaves the trail altogether and returns, which must not hide the berry either.
        Go("AtTheGate");
        Go("OnTheTrail");
        Assert.True(berry.SceneObject.ActiveInHierarchy);
    }

    [Fact]
    public void TheMouseKnocksAtTheFrogs()
    {
        Resort.Open("Hiking/OnTheTrail");
        world.Run(seconds: 1);
        Go("TrailNorth");
        foreach (string name in new[] { "F1", "F2" })
        {
            var frog = Find<AnswersKnock>(name).Transform;
            float seat = frog.Position.y, highest = seat;
            world.PointAt(frog.Position + (Vector3.Up * 0.06f), 60);
            world.HoldButton(true);
            // Samples the height every 0.05 seconds for one second. The maximum is updated after
            // each run, so a short hop is caught even if the frog is down again at the end.
            for (int i = 0; i < 20; i++, highest = MathF.Max(highest, frog.Position.y)) world.Run(0.05f);
            world.HoldButton(false);
            // The button is up and a second passes before the next frog, so that each knock is a
            // new press.
            world.Run(1f);
            Assert.True(highest > seat + 0.05f, name);
        }
    }

    [Fact]
    public void TheGuideTakesABerryThatIsHeldTowardsHim()
    {
        Resort.Open("Hiking/OnTheTrail");
        world.Run(seconds: 3);
        var berry = Find<PickupableItem>("Berry1");
        world.Take(berry);
        world.PointAt(Find<Bot>("TheHeath").Transform.Position, 150);
        world.Run(seconds: 2);
        Assert.False(berry.IsCurrInHand);
    }

    [Fact]
    public void WaysCloseUntilOneIsBackWhereTheyBegan()
    {
        Resort.Open("Hiking/InTheLostWoods");
        world.Run(seconds: 1);
        Go("UnderTheFirs");
        Go("AmongTheStones");
        Go("BehindTheFerns");
        // After three moves the first link is open, while the two walked after it have closed.
        Assert.True(IsOpen("InTheLostWoods", "UnderTheFirs"));
        Assert.False(IsOpen("UnderTheFirs", "AmongTheStones"));
        Assert.False(IsOpen("AmongTheStones", "BehindTheFerns"));

        // Being back at the start opens both closed links at once.
        Go("InTheLostWoods");
        Assert.True(IsOpen("UnderTheFirs", "AmongTheStones") && IsOpen("AmongTheStones", "BehindTheFerns"));

        Go("UnderTheFirs");
        Go("AmongTheStones");
        // Leaving by the gate is the second case: the link is open then too, without a return to
        // the start.
        Go("AtTheGate");
        Assert.True(IsOpen("UnderTheFirs", "AmongTheStones"));

        static bool IsOpen(string a, string b) => Ways.IsLinkBetweenZonesActive(Zone(a), Zone(b));
    }

    [Fact]
    public void TheTableWantsAllThreeWorms()
    {
        Resort.Open("Hiking/InTheLostWoods");
        world.Run(seconds: 1);
        var told = new List<string>();
        // Subscribed before the first worm is laid down, so that no event is missed.
        WorldEventsManager.Instance.OnEventOccurred += told.Add;
        var dishes = world.Scenes.FindAll<AttachPoint>().Where(static p => p.Name is "D1" or "D2" or "D3").ToArray();
        var worms = world.Scenes.FindAll<AttachItem>().Where(static i => i.WorldItem.Data?.Name == "GlowWorm").ToArray();
        for (int i = 0; i < 3; i++) worms[i].ForceAttachTo(dishes[i], playEffects: false, mute: true);

        // The next day they lie there, and that is no news.
        var table = dishes[0].AttachItem;
        // Reads the attachments out and writes them back, then completes the loading, which
        // restores the table without a real save.
        table.SerializedChildAttachments = table.SerializedChildAttachments;
        table.DeserializationCompleted();
        Assert.All(dishes, static d => Assert.True(d.HasChildren));
        // Two deliveries and one closing are all that may have been told. The list is read after
        // the restoring, so an event repeated by it would show up as a fourth entry.
        Assert.Equal(
            ["DELIVERED:LostWoodsItem", "DELIVERED:LostWoodsItem", "CLOSED:LostWoodsItem"],
            told.Where(static t => t is "DELIVERED:LostWoodsItem" or "CLOSED:LostWoodsItem"));
    }
}
