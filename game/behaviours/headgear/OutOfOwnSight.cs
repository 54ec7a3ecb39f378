/*
 * Switches the renderers of a worn item to shadows only just before the headset camera culls, and
 * puts their recorded modes back once that camera has drawn, so the change is in force for that
 * camera's pass alone. Hide fills the list that both camera callbacks walk, and a child attached
 * or detached fills it anew.
 */
using QuillfenVR;

/// <summary>Keeps a worn thing out of the sight of who wears it. Everyone else sees it, and so does the sun.</summary>
public class OutOfOwnSight : Component
{
    private readonly List<(Renderer Renderer, ShadowMode Shadows)> hidden = [];
    private AttachItem item;

    public bool IsHidden(SceneObject thing) => hidden.Exists(h => h.Renderer.SceneObject == thing);

    public void Hide(AttachItem worn)
    {
        Clear();
        item = worn;
        item.OnChildAttached += Item_OnChildrenChanged;
        item.OnChildDetached += Item_OnChildrenChanged;
        Collect();
    }

    public void Clear()
    {
        hidden.Clear();
        // There is no item before the first Hide or after a Clear, so Clear can be called at any
        // time, even twice.
        if (item is null) return;

        item.OnChildAttached -= Item_OnChildrenChanged;
        item.OnChildDetached -= Item_OnChildrenChanged;
        item = null;
    }

    /// <summary>A feather in the hat goes with the hat.</summary>
    private void Item_OnChildrenChanged(AttachItem thisItem, Attachment attachment) => Collect();

    private void Collect()
    {
        hidden.Clear();
        foreach (var renderer in item.AllBelow<Renderer>()) hidden.Add((renderer, renderer.Shadows));
    }

    protected override void OnBeforeCull(Camera camera)
    {
        if (!IsOwn(camera)) return;

        foreach (var (renderer, _) in hidden)
            if (renderer != null) renderer.Shadows = ShadowMode.ShadowsOnly;
    }

    protected override void OnAfterDraw(Camera camera)
    {
        if (!IsOwn(camera)) return;

        foreach (var (renderer, shadows) in hidden)
            if (renderer != null) renderer.Shadows = shadows;
    }

    /// <summary>
    /// The count is tested first, so the rig isn't looked up while nothing is hidden.
    /// </summary>
    private bool IsOwn(Camera camera) => hidden.Count > 0 && camera == QuillfenVRStorage.Instance.MasterHMDAndInputController.HMDCamera;
}
