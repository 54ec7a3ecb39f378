namespace QuillfenVR;

/// <summary>A chain of colliders along a line of points: for rails, rims and other long thin shapes.</summary>
public class ChainCollider : Component
{
    // Set in the template. Points are in this object's own space.
    [Authored] private Vector3[] points = [-Vector3.One, Vector3.One];

    /// <summary>Width and height of a box; the width is also the diameter of a capsule.</summary>
    [Authored] private Vector2 squareSize = Vector2.One;

    /// <summary>Added to the length of each link.</summary>
    [Authored] private float overshoot;
    [Authored] private bool isClosed;
    [Authored] private bool useCapsules;
    [Authored] private bool isTrigger;
    [Authored] private SurfaceMaterial material;

    // Kept with the object, so that a copy of a live chain knows its links.
    [Authored] private Collider[] colliders = [];

    public Vector3[] Points => points;

    /// <summary>Adds a point halfway between its neighbours.</summary>
    public void InsertPoint(int index)
    {
        index = Math.Clamp(index, 0, points.Length);
        var before = points[Math.Max(index - 1, 0)];
        var after = points[Math.Min(index, points.Length - 1)];
        points = [.. points[..index], (before + after) / 2f, .. points[index..]];
        RefreshColliders();
    }

    public void DeletePoint(int index)
    {
        index = Math.Clamp(index, 0, points.Length - 1);
        points = [.. points[..index], .. points[(index + 1)..]];
        RefreshColliders();
    }

    /// <summary>Fits the colliders to the points, and makes them anew where their number or kind has changed.</summary>
    public void RefreshColliders(bool destroyImmediate = false)
    {
        if (points is not { Length: >= 2 }) points = [Vector3.Zero, Vector3.One];

        int count = isClosed ? points.Length : points.Length - 1;
        if (colliders.Length != count || !Array.TrueForAll(colliders, IsUsable))
        {
            foreach (var collider in colliders)
            {
                if (collider == null) continue;

                if (destroyImmediate) DestroyNow(collider.SceneObject);
                else Destroy(collider.SceneObject);
            }
            colliders = new Collider[count];
        }
        for (int i = 0; i < count; i++) Refresh(ref colliders[i], i);
    }

    protected override void OnCreated() => RefreshColliders();

    private bool IsUsable(Collider collider) =>
        collider != null && collider is CapsuleCollider == useCapsules && collider.Transform.Parent == Transform;

    private void Refresh(ref Collider link, int i)
    {
        if (link == null)
        {
            var thing = new SceneObject($"{(useCapsules ? "Chain_Capsule_" : "Chain_Box_")}{i}", Transform);
            link = useCapsules ? thing.Add<CapsuleCollider>() : thing.Add<BoxCollider>();
        }
        var (from, way) = (points[i], points[(i + 1) % points.Length] - points[i]);
        var rotation = way == Vector3.Zero ? Quaternion.Identity : Quaternion.LookRotation(way, Vector3.Up);
        if (link is CapsuleCollider capsule)
        {
            capsule.Radius = squareSize.x / 2f;
            capsule.Height = squareSize.x + way.Length + overshoot; // the round ends reach past the points
            rotation *= Quaternion.Euler(90f, 0f, 0f); // a capsule stands upright, a link lies along z
        }
        else if (link is BoxCollider box)
        {
            box.Size = new Vector3(squareSize.x, squareSize.y, way.Length + overshoot);
        }
        link.Transform.SetLocalPose(from + (way / 2f), rotation);
        link.SceneObject.IsStatic = SceneObject.IsStatic;
        link.IsTrigger = isTrigger;
        link.Material = material;
    }
}
