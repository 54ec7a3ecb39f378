/*
 * Follows Tuft's hat through a gift, a change of costume, a save made in the middle of a change,
 * and a guest who takes it away. One long test drives it all, since each stage starts from the hat
 * that the last one left. The two kinds of hat are counted to show that none is lost or doubled.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Mountain;

public sealed class SnowShopTests : IDisposable
{
    private const int Slot = 5;

    /// <summary>
    /// Not readonly: the test disposes it and puts the world of the loaded game in its place, which
    /// Dispose then ends.
    /// </summary>
    private TestWorld world = new();

    public void Dispose()
    {
        world.Dispose();
        // This is static and would otherwise stay set for later tests.
        ContinueSavedGame.Slot = -1;
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    [Fact]
    public void TuftKeepsTheHatThatHeWasGiven()
    {
        Resort.Open("Mountain");
        world.GoTo("Mountain/AtTheSnowShop");
        var tuft = FindTuft();
        var hat = Find<PickupableItem>("Bobble");
        world.Take(hat);
        world.PointAt(tuft.Transform.Position, 250);
        Await(() => Worn() != null);
        Assert.Equal("BobbleHat", Worn());
        world.HoldButton(false);
        world.Run(1f);

        tuft.ChangeCostume(null, Assets.Load<BotCostumeData>("Wardrobe/Dandy"), playEffects: false);
        // He still wears the bobble hat at this moment. Without waiting for the top hat first, the
        // next wait would end at once and prove nothing.
        Await(() => Worn() == "TopHat");
        Await(() => Worn() == "BobbleHat");
        Assert.Equal("BobbleHat", Worn());
        Assert.Single(tuft.HatAttachPoint.AttachedPoints);

        var cap = SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>("Wardrobe/PropellerCap"), tuft.InventoryController.InventoryLocation.Position);
        tuft.InventoryController.AddItemToInventory(cap);
        Await(() => Worn() != "BobbleHat");
        int count = CountHats();
        SavedGame.Save(Slot); // just as he changes them
        world.Dispose();

        world = SavedGame.Open("Mountain", Slot, day: 1, seconds: 0f);
        world.GoTo("Mountain/AtTheSnowShop");
        tuft = FindTuft();
        Await(() => Worn() != null);
        world.Run(0.5f);
        // The save fell between two hats, yet just the new one may be on his head.
        Assert.Equal(("PropellerCap", 1, count), (Worn(), tuft.HatAttachPoint.AttachedPoints.Count, CountHats()));

        world.Run(2f); // he bows to his guests
        world.Take(tuft.HatAttachPoint.FirstAttachedItem);
        world.PutOn(Find<PickupableItem>("Wreath").Transform.Position + (Vector3.Up * 0.2f));
        world.GoTo("Mountain/InTheGondola");
        world.GoTo("Mountain/AtTheSnowShop");
        world.Run(1f);
        Assert.Equal((null, count), (Worn(), CountHats()));

        static int CountHats() => World.Current.Scenes.FindAll<WorldItem>().Count(static i => i.Data?.Name is "BobbleHat" or "PropellerCap");
        static Bot FindTuft() => World.Current.Scenes.FindAll<Bot>().First(static b => b.WorldItem.Data.Name == "Tuft");
        // Reads the captured variable, so after the load it asks the new Tuft.
        string Worn() => tuft.HatAttachPoint.FirstAttachedItem?.WorldItem.Data.Name;
        void Await(Func<bool> isSo)
        {
            for (int i = 0; i < 700 && !isSo(); i++) world.Step();
        }
    }
}
