/*
 * Checks that the tape wheel offers the songs heard so far, and that the monitor draws live only
 * for someone near it. The constructor opens the living room and lets it settle for a second. The
 * first test plays songs, turns the dial and compares the labels of the seven tapes; the second
 * counts new pictures in the monitor's camera.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Screens;

/// <summary>The wheel of tapes, and the monitor above it.</summary>
public sealed class SongWheelTests : IDisposable
{
    private readonly TestWorld world = new();

    public SongWheelTests()
    {
        Resort.Open("LivingRoom");
        world.Run(1f);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void TheDialBringsEverySongThatOneHasHeard()
    {
        var source = World.Current.Scenes.FindAll<MusicSource>()[0];
        for (int i = 0; i < 3; i++)
        {
            MusicManager.Instance.Play(Assets.Load<MusicSongCollectionData>("Sounds/Beach"), source, 0f, 0f, false, 0f, i);
            world.Run(0.5f);
        }
        var songs = MiscAudioDataManager.Instance.MusicSongsListenedTo;
        // With a single song a turned wheel would look the same as an unturned one, and the checks
        // below would prove nothing.
        Assert.True(songs.Count > 1);
        Assert.Equal(Shifted(0), Labels());

        // Half a slot is 12.9 degrees.
        var dial = Find<GrabbableHinge>("WheelDial");
        // The axis value is a share of a full turn around its middle, 0.5. Twelve degrees are less
        // than half a slot and change nothing, fourteen bring the next song, and eight the other
        // way are again too few.
        dial.SetNormalizedAxisValue(0.5f + (12f / 360f));
        Assert.Equal(Shifted(0), Labels());
        dial.SetNormalizedAxisValue(0.5f + (14f / 360f));
        Assert.Equal(Shifted(1), Labels());
        dial.SetNormalizedAxisValue(0.5f - (8f / 360f));
        Assert.Equal(Shifted(0), Labels());

        // The list wraps round when there are fewer songs than slots: three songs moved by one
        // read 1, 2, 0, 1, 2, 0, 1.
        string[] Shifted(int by) => [.. Enumerable.Range(0, 7).Select(i => songs[(i + by) % songs.Count].SongName)];
        string[] Labels() =>
            [.. Enumerable.Range(0, 7).Select(static i => Find<AttachPoint>($"CassetteAttachPoint{i}").FirstAttachedItem.WorldItem.GetPropertyItem<CassetteTape>().Label.Value)];
    }

    [Fact]
    public void TheMonitorIsLiveForWhoStandsBeforeIt()
    {
        using var drawing = new WorldDrawing(World.Current, null);
        var lens = Find<PlayerFollowMonitor>("Monitor").GetBelow<Camera>();
        Assert.Equal(1, FramesDrawn()); // a picture of the room
        Assert.Equal(0, FramesDrawn());
        world.GoTo("LivingRoom/AtMyTapes");
        Assert.Equal(4, FramesDrawn());

        // Counts drawn pictures by the camera's target, which changes with a new one. The target
        // is read afresh at the start, so that what was drawn between two calls is not counted.
        int FramesDrawn()
        {
            var target = lens.Target;
            int changes = 0;
            for (int i = 0; i < 12; i++)
            {
                world.Step();
                if (lens.Target == target) continue;

                (target, changes) = (lens.Target, changes + 1);
            }
            return changes;
        }
    }
}
