namespace Tidewick.Engine;

/// <summary>Shows a mesh that its bones bend and its blend shapes change.</summary>
/// <remarks>
/// Bones are objects below this one, with the names and places that the model gives them. Missing ones are made when it wakes,
/// so a template lists only those that carry something: <c>inside: { body: { inside: { head: { inside: { Hat: ... } } } } }</c>.
/// </remarks>
[Order(Wake = OrderAttribute.Spawners)]
public sealed class SkinnedMeshRenderer : Renderer
{
    // Set in the template.
    [Authored] private Mesh? mesh;
    [Authored] private Color tint = Color.White;

    private Transform?[]? bones;
    private float[] shapeWeights = [];
    private SkinnedPose? pose;

    public Mesh? Mesh
    {
        get => mesh;
        set
        {
            if (mesh == value) return;

            mesh = value;
            pose = null;
            bones = null;
            if (shapeWeights.Length > BlendShapeCount) Array.Resize(ref shapeWeights, BlendShapeCount);
        }
    }

    /// <summary>Multiplies the colours, so that copies of a thing differ.</summary>
    public Color Tint
    {
        get => tint;
        set => tint = value;
    }

    /// <summary>What moves the mesh, in the order of its skeleton. Another renderer's bones make it follow that one.</summary>
    /// <remarks>A mesh that comes after the renderer has woken gets its bones at the first reading, or when it is drawn.</remarks>
    public Transform?[] Bones
    {
        get => bones ?? FindBones();
        set => bones = value;
    }

    public int BlendShapeCount => mesh == null ? 0 : mesh!.BlendShapes.Count;

    protected internal override Bounds LocalBounds => mesh == null ? default : Pose.Bounds(Transform, Bones);

    private SkinnedPose Pose => pose ??= new SkinnedPose(mesh!);

    /// <summary>-1 when there is no such shape.</summary>
    public int BlendShapeIndex(string name) => mesh == null ? -1 : mesh!.BlendShapes.FindIndex(s => s.Name == name);

    /// <summary>How far the mesh has turned into a shape: 0 to 100.</summary>
    public float BlendShapeWeight(int shape) => shape >= 0 && shape < shapeWeights.Length ? shapeWeights[shape] : 0;

    public void SetBlendShapeWeight(int shape, float weight)
    {
        if (shape < 0 || shape >= BlendShapeCount) return;

        if (shapeWeights.Length < BlendShapeCount) Array.Resize(ref shapeWeights, BlendShapeCount);
        shapeWeights[shape] = weight;
    }

    public void SetBlendShapeWeight(string shape, float weight) => SetBlendShapeWeight(BlendShapeIndex(shape), weight);

    /// <summary>Copies the mesh as it looks now, in this object's space.</summary>
    public void Bake(Mesh into)
    {
        into.Clear();
        if (mesh == null) return;

        into.Append(UpdatePose(), Matrix4x4.Identity, keepParts: true);
    }

    /// <summary>The mesh as its bones and shapes stand now. Shared: read it, or copy it.</summary>
    internal Mesh UpdatePose() => Pose.Update(Transform, Bones, shapeWeights);

    protected internal override void OnCreated() => FindBones();

    protected internal override void Emit(DrawList list, Material? replacement = null, int subMesh = -1)
    {
        if (mesh == null) return;

        var posed = UpdatePose();
        for (int part = 0; part < posed.SubMeshCount; part++)
            if (subMesh < 0 || part == subMesh) list.Add(posed, part, replacement ?? MaterialOf(part), Transform.ToWorld, Values, SortingOrder, tint);
    }

    private Transform?[] FindBones()
    {
        if (mesh == null) return [];

        var rest = mesh!.Bones;
        var found = new Transform?[rest.Length];
        for (int i = 0; i < rest.Length; i++)
        {
            // The first bone is this object itself.
            if (rest[i].Parent < 0)
            {
                found[i] = Transform;
                continue;
            }
            var (bone, above, parent) = (rest[i], rest[rest[i].Parent], found[rest[i].Parent]!);
            found[i] = parent.Find(bone.Name) ?? new SceneObject(bone.Name, parent).Transform;
            found[i]!.SetLocalPose(above.Rotation.Inverse * (bone.Position - above.Position), above.Rotation.Inverse * bone.Rotation);
        }
        return bones = found;
    }
}
