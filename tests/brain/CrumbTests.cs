/*
 * Opens the guest's room and checks what its cleaner does by itself and in answer to food, a hand,
 * a radio and a click. It is watched from outside: by its position, the clip that an audio source
 * plays, the text of the captions and whether its ClipPlayer runs. Hands are led by short scripts
 * given to Play, with places that Place turns from world into rig coordinates.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Brain;

/// <summary>The cleaner of the guest's room.</summary>
public sealed class CrumbTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    private static bool IsSaying(string line) => World.Current.Scenes.FindAll<AudioSourceHelper>().Any(s => s.IsPlaying && s.Clip.Name == line);
    private static bool CanBeRead(string word) => World.Current.Scenes.FindAll<CaptionBoxController>().Any(c => c.Caption.Text.Contains(word));

    [Fact]
    public void CrumbDoesItsRoundsAndSmellsFood()
    {
        // CanBeRead looks for an English word, so the language is set before the room opens.
        Settings.Set(CaptionManager.PLAYER_PREFS_CAPTION_LANGUAGE_KEY, "en-US");
        Resort.Open("GuestRoom");
        var crumb = Find<BrainControlledModule_Movement>().Transform;
        var before = crumb.Position;
        world.Run(5f);
        // This is the straight line between start and end, not the way it went, so a round that
        // came back to its start would fail.
        Assert.InRange(Vector3.Distance(before, crumb.Position), 0.5f, 3f);

        var hand = Rig.Hands[1].InteractionHandController;
        Play("0: { right: { at: [.3 1.2 .4] grip: down } }");
        world.Run(0.2f);
        var orange = world.FindAt<PickupableItem>("GuestRoom").First(static i => i.Name == "Orange");
        orange.Rigidbody.SetPose(hand.GetGrabPointPos(), Quaternion.Identity);
        hand.GrabGrabbable(orange);
        world.Run(2f);
        Assert.True(IsSaying("crumb_smell"));
        Assert.True(CanBeRead("crumbs"));

        world.Run(3f);
        // The place is worked out just now, since the cleaner has moved since the room opened.
        Play($$"""0: { left: { at: {{Place(crumb.Position + new Vector3(0f, 0.25f, 0f))}} } }""");
        world.Run(1f);
        Assert.True(IsSaying("crumb_pat"));
    }

    [Fact]
    public void CrumbDancesWhileARadioPlays()
    {
        Resort.Open("GuestRoom");
        world.Run(1f);
        var look = World.Current.Scenes.FindAll<ClipPlayer>().Single(static p => p["crumbwiggles"] is not null);
        var radio = Find<RadioControllerV2>();
        radio.RadioKnobPos = 0f;
        world.Run(2.2f);
        Assert.True(IsSaying("crumb_radio"));
        world.Run(4f);
        Assert.True(look.IsPlaying);

        // Also after a pat.
        Play($$"""0: { left: { at: {{Place(Find<BrainControlledModule_Movement>().Transform.Position + new Vector3(0f, 0.25f, 0f))}} } }""");
        world.Run(0.5f);
        Assert.True(IsSaying("crumb_pat"));
        world.Run(3f);
        // Waits up to 12 times 0.1 seconds and stops once the dance is back, so the check does not
        // hang on its exact moment.
        for (int i = 0; i < 12 && !look.IsPlaying; i++) world.Run(0.1f);
        Assert.True(look.IsPlaying);
        radio.RadioKnobPos = 1f;
        world.Run(3f);
        Assert.False(look.IsPlaying);
    }

    [Fact]
    public void CrumbFeelsAClickWhenItRests()
    {
        Resort.Open("GuestRoom");
        world.GoTo("GuestRoom/InMyRoom");
        world.Run(20.5f); // after its rounds
        world.Click(Find<BrainControlledModule_Movement>().Transform.Position + new Vector3(0f, 0.1f, 0f));
        world.Run(0.3f);
        Assert.True(IsSaying("crumb_pat"));
    }

    private static string Place(Vector3 inWorld)
    {
        var p = Rig.Origin.ToLocalPoint(inWorld);
        return $"[{p.x:0.000} {p.y:0.000} {p.z:0.000}]";
    }
}
