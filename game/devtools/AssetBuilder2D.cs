/*
 * Lets one child of objContainer be active at a time. Each frame it looks for an active child
 * other than the current one; the first it finds takes over and the others are switched off.
 */
namespace QuillfenVR;

/// <summary>Shows one of many things at a time: switch another one on, and it takes over. They float.</summary>
public class AssetBuilder2D : Component
{
    [Authored] private SceneObject objContainer, notForUseObjContainer;

    private SceneObject currentlyActiveObject;
    private Vector3 usualGravity;

    /// <summary>
    /// Gravity is global, so the value found here is kept for OnDisabled to put back.
    /// </summary>
    protected override void OnEnabled() => (usualGravity, Physics.Gravity) = (Physics.Gravity, Vector3.Zero);
    protected override void OnDisabled() => Physics.Gravity = usualGravity;

    protected override void OnFrame()
    {
        if (objContainer == null || notForUseObjContainer == null || objContainer.Transform.ChildCount == 0) return;

        var previous = currentlyActiveObject;
        SceneObject next = null;
        foreach (var child in objContainer.Transform.Children)
            if (child.SceneObject.ActiveSelf && child.SceneObject != previous) next ??= child.SceneObject;
        // Without a newcomer the current child stays; if there is none yet, or it is gone, the
        // first child steps in.
        currentlyActiveObject = next ?? (previous != null ? previous : objContainer.Transform.Children[0].SceneObject);
        if (next == null && previous != null) return;

        foreach (var child in objContainer.Transform.Children) child.SceneObject.SetActive(child.SceneObject == currentlyActiveObject);
    }
}
