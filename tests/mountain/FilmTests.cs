/*
 * Checks a recording camera and the screen that plays its film, in a scene that the test writes as
 * a template. A red square is filmed, turned blue on the way, and played back at half pace; the
 * colours read from the screen tell which frames came and in what order. Recording has to come
 * before replay, since a replay without frames doesn't begin.
 */
namespace Tidewick.Tests.Mountain;

public sealed class FilmTests
{
    [DrawingFact]
    public void AFilmShowsWhatWasRecordedAndThenWhatWasThereBefore()
    {
        using var picture = new Picture();
        picture.World.WriteContent("Film.target", "size: [64 32]");
        picture.World.WriteContent("Film.template", """
            inside: {
              Eye: { Camera: { target: Film isOrthographic: yes orthographicSize: 1 } RecordedVideoCapture: { maxFramesToRecord: 4 } }
              Screen: { at: [0 0 -9] MeshRenderer: {} RecordedVideoPlayback: { playbackRenderer: . RecordedVideoCapture: ../Eye playbackSpeed: .5 } }
            }
            """);
        var film = Assets.Load<SceneObject>("Film").Copy();
        var (capture, playback, screen) = (film.GetBelow<RecordedVideoCapture>(), film.GetBelow<RecordedVideoPlayback>(), film.GetBelow<MeshRenderer>());
        screen.SharedMaterial = new Material(Shader.Unlit);
        var thing = picture.Square(Picture.Red);
        picture.World.Step(2);
        var before = screen.Material.MainTexture;

        playback.StartReplay();
        Assert.False(playback.IsPlayingBack); // nothing to show yet

        capture.StartRecording();
        // Two steps and then five are more than the four frames that maxFramesToRecord allows, so
        // recording must end by itself.
        picture.World.Step(2);
        thing.SharedMaterial.Color = Picture.Blue;
        picture.World.Step(5);
        Assert.Equal((4, false), (capture.NumberOfFramesRecorded, capture.IsRecording));

        playback.StartReplay();
        var seen = new List<Color>();
        // Twenty steps bound the loop: should playback not end, the check of IsPlayingBack below
        // fails instead of the test hanging.
        for (int i = 0; i < 20 && playback.IsPlayingBack; i++)
        {
            picture.World.Step();
            if (screen.Material.MainTexture is RenderTarget frame) seen.Add(Picture.In(frame));
        }
        // At half the pace each frame but the first, which has no length, is seen twice.
        Assert.Equal([Picture.Red, Picture.Red, Picture.Blue, Picture.Blue, Picture.Blue], seen.Take(5));
        Assert.Equal((false, before), (playback.IsPlayingBack, screen.Material.MainTexture));

        capture.StartRecording();
        Assert.Equal(0, capture.NumberOfFramesRecorded);
    }
}
