/*
 * Tests the steady camera's card: it films from a mark that the player can steer, stores an angle
 * for each view, and puts the scene back when it closes. The constructor goes to the court and
 * finds the card, and TurnOn(true) opens it and starts the spectator view in one go.
 * TurnOn(false), the V key or another view being forced can end it.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using Tidewick.Tests.Interaction;
using VirtualSteadyCamera;

namespace Tidewick.Tests.Spectators;

/// <summary>The film-maker's card, which the onlookers' window opens.</summary>
public sealed class SteadyCamTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly VirtualSteadyCameraInterface card;

    public SteadyCamTests()
    {
        Resort.Open("Sports");
        world.GoTo("Sports/OnTheCourt");
        card = World.Current.Scenes.FindAll<VirtualSteadyCameraInterface>().Single();
    }

    public void Dispose() => world.Dispose();

    private static SpectatorViewManager Views => SpectatorViewManager.Instance;
    private T Find<T>(string path) where T : Component => card.Transform.Find("Steady/" + path).Get<T>();

    [Fact]
    public void FilmsFromAMarkThatArrowsSteer()
    {
        // Kept to show that filming only borrows the view manager's settings: after TurnOn(false)
        // they equal these again.
        var before = Views.Settings;
        card.TurnOn(true);
        var mark = card.Camera.Driver.Transform;
        var place = mark.Position;
        Assert.True(Views.ViewActive && Views.CurrentViewPoint.Transform.IsBelow(mark));

        Find<Toggle>("Camera/Mark/Pivot/Toggle").IsOn = true;
        world.HoldKey(Key.Right, 1f);
        // With the pivot switched on, a second of the arrow key moves the mark by about one unit,
        // yet it keeps facing the eyes to within a degree.
        Assert.InRange(Vector3.Distance(place, mark.Position), 0.8f, 1.1f);
        var eyes = Rig.CameraTransform;
        Assert.InRange(Vector3.Angle(mark.Forward, eyes.Position - mark.Position), 0f, 1f);

        card.Camera.Driver.SavePivotData();
        place = mark.Position;
        // The reset comes between saving and applying, so that it is the saved pivot which brings
        // the mark back to this place.
        card.Camera.Driver.ResetTransform();
        card.Camera.Driver.ApplyPivotData();
        Assert.InRange(Vector3.Distance(place, mark.Position), 0f, 0.1f);

        card.TurnOn(false);
        Assert.False(Views.ViewActive);
        Assert.Equal(before, Views.Settings);
    }

    [Fact]
    public void EachViewFindsItsSettingsAgain()
    {
        card.TurnOn(true);
        Find<Slider>("Camera/Wide/Rail").Value = 40f;
        Find<Toggle>("Camera/Eyes/Toggle").IsOn = true;
        Assert.True(Views.ShowingPlayerView && card.IsOn);
        Find<Slider>("Camera/Wide/Rail").Value = 100f;
        Find<Toggle>("Camera/Eyes/Toggle").IsOn = false;
        // Leaving the eyes brings back 40 although 100 was set last, as the two views store under
        // separate keys.
        Assert.Equal(40f, Views.CameraFOV);
        Assert.Equal((40f, 100f), (Settings.GetFloat("TSC_TPS_FOV"), Settings.GetFloat("TSC_FPS_FOV")));
    }

    [Fact]
    public void TheKeyThatShowsOtherViewsLeadsToThePlayersEyesAndThenEndsIt()
    {
        card.TurnOn(true);
        world.Press(Key.V);
        Assert.True(card.IsOn && Find<Toggle>("Camera/Eyes/Toggle").IsOn);
        world.Press(Key.V);
        Assert.False(card.IsOn || Views.ViewActive);
    }

    [Fact]
    public void LeavesTheSceneAsItWas()
    {
        // Lip sync is switched on first, so that the check after closing can tell whether the card
        // gave it back.
        Rig.Head.Avatar.EnableLipSync(true);
        card.TurnOn(true);
        Assert.True(Rig.DisablePausing);
        var face = Rig.Head.Avatar.EmoteLens;
        Find<DropDown>("Scene/Face/Choice").Index = 1; // the calm one
        Find<DropDown>("Scene/Face/Choice").Index = 6;
        Assert.Equal(PlayerAvatarEmote.Surprised, face.CachedResult);
        var voices = Find<Toggle>("Scene/Voices/Toggle");
        voices.IsOn = true;
        // The lens is evaluated anew where it is used as a bool, so this one variable reads false
        // while the body is hidden and true after the card closes.
        var isSeen = Rig.Head.WorldItem.GetPropertyItem<PlayerPropertyItem>().AvatarVisibilityLens;
        Find<Toggle>("Scene/Body/Toggle").IsOn = true;
        Assert.False(isSeen);
        var avatar = Rig.Head.Avatar;
        // Taken as a copy, so that no change to the avatar's data during the looks can reach it.
        var own = avatar.CustomizationData.Copy();
        foreach (var (key, look) in (ReadOnlySpan<(Key, string)>)[(Key.L, "PunkLook"), (Key.J, "SailorLook"), (Key.J, "StarLook")])
        {
            world.Press(key);
            Assert.Equal(Assets.Load<AvatarCustomization>($"Player/{look}").Data.HairPartDefinition, avatar.CustomizationData.HairPartDefinition);
        }

        Views.ForceDefaultViewPoint(defaultToPlayerViewPoint: false); // somebody wants another view
        Assert.False(card.IsOn);
        Assert.True(Views.ViewActive);
        Assert.Equal(PlayerAvatarEmote.Idle, face.CachedResult);
        Assert.False(voices.IsOn || Rig.DisablePausing);
        Assert.True(isSeen && Rig.Head.Avatar.LipSyncerEnabled);
        Assert.True(own.IsLike(avatar.CustomizationData));

        card.TurnOn(true);
        Assert.True(voices.IsOn); // as the film-maker had it
    }

    [Fact]
    public void WhoSpeaksMeanwhileIsReadBesideIt()
    {
        CaptionManager.Instance.SetSelectedCaptionLibraryData("en-US");
        card.TurnOn(true);
        world.Run(0.5f);
        var eyes = Rig.HMDCamera;
        // The speaker is placed at 0.75 of the picture's width, where the card is. The box has to
        // keep out of its way: its edge, half a width from its middle, may reach 0.525 at most.
        CaptionManager.Instance.AddCaption(new Caption(CaptionType.Speech, "Throw it at the basket!", 0f, this) { LocalSourcePosition = eyes.ViewportToWorld(new(0.75f, 0.4f, 1.5f)) });
        world.Run(1f);
        var box = World.Current.Scenes.FindAll<CaptionBoxController>().Single(static b => b.Caption is not null);
        Assert.InRange(eyes.WorldToViewport(box.Transform.ToWorldPoint(new(box.Width / 2f, 0f, 0f))).x, 0.2f, 0.525f); // the picture and the card fill the right half
    }
}
