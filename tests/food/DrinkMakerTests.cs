/*
 * Plays a guest at the drink maker: fruit, mugs or fluid go into its hopper, the lever is thrown,
 * and the status text, the poured fluids and the mug are read back. xUnit makes a new instance for
 * each test and each row of a theory, so the world starts fresh and Dispose ends it. A test opens
 * the resort, goes to the machine and only then looks things up in the scene. Simulated time is
 * moved on by calls on the world such as Run, Step and WaitFor, so how long a test runs decides
 * which stage of the machine it sees.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Food;

/// <summary>A guest with a mouse at the weather tower's drink maker.</summary>
public sealed class DrinkMakerTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void TwoApplesAndAnOrangeAreAHotDrink()
    {
        Resort.Open("Overlook");
        world.GoTo("Lookout/AtTheDrinkMaker");
        var machine = Find<DrinkMakerController>();
        var mug = Find<FluidContainerController>("DrinkMug");
        string Status() => machine.Transform.Find("Status").Get<Engine.Text>().Value;
        var poured = new List<string>();
        machine.OnFluidDispensed += (_, fluid) => poured.Add(fluid.Name);

        // Raised before it is used, so the pieces start at 1.3, 1.4 and 1.5 above the machine's
        // origin and do not overlap.
        float height = 1.2f;
        foreach (string fruit in (string[])["Apple", "Apple", "Orange"])
            Assets.Load<WorldItem>($"Items/{fruit}").Copy(machine.Transform.ToWorldPoint(new(0f, height += 0.1f, 0.04f)), Quaternion.Identity);
        world.Run(0.5f);
        world.Take(machine.Transform.Find("Lever/Grip"));
        world.PointAt(machine.Transform.ToWorldPoint(new(0.19f, 0.98f, -0.2f)), 60);
        world.HoldButton(false);
        Assert.Equal("Grinding", Status());
        world.DisplayRate = 60f;
        world.Run(4.5f);
        // The pattern leaves open in which order the two fruits are named, and whether the orange
        // goes by its own name or its juice's.
        Assert.Matches("Now Serving:\nHot (Apple Orange|Orange Juice Apple|Apple Orange Juice) Drink", Status());
        world.Run(2f);
        // Sorted, so the order of pouring does not matter. Two apples still give a single "Apple"
        // entry: a second event for the same fluid would fail here.
        Assert.Equal(["Apple", "OrangeJuice"], poured.Order());
        Assert.InRange(mug.FluidFullPercent, 0.3f, 1f);
        Assert.InRange(mug.ParticleCollectionZone.AvgTemperatureCelsius, 50f, 75f);
    }

    [Theory] // thrown in, and what the board says then
    [InlineData("Mug", "Now Serving:\nHot Coffee Drink")]
    [InlineData("GuestMug", "Ready")]
    public void OfAMugOnlyItsDrinkCounts(string mug, string says)
    {
        Resort.Open("Overlook");
        world.GoTo("Lookout/AtTheDrinkMaker");
        var machine = Find<DrinkMakerController>();
        var thrownIn = Assets.Load<WorldItem>($"Items/{mug}").Copy(machine.Transform.ToWorldPoint(new(0f, 1.3f, 0.04f)), Quaternion.Identity);
        world.Run(0.5f);
        machine.Transform.Find("Lever").Get<GrabbableHinge>().SetNormalizedAxisValue(1f);
        world.Run(2.5f);
        // The cast asks whether the item still exists. The "Mug" row expects it to be gone once
        // its coffee is served; the "GuestMug" row expects "Ready" and a mug that is still there.
        Assert.Equal((says, says == "Ready"), (machine.Transform.Find("Status").Get<Engine.Text>().Value, (bool)thrownIn));
    }

    [Theory] // let go at its belly, with this in its hopper
    [InlineData("Orange", "", true)]
    [InlineData("Orange", "Apple", true)]
    [InlineData("Cookie", "Cookie", true)]
    [InlineData("DrinkMug", "", false)]
    public void FoodGoesInAboveAndAMugBelowTheSpout(string thing, string before, bool goesIn)
    {
        Resort.Open("Overlook");
        world.GoTo("Lookout/AtTheDrinkMaker");
        var machine = Find<DrinkMakerController>();
        // Looked up before the copy is made; in the row with two cookies a later search could
        // return the one already in the hopper.
        var held = FindNearest(thing);
        if (before != "") Assets.Load<WorldItem>($"Items/{before}").Copy(machine.Transform.Find("Inside").Position, Quaternion.Identity);
        world.Take(held);
        world.PointAt(machine.Transform.ToWorldPoint(new(0f, 0.98f, -0.12f)), 60);
        world.HoldButton(false);
        world.Run(1f);
        // Food must end up in the hopper. The mug must stand in front of the machine at 0.85,
        // lower than the 0.98 at which it was let go.
        var place = goesIn ? machine.Transform.Find("Inside").Position : machine.Transform.ToWorldPoint(new(0f, 0.85f, -0.2f));
        Assert.InRange(Vector3.Distance(place, held.Transform.Position), 0f, 0.15f);
    }

    [Fact]
    public void ASplashOnTopOfTheFruitGetsIntoTheHopperWithoutItsMug()
    {
        Resort.Open("Overlook");
        world.GoTo("Lookout/AtTheDrinkMaker");
        var hopper = Find<DrinkMakerController>().GetBelow<ParticleCollectionZone>();
        var fruit = Assets.Load<WorldItem>("Items/Orange").Copy(hopper.Transform.Position, Quaternion.Identity);
        var mug = Find<PickupableItem>("Coffee");
        world.Take(mug);
        world.PointAt(fruit.Transform.Position, 90);
        // Holding the key is what gets the coffee out of the mug while it is above the orange; the
        // hopper must have caught more than 50 of it.
        world.HoldKey(Key.E, 2f);
        world.HoldButton(false);
        world.Run(1f);
        Assert.True(hopper.GetTotalQuantity() > 50f);
        Assert.InRange(Vector3.Distance(hopper.Transform.Position, mug.Transform.Position), 0.5f, 2f); // back on its table
    }

    [Fact]
    public void WhoLeavesMeanwhileFindsItAllInTheHopper()
    {
        Resort.Open("Overlook");
        world.GoTo("Lookout/AtTheDrinkMaker");
        var machine = Find<DrinkMakerController>();
        float height = 1.2f;
        WorldItem[] fruit = [.. new[] { "Apple", "Orange", "Orange" }.Select(name =>
            Assets.Load<WorldItem>($"Items/{name}").Copy(machine.Transform.ToWorldPoint(new(0f, height += 0.1f, 0.04f)), Quaternion.Identity))];
        world.Run(0.5f);
        machine.Transform.Find("Lever").Get<GrabbableHinge>().SetNormalizedAxisValue(1f);
        // Waits for the moment when the machine has switched all three pieces off but not yet used
        // them up, which is when leaving could lose them.
        world.WaitFor(() => fruit.All(static f => !f.SceneObject.ActiveSelf));
        machine.SceneObject.SetActive(false);
        // One step with the machine switched off lets the interruption take effect before it comes
        // back.
        world.Step();
        machine.SceneObject.SetActive(true);
        world.Run(1f);
        var hopper = machine.GetBelow<PickupableItemCollectionZone>().Transform.Position;
        // The existence check comes first, so a destroyed piece fails the assertion before its
        // scene object is read.
        Assert.All(fruit, f => Assert.True(f && f.SceneObject.ActiveSelf && Vector3.Distance(hopper, f.Transform.Position) < 0.2f));
    }

    [Fact]
    public void WhoLeavesMeanwhileFindsWhatWasPouredIn()
    {
        Resort.Open("Overlook");
        world.GoTo("Lookout/AtTheDrinkMaker");
        var machine = Find<DrinkMakerController>();
        var hopper = machine.GetBelow<ParticleCollectionZone>();
        var juice = Assets.Load<WorldItemData>("Items/OrangeJuice");
        hopper.ApplyParticleQuantity(juice, juice.OverallColor, 80f, 20f);
        machine.Transform.Find("Lever").Get<GrabbableHinge>().SetNormalizedAxisValue(1f);
        // An empty hopper means that the machine has drawn the juice in; of the 80 put in, 80 must
        // be back after the interruption, give or take 1.
        world.WaitFor(() => hopper.GetTotalQuantity() == 0f);
        machine.SceneObject.SetActive(false);
        world.Step();
        machine.SceneObject.SetActive(true);
        world.Run(1f);
        Assert.Equal(80f, hopper.GetQuantityOfFluidOfTypeInContainer(juice), 1f);
    }

    [Fact]
    public void WhoLeavesWhileItPoursFindsTheWholeDrink()
    {
        Resort.Open("Overlook");
        world.GoTo("Lookout/AtTheDrinkMaker");
        var machine = Find<DrinkMakerController>();
        var mug = Find<FluidContainerController>("DrinkMug").ParticleCollectionZone;
        Assets.Load<WorldItem>("Items/Apple").Copy(machine.Transform.ToWorldPoint(new(0f, 1.3f, 0.04f)), Quaternion.Identity);
        world.Run(0.5f);
        machine.Transform.Find("Lever").Get<GrabbableHinge>().SetNormalizedAxisValue(1f);
        // The first fluid in the mug shows that pouring has begun, so the machine is switched off
        // in the middle of it. It stays off, yet the mug must reach the whole 660, within 10.
        world.WaitFor(() => mug.GetTotalQuantity() > 0f);
        machine.SceneObject.SetActive(false);
        world.Run(1f); // the last of it falls
        Assert.Equal(660f, mug.GetTotalQuantity(), 10f);
    }
}
