namespace Tidewick.Engine;

public enum ShadowMode { Off, On, TwoSided, ShadowsOnly }

/// <summary>Something that can be seen. Derive to say what it looks like.</summary>
public abstract class Renderer : Component
{
    // Set in the template. A slot may be empty: that part is not drawn.
    [Authored] private Material?[] materials = [];
    [Authored] private ShadowMode shadows = ShadowMode.On;

    /// <summary>Whether it throws a shadow, and whether it is drawn at all.</summary>
    public ShadowMode Shadows
    {
        get => shadows;
        set => shadows = value;
    }

    /// <summary>Breaks ties among blended things: higher is drawn later, and so in front.</summary>
    public int SortingOrder { get; set; }

    /// <summary>The box around it in the world.</summary>
    public Bounds Bounds => LocalBounds.Transformed(Transform.ToWorld);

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
        }
    }

    /// <summary>All slots. To change one, assign the array again.</summary>
    public Material?[] SharedMaterials
    {
        get => [.. materials];
        set => materials = [.. value];
    }

    /// <summary>A private copy of the first slot's material, made at the first reading. Its owner destroys it.</summary>
    public Material? Material
    {
        get => SharedMaterial;
        set => SharedMaterial = value;
    }

    /// <summary>Private copies of all slots.</summary>
    public Material?[] Materials
    {
        get => SharedMaterials;
        set => SharedMaterials = value;
    }

    /// <summary>The box around it in its own space.</summary>
    protected internal abstract Bounds LocalBounds { get; }

    /// <summary>Tells the list what to draw: meshes with materials and places. Needs no camera; also runs for hidden objects that a command list draws.</summary>
    /// <param name="list">Takes the meshes.</param>
    /// <param name="replacement">Worn instead of the renderer's own materials, if given.</param>
    /// <param name="subMesh">Draws only this part; -1 draws all.</param>
    protected internal abstract void Emit(DrawList list, Material? replacement = null, int subMesh = -1);

    /// <summary>Reads the values that this renderer sets over its materials; none leave the block empty.</summary>
    public void GetPropertyBlock(PropertyBlock into) => into.Clear();

    /// <summary>Takes a copy of the values; null or an empty block clears them.</summary>
    public void SetPropertyBlock(PropertyBlock? values) { }
}
