/*
 * Drives the food station, whose lever picks one of four sets of things to lie on its tray, and
 * checks what lies there afterwards. The constructor opens the place, finds the station and its
 * lever and lets three seconds pass, so a test starts with set 0 laid out. Choose moves the lever
 * and lets time run; OnTray and Names then read the zone above the tray. Short times in Choose
 * catch the station in the middle of a change, the default of four seconds lets it finish.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Food;

/// <summary>The staff's counter: one tray, four sets.</summary>
public sealed class FoodStationTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly LooseContentsSwitcher station;
    private readonly GrabbableHinge lever;

    public FoodStationTests()
    {
        Resort.Open("VEROdirav");
        station = Find<LooseContentsSwitcher>();
        lever = station.Transform.Find("Lever").Get<GrabbableHinge>();
        world.Run(3f);
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Copied into an array, so a test can keep what lay there before a change while the zone's own
    /// list moves on.
    /// </summary>
    private PickupableItem[] OnTray() => [.. station.Transform.Find("Tray/Above").Get<PickupableItemCollectionZone>().CollectionList];
    /// <summary>
    /// Sorted by name, so comparisons do not depend on the order in which things entered the zone;
    /// duplicates stay visible.
    /// </summary>
    private string Names() => string.Join(' ', OnTray().Select(static i => i.Name).Order());

    private void Choose(int set, float seconds = 4f)
    {
        // Events must not be suppressed here, as the tests rely on the station reacting to the
        // lever.
        lever.SetSnapIndex(set, suppressEvents: false);
        world.Run(seconds);
    }

    [Fact]
    public void EachSetComesBackAsItWasLeft()
    {
        Assert.Equal("Apple Apple Banana Bread Egg Orange TomatoSlice", Names());
        var before = OnTray();
        var egg = before.Single(static i => i.Name == "Egg");
        var spot = egg.Transform.Position;
        // Moves the egg about 0.16 m, far more than the 0.02 allowed below, so the last check
        // passes only if the station puts it back.
        egg.Transform.Position += new Vector3(-0.1f, 0.02f, 0.12f);
        EngineObject.Destroy(before.First(static i => i.Name == "Apple").SceneObject);

        Choose(1);
        Assert.Equal("Banana Batter BerryBatter MapleSyrup Plate", Names());
        // The egg is hidden, not destroyed: the same object is examined again when set 0 returns.
        Assert.False(egg.SceneObject.ActiveInHierarchy);

        Choose(0);
        Assert.Equal("Apple Apple Banana Bread Egg Orange TomatoSlice", Names()); // one apple is new
        Assert.InRange(Vector3.Distance(spot, egg.Transform.Position), 0f, 0.02f);
        Assert.All(OnTray(), static i => Assert.True(i.Enabled && !i.Rigidbody.IsKinematic));
    }

    [Fact]
    public void WhoClicksTheLeverAndLeavesTheMouseAloneBringsTheNextSetWithEachClick()
    {
        world.GoTo("VEROdirav/AtTheStations");
        world.PointAt(lever.Transform.Find("Grip").Position, 90);
        // Four clicks without moving the mouse in between; the last one wraps round from set 3 to
        // set 0.
        foreach (int set in (int[])[1, 2, 3, 0])
        {
            world.HoldButton(true);
            world.HoldButton(false);
            world.Run(3f);
            Assert.Equal(set, station.CurrentIndex);
        }
    }

    [Theory] // metres from the bread's place: there, and before the tomato's
    [InlineData(0f, 0f)]
    [InlineData(0.18f, -0.13f)]
    public void ASandwichMadeThereWaitsForItsSet(float x, float z)
    {
        var (bread, tomato) = (OnTray().Single(static i => i.Name == "Bread").Get<SandwichSliceItem>(), OnTray().Single(static i => i.Name == "TomatoSlice").Get<AttachItem>());
        // The shift is part of the expected place. In the second row the sandwich is moved about
        // 0.22 m and must come back there, not at the bread's old place, which lies outside the
        // tolerance of 0.05.
        var place = bread.Transform.Position + new Vector3(x, 0f, z);
        tomato.ForceAttachTo(bread.TopFaceAttachPoint, playEffects: false, mute: true);
        world.Run(1f);
        var sandwich = Find<SandwichItem>();
        sandwich.Transform.Position += new Vector3(x, 0f, z);
        Choose(1);
        Choose(0);
        Assert.Equal(2, sandwich.NumSlices);
        Assert.InRange(Vector3.Distance(place, sandwich.Transform.Position), 0f, 0.05f);
    }

    [Fact]
    public void OnlyTheLastOfManyWishesIsLaidOut()
    {
        var chosen = new List<int>();
        station.OnContentsIndexSelected += chosen.Add;
        Choose(3, 1.4f);
        Choose(2, 0.1f); // on the way up
        Choose(1, 5f);
        Assert.Equal(1, station.CurrentIndex);
        // Three choices give four events, the last index being reported twice, so a listener has
        // to bear hearing the same index again.
        Assert.Equal([3, 2, 1, 1], chosen);
    }

    [Theory] // seconds after which the guest leaves: on the way down, among the things, on the way up
    [InlineData(0.2f)]
    [InlineData(0.78f)]
    [InlineData(1.4f)]
    public void WhoLeavesInTheMiddleFindsTheSetLaidOut(float seconds)
    {
        // Keeps the transform itself, so the last check also needs this very egg to outlive the
        // journey, back at its spot though its set is hidden.
        var egg = OnTray().Single(static i => i.Name == "Egg").Transform;
        var spot = egg.Position;
        Choose(1, seconds);
        world.TravelTo("Overlook");
        world.TravelTo("VEROdirav");
        world.Run(2f);
        Assert.Equal("Banana Batter BerryBatter MapleSyrup Plate", Names());
        Assert.All(OnTray(), static i => Assert.True(i.Enabled && !i.Rigidbody.IsKinematic));
        Assert.InRange(Vector3.Distance(spot, egg.Position), 0f, 0.02f);
    }

    [Fact]
    public void BrainsWaitForASet()
    {
        int waited = 0, cancelled = 0;
        _ = new BrainCallback_FoodStationChooser(null, (_, _) => waited++, station, (int)DLCFoodStations.Breakfast);
        // Cancelled at once, so its counter must stay at 0 when the set it waited for arrives.
        new BrainCallback_FoodStationChooser(null, (_, _) => cancelled++, station, (int)DLCFoodStations.Breakfast).Cancel(beingDestroyed: false);
        Choose(3);
        Assert.Equal(0, waited);
        Choose(1);
        // Choosing the same set again must not call back a second time: the count stays at 1.
        Choose(1, 0.1f);
        Assert.Equal((1, 0), (waited, cancelled));
    }

    [Fact]
    public void TheMouseChangesTheSet()
    {
        world.GoTo("VEROdirav/AtTheStations");
        world.Take(lever.Transform.Find("Grip"));
        world.PointAt(station.Transform.Find("Dial").ToWorldPoint(new(-0.04f, 0.24f, 0f)), 90);
        world.HoldButton(false);
        world.Run(4f);
        Assert.Equal(1, station.CurrentIndex);
        Assert.Contains("Batter", Names());
    }
}
