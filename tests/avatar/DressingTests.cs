/*
 * Works the board of looks beside the player's mirror with the pointer and reads the result from
 * the avatar's customization data. Each test opens the guest room in its own world and goes to the
 * mirror first, except the last, which plays on the beach. Besides choosing looks, the tests check
 * that the board can be seen whole, that a click near an edge hits the colour meant, that glasses
 * can be picked up through their gap, and that the eyes follow a held thing.
 */
using QuillfenVR;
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
        world.GoTo("GuestRoom/AtMyMirror");
        var board = Find<ItemToggleGroup>().Transform.Parent;
        // Read once and asked again after later clicks, so the avatar has to change this same
        // object and not put another in its place.
        var look = Rig.Head.Avatar.CustomizationData;

        world.Click(board.Find("Haircuts/PlaitedHair"));
        var avatar = Rig.Head.Avatar;
        Assert.Equal(avatar.BustTransformParent.Parent, Plaits().Transform.Parent); // on the shoulders, not on the head
        world.Click(board.Find("Haircuts/QuiffHair"));
        Assert.Null(Plaits());
        world.Click(board.Find("Skins").Get<PaletteRow>().AllBelow<SphereCollider>().Last().Transform);
        SpawnUtils.SpawnFromTemplate<AttachItem>(Assets.Load<SceneObject>("Wardrobe/SunGlasses"), Rig.Head.Transform.Position)
            .ForceAttachTo(Rig.Head.WorldItem.GetPropertyItem<PlayerPropertyItem>().GlassesAttachPoint, playEffects: false, mute: true); // one sees through them
        // Clicked with the glasses on, which mustn't catch the pointer.
        world.Click(board.Find("Clothes/HolidayShirt"));
        Assert.Equal(("QuiffHair", "SeaSkin", "HolidayShirt"), (look.HairPartDefinition.Name, look.SkinColorPalette.Name, look.BustPartDefinition.Name));
        // Single also demands that no other haircut is still marked as chosen.
        Assert.Equal("QuiffHair", board.Find("Haircuts").AllBelow<ItemToggle>().Single(static t => t.SelectionFillObject.ActiveSelf).Name);

        var surprise = World.Current.Scenes.FindAll<PushableButton>().Single(static b => b.Get<WorldItem>().Data.Name == "SurpriseButton").Transform;
        // The guest wears the quiff by now, so the first press must lead to the bare head and the
        // second back to the quiff.
        foreach (string hair in new[] { "BareHead", "QuiffHair" })
        {
            world.Press(surprise);
            world.Run(2f);
            Assert.Equal(hair, look.HairPartDefinition.Name);
        }

        // It is cut elsewhere.
        world.GoTo("Resort/AtTheTable");
        avatar.ChangePart(Assets.Load<AvatarPartData>("Player/BobHair"), destroyOldPart: true, saveChange: true);
        // No toggle was clicked for this haircut, so the board has to learn of it when the guest
        // returns.
        world.GoTo("GuestRoom/AtMyMirror");
        Assert.Equal("BobHair", board.Find("Haircuts").AllBelow<ItemToggle>().Single(static t => t.SelectionFillObject.ActiveSelf).Name);

        // Searches anew at each call and among hidden things too, so null means that the plaits
        // are gone and not merely switched off.
        Avatar_BoneFollowBody Plaits() => avatar.GetBelow<Avatar_BoneFollowBody>(includeInactive: true);
    }

    [Theory] // its corners
    [InlineData(-0.3f, 1.8f)]
    [InlineData(0.3f, 1.8f)]
    [InlineData(-0.3f, 0.95f)]
    [InlineData(0.3f, 0.95f)]
    public void WhoStandsAtTheMirrorSeesTheWholeBoard(float x, float y)
    {
        using var world = new TestWorld();
        Resort.Open("GuestRoom");
        world.GoTo("GuestRoom/AtMyMirror");
        world.Run(1f);
        var corner = Rig.HMDCamera.WorldToViewport(Find<Transform>("LooksBoard").ToWorldPoint(new(x, y, 0f)));
        // Width and height of the view run from 0 to 1. Depth must be positive as well, since a
        // point behind the camera can land within the same range.
        Assert.True(corner is { x: > 0f and < 1f, y: > 0f and < 1f, z: > 0f }, $"{corner}");
    }

    [Theory] // metres below the colour's middle: on its edge, and past it
    [InlineData(0.02f, 0.07f)]
    [InlineData(0.05f, 0.15f)]
    public void AClickOnAColorsEdgeDoesNotPressTheButtonBesideIt(float below, float button)
    {
        using var world = new TestWorld();
        Resort.Open("GuestRoom");
        world.GoTo("GuestRoom/AtMyMirror");
        var board = Find<ItemToggleGroup>().Transform.Parent;
        var look = Rig.Head.Avatar.CustomizationData;
        var (hair, frames) = (look.HairPartDefinition, look.PaletteOf(PlayerAvatarController.ColorableAvatarPart.Glasses));
        // A colour other than the present one, or else a click that hits would change nothing and
        // the last check would fail.
        var color = board.Find("Frames").Get<PaletteRow>().AllBelow<SphereCollider>().First(s => s.Get<MeshRenderer>().Tint != frames.DisplayColor).Transform;
        // The button is moved to a known distance, so that the click falls between the two: 0.02
        // below the colour's middle with the button at 0.07, or 0.05 with it at 0.15.
        board.Parent.Find("Surprise/Push").Position = color.Position - (board.Up * button);
        world.Step(2);
        world.Click(color.Position - (board.Up * below));
        world.Run(2f);
        // The surprise button changes the hair, so unchanged hair after two seconds shows that it
        // wasn't pressed.
        Assert.Equal(hair, look.HairPartDefinition);
        Assert.NotEqual(frames, look.PaletteOf(PlayerAvatarController.ColorableAvatarPart.Glasses));
    }

    [Fact]
    public void GlassesAreTakenByTheGapBetweenTheirArms()
    {
        using var world = new TestWorld();
        Resort.Open("GuestRoom");
        world.GoTo("GuestRoom/AtMyMirror");
        Find<PickupableItem>("MirrorMoustache").SceneObject.SetActive(false); // lies there
        var glasses = Find<PickupableItem>("MirrorGlasses");
        // Given in the glasses' own space, so the pointer meets the gap however they lie.
        world.PointAt(glasses.Transform.ToWorldPoint(new(0f, -0.045f, -0.15f)), 110);
        world.HoldButton(true);
        world.Run(1f);
        Assert.Equal(glasses, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
    }

    /// <summary>
    /// Signs seen from a head at (0, 1.6, 0): a hand at x -0.3 and height 1.75 is left and above,
    /// thus -1 and 1; one at 0.35 and 1.4 is right and below.
    /// </summary>
    [Theory]
    [InlineData("[-.3 1.75 .4]", -1, 1)]
    [InlineData("[.35 1.4 .4]", 1, -1)]
    public void TheEyesFollowWhatTheHandHolds(string place, int side, int up)
    {
        using var world = new TestWorld();
        Resort.Open("Beach");
        var rig = Rig;
        Play($$"""0: { head: { at: [0 1.6 0] } right: { at: {{place}} in: 10 grip: down } }""");
        world.Step(20);
        var pupils = rig.Head.Avatar.Transform.Find("Face/Lids/Glance/Aim");
        // Rounded to four places, so that a trace such as 0.00004 counts as looking straight
        // ahead. The hand is in place already, but it is empty.
        Assert.Equal((0, 0), (MathF.Sign(MathF.Round(pupils.LocalPosition.x, 4)), MathF.Sign(MathF.Round(pupils.LocalPosition.y, 4))));
        rig.Hands[1].InteractionHandController.GrabGrabbable(
            SpawnUtils.SpawnFromTemplate(
                Assets.Load<GrabbableItem>("Items/Lemon"), rig.Hands[1].InteractionHandController.GetGrabPointPos(), Quaternion.Identity));
        world.Run(seconds: 1);
        Assert.Equal((side, up), (MathF.Sign(pupils.LocalPosition.x), MathF.Sign(pupils.LocalPosition.y)));
    }
}
