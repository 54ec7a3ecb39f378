namespace Tidewick.Engine;

/// <summary>Shows a mesh where its object stands.</summary>
public class MeshRenderer : Renderer
{
    // Set in the template.
    [Authored] private Mesh? mesh;
    [Authored] private Color tint = Color.White;

    public Mesh? Mesh
    {
        get => mesh;
        set
        {
            mesh = value;
            if (IsRunning) ReadSoon();
        }
    }

    /// <summary>Multiplies the colours, so that copies of a thing differ.</summary>
    public Color Tint
    {
        get => tint;
        set => tint = value;
    }

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        ReadSoon();
    }

    /// <summary>Somebody will look at it, and need not wait for its corners then.</summary>
    private void ReadSoon()
    {
        if (mesh != null && WorldDrawing.Current is not null) mesh!.ReadSoon();
    }

    protected internal override Bounds LocalBounds => mesh == null ? default : mesh!.Bounds;

    protected internal override void Emit(DrawList list, Material? replacement = null, int subMesh = -1)
    {
        if (mesh == null) return;

        for (int part = 0; part < mesh!.SubMeshCount; part++)
            if (subMesh < 0 || part == subMesh) list.Add(mesh, part, replacement ?? MaterialOf(part), Transform.ToWorld, Values, SortingOrder, tint);
    }
}
