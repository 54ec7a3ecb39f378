using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Avatars;

/// <summary>Before the mirror in the player's room.</summary>
public sealed class DressingTests
{
    [Fact]
    public void TheMouseChoosesHairShirtAndSkin()
    {
        using var world = new TestWorld();
        Resort.Open("GuestRoom");
        TeleportManager.Instance.Teleport(World.Current.Scenes.FindAll<TeleportZone>().Single(static z => z.Name == "AtMyMirror"), instant: true);
        world.Step(30);
        var board = World.Current.Scenes.FindAll<ItemToggleGroup>().First().Transform.Parent;
        var look = QuillfenVRStorage.Instance.MasterHMDAndInputController.Head.Avatar.CustomizationData;

        Click(board.Find("Haircuts/QuiffHair"));
        Click(board.Find("Skins").Get<PaletteRow>().AllBelow<SphereCollider>().Last().Transform);
        Click(board.Find("Clothes/HolidayShirt"));
        Assert.Equal(("QuiffHair", "SeaSkin", "HolidayShirt"), (look.HairPartDefinition.Name, look.SkinColorPalette.Name, look.BustPartDefinition.Name));
        Assert.Equal("QuiffHair", board.Find("Haircuts").AllBelow<ItemToggle>().Single(static t => t.SelectionFillObject.ActiveSelf).Name);

        var surprise = World.Current.Scenes.FindAll<PushableButton>().Single(static b => b.Get<WorldItem>().Data.Name == "SurpriseButton").Transform;
        foreach (string hair in new[] { "BareHead", "QuiffHair" })
        {
            Click(surprise, 40);
            world.Run(2f);
            Assert.Equal(hair, look.HairPartDefinition.Name);
        }

        void Click(Transform choice, int frames = 0)
        {
            world.PointAt(choice.Position, 40);
            world.HoldButton(true);
            world.Step(frames);
            world.HoldButton(false);
            world.Step(5);
        }
    }
}
