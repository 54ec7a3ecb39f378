using QuillfenVR;

/// <summary>Gives an item another look while it hangs on something, as a lamp in its socket.</summary>
[Needs(typeof(AttachItem))]
public class OverrideMaterialOnAttach : Component
{
    /// <summary>None means any.</summary>
    [Authored] private AttachRelationData _attachRelation;
    [Authored] private Renderer targetRenderer;
    [Authored] private Material attachMaterial;

    // Another shape as well, if given.
    [Authored] private MeshRenderer targetMeshFilter;
    [Authored] private Mesh attachMesh;
    [Authored] private bool revertToOriginalMaterialOnDetach = true;

    private AttachItem _attachItem;
    private Material originalMaterial;
    private Mesh originalMesh;

    protected override void OnCreated()
    {
        _attachItem = Get<AttachItem>();
        if (targetRenderer != null) originalMaterial = targetRenderer.SharedMaterial;
        if (targetMeshFilter != null) originalMesh = targetMeshFilter.Mesh;
    }

    protected override void OnEnabled()
    {
        if (targetRenderer == null)
        {
            Enabled = false;
            return;
        }
        _attachItem.OnAttachedToParent += AttachItem_OnAttachedToParent;
        _attachItem.OnDetachedFromParent += AttachItem_OnDetachedFromParent;
        if (_attachItem.HasParent) AttachItem_OnAttachedToParent(_attachItem, _attachItem.ParentAttachment);
    }

    protected override void OnDisabled()
    {
        _attachItem.OnAttachedToParent -= AttachItem_OnAttachedToParent;
        _attachItem.OnDetachedFromParent -= AttachItem_OnDetachedFromParent;
    }

    private void AttachItem_OnAttachedToParent(AttachItem item, Attachment attachment)
    {
        if (IsMeant(attachment)) Wear(attachMaterial, attachMesh);
    }

    private void AttachItem_OnDetachedFromParent(AttachItem item, Attachment attachment)
    {
        if (revertToOriginalMaterialOnDetach && IsMeant(attachment)) Wear(originalMaterial, originalMesh);
    }

    private bool IsMeant(Attachment attachment) => _attachRelation == null || attachment.RelationData == _attachRelation;

    private void Wear(Material material, Mesh mesh)
    {
        targetRenderer.SharedMaterial = material;
        if (targetMeshFilter != null && attachMesh != null) targetMeshFilter.Mesh = mesh;
    }
}
