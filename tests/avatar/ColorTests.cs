/*
 * Tests colour from the bare arithmetic up to its use in the playground. The first two tests need
 * no scene: one turns hue, saturation and brightness into RGB and back, the other shifts a
 * palette. The last opens the scene and works with pointer and button, and its steps build on each
 * other: spray, change clothes, choose a skin, mix paint.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;
using static QuillfenVR.PlayerAvatarController;

namespace Tidewick.Tests.Avatars;

/// <summary>Colours mixed and sprayed beside the bench in the playground.</summary>
public sealed class ColorTests
{
    /// <summary>
    /// Hues 0 and 1 are the same red, a hue past 1 gives black, and without saturation only the
    /// brightness is left, as grey.
    /// </summary>
    [Theory]
    [InlineData(0f, 1f, 1f, "(1, 0, 0)")]
    [InlineData(1f, 1f, 1f, "(1, 0, 0)")]
    [InlineData(1.1f, 1f, 1f, "(0, 0, 0)")]
    [InlineData(0.4f, 0f, 0.5f, "(0.5, 0.5, 0.5)")]
    [InlineData(0.5f, 0.5f, 1f, "(0.5, 1, 1)")]
    public void AColorFollowsFromHueSaturationAndBrightness(float h, float s, float b, string rgb)
    {
        var color = new HSBColor(h, s, b).ToColor();
        Assert.Equal(rgb, FormattableString.Invariant($"({color.r:0.##}, {color.g:0.##}, {color.b:0.##})"));
        // The way back is tried only where the hue can be known: grey has none, and red could be 0
        // or 1.
        if (h is > 0f and < 1f && s > 0f) Assert.Equal(h, new HSBColor(color).h, 0.001f);
    }

    [Fact]
    public void APaletteGoesOnToTheNextHues()
    {
        using var world = new TestWorld();
        world.WriteContent("Odd.asset", "AvatarVisorColorPaletteData: { mainColor: #808080 glassesFrameColor: #FF004D }");
        var palette = Assets.Load<AvatarVisorColorPaletteData>("Odd");
        var (grey, frame) = (palette.MainColor, new HSBColor(palette.GlassesFrameColor));
        palette.ShiftHue();
        var next = new HSBColor(palette.GlassesFrameColor);
        Assert.Equal(grey, palette.MainColor);
        // #FF004D has a hue of about 0.95. A tenth further passes 1 and comes round to 0.05, while
        // the grey has no hue to shift.
        Assert.Equal(0.95f, frame.h, 0.01f);
        Assert.Equal(0.05f, next.h, 0.01f);
        Assert.Equal(frame.s + frame.b, next.s + next.b, 0.01f);
    }

    [Fact]
    public void TheHandleSpraysTheGuestAndTheBoardMixesPaint()
    {
        using var world = new TestWorld();
        Resort.Open("Playground");
        world.GoTo("Playground/AtTheHats");
        var post = Find<SprayTanner>().Transform;
        var head = Rig.Head;
        var hands = World.Current.Scenes.FindAll<ColorableAvatar>();

        world.PointAt(post.Find("Handle").ToWorldPoint(new(0f, -0.03f, -0.02f)), 60);
        world.HoldButton(true);
        world.Run(2.5f);
        world.HoldButton(false);
        var wanted = post.GetBelow<ColorDrum>().SelectedColor;
        // Assert.All is content with an empty array, so the count below belongs to this check.
        Assert.All(hands, h => Assert.Equal(wanted, h.CurrentColor));
        Assert.Equal(3, hands.Length);

        // A new shirt doesn't wash it off; a skin of one's own choice does.
        head.Avatar.ChangePart(Assets.Load<AvatarPartData>("Player/HolidayShirt"), destroyOldPart: true, saveChange: true);
        Assert.Equal(wanted, hands[0].CurrentColor);
        head.Avatar.UpdatePartColor(Assets.Load<AvatarSkinColorPaletteData>("Player/ClaySkin"), ColorableAvatarPart.Skin, 0.3f, saveChange: true);
        Assert.Equal(Color.White, hands[0].CurrentColor);

        var (mixer, brush) = (post.GetBelow<ColorManager>(), Find<MixedBrush>().Get<ColorPickerItem>());
        var field = mixer.Transform.Find("Field");
        world.Click(field.ToWorldPoint(new(0.065f, 0.0425f, -0.005f)));
        Assert.InRange(mixer.HsbColor.s, 0.7f, 0.8f);
        Assert.InRange(mixer.HsbColor.b, 0.7f, 0.8f);
        // The brush takes its colour from the mixer without being touched.
        Assert.Equal(mixer.PrimaryColor, brush.CurrentColor);

        // The face beside it wears the colour, and brings some of its own.
        var trial = post.Find("Trial");
        world.Click(trial.Find("S3").Position);
        Assert.InRange(mixer.HsbColor.h, 0.2f, 0.35f); // a frog's
        // The face is compared with the mixer's colour after the click, not with the one clicked
        // on the field before.
        Assert.Equal(mixer.PrimaryColor, trial.Find("Puppet/Face").Get<Renderer>().SharedMaterials[0].Color);
    }
}
