/// <summary>Gives an item another look while it hangs on something, as a lamp in its socket.</summary>
public class OverrideMaterialOnAttach : OverrideOnAttach
{
    /// <summary>
    /// Must be set for this component to work at all, since the material goes on here.
    /// </summary>
    [Authored] private Renderer targetRenderer;
    [Authored] private Material attachMaterial;

    // Another shape as well, if given.
    [Authored] private MeshRenderer targetMeshFilter;
    /// <summary>
    /// A shape is swapped only if both this and targetMeshFilter are given; with one missing, just
    /// the material changes.
    /// </summary>
    [Authored] private Mesh attachMesh;
    [Authored] private bool revertToOriginalMaterialOnDetach = true;

    private Material originalMaterial;
    private Mesh originalMesh;

    protected override void OnCreated()
    {
        base.OnCreated();
        // Look and shape are read once, at creation, so a revert brings back these and not what
        // was worn just before attaching.
        if (targetRenderer != null) originalMaterial = targetRenderer.SharedMaterial;
        if (targetMeshFilter != null) originalMesh = targetMeshFilter.Mesh;
    }

    protected override void OnEnabled()
    {
        // The base subscribes and may call Override at once, which writes to the renderer, so
        // without one it is never reached.
        if (targetRenderer != null) base.OnEnabled();
        else Enabled = false;
    }

    protected override void Override() => Wear(attachMaterial, attachMesh);

    protected override void Revert()
    {
        if (revertToOriginalMaterialOnDetach) Wear(originalMaterial, originalMesh);
    }

    private void Wear(Material material, Mesh mesh)
    {
        targetRenderer.SharedMaterial = material;
        if (targetMeshFilter != null && attachMesh != null) targetMeshFilter.Mesh = mesh;
    }
}
