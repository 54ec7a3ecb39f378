/*
 * Checks that a looping track shows a long row with a fixed handful of pieces, by laying one from
 * templates written on the spot, moving it and comparing the pieces' data indices and heights.
 */
namespace Tidewick.Tests.Common;

public sealed class LoopingTrackTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    private LoopingTrack Lay(string settings = "")
    {
        world.WriteContent("Track.template", $$"""LoopingTrack: { totalSegments: 4 segmentPrefab: Piece segmentContainer: . {{settings}} }""");
        world.WriteContent("Piece.template", "TrackSegment: {}");
        var track = Assets.Load<LoopingTrack>("Track").Copy();
        world.Step();
        return track;
    }

    private static string Show(LoopingTrack track) =>
        string.Join(' ', track.AllBelow<TrackSegment>().Select(static s => $"{s.SegmentData.DataIndex}@{MathF.Round(s.Transform.LocalPosition.y, 3)}"));

    [Fact]
    public void PiecesThatLeaveComeBackForTheNextPlace()
    {
        var track = Lay();
        Assert.Equal("0@0.125 1@0.375 2@0.625 3@0.875 4@1.125", Show(track));
        track.MoveTrack(0.3f);
        // Pieces are 0.25 apart and five go round, 1.25 in all. Piece 0 sinks to 0.125 - 0.3 =
        // -0.175, leaves, and returns 1.25 higher at 1.075 as number 5.
        Assert.Equal("5@1.075 1@0.075 2@0.325 3@0.575 4@0.825", Show(track));
        var fifth = track.TryGetSegmentData(5);
        track.MoveTrack(5f); // four times round at once
        track.MoveTrack(-5.3f);
        Assert.Equal("0 1 2 3 4", string.Join(' ', track.AllBelow<TrackSegment>().Select(static s => s.SegmentData.DataIndex).Order()));
        // No piece shows number 5 now, yet its data must be the same object as before.
        Assert.Same(fifth, track.TryGetSegmentData(5));
    }

    [Fact]
    public void ItStopsAtItsLimits()
    {
        var track = Lay("enforceLowerLimit: yes enforceUpperLimit: yes upperLimit: .2");
        track.MoveTrack(-0.3f);
        Assert.Contains("0@0.275", Show(track));
        track.MoveTrack(-1f);
        Assert.True(track.LowerLocked);
        // Still 0.275: once locked, the second push back moves nothing.
        Assert.Contains("0@0.275", Show(track));
        track.Start(track.MoveTrackOvertime(0.25f, 1f));
        world.Run(1.1f);
        Assert.Contains("0@0.025", Show(track));
        Assert.False(track.LowerLocked);
    }
}
