namespace Tidewick.Engine;

/// <summary>Something that clips change together: takes each one's say, and sets the blend.</summary>
internal abstract class AnimatedValue(Transform owner, bool isRotation)
{
    private Vector4 rest, start, sum, result, added;
    private float sumWeight, left;
    private bool wasMoved, isMoved;

    /// <summary>The object that it belongs to, for clips that are limited to a part.</summary>
    public Transform Owner { get; } = owner;

    protected abstract Vector4 Current { get; set; }

    /// <summary>Remembers how it stands, before any clip has moved it.</summary>
    public void KeepRest() => rest = Current;

    /// <summary>A clip has stopped: the next one starts from what it left.</summary>
    public void LetGo() => isMoved = false;

    public void Begin()
    {
        (wasMoved, isMoved) = (isMoved, false);
        (sum, sumWeight, result, left) = (default, 0, default, 1);
        added = isRotation ? new Vector4(0, 0, 0, 1) : default;
    }

    /// <summary>One clip's say within a layer.</summary>
    public void Blend(Vector4 value, float weight)
    {
        Touch();
        sum += Align(value, sum) * weight;
        sumWeight += weight;
    }

    /// <summary>The layer takes its share of what higher ones have left.</summary>
    public void EndLayer()
    {
        if (sumWeight <= 0) return;

        float share = left * MathF.Min(1, sumWeight);
        result += Align(Mean(sum, sumWeight), result) * share;
        left -= share;
        (sum, sumWeight) = (default, 0);
    }

    /// <summary>A movement on top of the blend: the way from one value to another.</summary>
    public void Add(Vector4 from, Vector4 to, float weight)
    {
        Touch();
        if (!isRotation)
        {
            added += (to - from) * weight;
            return;
        }
        var way = AsRotation(from).Inverse * AsRotation(to);
        added = AsVector(AsRotation(added) * Quaternion.Slerp(Quaternion.Identity, way, weight));
    }

    /// <summary>Sets the value, if any clip had a say.</summary>
    public void End()
    {
        if (!isMoved || Owner.IsDead) return;

        // What no clip claims stays as it was when the first one came: a fade from a still object starts at its pose.
        var value = result + (Align(start, result) * left);
        Current = isRotation ? AsVector(AsRotation(value).Normalized * AsRotation(added)) : value + added;
    }

    private void Touch()
    {
        if (isMoved) return;

        isMoved = true;
        if (!wasMoved) start = Current;
    }

    // A rotation and its negative are the same; blending needs them on one side.
    private Vector4 Align(Vector4 value, Vector4 with) => isRotation && Vector4.Dot(value, with) < 0 ? value * -1f : value;
    private Vector4 Mean(Vector4 sum, float weight) => isRotation ? AsVector(AsRotation(sum).Normalized) : sum / weight;

    /// <summary>What a track says at a time. Relative ones count from how the object stood before any clip moved it.</summary>
    public Vector4 At(ClipTrack track, float seconds)
    {
        var value = track.At(seconds);
        return track.Kind switch
        {
            TrackKind.Shift => rest + value,
            TrackKind.Bend => AsVector(AsRotation(rest) * AsRotation(value)),
            TrackKind.Stretch => new Vector4(rest.x * value.x, rest.y * value.y, rest.z * value.z, 0),
            _ => value,
        };
    }

    protected static Quaternion AsRotation(Vector4 v) => new(v.x, v.y, v.z, v.w);
    protected static Vector4 AsVector(Quaternion q) => new(q.x, q.y, q.z, q.w);
}
