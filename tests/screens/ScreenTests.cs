using QuillfenVR.Audio;

namespace Tidewick.Tests.Screens;

/// <summary>What plays in a rig off-stage, and what is read on the screen meanwhile.</summary>
public sealed class ScreenTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly VirodidevController rig;
    private readonly AudioSourceHelper[] speakers;

    public ScreenTests()
    {
        world.WriteContent("Show/shows.templates", """
            Rig: { VirodidevController: { renderCamera: ./Eye subtitleLabel: ./Words subtitleBackground: ./Words/Back } inside: {
              Eye: { Camera: {} }
              Words: { Text: abcdefgh  inside: { Back: { SpriteRenderer: { sprite: Show/back fill: Sliced size: [1 .5] } } } }
              Song: { SimpleVirodidevContentController: { contentId: Channel1 audioToPlay: Show/one loopAudio: yes } }
              Game: { GameVirodidevContentController: { contentId: GameA gameCamera: ./Own } VirodidevCaptionableItem: {} inside: { Own: { Camera: { enabled: no } } } }
            } }
            """);
        world.WriteContent("Show/show.sounds", "one: { kind: note loop: 2 Tone: { hz: 300 length: 2 } }");
        world.WriteContent("Show/show.sprites", "back: { size: 20 border: 4 draw: [ { box: [0 0 20 20 4] color: ink } ] }");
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
        rig.SceneObject.SetActive(true);
        var song = rig.ShowContent(VirodidevContentID.Channel1);
        world.Step(10);
        Assert.True(song.IsActive && speakers[0].IsPlaying && speakers[0].Loop);

        int starts = 0;
        speakers[0].OnPlayStarted += (_, _) => starts++;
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
        var own = rig.AllBelow<Camera>(includeInactive: true).Single(static c => c.Name == "Own");
        rig.SceneObject.SetActive(true);
        Assert.Equal(4, FramesDrawn(12));
        rig.ShowContent(VirodidevContentID.GameA);
        Assert.Equal((0, true, rig.RenderCamera.Target), (FramesDrawn(12), own.Enabled, own.Target));
        rig.ShowContent(VirodidevContentID.Channel1);
        Assert.Equal((4, false, null), (FramesDrawn(12), own.Enabled, own.Target));

        int FramesDrawn(int frames) => Enumerable.Range(0, frames).Count(_ =>
        {
            world.Step();
            return rig.RenderCamera.Enabled;
        });
    }

    [Fact]
    public void SubtitlesComeInTheirOrderAndTheBackgroundFitsThem()
    {
        rig.SceneObject.SetActive(true);
        var subtitles = rig.ShowContent(VirodidevContentID.GameA).Get<VirodidevCaptionableItem>();
        var (label, back) = (rig.GetBelow<Engine.Text>(includeInactive: true), rig.GetBelow<SpriteRenderer>(includeInactive: true));
        Assert.False(subtitles.QueueCaption(Line("too late"), -1));
        foreach (string text in (string[])["abcdefgh", "abcdefghijklmnop"]) Assert.True(subtitles.QueueCaption(Line(text), 0.1f));
        world.Step(2);
        Assert.False(label.SceneObject.ActiveSelf);
        world.Run(0.2f);
        Assert.Equal(("abcdefgh", 1f), (label.Value, MathF.Round(back.Size.x, 3)));
        world.Run(1);
        Assert.False(label.SceneObject.ActiveSelf);

        subtitles.AddCaption(Line("abcdefghijklmnop"));
        Assert.InRange(back.Size.x, 1.01f, 5);
        rig.ShowContent(VirodidevContentID.None);
        Assert.False(label.SceneObject.ActiveSelf);

        Caption Line(string text) => new(CaptionType.Speech, text, 0.5f, this);
    }
}
