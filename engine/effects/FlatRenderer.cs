using System.Runtime.CompilerServices;

namespace Tidewick.Engine;

/// <summary>Shows flat pictures or writing, built anew when something about them has changed.</summary>
public abstract class FlatRenderer : Renderer
{
    private static readonly ConditionalWeakTable<Texture, Material> Standard = [];
    private static readonly Material Plain = new(Shader.Sprite) { Name = "Plain" };

    private protected readonly FlatMesh Flat = new();
    private PropertyBlock? dress;

    private protected bool IsStale { get; set; } = true;

    /// <summary>What is see-through throws none.</summary>
    internal override bool ThrowsShadow => SharedMaterial is { RenderQueue: < RenderQueue.Transparent } && base.ThrowsShadow;

    /// <summary>What pictures of this texture wear when nobody says otherwise; colours alone for none.</summary>
    internal static Material MaterialFor(Texture? picture) =>
        picture == null ? Plain : Standard.GetValue(picture!, static t => new Material(Shader.Sprite) { Name = "Flat", MainTexture = t });

    private protected void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;

        field = value;
        IsStale = true;
    }

    /// <summary>Hands the mesh to the list. A material of the renderer's own shows the same picture.</summary>
    private protected void Show(DrawList list, Material? replacement, Texture? picture, in Matrix4x4 place)
    {
        var material = replacement != null ? replacement : SharedMaterial;
        var values = Values;
        if (material == null) material = MaterialFor(picture);
        else if (picture != null)
        {
            dress ??= new PropertyBlock();
            if (values is null) dress.Clear();
            else dress.CopyFrom(values);
            dress.SetTexture(PropertyName.MainTexture, picture);
            values = dress;
        }
        list.Add(Flat.Mesh, 0, material, place, values, SortingOrder);
    }
}
