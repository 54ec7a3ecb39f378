/*
 * Moves the renderers of the item on an AttachPoint from layer 0 to a configured layer, and back
 * when it leaves. While enabled it follows the point's attach and detach events. The model changed
 * last is kept in currentHighlightModel, so that Revert knows what to restore.
 */
using QuillfenVR;

/// <summary>Draws what hangs on a point on another layer, as for a camera that sees only that one.</summary>
public class ChangeRendererLayerOnAttach : Component
{
    [Authored] private AttachPoint attachPointToMonitor;
    [Authored] private int changeDefaultLayerTo;

    private HighlightModel currentHighlightModel;

    protected override void OnEnabled()
    {
        attachPointToMonitor.OnChildAttached += ChildAttached;
        attachPointToMonitor.OnChildDetached += ChildDetached;
        // An item that hung there before the subscription raises no event for it, so it is handled
        // here.
        if (attachPointToMonitor.FirstAttachedItem is { } there) Change(there);
    }

    protected override void OnDisabled()
    {
        attachPointToMonitor.OnChildAttached -= ChildAttached;
        attachPointToMonitor.OnChildDetached -= ChildDetached;
    }

    public static void SetLayerOfRenderers(HighlightModel model, int layerFind, int layerReplace)
    {
        // Moves only what is on layerFind: from 0 to 9, a renderer on layer 5 stays on 5.
        foreach (Renderer renderer in (Renderer[])[.. model.MeshFilters, .. model.SkinnedMeshRenderers])
            if (renderer != null && renderer.SceneObject.Layer == layerFind) renderer.SceneObject.Layer = layerReplace;
    }

    private void ChildAttached(AttachPoint point, Attachment attachment) => Change(attachment.ChildItem);
    private void ChildDetached(AttachPoint point, Attachment attachment) => Revert();

    private void Change(AttachItem item)
    {
        // Puts an earlier item back first, since only one model is remembered.
        Revert();
        if (item.TryGet(out currentHighlightModel)) SetLayerOfRenderers(currentHighlightModel, 0, changeDefaultLayerTo);
    }

    private void Revert()
    {
        if (currentHighlightModel != null) SetLayerOfRenderers(currentHighlightModel, changeDefaultLayerTo, 0);
        currentHighlightModel = null;
    }
}
