/*
 * Draws a highlight with renderers borrowed from the manager's pools, which get a model's meshes
 * and one material. HighlightManager calls Show first, then places an unbound root and sets the
 * material; Hide gives the loans back and clears the state. In between it listens to its model, so
 * a refresh or a child added or removed changes what is shown. Child models get controllers of
 * their own, which are kept in children and also registered with the manager; material and layer
 * are passed down to them.
 */
namespace QuillfenVR;

/// <summary>One highlight as it is shown: copies of a model's meshes in another material.</summary>
/// <remarks>A bound one rides on the object; an unbound one stands wherever it is put.</remarks>
public class HighlightController
{
    private readonly List<MeshRenderer> copies = [];
    /// <summary>
    /// Stays in the order of the model's SkinnedMeshRenderers, since CopyBlendShapes pairs the two
    /// by index.
    /// </summary>
    private readonly List<SkinnedMeshRenderer> skinnedCopies = [];
    private readonly List<HighlightController> children = [];
    /// <summary>
    /// Its absence is what makes a highlight bound, so IsBound also reads true once Hide has
    /// cleared it.
    /// </summary>
    private Transform unboundRoot;
    private int layer;
    private bool hasBlendShapes;

    public HighlightModel Model { get; private set; }
    public Material Material { get; private set; }
    public bool IsBound => unboundRoot is null;

    internal void Show(HighlightModel model, bool bound)
    {
        Model = model;
        model.OnRefresh += Refresh;
        model.OnChildAdded += ShowAddedChild;
        model.OnChildRemoved += HideRemovedChild;
        if (bound)
        {
            foreach (var source in model.MeshFilters) AddCopy(source.Mesh, source.Transform, $" using {model.Name}");
            foreach (var source in model.SkinnedMeshRenderers) AddSkinnedCopy(source);
        }
        else
        {
            unboundRoot = HighlightManager.Instance.TakeBlankTransform();
            if (model._UnboundElements.Length == 0 && model.Children.Count == 0)
                Log.Warning("HighlightController: No mesh elements provided for highlight, and no child highlights exist. Highlight will be invisible.");
            // Skinned meshes are among these elements and get plain renderers here, so bones and
            // blend shapes do not move them.
            foreach (var element in model._UnboundElements)
            {
                var copy = AddCopy(element.Mesh, unboundRoot, "");
                copy.Transform.SetLocalPose(element.LocalPosition, element.LocalRotation);
                copy.Transform.LocalScale = element.LocalScale;
                // Whether the source is active is read once, now. The pool switches the copy on
                // again when it comes back.
                copy.SceneObject.SetActive(element.SourceObject.ActiveInHierarchy);
            }
        }
        // On a new highlight Material is still null here; the children get theirs when SetMaterial
        // passes it down.
        foreach (var child in model.Children) ShowChild(child);
    }

    private MeshRenderer AddCopy(Mesh mesh, Transform parent, string where)
    {
        // A missing mesh is logged but still takes up a copy, and Paint then gives it a single
        // material slot.
        if (mesh == null) Log.Error($"HighlightController: Attempting to set a null mesh on a highlight{where}.");
        var copy = HighlightManager.Instance.UnskinnedRenderers.Take();
        copy.Mesh = mesh;
        Put(copy, parent);
        copies.Add(copy);
        return copy;
    }

    /// <summary>It shares the bones, so it moves along by itself.</summary>
    private void AddSkinnedCopy(SkinnedMeshRenderer source)
    {
        if (source.Mesh == null) Log.Error("HighlightController: Attempting to set a null mesh on a highlight.");
        var copy = HighlightManager.Instance.SkinnedRenderers.Take();
        copy.Mesh = source.Mesh;
        copy.Bones = source.Bones;
        Put(copy, source.Transform);
        skinnedCopies.Add(copy);
        hasBlendShapes |= copy.BlendShapeCount > 0;
    }

    private static void Put(Renderer copy, Transform parent)
    {
        // With the default local pose a bound copy lies right over its source. For an unbound one,
        // Show sets the element's pose afterwards.
        copy.Transform.SetParent(parent, keepWorldPose: false);
        copy.Transform.SetToDefaultPosRotScale();
    }

    internal void CopyBlendShapes()
    {
        if (!hasBlendShapes) return;

        // The pairs hold while the model's array is the one that Show went through, so Refresh has
        // to follow a change of it.
        for (int i = 0; i < skinnedCopies.Count; i++)
        {
            var (copy, source) = (skinnedCopies[i], Model.SkinnedMeshRenderers[i]);
            if (copy == null || source == null) continue;
            for (int shape = 0; shape < copy.BlendShapeCount; shape++) copy.SetBlendShapeWeight(shape, source.BlendShapeWeight(shape));
        }
    }

    internal void Hide()
    {
        // HideHighlight changes the manager's list and the child's own state but not this list, so
        // it can be looped over and cleared afterwards.
        foreach (var child in children) HighlightManager.Instance.HideHighlight(child);
        children.Clear();
        for (int i = copies.Count - 1; i >= 0; i--) HighlightManager.Instance.UnskinnedRenderers.Return(copies[i]);
        for (int i = skinnedCopies.Count - 1; i >= 0; i--) HighlightManager.Instance.SkinnedRenderers.Return(skinnedCopies[i]);
        copies.Clear();
        skinnedCopies.Clear();
        if (unboundRoot is not null) HighlightManager.Instance.Return(unboundRoot);
        // The handlers come off while Model is still known; the last line clears it.
        Model.OnRefresh -= Refresh;
        Model.OnChildAdded -= ShowAddedChild;
        Model.OnChildRemoved -= HideRemovedChild;
        (Model, unboundRoot, Material, layer, hasBlendShapes) = (null, null, null, 0, false);
    }

