/*
 * Plays a guest at the beach's fruit stand: fruit for the clerk unlocks crates and, after enough
 * kinds, the smoothie table's parts, and food on the tray turns up at the water. The constructor
 * opens the beach and goes to the stand. Some tests use the mouse, others call the stand, the
 * table or the clerk's inventory directly. Travelling, and in one test saving and reopening, check
 * that nothing is counted or made twice.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Food;

/// <summary>The beach's fruit stand, its clerk, and what one carries from there to the water.</summary>
public sealed class FruitStandTests : IDisposable
{
    private const int Slot = 3;

    /// <summary>
    /// Not readonly, because the tray test replaces the world when it opens the saved game.
    /// </summary>
    private TestWorld world = new();

    public FruitStandTests()
    {
        Resort.Open("Beach");
        world.GoTo("Beach/AtTheFruit");
    }

    public void Dispose()
    {
        world.Dispose();
        // Runs after each test, whether it saved or not, so that no saved game is left over for
        // the next one.
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    [Fact]
    public void OneLemonForTheClerkIsACrateOfLemons()
    {
        var crate = Find<FruitStandBoxController>("Lemons");
        var inside = crate.Transform.Find("Inside").Get<PickupableItemCollectionZone>();
        Assert.Empty(inside.CollectionList);

        var lemon = Assets.Load<PickupableItem>("Items/Lemon").Copy(Find<Transform>("Apples").ToWorldPoint(new(0.06f, 0.15f, -0.05f)), Quaternion.Identity);
        world.Run(0.5f);
        world.Take(lemon);
        world.PointAt(Find<Bot>("TheMango").Transform.Position, 300);
        world.HoldButton(false);
        world.Run(1f);
        Assert.Equal(LockState.Unlocked, crate.CurrentState);
        Assert.Equal(3, inside.Count);

        var stand = Find<BrainControlledModule_FruitStand>("FruitStand");
        var parts = Find<SmoothieTableController>("SmoothieTable");
        foreach (string fruit in (string[])["Orange", "Duck", "Banana"])
        {
            // Checked before each further fruit: the lemon and two more are not enough, and only
            // the fourth brings the blender. The duck counts as one of them.
            Assert.Null(parts.GetBelow<BlenderController>());
            stand.DataRecieved(Assets.Load<WorldItemData>($"Items/{fruit}"));
        }
        Assert.NotNull(parts.GetBelow<BlenderController>());
    }

    [Fact]
    public void WhoBringsTheClerkALemonFromElsewhereGoesOnLookingAtHim()
    {
        var clerk = Find<Bot>("TheMango");
        var lemon = Assets.Load<PickupableItem>("Items/Lemon").Copy(Find<Transform>("Apples").ToWorldPoint(new(0.06f, 0.15f, -0.05f)), Quaternion.Identity);
        world.Run(0.5f);
        world.Take(lemon);
        world.GoTo("Beach/AtTheWater");
        world.GoTo("Beach/AtTheFruit");
        world.PointAt(clerk.Transform.Position, 40);
        world.HoldButton(false);
        world.Run(1f);
        Assert.Single(clerk.InventoryController.CurrentInventory);
        // The guest must still face the clerk, to within 30 degrees, after handing over a lemon
        // carried to the water and back.
        Assert.InRange(Vector3.Angle(Rig.CameraTransform.Forward, clerk.Transform.Position - Rig.CameraTransform.Position), 0f, 30f);
    }

    [Fact]
    public void FruitThatTheClerkKeepsCountsOnceHoweverOftenOneReturns()
    {
        var clerk = Find<Bot>("TheMango");
        var parts = Find<SmoothieTableController>("SmoothieTable");
        clerk.InventoryController.AddItemToInventory(Assets.Load<WorldItem>("Items/Lemon").Copy(clerk.InventoryController.InventoryLocation.Position, Quaternion.Identity));
        world.Run(2f);
        // Counted anew on each of the three returns, the one lemon would make four, as many as
        // bring out the blender in the test with the orange, duck and banana.
        for (int i = 0; i < 3; i++)
        {
            world.TravelTo("Resort");
            world.TravelTo("Beach");
        }
        Assert.Single(clerk.InventoryController.CurrentInventory);
        Assert.Null(parts.GetBelow<BlenderController>());
    }

    [Theory] // saved when the table's own had no mark yet, or brought by the guest
    [InlineData(true, 1)]
    [InlineData(false, 2)]
    public void OnlyASavedGlassIsNotMadeAgain(bool isSaved, int glassesMade)
    {
        var table = Find<SmoothieTableController>("SmoothieTable");
        Assets.Load<PickupableItem>("Items/Tumbler").Copy(table.Transform.Position + (Vector3.Left * 2f), Quaternion.Identity); // where the guest left it
        // Counted after the tumbler is laid down, so the difference holds only what the table
        // makes.
        int before = World.Current.Scenes.FindAll<PickupableItem>().Length;
        // Set before the unlocking, whose result depends on it: with true the tumbler nearby
        // passes for the table's own and one thing is made, with false two are.
        table.WasUnlocked = isSaved;
        table.UnlockSmootieComponents();
        Assert.Equal(before + glassesMade, World.Current.Scenes.FindAll<PickupableItem>().Length);
    }

    [Fact]
    public void WhatIsTakenOutOfACrateIsNoLongerItsOwn()
    {
        var crate = Find<FruitStandBoxController>("Apples");
        var apple = crate.Transform.Find("Inside").Get<PickupableItemCollectionZone>().CollectionList[0];
        apple.Transform.Position += Vector3.Up;
        world.Run(0.3f);
        // Lifted out by one metre, the apple must no longer have the crate above it in the
        // hierarchy.
        Assert.Null(apple.GetAbove<FruitStandBoxController>());
    }

    /// <summary>Once, also the next day.</summary>
    [Fact]
    public void WhatLiesOnTheTrayIsServedAtTheWater()
    {
        var tray = Find<ConcessionsTrayController>("ServingTray").Transform;
        Assets.Load<PickupableItem>("Items/Bread").Copy(tray.ToWorldPoint(new(0.1f, 0.03f, 0.05f)), tray.Rotation);
        for (int day = 0; day < 2; day++)
        {
            if (day > 0)
            {
                SavedGame.Save(Slot);
                // The old world has to end before the saved game opens a new one; Dispose then
                // ends whichever is in the field.
                world.Dispose();
                world = SavedGame.Open("Beach", Slot, day, seconds: 1f);
                world.GoTo("Beach/AtTheFruit");
            }
            world.Run(0.3f);
            // Looked up again on each day, since the reopened world has its own objects.
            var there = Find<Transform>("SecondTray");
            foreach (string zone in (string[])["AtTheWater", "AtTheFruit", "AtTheWater"])
            {
                world.GoTo($"Beach/{zone}");
                var served = World.Current.Scenes.FindAll<PickupableItem>()
                    .Where(i => i.WorldItem.Data.Name == "Bread" && Vector3.Distance(i.Transform.Position, there.Position) < 0.3f)
                    .ToArray();
                // Exactly one bread may lie near the second tray after each walk, at the same
                // offset across it as on the first tray. The loop goes to the water twice, so a
                // copy made on each visit would show up.
                Assert.InRange(Vector3.Distance(new(0.1f, 0.015f, 0.05f), there.ToLocalPoint(Assert.Single(served).Transform.Position)), 0f, 0.03f);
            }
        }
    }
}
