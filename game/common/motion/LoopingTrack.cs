using System.Collections;

/// <summary>What belongs to one place of a track, whether it is in view or not.</summary>
public class SegmentData(int dataIndex)
{
    protected int dataIndex = dataIndex;

    public int DataIndex => dataIndex;
}

/// <summary>A piece of a track: it wears the data of whatever place it is in.</summary>
public class TrackSegment : Component
{
    public SegmentData SegmentData { get; private set; }

    public virtual void Load(SegmentData segmentData) => SegmentData = segmentData;
}

/// <summary>A track without end, made of a few pieces: one that leaves at one end comes back at the other, for the next place.</summary>
public class LoopingTrack : Component
{
    public enum Direction { X, Y, Z }

    [Authored] private Direction growthDirection = Direction.Y;

    /// <summary>So many are in view at a time; there is one more, so that no gap shows.</summary>
    [Authored] private int totalSegments;
    [Authored] private Vector3 segmentBounds = new(0.5f, 0.25f, 0f);

    /// <summary>Metres of travel at which the track stops.</summary>
    [Authored] private bool enforceLowerLimit, enforceUpperLimit;
    [Authored] private float lowerLimit = -0.15f, upperLimit;
    [Authored] private TrackSegment segmentPrefab;
    [Authored] private Transform segmentContainer;

    protected readonly List<TrackSegment> segments = [];
    private readonly Dictionary<int, SegmentData> track = [];

    /// <summary>The move over time that runs, if any.</summary>
    public Routine MoveTrackOvertimeRoutine { get; protected set; }

    public int TotalSegments => totalSegments;

    /// <summary>Metres travelled since it began.</summary>
    public float CurrentDistance { get; private set; }
    public bool LowerLocked { get; private set; }
    public bool UpperLocked { get; private set; }
    public float BoundsLength => segmentBounds[(int)growthDirection];
    public float TrackLength => BoundsLength * totalSegments;
    public Vector3 GrowthDirection => growthDirection switch { Direction.X => Vector3.Right, Direction.Y => Vector3.Up, _ => Vector3.Forward };

    protected override void OnStarted()
    {
        for (int i = 0; i <= totalSegments; i++)
            segments.Add(segmentPrefab.Copy(segmentContainer.Position, segmentContainer.Rotation, segmentContainer));
        ForceTrackReset();
    }

    /// <summary>Back to where it began.</summary>
    public virtual void ForceTrackReset()
    {
        CurrentDistance = 0f;
        for (int i = 0; i < segments.Count; i++)
        {
            segments[i].Transform.LocalPosition = GrowthDirection * (BoundsLength * (i + 0.5f));
            segments[i].Load(TryGetSegmentData(i));
        }
    }

    protected void SetLowerLimit(float limit) => (enforceLowerLimit, lowerLimit) = (true, limit);

    public void UnlockTrack() => LowerLocked = UpperLocked = false;

    /// <summary>The data of a place, made at its first visit.</summary>
    public virtual SegmentData TryGetSegmentData(int dataIndex)
    {
        if (!track.TryGetValue(dataIndex, out var data)) track[dataIndex] = data = MakeSegmentData(dataIndex);
        return data;
    }

    protected virtual SegmentData MakeSegmentData(int dataIndex) => new(dataIndex);

    /// <summary>Metres; more than 0 brings later places into view.</summary>
    public virtual void MoveTrack(float distance) => MoveTrack(distance, segments);

    public virtual void MoveTrack(float distance, List<TrackSegment> moved)
    {
        if (!KeepInLimits(ref distance)) return;

        CurrentDistance += distance;
        int ring = totalSegments + 1;
        foreach (var segment in moved)
        {
            segment.Transform.LocalPosition -= GrowthDirection * distance;
            float bottom = segment.Transform.LocalPosition[(int)growthDirection] - (BoundsLength * 0.5f);

            // A long move can take a piece round more than once.
            int rounds = (int)MathF.Ceiling(MathF.Max((-BoundsLength - bottom) / (BoundsLength * ring), 0f))
                - (int)MathF.Ceiling(MathF.Max((bottom - TrackLength) / (BoundsLength * ring), 0f));
            if (rounds == 0) continue;

            segment.Transform.LocalPosition += GrowthDirection * (BoundsLength * ring * rounds);
            segment.Load(TryGetSegmentData(segment.SegmentData.DataIndex + (ring * rounds)));
        }
    }

    /// <summary>Shortens a move that would lead past a limit. False when the track is locked that way.</summary>
    private bool KeepInLimits(ref float distance)
    {
        if (distance < 0f) UpperLocked = false;
        if (distance > 0f) LowerLocked = false;
        if (distance < 0f ? LowerLocked : UpperLocked) return false;

        float target = CurrentDistance + distance;
        if (enforceLowerLimit && target < lowerLimit) (LowerLocked, target) = (true, lowerLimit);
        if (enforceUpperLimit && target > upperLimit) (UpperLocked, target) = (true, upperLimit);
        distance = target - CurrentDistance;
        return true;
    }

    /// <summary>Goes so far in so many seconds, which pass even when a limit stops the track.</summary>
    public virtual IEnumerator MoveTrackOvertime(float distance, float duration)
    {
        for (float travelled = 0f; travelled != distance;)
        {
            float next = Maths.MoveTowards(travelled, distance, MathF.Abs(distance / duration) * Time.Delta);
            MoveTrack(next - travelled);
            travelled = next;
            yield return null;
        }
        MoveTrackOvertimeRoutine = null;
    }
}
