namespace QuillfenVR.Environment;

/// <summary>One patch of fields, as the sea is made of, for a material that moves its corners: a metre wide at scale 1, from its object's place on.</summary>
public class PatchRenderer : Renderer
{
    private static readonly PropertyName SubdivisionsName = "_Subdivisions";

    /// <summary>Fields along each side, 2 to 254.</summary>
    [Authored] private int subdivisions = 10;
    private Mesh patch;

    public int Subdivisions
    {
        get => subdivisions;
        set
        {
            if (subdivisions == value) return;

            subdivisions = value;
            BuildPatch();
        }
    }

    // Its corners may be sunk as far as a sea is deep.
    protected override Bounds LocalBounds => new(new Vector3(0.5f, -210f, 0.5f), new Vector3(0.5f, 270f, 0.5f));

    protected override void OnCreated()
    {
        Shadows = ShadowMode.Off;
        BuildPatch();
    }

    protected override void OnDestroyed() => Destroy(patch);
    protected override void Emit(DrawList list, Material replacement = null, int subMesh = -1)
    {
        if (SharedMaterial != null) list.Add(patch, 0, replacement != null ? replacement : SharedMaterial, Transform.ToWorld);
    }

    private void BuildPatch()
    {
        Destroy(patch);
        subdivisions = Math.Clamp(subdivisions, 2, 254);
        patch = Mesh.Grid("Patch", subdivisions + 1, static t => (t + 1f) / 2f);
        if (SharedMaterial != null) Material.SetFloat(SubdivisionsName, subdivisions);
    }
}
