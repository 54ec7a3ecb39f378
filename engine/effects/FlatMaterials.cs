using System.Runtime.CompilerServices;

namespace Tidewick.Engine;

/// <summary>The materials of flat pictures that bring none of their own: one for each texture.</summary>
internal static class FlatMaterials
{
    private static readonly ConditionalWeakTable<Texture, Material> Known = [];

    /// <summary>Colours alone.</summary>
    public static Material Plain { get; } = new(Shader.Sprite) { Name = "Plain" };

    /// <summary>Letters, and the pictures of content files.</summary>
    public static Material Shared => For(SpriteAtlas.Texture);

    public static Material For(Texture texture) => Known.GetValue(texture, static t =>
    {
        var material = new Material(Shader.Sprite) { Name = "Flat", MainTexture = t };
        material.SetTexture("_Letters", GlyphAtlas.Texture);
        return material;
    });
}
