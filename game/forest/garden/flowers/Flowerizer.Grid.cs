/*
 * Covers an item with blossoms and lumps. Cover lays grids on the faces of a box around the item,
 * and TryPut sends a ray from each grid point towards the middle of the item to find a spot on its
 * surface. Chance, spacing and height decide what grows there, and Put hands it to the
 * BloomingItem. The rays need colliders on the meshes, which exist only while Cover runs.
 */
using QuillfenVR;

// Rays from three sides find where blossoms can grow. The attach point looks up: height is along its z axis.
public partial class Flowerizer
{
    /// <summary>Whence rays come: a grid of rows and columns on either side.</summary>
    private readonly record struct Side(Vector3 RowAxis, Vector3 ColumnAxis, Vector3 RayAxis, int Rows, int Columns, Vector3 Lengths);

    private const float FarthestSurface = 100f, OutOfGrid = 0.01f, RandomOffset = 0.005f;

    private readonly HashSet<Vector3> surfacePoints = [];

    private void Cover(HighlightModel model, PhysicsItem kind, Bounds bounds, Vector3 middle)
    {
        var (min, max) = (bounds.Min, bounds.Max);
        // Taken from the farther side and doubled: from -0.2 to 0.3 the width is 0.6, not 0.5.
        float width = 2f * MathF.Max(MathF.Abs(min.x), MathF.Abs(max.x)), depth = 2f * MathF.Max(MathF.Abs(min.y), MathF.Abs(max.y)), height = max.z;
        int across = Count(width), deep = Count(depth), high = Count(height);
        Log.Info($"Size: {new Vector3(width, depth, height)}", this);
        Log.Info($"Target Scale: {TargetScale}", this);
        surfacePoints.Clear();
        var surfaces = new List<MeshCollider>();
        foreach (var renderer in model.MeshFilters)
        {
            if (renderer is not { Mesh: { } mesh, SceneObject.ActiveInHierarchy: true }) continue;

            var surface = renderer.Add<MeshCollider>();
            surface.Mesh = mesh;
            surfaces.Add(surface);
        }
        foreach (var side in (Side[])
        [
            new(Vector3.Up, Vector3.Right, Vector3.Forward, deep, across, new(depth, width, height)),
            new(Vector3.Forward, Vector3.Right, Vector3.Up, high, across, new(height, width, depth)),
            new(Vector3.Forward, Vector3.Up, Vector3.Right, high, deep, new(height, depth, width)),
        ])
        {
            // With one row the division by Rows - 1 would be 0 / 0 and give no valid point.
            if (side.Rows > 1 && side.Columns > 1) Cast(side); // a single row has no place in a grid
        }
        foreach (var surface in surfaces) DestroyNow(surface);

        // Rounds down: a length of 0.55 at scale 1 with 0.1 for each flower gives 5.
        int Count(float length) => (int)(length * TargetScale / spacePerFlower);

        void Cast(Side side)
        {
            for (int row = 0; row < side.Rows; row++)
                for (int column = 0; column < side.Columns; column++)
                    for (int end = 1; end >= -1; end -= 2)
                    {
                        // Runs from one edge to the other: 5 rows over 0.4 lie at -0.2, -0.1, 0,
                        // 0.1 and 0.2. The sign of end picks one of two opposite faces.
                        var point = (side.RowAxis * (((row / (side.Rows - 1f)) - 0.5f) * side.Lengths.x))
                            + (side.ColumnAxis * (((column / (side.Columns - 1f)) - 0.5f) * side.Lengths.y)) + (side.RayAxis * (end * 0.5f * side.Lengths.z));
                        TryPut(kind, surfaces, bounds, middle, point, height);
                    }
        }
    }

    private void TryPut(PhysicsItem kind, List<MeshCollider> surfaces, Bounds bounds, Vector3 middle, Vector3 point, float height)
    {
        var frame = itemAttach.Transform;
        var place = frame.ToWorldPoint(point) + frame.ToWorldVector(bounds.center);
        // Faces share their edges, so a place that comes out equal gets no second try.
        if (!surfacePoints.Add(place)) return;

        // Turned the more the higher it is, so that no rows are seen.
        float share = ((height / 2f) + point.z) / height;
        var start = frame.ToLocalPoint(place + ((place - middle).Normalized * OutOfGrid) + (SharedRandom.InsideSphere * RandomOffset));
        // The turn is about the height axis through the centre: none at the bottom, 180 degrees at
        // half height, a full circle at the top.
        start = frame.ToWorldPoint(bounds.center + (Quaternion.AngleAxis(share * 360f, Vector3.Forward) * (start - bounds.center)));
        if (SharedRandom.Value > spawnChance || !Hit(surfaces, start, middle, out var hit)) return;

        var spot = hit.Point + (hit.Normal * normalOffset);
        // Lumps skip the spacing test, but they join Blooms, so later flowers keep their distance
        // from them.
        if (SharedRandom.Value <= lumpWeight)
        {
            Put(lumpPrefab, spot, Quaternion.Identity, lumpScale);
            return;
        }
        foreach (var other in blooming.Blooms)
            if (Vector3.Distance(other.Transform.Position, spot) < 2f * spacePerFlower) return;

        // Weight 0 lets flowers stand upright, weight 1 straight off the surface.
        var way = Vector3.Lerp(frame.Forward, hit.Normal, meshNormalWeight);
        float lean = SharedRandom.Range(-1f, 1f) * angleOffset, turn = SharedRandom.Value * 360f, tilt = SharedRandom.Range(-1f, 1f) * angleOffset;
        // LookRotation points the z axis along way, and the quarter turn brings the template's y
        // axis there, so that turn spins the flower about itself. The scale nears the range's
        // start with height.
        Put(kind, spot, Quaternion.LookRotation(way, frame.Up) * Quaternion.Euler(90f, 0f, 0f) * Quaternion.Euler(lean, turn, tilt), flowerScaleRange.Lerp(1f - share));
    }

    private static bool Hit(List<MeshCollider> surfaces, Vector3 from, Vector3 to, out RayHit nearest)
    {
        nearest = new RayHit { Distance = FarthestSurface };
        // Each hit shortens the reach of the next ray, so a later surface replaces it only if it
        // is nearer. Only the listed colliders are tested, so blossoms do not block the way.
        foreach (var surface in surfaces)
            if (surface.Raycast(from, (to - from).Normalized, out var hit, nearest.Distance)) nearest = hit;
        return nearest.Collider is not null;
    }

    private void Put(PhysicsItem template, Vector3 place, Quaternion rotation, float scale)
    {
        var made = SpawnUtils.SpawnFromTemplate(template, place, rotation);
        // Scaled before Grow makes it a child of the item.
        made.Transform.LocalScale = Vector3.One * scale;
        blooming.Grow(made);
    }
}
