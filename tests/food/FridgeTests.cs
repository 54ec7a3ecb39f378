/*
 * Checks how the fridge holds, frees and replaces its contents, and how ice, lollies and cans
 * behave outside it. The constructor builds a small scene by hand: layers, storage, a temperature
 * area and the deck, in place of a whole resort. Tests then spawn the fridge or bring single
 * items, and move the door by its hinge value, 0 being shut and 0.9 open. Contents counts
 * pickupable items in the whole scene, not just in the fridge, and the counts in the tests depend
 * on that.
 */
using QuillfenVR;
using QuillfenVR.Saving;

namespace Tidewick.Tests.Food;

/// <summary>What the fridge keeps, and what becomes of it elsewhere.</summary>
public sealed class FridgeTests : IDisposable
{
    private readonly TestWorld world = new();

    public FridgeTests()
    {
        LayerSettings.Apply(Physics.Layers);
        SpawnUtils.SpawnFromTemplate(Assets.Load<QuillfenVRStorage>("Core/Storage"));
        world.Make<TemperatureSceneArea>();
        SpawnUtils.SpawnFromTemplate(Assets.Load<SceneObject>("Terrace/deck"));
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void IsFullAgainOnceItsDoorHasBeenShut()
    {
        var fridge = SpawnUtils.SpawnFromTemplate(Assets.Load<SceneObject>("Terrace/Fridge"));
        world.Step(20);
        var all = Contents();
        // Behind the shut door the contents are kinematic and disabled; opening it must free them,
        // as the next check shows.
        Assert.All(all, static i => Assert.True(i.Rigidbody.IsKinematic && !i.Enabled));

        var door = fridge.GetBelow<GrabbableHinge>();
        door.TweenToNormalizedAxisValue(0.9f, 0.2f);
        world.Step(40);
        Assert.All(all, static i => Assert.True(!i.Rigidbody.IsKinematic && i.Enabled));

        var lolly = all.Find(static i => i.WorldItem.ItemName == "Ice Lolly");
        lolly.Rigidbody.SetPose(new Vector3(0, 0.1f, -1), Quaternion.Identity);
        world.Step(40);
        // Nothing is replaced while the door stands open.
        Assert.Equal(all.Count, Contents().Count);

        door.TweenToNormalizedAxisValue(0f, 0.2f);
        world.Step(60);
        // The lolly on the deck is still counted, so one more than before means that shutting the
        // door made a replacement for it.
        Assert.Equal(all.Count + 1, Contents().Count);
        Assert.False(lolly.Rigidbody.IsKinematic);
    }

    [Fact]
    public void HasAWholeLollyAgainWhereSomebodyLeftTheStickOfOne()
    {
        var door = SpawnUtils.SpawnFromTemplate(Assets.Load<SceneObject>("Terrace/Fridge")).GetBelow<GrabbableHinge>();
        world.Step(20);
        door.TweenToNormalizedAxisValue(0.9f, 0.2f);
        world.Step(40);
        var lollies = Lollies();
        var hand = Rig.Hands[1].InteractionHandController;
        var place = lollies[0].Rigidbody.Position;
        hand.GrabGrabbable(lollies[0]);
        // Four bites are set while the lolly is in the hand, before it goes back to its old place.
        lollies[0].Get<EdibleItem>().ForceNumBitesTaken(4);
        hand.TryRelease(applyReleaseForces: false, forced: true);
        lollies[0].Rigidbody.SetPose(place, Quaternion.Identity);
        world.Step(20);

        door.TweenToNormalizedAxisValue(0f, 0.2f);
        world.Step(60);
        // The name filter would also match a "Lolly Stick", so an equal count alone proves little;
        // the next check makes sure that none of them is a leftover.
        Assert.Equal(lollies.Count, Lollies().Count);
        Assert.All(Lollies(), static i => Assert.False(i.WorldItem.IsLeftover));

        static List<PickupableItem> Lollies() => Contents().FindAll(static i => i.WorldItem.ItemName.Contains("Lolly", StringComparison.Ordinal));
    }

    [Fact]
    public void APotInItKeepsItsLid()
    {
        var fridge = SpawnUtils.SpawnFromTemplate(Assets.Load<SceneObject>("Terrace/Fridge"));
        world.Step(20);
        var pot = Bring("Pot", new Vector3(0, 0.1f, -1));
        world.Step(20);
        // The pot is a pickupable item itself, so it is left out to find the lid below it.
        var lid = pot.AllBelow<PickupableItem>().Single(i => i.WorldItem != pot);
        // Kept relative to the pot, so it can be compared after the pot has been moved in and out.
        var place = lid.Transform.LocalPosition;
        pot.Get<Body>().SetPose(new Vector3(0.05f, 0.13f, 0), Quaternion.Identity);
        var door = fridge.GetBelow<GrabbableHinge>();
        foreach (float openness in (float[])[0.9f, 0f, 0.9f])
        {
            door.TweenToNormalizedAxisValue(openness, 0.2f);
            world.Step(60);
            Assert.True(pot.Transform.IsBelow(fridge.Transform));
            Assert.True(lid.Transform.IsBelow(pot.Transform));
            // The lid is disabled with the shut door and enabled with the open one, though it
            // hangs below the pot and not directly below the fridge.
            Assert.Equal(openness > 0f, lid.Enabled);
        }
        pot.Get<Body>().SetPose(new Vector3(0, 0.1f, -1), Quaternion.Identity);
        world.Step(20);
        Assert.False(pot.Transform.IsBelow(fridge.Transform));
        Assert.True(lid.Transform.IsBelow(pot.Transform));
        Assert.InRange(Vector3.Distance(place, lid.Transform.LocalPosition), 0f, 0.001f);
    }

    [Theory] // thing, the seconds after which it is whole and gone, and what is left of it
    [InlineData("IceCube", 20, 45, null)]
    [InlineData("IceLolly", 45, 80, "Lolly Stick")]
    public void MeltsInTheSun(string name, float whole, float gone, string rest)
    {
        var thing = Bring(name, new Vector3(0, 0.02f, -1));
        world.Run(whole);
        Assert.False(MeltableItem.IsMelted(thing));
        // Runs only the rest of the time: the ice cube gets 20 seconds, then 25 more, which makes
        // 45.
        world.Run(gone - whole);
        // The ice cube must be destroyed, which gives null; the lolly must live on under the name
        // of its stick.
        Assert.Equal(rest, thing == null ? null : thing.ItemName);
        if (thing != null) Assert.Equal(rest, thing.CloneFromState().ItemName); // the next day, too
    }

    [Fact]
    public void WhatIsLeftOfALollyCanStillBeTakenAway()
    {
        var shelf = Bring("Tumbler", Vector3.Up);
        var lolly = SpawnUtils.SpawnFromTemplate<WorldItem>(Assets.Load<SceneObject>("Items/IceLolly"), 2f * Vector3.Up, Quaternion.Identity, shelf.Transform);
        // The lolly was spawned as a child of the tumbler; once its data is the stick's, it must
        // no longer count as staying in place.
        lolly.ManualSetData(Assets.Load<WorldItemData>("Items/LollyStick"));
        Assert.False(lolly.StaysInPlace);
    }

    [Fact]
    public void AnIceCubeInAGlassTurnsToWater()
    {
        var glass = SpawnUtils.SpawnFromTemplate<WorldItem>(Assets.Load<SceneObject>("Items/Tumbler"), new Vector3(0, 0.01f, -1));
        Bring("IceCube", new Vector3(0, 0.06f, -1));
        world.Run(40);
        var inside = glass.Get<FluidContainerController>();
        // Fill share times total volume gives the amount of water, expected to be 25, within 1.
        Assert.Equal(25f, inside.FluidFullPercent * inside.TotalContainerVolume, 1f);
    }

    [Theory] // metres a second towards the floor, degrees about z, and whether the can is flat then, and still pours
    [InlineData(1, 0, false, true)]
    [InlineData(8, 0, true, false)]
    [InlineData(8, 90, false, false)]
    public void ACanGivesWay(float speed, float turn, bool isFlat, bool pours)
    {
        var can = Bring("SodaCan", new Vector3(0, 0.5f, -1));
        // Sets the pose again because Bring does not take a rotation. At speed 8 an upright can is
        // flattened, one on its side is not, but both stop pouring; at speed 1 neither happens.
        can.Get<Body>().SetPose(new Vector3(0, 0.5f, -1), Quaternion.Euler(0, 0, turn));
        can.Get<Body>().Velocity = new Vector3(0, -speed, 0);
        world.Run(1);
        Assert.Equal(isFlat, can.Transform.Find("Flat").SceneObject.ActiveSelf);
        Assert.Equal(pours, can.Get<GravityDispensingItem>().Enabled);
    }

    private WorldItem Bring(string name, Vector3 place)
    {
        var thing = SpawnUtils.SpawnFromTemplate<WorldItem>(Assets.Load<SceneObject>($"Items/{name}"), place);
        // Starts things that have a temperature at -10, so melting times are measured from the
        // same cold; others are left as they are.
        if (thing.Get<TemperatureItem>() is { } temperature) temperature.ForceSetTemperature(-10f);
        return thing;
    }

    private static List<PickupableItem> Contents() => [.. World.Current.Scenes.FindAll<PickupableItem>()];
}
