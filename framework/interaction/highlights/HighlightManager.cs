using System.Collections;

namespace QuillfenVR;

/// <summary>Shows and hides highlights. Their renderers come from pools, since a hand's choice changes all the time.</summary>
public class HighlightManager : SingletonBehaviour<HighlightManager>
{
    private const int PooledLayer = 19;

    [Authored] private int blankTransformPoolSize = 5;
    [Authored] private int unskinnedRendererPoolSize = 25;

    private readonly List<HighlightController> visibleHighlights = [];
    private readonly Queue<Transform> blankTransformPool = [];
    private readonly Queue<MeshRenderer> meshRendererPool = [];
    private Transform blankTransformPoolRoot, unskinnedRendererPoolRoot;

    protected override void OnCreated()
    {
        base.OnCreated();
        blankTransformPoolRoot = MakeRoot("BlankTransformPool");
        unskinnedRendererPoolRoot = MakeRoot("UnskinnedRendererPool");
        for (int i = 0; i < blankTransformPoolSize; i++) Store(MakeBlank());
        for (int i = 0; i < unskinnedRendererPoolSize; i++) Return(MakeRenderer());
    }

    private Transform MakeRoot(string name)
    {
        var root = new SceneObject(name, Transform);
        root.SetActive(false);
        return root.Transform;
    }

    public HighlightController ShowBoundHighlight(HighlightModel model, Material material) => ShowHighlight(model, true, material, null);
    public HighlightController ShowUnboundHighlight(HighlightModel model, Material material, Transform unboundParent) => ShowHighlight(model, false, material, unboundParent);

    public HighlightController ShowHighlight(HighlightModel model, bool bound, Material material, Transform unboundParent)
    {
        if (model == null)
        {
            Log.Error("Attempting to show highlight for a null model.");
            return null;
        }
        var highlight = new HighlightController();
        visibleHighlights.Add(highlight);
        highlight.Show(model, bound);
        if (!bound)
        {
            highlight.SetUnboundParent(unboundParent, keepWorldPose: false);
            highlight.SetUnboundLocalPosition(Vector3.Zero);
            highlight.SetUnboundLocalRotation(Quaternion.Identity);
            highlight.SetUnboundLocalScale(Vector3.One);
        }
        highlight.SetMaterial(material);
        return highlight;
    }

    public void HideHighlight(HighlightController highlight)
    {
        if (visibleHighlights.Remove(highlight)) highlight.Hide();
    }

    // ---- pools ----
    private static MeshRenderer MakeRenderer()
    {
        var renderer = new SceneObject("Highlight").Add<MeshRenderer>();
        renderer.Shadows = ShadowMode.Off;
        return renderer;
    }

    private static Transform MakeBlank() => new SceneObject("Highlight").Transform;

    internal MeshRenderer TakeRenderer()
    {
        if (meshRendererPool.TryDequeue(out var renderer)) return renderer;

        Log.Warning("HighlightManager: Unskinned renderer pool was empty on request. Adding new element.");
        return MakeRenderer();
    }

    internal Transform TakeBlankTransform()
    {
        if (blankTransformPool.TryDequeue(out var blank)) return blank;

        Log.Warning("HighlightManager: Blank transform pool was empty on request. Adding new element.");
        return MakeBlank();
    }

    internal void Return(MeshRenderer renderer)
    {
        if (renderer == null)
        {
            Log.Warning("HighlightManager: Attempting to return null unskinned renderer to pool. Highlight object was likely destroyed.");
            return;
        }
        renderer.SceneObject.SetActive(true);
        renderer.SceneObject.Layer = PooledLayer;
        renderer.Enabled = true;
        renderer.Transform.SetParent(unskinnedRendererPoolRoot, keepWorldPose: false);
        meshRendererPool.Enqueue(renderer);
    }

    internal void Return(Transform blank)
    {
        if (blank == null) Log.Warning("HighlightManager: Attempting to return null blank transform to pool. Highlight object was likely destroyed.");
        else Start(StoreAtEndOfFrame(blank));
    }

    /// <summary>What still hangs on it goes its own way until then.</summary>
    private IEnumerator StoreAtEndOfFrame(Transform blank)
    {
        yield return Wait.EndOfFrame;

        if (blank != null) Store(blank);
    }

    private void Store(Transform blank)
    {
        blank.SetParent(blankTransformPoolRoot, keepWorldPose: false);
        blankTransformPool.Enqueue(blank);
    }
}
