namespace Tidewick.Engine;

/// <summary>A stretch of rope: from where the one before it ends, or the rope starts, to an end of its own.</summary>
public sealed class RopeSegment
{
    // Set in the template.
    public Transform end = null!;
    public float length = 1f;

    /// <summary>Ten a metre hold still; twice as many tremble when the rope is drawn tight.</summary>
    public int linkCount = 10;

    internal readonly List<SceneObject> Links = [];

    /// <summary>Metres when nothing pulls.</summary>
    public float Length => length;

    /// <summary>One at the start of each link, held by what comes before it, and one at the end, held by the last link.</summary>
    public Joint[] Joints { get; internal set; } = [];
}

/// <summary>A chain of small bodies between two things, which carries what hangs on it.</summary>
/// <remarks>It starts at its own object and holds on to the nearest body there, or to the world. The links are its children.</remarks>
public sealed class Rope : Component
{
    // Set in the template.
    [Authored] private RopeSegment[] segments = [];
    [Authored] private float radius = 0.01f;
    [Authored] private float linkMass = 0.05f;
    [Authored] private float linkDrag = 0.5f;
    [Authored] private float jointSpring = 0.02f;
    [Authored] private float jointDamper = 0.002f;
    [Authored] private float jointMaxForce = 1f;
    [Authored] private Line? line;

    private const int PointsPerLink = 4;
    private readonly List<Vector3> bends = [];
    private Vector3[] points = [];

    public RopeSegment[] Segments { get => segments; set => segments = value; }

    /// <summary>What shows the rope, if anything does.</summary>
    public Line? Line { get => line; set => line = value; }

    // The rope is built with these; a change shows after the next rebuild.

    /// <summary>Metres that its first segment is longer than it was made: rope paid out by a winch.</summary>
    public float Extension { get; set; }

    /// <summary>Kilograms of one link.</summary>
    public float LinkMass { get => linkMass; set => linkMass = value; }

    /// <summary>How hard a bent joint pulls itself straight, in newton metres per radian.</summary>
    public float JointSpring { get => jointSpring; set => jointSpring = value; }
    public float JointDamper { get => jointDamper; set => jointDamper = value; }
    public float JointMaxForce { get => jointMaxForce; set => jointMaxForce = value; }

    /// <summary>Replaces all links by new ones, which rest between the ends as these stand now.</summary>
    public void Rebuild()
    {
        var start = Transform;
        foreach (var segment in segments)
        {
            Clear(segment);
            Build(segment, start);
            start = segment.end;
        }
    }

    protected internal override void OnCreated() => Rebuild();

    protected internal override void OnLateFrame()
    {
        if (line == null) return;

        bends.Clear();
        foreach (var segment in segments)
            foreach (var link in segment.Links) bends.Add(link.Transform.Position);
        if (bends.Count == 0) return;

        bends.Add(segments[^1].end.Position);
        int last = bends.Count - 1;
        if (points.Length != (last * PointsPerLink) + 1) points = new Vector3[(last * PointsPerLink) + 1];
        for (int i = 0; i < points.Length; i++)
        {
            int link = Math.Min(i / PointsPerLink, last - 1);
            points[i] = Spline.Through(bends[Math.Max(link - 1, 0)], bends[link], bends[link + 1], bends[Math.Min(link + 2, last)],
                (i / (float)PointsPerLink) - link);
        }
        line.IsInWorld = true;
        line.Points = points;
    }

    protected internal override void OnDestroyed()
    {
        foreach (var segment in segments) Clear(segment);
    }

    private static void Clear(RopeSegment segment)
    {
        foreach (var joint in segment.Joints) DestroyNow(joint);
        foreach (var link in segment.Links) DestroyNow(link);
        segment.Links.Clear();
        segment.Joints = [];
    }

    private void Build(RopeSegment segment, Transform start)
    {
        int count = Math.Max(segment.linkCount, 1);
        float length = segment == segments[0] ? segment.length + Extension : segment.length, linkLength = length / count;
        var way = segment.end.Position - start.Position;
        var straight = Quaternion.LookRotation(way == Vector3.Zero ? Vector3.Down : way);

        // Joints rest as they are set up, so the rope is made straight and laid in its curve afterwards.
        segment.Joints = new Joint[count + 1];
        var before = start.GetAbove<Body>();
        var hold = before == null ? start.Position : before.Transform.ToLocalPoint(start.Position);
        for (int i = 0; i < count; i++)
        {
            var link = new SceneObject($"Link {i}", Transform) { Layer = SceneObject.Layer };
            link.Transform.SetPose(start.Position + (straight * new Vector3(0, 0, i * linkLength)), straight);
            segment.Links.Add(link);

            var form = link.Add<CapsuleCollider>();
            (form.Axis, form.Radius, form.Height, form.Center) = (2, radius, linkLength, new(0, 0, linkLength / 2f));
            var body = link.Add<Body>();
            (body.Mass, body.Drag, body.AngularDrag) = (linkMass, linkDrag, linkDrag);

            segment.Joints[i] = Join(body, before, Vector3.Zero, hold);
            (before, hold) = (body, new Vector3(0, 0, linkLength));
        }
        segment.Joints[count] = segment.end.GetAbove<Body>() is { } last
            ? Join(last, before, last.Transform.ToLocalPoint(segment.end.Position), hold)
            : Join(before!, null, hold, segment.end.Position);
        Lay(segment, start.Position, length);
    }

    private Joint Join(Body body, Body? to, Vector3 anchor, Vector3 hold)
    {
        var joint = new Joint
        {
            ConnectedBody = to,
            Anchor = anchor,
            AutoConnectedAnchor = false,
            ConnectedAnchor = hold,
            XMotion = JointMotion.Locked,
            YMotion = JointMotion.Locked,
            ZMotion = JointMotion.Locked,
            AngularXDrive = new(jointSpring, jointDamper, jointMaxForce),
            AngularYZDrive = new(jointSpring, jointDamper, jointMaxForce),
        };
        body.SceneObject.Add(joint);
        return joint;
    }

    /// <summary>Lets the links sag in the arc that is as long as the rope, or draws them straight when it is too short.</summary>
    private static void Lay(RopeSegment segment, Vector3 start, float length)
    {
        var way = segment.end.Position - start;
        float distance = way.Length;
        var along = way.Normalized == Vector3.Zero ? Vector3.Forward : way.Normalized;
        var down = Vector3.ProjectOnPlane(Vector3.Down, along).Normalized;
        if (down == Vector3.Zero) down = Vector3.ProjectOnPlane(Vector3.Right, along).Normalized;

        float bend = ArcAngle(distance / length), linkLength = (bend == 0f ? distance : length) / segment.Links.Count;
        var at = start;
        for (int i = 0; i < segment.Links.Count; i++)
        {
            // Each link turns a little further than the one before, from half the bend downwards to half upwards.
            float slope = (((i + 0.5f) / segment.Links.Count) - 0.5f) * bend;
            var direction = (along * MathF.Cos(slope)) - (down * MathF.Sin(slope));
            segment.Links[i].Transform.SetPose(at, Quaternion.LookRotation(direction));
            at += direction * linkLength;
        }
    }

    /// <summary>The angle of an arc whose chord is so much of its length: between 0 (straight) and a full circle.</summary>
    private static float ArcAngle(float chordShare)
    {
        if (chordShare >= 1f) return 0f;

        float low = 0f, high = MathF.Tau;
        for (int i = 0; i < 24; i++)
        {
            float half = (low + high) / 4f;
            if (MathF.Sin(half) / half > chordShare) low = half * 2f;
            else high = half * 2f;
        }
        return low;
    }
}
