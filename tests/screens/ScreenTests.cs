/*
 * Checks which content a rig shows and which camera draws it, with a small rig written as text for
 * the purpose. The constructor writes the template and its sound before loading them, then gives
 * the rig three speakers and a render target. The tests wake the rig themselves, switch content
 * with ShowContent and step the world to see the effect.
 */
using QuillfenVR.Audio;

namespace Tidewick.Tests.Screens;

/// <summary>What plays in a rig off-stage.</summary>
public sealed class ScreenTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly VirodidevController rig;
    private readonly AudioSourceHelper[] speakers;

    public ScreenTests()
    {
        world.WriteContent("Show/shows.templates", """
            Rig: { VirodidevController: { renderCamera: ./Eye } inside: {
              Eye: { Camera: {} }
              Song: { SimpleVirodidevContentController: { contentId: Channel1 audioToPlay: Show/one loopAudio: yes } }
              Game: { GameVirodidevContentController: { contentId: GameA gameCamera: ./Own } inside: { Own: { Camera: { enabled: no } } } }
            } }
            """);
        world.WriteContent("Show/show.sounds", "one: { kind: note loop: 2 Tone: { hz: 300 length: 2 } }");
        rig = Assets.Load<VirodidevController>("Show/Rig").Copy();
        speakers = [.. Enumerable.Range(0, 3).Select(_ => world.Make<AudioSourceHelper>())];
        rig._SetAudioSources(speakers);
        rig.RenderCamera.Target = new RenderTarget(32, 24);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void ARigSleepsUntilADeviceWantsItAndShowsOneThingAtATime()
    {
        Assert.False(rig.SceneObject.ActiveSelf);
        // The copied rig comes up inactive, so it has to be woken before it can play anything.
        rig.SceneObject.SetActive(true);
        var song = rig.ShowContent(VirodidevContentID.Channel1);
        world.Step(10);
        Assert.True(song.IsActive && speakers[0].IsPlaying && speakers[0].Loop);

        int starts = 0;
        speakers[0].OnPlayStarted += (_, _) => starts++;
        // Asking for what is already on returns the same content and does not start its sound
        // again; the handler counts any new start.
        Assert.Same(song, rig.ShowContent(VirodidevContentID.Channel1));
        Assert.Equal(0, starts); // it goes on

        var game = rig.ShowContent(VirodidevContentID.GameA);
        Assert.True(game.IsActive && !song.IsActive);
        Assert.Null(rig.ShowContent(VirodidevContentID.None));
        Assert.False(game.IsActive);
    }

    [Fact]
    public void AGameDrawsForItselfWhileItPlays()
    {
        // The game's content is not showing yet, so its camera is found only with inactive objects
        // included.
        var own = rig.AllBelow<Camera>(includeInactive: true).Single(static c => c.Name == "Own");
        rig.SceneObject.SetActive(true);
        // The rig's camera is enabled in 4 of 12 frames, one in three, for content that has no
        // camera of its own.
        Assert.Equal(4, FramesDrawn(12));
        rig.ShowContent(VirodidevContentID.GameA);
        // The frames are counted first, since a tuple is evaluated from left to right, so the
        // game's camera is looked at after twelve steps. It has then taken over the rig's target,
        // and the rig's camera rests.
        Assert.Equal((0, true, rig.RenderCamera.Target), (FramesDrawn(12), own.Enabled, own.Target));
        rig.ShowContent(VirodidevContentID.Channel1);
        // Leaving the game undoes both: its camera is off and holds no target, and the rig draws
        // one frame in three again.
        Assert.Equal((4, false, null), (FramesDrawn(12), own.Enabled, own.Target));

        int FramesDrawn(int frames) => Enumerable.Range(0, frames).Count(_ =>
        {
            world.Step();
            return rig.RenderCamera.Enabled;
        });
    }
}
