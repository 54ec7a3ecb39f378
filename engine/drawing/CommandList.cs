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

/// <summary>Projection matrices for left-handed views (z forward).</summary>
public static class Projections
{
    /// <param name="fieldOfView">Vertical, in degrees.</param>
    /// <param name="aspect">Width by height.</param>
    /// <param name="near">Metres ahead.</param>
    /// <param name="far">Metres ahead.</param>
    public static Matrix4x4 Perspective(float fieldOfView, float aspect, float near, float far)
    {
        float y = 1f / MathF.Tan(fieldOfView * MathF.PI / 360f);
        return new System.Numerics.Matrix4x4(
            y / aspect, 0, 0, 0,
            0, y, 0, 0,
            0, 0, (far + near) / (far - near), 1,
            0, 0, -2f * far * near / (far - near), 0);
    }

    public static Matrix4x4 Orthographic(float left, float right, float bottom, float top, float near, float far) =>
        new System.Numerics.Matrix4x4(
            2f / (right - left), 0, 0, 0,
            0, 2f / (top - bottom), 0, 0,
            0, 0, 2f / (far - near), 0,
            -(right + left) / (right - left), -(top + bottom) / (top - bottom), -(far + near) / (far - near), 1);
}
