using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Mountain;

public sealed class SnowShopTests
{
    [Fact]
    public void TuftKeepsTheHatThatHeWasGiven()
    {
        using var world = new TestWorld();
        Resort.Open("Mountain");
        world.GoTo("Mountain/AtTheSnowShop");
        var tuft = World.Current.Scenes.FindAll<Bot>().First(static b => b.WorldItem.Data.Name == "Tuft");
        var hat = World.Current.Scenes.FindAll<PickupableItem>().First(static i => i.Name == "Bobble");
        world.Take(hat);
        world.PointAt(tuft.Transform.Position, 250);
        Await(() => Worn() != null);
        Assert.Equal("BobbleHat", Worn());
        world.Run(1f);

        tuft.ChangeCostume(null, Assets.Load<BotCostumeData>("Wardrobe/Dandy"), playEffects: false);
        Await(() => Worn() == "TopHat");
        Await(() => Worn() == "BobbleHat");
        Assert.Equal("BobbleHat", Worn());
        Assert.Single(tuft.HatAttachPoint.AttachedPoints);

        string Worn() => tuft.HatAttachPoint.FirstAttachedItem?.WorldItem.Data.Name;
        void Await(Func<bool> isSo)
        {
            for (int i = 0; i < 700 && !isSo(); i++) world.Step();
        }
    }
}
