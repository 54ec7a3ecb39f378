/*
 * Dresses and recolours the player's avatar in the opened Resort and checks what its renderers
 * then show. Most tests go through ChangePart for shapes and UpdatePartColor for palettes, then
 * read material colours, textures or keywords from the live objects. The constructor opens the
 * place, keeps the rig and avatar, and lets a few frames pass; xUnit builds the class anew for
 * each case, so each has its own world. A colour change takes the seconds it is given and needs
 * the world to run, while one of 0 seconds is checked at once.
 */
using System.Globalization;
using QuillfenVR;
using static QuillfenVR.PlayerAvatarController;

namespace Tidewick.Tests.Avatars;

/// <summary>What the player wears, and in which colours.</summary>
public sealed class LooksTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly MasterHMDAndInputController rig;
    private readonly PlayerAvatarController avatar;

    public LooksTests()
    {
        Resort.Open("Resort");
        rig = Rig;
        avatar = rig.Head.Avatar;
        world.Step(5);
    }

    public void Dispose() => world.Dispose();

    private static T Load<T>(string name) where T : Asset => Assets.Load<T>($"Player/{name}");
    private static Color ColorOf(Renderer renderer) => renderer.Material.Color;
    private Renderer Face => avatar.Transform.Find("Skin").Get<Renderer>();
    private Renderer Hand => rig.Hands[1].GetBelow<HandFingers>().Get<Renderer>();

    [Fact]
    public void SkinChangesOnFaceAndHandsLittleByLittle()
    {
        var (from, to) = (Load<AvatarSkinColorPaletteData>("SunnySkin").MainColor, Load<AvatarSkinColorPaletteData>("SeaSkin").MainColor);
        Assert.Equal((from, from), (ColorOf(Face), ColorOf(Hand)));
        avatar.UpdatePartColor(Load<AvatarSkinColorPaletteData>("SeaSkin"), ColorableAvatarPart.Skin, 1f, saveChange: true);
        world.Run(0.5f);
        // Halfway through the one-second change, red has to be at least 0.05 away from both ends.
        // This needs a SunnySkin whose red is more than 0.1 above that of SeaSkin, or the range
        // would be empty.
        Assert.InRange(ColorOf(Face).r, to.r + 0.05f, from.r - 0.05f);
        // Together with the first half second this makes 1.1 seconds, a little past the end of the
        // change, so the colours must match exactly.
        world.Run(0.6f);
        Assert.Equal((to, to), (ColorOf(Face), ColorOf(Hand)));
    }

    [Fact]
    public void SunlightOnTheSkinChangesHalfway()
    {
        var ramp = new PropertyName("_Ramp");
        avatar.UpdatePartColor(Load<AvatarSkinColorPaletteData>("SeaSkin"), ColorableAvatarPart.Skin, 1f, saveChange: false);
        // A texture can't be blended like a colour, so it goes in one move. The checks at 0.4 and
        // 0.6 seconds stand on either side of the middle of a one-second change.
        world.Run(0.4f);
        Assert.Equal("warmth", Face.Material.GetTexture(ramp).Name);
        world.Run(0.2f);
        Assert.Null(Face.Material.GetTexture(ramp));
    }

    [Fact]
    public void EyesComeWithTheirVisor()
    {
        var palette = Load<AvatarVisorColorPaletteData>("HazelEyes");
        // With a duration of 0 the colours are there when the call returns, so no step is needed
        // before reading them.
        avatar.UpdatePartColor(palette, ColorableAvatarPart.Visor, 0f, saveChange: false);
        const string eyes = "Face/Lids/Glance/Aim/Eyes";
        foreach (var (part, color) in ((string, Color)[])[("Visor", palette.VisorMeshColor), ("Visor/Screen", palette.MainColor), ("Visor/Halo", palette.VisorGlowColor),
            (eyes, palette.EyeBackgroundColor), ($"{eyes}/Pupils", palette.DisplayColor), ("Studs", palette.EarLightColor)])
        {
            // The part's name is compared along with its colour only so that a failure tells which
            // part was wrong.
            Assert.Equal((part, color), (part, ColorOf(avatar.Transform.Find(part).Get<Renderer>())));
        }
    }

    /// <summary>What a palette leaves open is mixed from the skin.</summary>
    [Theory]
    [InlineData("", "#FC0000 #000000 #030303 #000000")]
    [InlineData("lipColor: #B54E35 lipRimColor: #FFB090 lipOcclusionColor: #4A1008 lipEmissionColor: #301008", "#B54E35 #FFB090 #4A1008 #301008")]
    public void LipsHaveColorsOfTheirOwn(string mixed, string worn)
    {
        // The asset is written before it is loaded. In the first row it holds nothing but the main
        // colour, so all four lip colours must be worked out: #FF0000 gives lips of #FC0000 and an
        // ambient of #030303. In the second row the palette's own four colours are worn unchanged.
        world.WriteContent("Odd.asset", $"AvatarSkinColorPaletteData: {{ mainColor: #FF0000 {mixed} }}");
        avatar.UpdatePartColor(Assets.Load<AvatarSkinColorPaletteData>("Odd"), ColorableAvatarPart.Skin, 0f, saveChange: false);
        // The closed smile and the lips of the open mouth are separate renderers, and both must
        // wear the same colours.
        foreach (string lips in (string[])["Face/Smile", "Face/Open/Lips"])
        {
            var material = avatar.Transform.Find(lips).Get<Renderer>().Material;
            var colors = Array.ConvertAll(["_Color", "_RimColor", "_Ambient", "_EmissionColor"], name => material.GetVector(new PropertyName(name)));
            Assert.Equal(worn, string.Join(' ', colors.Select(static c => $"#{Hex(c.x)}{Hex(c.y)}{Hex(c.z)}")));
        }

        // Turns a part from 0 to 1 into two hex digits: 1 gives FF, and 0.5 is 127.5, which rounds
        // to 128 and gives 80. Nothing is clamped, so a part well above 1 would give three digits.
        static string Hex(float part) => ((int)MathF.Round(part * 255f)).ToString("X2", CultureInfo.InvariantCulture);
    }

    /// <summary>It has a print, and leaves some skin bare.</summary>
    [Fact]
    public void AShirtChosenWhileTheSkinChangesLeavesNeitherHalfway()
    {
        var (skin, shirt) = (Load<AvatarSkinColorPaletteData>("SeaSkin"), Load<AvatarShirtColorPaletteData>("DottedShirt"));
        avatar.ChangePart(Load<AvatarPartData>("HolidayShirt"), destroyOldPart: true, saveChange: false);
        avatar.UpdatePartColor(skin, ColorableAvatarPart.Skin, 1f, saveChange: false);
        world.Run(0.3f);
        avatar.UpdatePartColor(shirt, ColorableAvatarPart.Shirt, 1f, saveChange: false);
        var cloth = avatar.BareSkin.Transform.Parent.Find("Shirt").Get<Renderer>();
        // No frame passes after the second call, though the skin is only 0.3 seconds into its
        // change and the shirt has been given a whole second. Both must already show their final
        // colours, so choosing the shirt ends the running change instead of freezing it.
        Assert.Equal((skin.MainColor, shirt.MainColor), (ColorOf(avatar.BareSkin), ColorOf(cloth)));
        Assert.Equal("blossoms", cloth.Material.GetTexture(new PropertyName("_Print")).Name); // other cuts have dots
    }

    [Fact]
    public void WrongPartsAndColorsLeaveTheAvatarAsItIs()
    {
        // A part without a template must be turned down before the old one is destroyed, or the
        // avatar would be left without hair.
        avatar.ChangePart(new AvatarPartData(), destroyOldPart: true, saveChange: true);
        world.ExpectError("has no template");
        Assert.NotNull(avatar.HairColorer);

        var before = ColorOf(Face);
        // Goes straight to the head's colorer with a palette meant for hair. With a duration of 0,
        // a colour wrongly taken over would show at once in the check below.
        avatar.Get<AvatarHeadColorer>().SetPartColors(Load<AvatarHairColorPaletteData>("InkHair"), 0f);
        world.ExpectError("Passed wrong type of object to colorer.");
        Assert.Equal(before, ColorOf(Face));
    }

    [Fact]
    public void EveryPartCanBeWorn()
    {
        foreach (string collection in (string[])["Haircuts", "LongHaircuts", "Beards", "Clothes", "Spectacles"])
        {
            foreach (var part in Load<AvatarPartCollection>(collection).Parts)
            {
                // Each part replaces the one before it, so the last of each collection stays on.
                // That is why the text below names one beard and one pair of glasses, and why the
                // order within the collections matters to it.
                avatar.ChangePart(part, destroyOldPart: true, saveChange: false);
                world.Step(8);
            }
        }
        Assert.Contains("BeardPart: Goatee\nGlassesPart: StarGlasses\nGlassesColor: HoneyFrame\n", avatar.CustomizationData.ToString());
        // Goes to JSON and back, so whatever the portable form drops shows up as a difference
        // between the two texts.
        var portable = PortableAvatarCustomizationData.FromJson(PortableAvatarCustomizationData.From(avatar.CustomizationData).ToJson()).ToAvatarCustomizationData();
        portable.GlassesColorPalette = avatar.CustomizationData.GlassesColorPalette; // it isn't passed on
        Assert.Equal(avatar.CustomizationData.ToString(), portable.ToString());
    }

    /// <summary>A crown leaves it as it is.</summary>
    [Theory]
    [InlineData("Wardrobe/TopHat", true)]
    [InlineData("Hosts/SunHat", true)]
    [InlineData("Wardrobe/Crown", false)]
    public void AHatPressesTheHairFlat(string template, bool isFlat)
    {
        var hat = SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>(template), rig.Head.Transform.Position);
        world.Step();
        hat.GetPropertyItem<AttachItem>().ForceAttachTo(rig.Head.Get<PlayerPropertyItem>().HatAttachPoint, playEffects: false, mute: true);
        Assert.Equal(isFlat, IsFlat);
        // New hair has to learn of a hat that is already worn, so the same check is made before
        // and after the change.
        avatar.ChangePart(Load<AvatarPartData>("CurlyHair"), destroyOldPart: true, saveChange: false);
        Assert.Equal(isFlat, IsFlat);
        // Grabbing the hat takes it off the head, and the hair must rise again without a further
        // step.
        rig.Hands[1].InteractionHandController.GrabGrabbable(hat.GrabbableItem);
        Assert.False(IsFlat);
    }

    /// <summary>The hat that was worn lies about, pressing nothing.</summary>
    [Fact]
    public void AHatMakesRoomForTheNext()
    {
        var point = rig.Head.Get<PlayerPropertyItem>().HatAttachPoint;
        for (int i = 0; i < 2; i++)
        {
            var hat = SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>("Wardrobe/TopHat"), rig.Head.Transform.Position);
            world.Step();
            // The second hat goes onto the point while the first is still there, so attaching it
            // has to push the first one off.
            hat.GetPropertyItem<AttachItem>().ForceAttachTo(point, playEffects: false, mute: true);
            Assert.True(IsFlat);
        }
        // Assert.Single fails unless exactly one hat is left on the point, and returns that hat to
        // be taken off.
        Assert.Single(point.Attachments).ChildItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        Assert.False(IsFlat);
        // Hair put on afterwards must not take the displaced first hat for a worn one.
        avatar.ChangePart(Load<AvatarPartData>("CurlyHair"), destroyOldPart: true, saveChange: false);
        Assert.False(IsFlat);
    }

    /// <summary>
    /// Asks the current HairColorer each time, because the tests change the hair between checks.
    /// Only its first material is looked at.
    /// </summary>
    private bool IsFlat => avatar.HairColorer.ClonedMaterials[0].HasKeyword(new("HAT_CLIPPING_DEFAULT"));

    [Fact]
    public void APonytailTrailsBehindTheHead()
    {
        avatar.ChangePart(Load<AvatarPartData>("TailHair"), destroyOldPart: true, saveChange: false);
        world.Run(0.5f);
        var tip = avatar.GetBelow<HairSwing>().Transform.Find("tail1/tail2/tail3/tail4");
        // Measured in the avatar's own space, so the head's movement drops out and only the swing
        // of the hair is left.
        float rest = avatar.Transform.ToLocalPoint(tip.Position).x;
        Play("0: { head: { at: [0 1.6 0] } } 2: { head: { at: [.8 1.6 0] in: 30 } }");
        world.Step(28);
        // The head moves towards +x, so a tip that trails has a smaller local x than at rest, here
        // by at least 2 cm.
        Assert.True(avatar.Transform.ToLocalPoint(tip.Position).x < rest - 0.02f, $"{avatar.Transform.ToLocalPoint(tip.Position).x} {rest}");
    }
}
