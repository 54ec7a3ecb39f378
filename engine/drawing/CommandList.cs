namespace Tidewick.Engine;

/// <summary>Drawing steps, written down once and run now, again, or as a part of a camera's drawing.</summary>
public sealed class CommandList(string name = "")
{
    public string Name { get; } = name;

    /// <summary>Forgets all steps.</summary>
    public void Clear() { }

    /// <summary>Null is the window.</summary>
    public void SetTarget(RenderTarget? target) { }

    /// <summary>In pixels, from the lower left corner.</summary>
    public void SetViewport(Rect pixels) { }

    /// <summary>See <see cref="Camera.WorldToCamera"/> and <see cref="Projections"/>.</summary>
    public void SetView(in Matrix4x4 worldToCamera, in Matrix4x4 projection) { }
    public void ClearTarget(bool depth, bool color, Color to = default) { }
    public void SetKeyword(string keyword, bool isOn) { }

    /// <summary>Draws a renderer, active or not. Without a material it wears its own; -1 draws all its parts.</summary>
    public void Draw(Renderer renderer, Material? material = null, int subMesh = -1) { }
    public void Draw(Mesh mesh, in Matrix4x4 place, Material material, int subMesh = 0, PropertyBlock? values = null) { }
    public void DrawInstanced(Mesh mesh, int subMesh, Material material, ReadOnlySpan<Matrix4x4> places, PropertyBlock? values = null) { }

    /// <summary>Fills a target with a texture, scaled, through a material if given.</summary>
    public void Copy(Texture from, RenderTarget? to, Material? through = null) { }

    /// <summary>Does all steps now.</summary>
    public void Run() { }
}