    /// <summary>The model's meshes have changed: the same highlight, made anew.</summary>
    private void Refresh(HighlightModel model)
    {
        if (!HighlightManager.Instance) return; // the game ends

        // Hide clears these, so they are put aside first. Hide and Show are called here directly
        // and not through the manager, so this same object stays in its list and references that
        // callers hold go on working.
        var (material, oldLayer, bound) = (Material, layer, IsBound);
        var (parent, position, rotation, scale) = (UnboundParentOrNull, default(Vector3), Quaternion.Identity, Vector3.One);
        if (!bound) (position, rotation, scale) = (unboundRoot.LocalPosition, unboundRoot.LocalRotation, unboundRoot.LocalScale);
        Hide();
        // This subscribes to OnRefresh again, but the event call now running keeps its old list of
        // handlers, so the refresh does not repeat itself.
        Show(model, bound);
        if (!bound)
        {
            unboundRoot.SetParent(parent, keepWorldPose: false);
            unboundRoot.SetLocalPose(position, rotation);
            unboundRoot.LocalScale = scale;
        }
        // Hide has set Material to null, so SetMaterial sees a difference and paints the new
        // copies.
        SetMaterial(material);
        SetLayer(oldLayer);
    }

    private void ShowAddedChild(HighlightModel parent, HighlightModel child)
    {
        if (HighlightManager.Instance) ShowChild(child);
    }

    private void HideRemovedChild(HighlightModel parent, HighlightModel child)
    {
        // The search has to come before the hiding, which clears the Model that it compares.
        int place = children.FindIndex(c => ReferenceEquals(c.Model, child));
        if (place < 0) return;

        HighlightManager.Instance?.HideHighlight(children[place]);
        children.RemoveAt(place);
    }

    private void ShowChild(HighlightModel child)
    {
        // The manager puts an unbound child at the origin of unboundRoot; the setters below then
        // move it to where it sits on the model.
        var shown = HighlightManager.Instance.ShowHighlight(child, IsBound, Material, unboundRoot);
        if (!IsBound)
        {
            // The root stands at scale 1, so the child's size is taken relative to the model:
            // world scale 1 on a model of 2 gives 0.5. A model scale of 0 counts as 1, to avoid
            // dividing by it.
            float scale = Model.Transform.WorldScale.x;
            shown.SetUnboundLocalPosition(Model.Transform.ToLocalPoint(child.Transform.Position));
            shown.SetUnboundLocalRotation(Model.Transform.Rotation.Inverse * child.Transform.Rotation);
            shown.SetUnboundLocalScale(child.Transform.WorldScale / (scale == 0f ? 1f : scale));
        }
        children.Add(shown);
    }

    public void SetMaterial(Material material)
    {
        // The same material is not painted twice, but it is still passed on, since a child may not
        // have it yet.
        if (!ReferenceEquals(material, Material))
        {
            Material = material;
            foreach (var copy in copies) Paint(copy, copy.Mesh, material);
            foreach (var copy in skinnedCopies) Paint(copy, copy.Mesh, material);
        }
        foreach (var child in children) child.SetMaterial(material);
    }

    private static void Paint(Renderer copy, Mesh mesh, Material material)
    {
        // One slot for each submesh: a mesh with 3 gets the material 3 times.
        var materials = new Material[mesh == null ? 1 : mesh.SubMeshCount];
        Array.Fill(materials, material);
        copy.SharedMaterials = materials;
    }

    public void SetLayer(int value)
    {
        if (value != layer)
        {
            layer = value;
            foreach (var copy in copies) copy.SceneObject.Layer = value;
            foreach (var copy in skinnedCopies) copy.SceneObject.Layer = value;
        }
        foreach (var child in children) child.SetLayer(value);
    }

    // ---- place of an unbound highlight ----
    private Transform UnboundParentOrNull => unboundRoot?.Parent;

    /// <summary>
    /// On a bound highlight these four log an error and give neutral values. Refresh uses
    /// UnboundParentOrNull because it must ask quietly.
    /// </summary>
    public Transform UnboundParent => IsUnbound() ? unboundRoot.Parent : null;
    public Vector3 UnboundLocalPosition => IsUnbound() ? unboundRoot.LocalPosition : Vector3.Zero;
    public Quaternion UnboundLocalRotation => IsUnbound() ? unboundRoot.LocalRotation : Quaternion.Identity;
    public Vector3 UnboundLocalScale => IsUnbound() ? unboundRoot.LocalScale : Vector3.One;

    public void SetUnboundParent(Transform parent, bool keepWorldPose)
    {
        if (IsUnbound()) unboundRoot.SetParent(parent, keepWorldPose);
    }

    public void SetUnboundLocalPosition(Vector3 position)
    {
        if (IsUnbound()) unboundRoot.LocalPosition = position;
    }

    public void SetUnboundLocalRotation(Quaternion rotation)
    {
        if (IsUnbound()) unboundRoot.LocalRotation = rotation;
    }

    public void SetUnboundLocalScale(Vector3 scale)
    {
        if (IsUnbound()) unboundRoot.LocalScale = scale;
    }

    /// <summary>
    /// Logs as it checks, so it is meant for calls that need an unbound highlight; IsBound asks
    /// without logging.
    /// </summary>
    private bool IsUnbound()
    {
        if (IsBound) Log.Error("This operation is invalid on a bound highlight.");
        return !IsBound;
    }
}
