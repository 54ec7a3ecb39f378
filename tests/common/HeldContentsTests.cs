using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Common;

/// <summary>Whoever goes elsewhere has there what the hand held here, with all that lay in it, and has it once.</summary>
public sealed class HeldContentsTests : IDisposable
{
    private const int Slot = 8;

    public void Dispose() => SaveLoadHelper.DeleteSaveState(Slot);

    private static PickupableItem[] FindAll(string kind) =>
        [.. World.Current.Scenes.FindAll<PickupableItem>(includeInactive: true).Where(i => !i.SceneObject.IsDoomed && i.WorldItem.Data?.Name == kind)];

    [Fact]
    public void EggsStayInTheirBowl()
    {
        using (var world = SavedGame.Open("Geyser", Slot, day: 0, seconds: 2f))
        {
            int eggs = FindAll("Egg").Length;
            world.Take(FindNearest("Bowl"));
            world.Run(1f);
            Assert.Equal(2, CountEggsIn(Held()));
            world.Travel("Geyser/AtThePumps");
            world.Run(2f);
            Assert.Equal(2, CountEggsIn(Held()));
            world.TravelTo("Beach");
            Assert.Equal(2, CountEggsIn(Held()));
            world.TravelTo("Geyser");
            Assert.Equal((2, eggs), (CountEggsIn(Held()), FindAll("Egg").Length));
            world.TravelTo("Beach");
            SavedGame.Save(Slot);
        }
        using (var world = SavedGame.Open("Beach", Slot, day: 1, seconds: 3f))
        {
            Assert.Equal(2, FindAll("Egg").Length);
            Assert.Single(FindAll("Bowl"), static b => CountEggsIn(b) == 2);
        }

        static PickupableItem Held() => Rig.Hands[1].InteractionHandController.CurrGrabbedItem as PickupableItem;
    }

    private static int CountEggsIn(PickupableItem bowl) => FindAll("Egg").Count(e => Vector3.Distance(e.Transform.Position, bowl.Transform.Position) < 0.15f);

    [Theory] // frames from setting out
    [InlineData(18)]
    [InlineData(30)]
    public void WhoLetsGoInTheDarkFindsItOnArrival(int frames)
    {
        using var world = new TestWorld();
        Resort.Open("Resort/AtTheTable");
        world.Run(2f);
        world.Take(FindNearest("Mug"));
        Assert.NotNull(TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>("Resort/ToTheBeach"), instant: false));
        world.Step(frames);
        Assert.NotEqual(0f, Rig.ScreenFader.CurrentAlpha);
        world.HoldButton(false);
        world.RunUntil(static () => Resort.IsOpen && MultiSceneController.Instance.CurrentSceneGroup.Name == "Beach");
        world.Run(3f);

        Assert.Null(Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
        var mug = Assert.Single(FindAll("Mug"), static m => m.SceneObject.Scene.Name == "Beach" && m.Name == "Mug");
        var seen = Rig.CameraTransform.ToLocalPoint(mug.Transform.Position);
        Assert.True(MathF.Abs(seen.y) < 0.6f * seen.z && MathF.Abs(seen.x) < seen.z && mug.Transform.Up.y > 0.9f, $"It is at {seen}");
    }
}
