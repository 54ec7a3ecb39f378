/*
 * Names the meshes of an object that highlights copy, and links models into a tree through
 * AddChild and RemoveChild. Highlights on show listen to the three events, so a change to the tree
 * reaches them at once, while new mesh arrays need a Refresh. For unbound highlights, the poses of
 * the meshes relative to the model are worked out in OnCreated and Refresh and stay as they are in
 * between.
 */
namespace QuillfenVR;

/// <summary>What of an object is drawn again when it is highlighted: its meshes, and the models of what hangs on it.</summary>
public class HighlightModel : Component
{
    /// <summary>A mesh as it sits in the model, for highlights that stand elsewhere.</summary>
    public readonly record struct _UnboundHighlightElement(SceneObject SourceObject, Mesh Mesh, Vector3 LocalPosition, Quaternion LocalRotation, Vector3 LocalScale);

    [Authored] private MeshRenderer[] meshFilters = [];
    [Authored] private SkinnedMeshRenderer[] skinnedMeshRenderers = [];

    private readonly List<HighlightModel> children = [];

    public event Action<HighlightModel> OnRefresh;
    public event Action<HighlightModel, HighlightModel> OnChildAdded;
    public event Action<HighlightModel, HighlightModel> OnChildRemoved;

    public MeshRenderer[] MeshFilters => meshFilters;
    public SkinnedMeshRenderer[] SkinnedMeshRenderers => skinnedMeshRenderers;
    public IReadOnlyList<HighlightModel> Children => children;
    public HighlightModel Parent { get; private set; }
    public _UnboundHighlightElement[] _UnboundElements { get; private set; } = [];

    protected override void OnCreated() => ComputeUnboundElements();

    /// <summary>To be called after the meshes were changed.</summary>
    public void Refresh()
    {
        // Comes before the event, because unbound highlights rebuild themselves from these
        // elements in their handlers.
        ComputeUnboundElements();
        OnRefresh?.Invoke(this);
    }

    /// <summary>
    /// Stores the array and tells nobody, so both kinds can be set before a single Refresh.
    /// </summary>
    public void SetMeshFilters(MeshRenderer[] renderers) => meshFilters = renderers;
    public void SetSkinnedMeshRenderers(SkinnedMeshRenderer[] renderers) => skinnedMeshRenderers = renderers;

    private void ComputeUnboundElements()
    {
        // One axis stands for all three, so the model's scale is taken as uniform. With a model at
        // world scale 2, a mesh at world scale 1 gets 1 / 2 = 0.5.
        float scale = Transform.WorldScale.x;
        if (scale == 0f) scale = 1f;
        _UnboundElements =
        [
            .. meshFilters.Select(source => Element(source, source.Mesh, scale)),
            .. skinnedMeshRenderers.Select(source => Element(source, source.Mesh, scale)),
        ];
    }

    private _UnboundHighlightElement Element(Renderer source, Mesh mesh, float scale) => new(source.SceneObject, mesh,
        Transform.ToLocalPoint(source.Transform.Position), Transform.Rotation.Inverse * source.Transform.Rotation, source.Transform.WorldScale / scale);

    /// <summary>
    /// A child has one parent at a time and must leave it through RemoveChild before it can hang
    /// elsewhere. A refusal logs an error and changes nothing.
    /// </summary>
    public void AddChild(HighlightModel child)
    {
        if (child == null) Log.Error("HighlightModel: Attempting to add destroyed object as a child highlight.");
        else if (child.Parent != null) Log.Error("HighlightModel: Attempting to add child highlight which already has another parent highlight.");
        else if (IsOrHangsOn(child))
            Log.Error("HighlightModel: Attempting to add a child highlight whose hierarchy contains this highlight (cyclic hierarchy).");
        else
        {
            // List and Parent agree before the event goes out, so handlers see the finished link;
            // RemoveChild keeps the same order.
            children.Add(child);
            child.Parent = this;
            OnChildAdded?.Invoke(this, child);
        }
    }

    public void RemoveChild(HighlightModel child)
    {
        if (!ReferenceEquals(child.Parent, this))
        {
            Log.Error("HighlightModel: Attempted to remove a child highlight that was not parented to this highlight.");
            return;
        }
        children.Remove(child);
        child.Parent = null;
        OnChildRemoved?.Invoke(this, child);
    }

    /// <summary>
    /// Looks at direct children, not at what hangs on them.
    /// </summary>
    public bool HasChild(HighlightModel child) => children.Contains(child);

    /// <summary>
    /// Climbs from this model to the top. With B on A and C on B, C.AddChild(A) meets A on the way
    /// and is refused, and so is a model added to itself. Showing a highlight goes down through
    /// Children by recursion and would not end on a ring.
    /// </summary>
    private bool IsOrHangsOn(HighlightModel other)
    {
        for (var at = this; at is not null; at = at.Parent)
            if (ReferenceEquals(at, other)) return true;
        return false;
    }
}
