namespace Corvane.Paths;

/// <summary>Which layer new objects go on.</summary>
public class SingleLayer
{
    [Authored] public int layer;
}

/// <summary>Makes a path solid: with a chain of capsules, of which a part can be switched off, or with the mesh that was built along it.</summary>
public class PathCollision : Component
{
    private const string RootName = "CapsuleRoot";

    [Authored] private PathBase path;
    [Authored] private bool useCapsules = true;
    [Authored] private SingleLayer colliderLayer = new();
    [Authored] private float capsulesPerUnit = 0.8f;
    [Authored] private float fillAmount = 1f;

    /// <summary>A factor for the path's radius, from its start to its end.</summary>
    [Authored] private Curve thicknessCurve = Curve.Line(0f, 1f, 1f, 1f);

    private readonly List<CapsuleCollider> colliders = [];
    private SceneObject root;

    public event Action<PathCollision> OnCollisionChanged = delegate { };
    public event Action<PathCollision, float> OnFillAmountChanged = delegate { };

    public PathBase Path => path;
    public float FillAmount => fillAmount;

    /// <summary>The capsules from the start of the path to its end.</summary>
    public IReadOnlyList<CapsuleCollider> Colliders => colliders;
    public float GetThickness(float alpha) => path.Radius * thicknessCurve.Evaluate(alpha);

    protected override void OnCreated()
    {
        if (!path) path = PathBase.Beside(this);
    }

    protected override void OnStarted() => BuildCollision();

    public void SetFillAmount(float inFillAmount)
    {
        if (inFillAmount == fillAmount) return;

        fillAmount = inFillAmount;
        RefreshActiveColliders();
        OnFillAmountChanged(this, fillAmount);
    }

    public void BuildCollision()
    {
        if (!path) return;

        Destroy(root);
        colliders.Clear();
        if (useCapsules) LayCapsules();
        else if ((Get<MeshRenderer>() ?? path.Get<MeshRenderer>()) is { } shown) (shown.Get<MeshCollider>() ?? shown.Add<MeshCollider>()).Mesh = shown.Mesh;
        OnCollisionChanged(this);
    }

    private void LayCapsules()
    {
        Destroy(Get<MeshCollider>());
        root = new SceneObject(RootName, Transform);
        int count = (int)MathF.Ceiling(path.GetLength() * capsulesPerUnit);
        for (int i = 0; i < count; i++)
        {
            float start = (float)i / count, end = (i + 1f) / count;
            Vector3 from = path.GetPoint(start), way = path.GetPoint(end) - from;
            var link = new SceneObject("CapsuleCollider", root.Transform) { Layer = colliderLayer.layer };
            link.Transform.SetPose(from + (way * 0.5f), way == Vector3.Zero ? Quaternion.Identity : Quaternion.LookRotation(way));

            float radius = (GetThickness(start) + GetThickness(end)) * 0.5f;
            var capsule = link.Add<CapsuleCollider>();
            (capsule.Axis, capsule.Radius, capsule.Height) = (2, radius, way.Length + radius);
            colliders.Add(capsule);
        }
        RefreshActiveColliders();
    }

    /// <summary>The first capsule is always there; of the others, those that end before the filled part does.</summary>
    public void RefreshActiveColliders()
    {
        for (int i = 1; i < colliders.Count; i++) colliders[i].SceneObject.SetActive((i + 1f) / colliders.Count < fillAmount);
    }
}
