/*
 * Makes a controller for each highlight, keeps the list of those on show and lends them renderers
 * and root transforms. ShowHighlight registers a controller, lets it build its copies, then places
 * and paints it; the controller calls back here for child models, so these are in the list as
 * well. HideHighlight takes a controller off the list and has it return its loans. The pools are
 * filled in OnCreated and grow when they run empty.
 */
using System.Collections;
using QuillfenVR.SceneManagement;

namespace QuillfenVR;

/// <summary>Shows and hides highlights. Their renderers come from pools, since a hand's choice changes all the time.</summary>
public class HighlightManager : SingletonBehaviour<HighlightManager>
{
    /// <summary>
    /// Given to a renderer as it enters the pool; SetLayer on a highlight may change it while it is
    /// out.
    /// </summary>
    private const int PooledLayer = 19;

    [Authored] private int blankTransformPoolSize = 5;
    [Authored] private int unskinnedRendererPoolSize = 25;
    [Authored] private int skinnedRendererPoolSize = 10;

    private readonly List<HighlightController> visibleHighlights = [];
    private readonly Queue<Transform> blankTransformPool = [];
    private Transform blankTransformPoolRoot;

    protected override void OnCreated()
    {
        base.OnCreated();
        // The roots come first, since filling the pools hangs things on them.
        blankTransformPoolRoot = MakeRoot("BlankTransformPool");
        UnskinnedRenderers = new("Unskinned", MakeRoot("UnskinnedRendererPool"), unskinnedRendererPoolSize);
        SkinnedRenderers = new("Skinned", MakeRoot("SkinnedRendererPool"), skinnedRendererPoolSize);
        for (int i = 0; i < blankTransformPoolSize; i++) Store(MakeBlank());
    }

    private Transform MakeRoot(string name)
    {
        var root = new SceneObject(name, Transform);
        // What hangs on an inactive root is not drawn, so moving a renderer in or out hides or
        // shows it while its own active flag stays on.
        root.SetActive(false);
        return root.Transform;
    }

    public HighlightController ShowBoundHighlight(HighlightModel model, Material material) => ShowHighlight(model, true, material, null);
    public HighlightController ShowUnboundHighlight(HighlightModel model, Material material, Transform unboundParent) =>
        ShowHighlight(model, false, material, unboundParent);

    public HighlightController ShowHighlight(HighlightModel model, bool bound, Material material, Transform unboundParent)
    {
        if (model == null)
        {
            Log.Error("Attempting to show highlight for a null model.");
            return null;
        }
        var highlight = new HighlightController();
        visibleHighlights.Add(highlight);
        // Takes the root and the copies, so the placing and painting below have to wait for it.
        highlight.Show(model, bound);
        if (!bound)
        {
            // A blank from the pool may still carry the local pose of its last use, so all of it
            // is set afresh. Without a given parent, the model's transient scene root is used.
            highlight.SetUnboundParent(unboundParent ?? model.GetTransientSceneRoot(), keepWorldPose: false);
            highlight.SetUnboundLocalPosition(Vector3.Zero);
            highlight.SetUnboundLocalRotation(Quaternion.Identity);
            highlight.SetUnboundLocalScale(Vector3.One);
        }
        highlight.SetMaterial(material);
        return highlight;
    }

    public void HideHighlight(HighlightController highlight)
    {
        // Remove returns false for null or for one already hidden, so a second call does nothing
        // and no renderer enters a pool twice.
        if (visibleHighlights.Remove(highlight)) highlight.Hide();
    }

    protected override void OnLateFrame()
    {
        // Children are in this list themselves, so CopyBlendShapes needs no recursion.
        foreach (var highlight in visibleHighlights) highlight.CopyBlendShapes();
    }

    // ---- pools ----
    internal RendererPool<MeshRenderer> UnskinnedRenderers { get; private set; }
    internal RendererPool<SkinnedMeshRenderer> SkinnedRenderers { get; private set; }

    private static Transform MakeBlank() => new SceneObject("Highlight").Transform;

    internal Transform TakeBlankTransform()
    {
        if (blankTransformPool.TryDequeue(out var blank)) return blank;

        // The pool size is just where it starts: the extra one joins the pool when it is returned.
        Log.Warning("HighlightManager: Blank transform pool was empty on request. Adding new element.");
        return MakeBlank();
    }

    internal void Return(Transform blank)
    {
        // Hide has already ruled out a missing reference, so this catches a root that was
        // destroyed, for instance along with its parent.
        if (blank == null) Log.Warning("HighlightManager: Attempting to return null blank transform to pool. Highlight object was likely destroyed.");
        else Start(StoreAtEndOfFrame(blank));
    }

    /// <summary>What still hangs on it goes its own way until then.</summary>
    private IEnumerator StoreAtEndOfFrame(Transform blank)
    {
        yield return Wait.EndOfFrame;

        // It may have been destroyed during the wait.
        if (blank != null) Store(blank);
    }

    private void Store(Transform blank)
    {
        blank.SetParent(blankTransformPoolRoot, keepWorldPose: false);
        blankTransformPool.Enqueue(blank);
    }

    internal sealed class RendererPool<T> where T : Renderer, new()
    {
        private readonly string kind;
        private readonly Transform root;
        private readonly Queue<T> free = [];

        public RendererPool(string kind, Transform root, int size)
        {
            (this.kind, this.root) = (kind, root);
            for (int i = 0; i < size; i++) Return(Make());
        }

        private static T Make()
        {
            var renderer = new SceneObject("Highlight").Add<T>();
            renderer.Shadows = ShadowMode.Off;
            return renderer;
        }

        public T Take()
        {
            if (free.TryDequeue(out var renderer)) return renderer;

            Log.Warning($"HighlightManager: {kind} renderer pool was empty on request. Adding new element.");
            return Make();
        }

        public void Return(T renderer)
        {
            // A bound copy hangs on its source object and is destroyed with it. Such a copy is
            // dropped, and Take makes another once the queue is empty.
            if (renderer == null)
            {
                Log.Warning($"HighlightManager: Attempting to return null {kind.ToLowerInvariant()} renderer to pool. Highlight object was likely destroyed.");
                return;
            }
            // Undoes what a highlight may have changed, the active flag and the layer. Mesh and
            // bones stay until the next user sets its own.
            renderer.SceneObject.SetActive(true);
            renderer.SceneObject.Layer = PooledLayer;
            renderer.Enabled = true;
            renderer.Transform.SetParent(root, keepWorldPose: false);
            free.Enqueue(renderer);
        }
    }
}
