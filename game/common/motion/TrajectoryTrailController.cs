/// <summary>A ribbon along the way that something would fly if it were launched now, up to the first thing it would hit.</summary>
/// <remarks>The ribbon's u runs along it, and is above 1 beyond the hit, so that its material can end there.</remarks>
public class TrajectoryTrailController : Component
{
    private const int RAYCAST_BUFFER_SIZE = 5;

    /// <summary>Metres a second, along the source's forward axis.</summary>
    [Authored] private float launchSpeed = 8f;

    /// <summary>Seconds of flight that it shows.</summary>
    [Authored] private float duration = 2f;

    /// <summary>The share of the speed that is lost in each segment.</summary>
    [Authored] private float drag;
    [Authored] private float startWidth = 0.02f, endWidth = 0.02f;
    [Authored] private int numSegments = 32;

    [Authored] private bool doRaycasts;

    /// <summary>Segments that one ray spans, and those at the start that are not looked at.</summary>
    [Authored] private int raycastSegmentInterval = 4, raycastStartSegmentSkip;
    [Authored] private int raycastLayerMask = -1;
    [Authored] private Transform source;

    /// <summary>
    /// Filled anew by each ray and read only up to the count that the ray returns; entries past
    /// that are left over from earlier rays.
    /// </summary>
    private readonly RayHit[] raycastHits = new RayHit[RAYCAST_BUFFER_SIZE];
    private Vector3[] trajectory, vertices;
    private Vector2[] uv;
    private Mesh mesh;
    private MeshRenderer meshRenderer;
    /// <summary>
    /// Where the hit lies along the ribbon, from 0 to 1; 1 when nothing is hit, so that u then ends
    /// at exactly 1.
    /// </summary>
    private float hitDistanceRatio = 1f;

    public event Action<TrajectoryTrailController, Vector3, Vector3, Collider> OnHit;
    public event Action<TrajectoryTrailController> OnClear;

    public float LaunchSpeed { get => launchSpeed; set => launchSpeed = value; }

    /// <summary>For what doesn't fly off along the source's axis.</summary>
    public Vector3? LaunchVelocity { get; set; }
    public bool DidHit { get; private set; }
    public Vector3 HitPoint { get; private set; }
    public Vector3 HitNormal { get; private set; }
    public Collider HitCollider { get; private set; }

    protected override void OnCreated()
    {
        if (!source) source = Transform;
        // One more point than segments, and two vertices for each point: 32 segments give 33
        // points and 66 vertices. The sizes are set once, so numSegments must not change
        // afterwards.
        trajectory = new Vector3[numSegments + 1];
        vertices = new Vector3[trajectory.Length * 2];
        uv = new Vector2[vertices.Length];

        var quads = new int[numSegments * 4];
        // Each quad goes round its corners, the first as 0, 1, 3, 2. Neighbouring quads share two
        // vertices.
        for (int i = 0; i < numSegments; i++)
            (quads[4 * i], quads[(4 * i) + 1], quads[(4 * i) + 2], quads[(4 * i) + 3]) = (2 * i, (2 * i) + 1, (2 * i) + 3, (2 * i) + 2);
        mesh = new Mesh(Name) { Positions = vertices };
        mesh.SetQuads(quads);
        meshRenderer = Get<MeshRenderer>();
        meshRenderer.Mesh = mesh;
    }

    protected override void OnDisabled() => meshRenderer.Enabled = false;
    protected override void OnDestroyed() => Destroy(mesh);

    protected override void OnLateFrame()
    {
        // Undoes the hiding in OnDisabled; otherwise the ribbon would stay hidden once enabled
        // again.
        meshRenderer.Enabled = true;
        // The points are offsets from the source in world directions, so the rotation must be
        // cleared, or the ribbon would turn with this object.
        Transform.SetPose(source.Position, Quaternion.Identity);
        var launch = LaunchVelocity ?? (source.Forward * launchSpeed);
        Fly(launch);
        if (doRaycasts) Look();
        // A level direction at right angles to the launch: (0, 0, 1) gives (1, 0, 0). It needs the
        // launch only, since gravity doesn't bend the path sideways.
        Draw(new Vector3(launch.z, 0f, -launch.x).Normalized);
    }

    private void Fly(Vector3 velocity)
    {
        float step = duration / numSegments;
        var place = Vector3.Zero;
        for (int i = 0; i < trajectory.Length; i++)
        {
            trajectory[i] = place;
            place += velocity * step;
            // The place has moved already, so the first segment is straight along the launch. Drag
            // is taken once a segment: more segments over the same duration lose more speed.
            velocity = (velocity + (Physics.Gravity * step)) * (1f - drag);
        }
    }

    private void Look()
    {
        (HitPoint, HitNormal, HitCollider, hitDistanceRatio) = (default, default, null, 1f);
        bool hits = FindHit();
        // The events mark only the change between hitting and not hitting. While a hit lasts, the
        // point, normal and collider are still renewed each frame without an event, so followers
        // have to read the properties.
        if (hits == DidHit) return;

        DidHit = hits;
        if (hits) OnHit?.Invoke(this, HitPoint, HitNormal, HitCollider);
        else OnClear?.Invoke(this);
    }

    private bool FindHit()
    {
        // Each ray is a straight chord over several segments, so what lies between the chord and
        // the curve is missed. Going from the start outwards lets the first ray that hits settle
        // it.
        for (int start = raycastStartSegmentSkip; start < numSegments; start += raycastSegmentInterval)
        {
            int end = Math.Min(start + raycastSegmentInterval, numSegments);
            Vector3 from = trajectory[start], way = trajectory[end] - from;
            int count = Physics.RaycastAll(Transform.Position + from, way.Normalized, raycastHits, way.Length, raycastLayerMask);
            if (count == 0) continue;

            if (count == RAYCAST_BUFFER_SIZE)
                Log.Warning("Raycast hit buffer size exceeded in TrajectoryTrailController. This will have unexpected results.", this);
            // The hits are not taken to be sorted by distance, so the closest is searched for.
            var nearest = raycastHits[0];
            for (int i = 1; i < count; i++)
                if (raycastHits[i].Distance < nearest.Distance) nearest = raycastHits[i];
            (HitPoint, HitNormal, HitCollider) = (nearest.Point, nearest.Normal, nearest.Collider);
            // Turns the distance along the chord into a share of all segments: halfway along a ray
            // from 4 to 8, of 32, is (0.5 * 4 + 4) / 32 = 0.1875.
            hitDistanceRatio = ((nearest.Distance / way.Length * (end - start)) + start) / numSegments;
            return true;
        }
        return false;
    }

    private void Draw(Vector3 side)
    {
        for (int i = 0; i < trajectory.Length; i++)
        {
            // Stretched so that 1 falls on the hit: with a ratio of 0.1875, point 6 of 32 gets 1
            // and point 12 gets 2. The width reaches endWidth there too.
            float along = (float)i / numSegments / hitDistanceRatio;
            var halfWidth = side * (Maths.Lerp(startWidth, endWidth, along) * 0.5f);
            (vertices[2 * i], vertices[(2 * i) + 1]) = (trajectory[i] - halfWidth, trajectory[i] + halfWidth);
            (uv[2 * i], uv[(2 * i) + 1]) = (new(along, 0f), new(along, 1f));
        }
        mesh.Positions = vertices;
        mesh.Uv = uv;
        mesh.ComputeBounds();
    }
}
