namespace Tidewick.Engine;

/// <summary>The last is neither seen nor throws a shadow.</summary>
public enum ShadowMode { Off, On, TwoSided, ShadowsOnly, Unseen }

/// <summary>Something that can be seen. Derive to say what it looks like.</summary>
public abstract class Renderer : Component
{
    // Set in the template. A slot may be empty: that part is not drawn.
    [Authored] private Material?[] materials = [];
    [Authored] private ShadowMode shadows = ShadowMode.On;
    [Authored] private int sortingOrder;

    private bool[] isOwn = [];
    private PropertyBlock? values;
    private Bounds worldBounds, boundsBehind;
    private uint poseVersion;
    private bool hasBounds;

    /// <summary>Whether it throws a shadow, and whether it is drawn at all.</summary>
    public ShadowMode Shadows
    {
        get => shadows;
        set
        {
            if (shadows == value) return;

            shadows = value;
            World.Current.Stage.ShadowVersion++;
        }
    }

    internal virtual bool ThrowsShadow => shadows is not (ShadowMode.Off or ShadowMode.Unseen);

    /// <summary>Breaks ties among blended things: higher is drawn later, and so in front.</summary>
    public int SortingOrder
    {
        get => sortingOrder;
        set => sortingOrder = value;
    }

    /// <summary>The box around it in the world.</summary>
    public Bounds Bounds
    {
        get
        {
            ref readonly var toWorld = ref Transform.ToWorld;
            var local = LocalBounds;
            if (hasBounds && poseVersion == Transform.Version && local.Equals(boundsBehind)) return worldBounds;

            (hasBounds, poseVersion, boundsBehind) = (true, Transform.Version, local);
            return worldBounds = local.Transformed(toWorld);
        }
    }

    /// <summary>Some camera saw it in the last frame.</summary>
    public bool IsVisible { get; internal set; }

    /// <summary>The material of the first slot as others see it too. Assign it without copying.</summary>
    public Material? SharedMaterial
    {
        get => materials.Length > 0 ? materials[0] : null;
        set
        {
            if (materials.Length == 0) materials = new Material?[1];
            materials[0] = value;
            if (isOwn.Length > 0) isOwn[0] = false;
        }
    }

    /// <summary>All slots. To change one, assign the array again.</summary>
    public Material?[] SharedMaterials
    {
        get => [.. materials];
        set
        {
            materials = [.. value];
            isOwn = [];
        }
    }

    /// <summary>A private copy of the first slot's material, made at the first reading. Its owner destroys it.</summary>
    public Material? Material
    {
        get => materials.Length > 0 ? Own(0) : null;
        set => SharedMaterial = value;
    }

    /// <summary>Private copies of all slots.</summary>
    public Material?[] Materials
    {
        get
        {
            for (int i = 0; i < materials.Length; i++) Own(i);
            return SharedMaterials;
        }
        set => SharedMaterials = value;
    }

    /// <summary>The values that win over the materials' own; null when there are none.</summary>
    protected PropertyBlock? Values => values is { IsEmpty: false } ? values : null;

    internal int StagePlace { get; set; }

    /// <summary>The frame in which a camera last saw it.</summary>
    internal int SeenInFrame { get; set; } = -1;

    /// <summary>The box around it in its own space.</summary>
    protected internal abstract Bounds LocalBounds { get; }

    /// <summary>Tells the list what to draw: meshes with materials and places. Needs no camera;
    /// also runs for hidden objects that a command list draws.</summary>
    /// <param name="list">Takes the meshes.</param>
    /// <param name="replacement">Worn instead of the renderer's own materials, if given.</param>
    /// <param name="subMesh">Draws only this part; -1 draws all.</param>
    protected internal abstract void Emit(DrawList list, Material? replacement = null, int subMesh = -1);

    /// <summary>Adds what it shows to the list; a fault in it harms nobody else's picture.</summary>
    internal void Show(DrawList list)
    {
        try
        {
            Emit(list);
        }
        catch (Exception fault)
        {
            Log.Exception(fault, this);
        }
    }

    /// <summary>Reads the values that this renderer sets over its materials; none leave the block empty.</summary>
    public void GetPropertyBlock(PropertyBlock into)
    {
        if (values is null) into.Clear();
        else into.CopyFrom(values);
    }

    /// <summary>Takes a copy of the values; null or an empty block clears them.</summary>
    public void SetPropertyBlock(PropertyBlock? from)
    {
        if (from is null || from.IsEmpty) values?.Clear();
        else (values ??= new PropertyBlock()).CopyFrom(from);
    }

    /// <summary>What a part of a mesh wears: the material of its slot, or the plain one when there are no slots at all.</summary>
    protected Material? MaterialOf(int part) => materials.Length == 0 ? Engine.Material.Plain : part < materials.Length ? materials[part] : null;

    // A class that overrides these calls its base, or it will not be drawn.
    protected internal override void OnEnabled() => World.Current.Stage.Add(this);
    protected internal override void OnDisabled() => World.Current.Stage.Remove(this);

    private Material? Own(int slot)
    {
        if (isOwn.Length != materials.Length) Array.Resize(ref isOwn, materials.Length);
        if (isOwn[slot] || materials[slot] == null) return materials[slot];

        isOwn[slot] = true;
        return materials[slot] = new Material(materials[slot]!);
    }
}
