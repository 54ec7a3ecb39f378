using Silk.NET.OpenGL;

namespace Tidewick.Engine;

/// <summary>Which side of the triangles is drawn.</summary>
internal enum Facing { Usual, Mirrored, Both }

/// <summary>Where drawing goes at the moment, what the shaders know of the view and its light, and how triangles are laid down.</summary>
internal sealed class Canvas(GraphicsDevice device)
{
    private static readonly Mesh Speck = Mesh.Grid("Speck", 2, static _ => 0);

    private readonly GL gl = device.Gl;
    private readonly uint buffer = device.Gl.GenBuffer(), emptyLayout = device.Gl.GenVertexArray();
    private ObjectBuffer? anyPlace;
    private State now;

    public ref readonly FrameValues Values => ref now.Values;
    public Surface? Surface => now.Surface;

    /// <summary>Shaders take their lean variants.</summary>
    public bool IsLean { get; set; }

    /// <summary>What all shaders have in common at the moment.</summary>
    public int Keywords => (IsLean ? Shader.Lean : 0) | (now.Values.LampCount > 0 ? Shader.Lamps : 0);

    /// <summary>To be given back to <see cref="Restore"/> by whoever draws in between.</summary>
    public State Keep() => now;

    public void Restore(in State state)
    {
        now = state;
        if (now.Surface is null) return;

        now.Surface.Bind();
        gl.Viewport(now.X, now.Y, now.Width, now.Height);
        Use(now.Values);
    }

    /// <summary>Draws into the whole surface from here on.</summary>
    public void DrawInto(Surface surface)
    {
        now.Surface = surface;
        surface.Bind();
        SetViewport(0, 0, surface.Width, surface.Height);
    }

    /// <summary>In pixels, from the lower left corner.</summary>
    public void SetViewport(int x, int y, int width, int height)
    {
        (now.X, now.Y, now.Width, now.Height) = (x, y, (uint)width, (uint)height);
        gl.Viewport(x, y, now.Width, now.Height);
    }

    public void Use(in FrameValues values)
    {
        now.Values = values;
        gl.BindBuffer(BufferTargetARB.UniformBuffer, buffer);
        gl.BufferData(BufferTargetARB.UniformBuffer, new ReadOnlySpan<FrameValues>(in now.Values), BufferUsageARB.StreamDraw);
        gl.BindBufferBase(BufferTargetARB.UniformBuffer, 0, buffer);
    }

    /// <summary>What shaders read as <c>_DepthTexture</c>; 0 for nothing.</summary>
    public void BindDepth(uint texture)
    {
        device.State.Bind(CardShader.DepthUnit, texture);
    }

    /// <summary>Draws a material over the whole viewport.</summary>
    public void Cover(Material material, PropertyBlock? values = null)
    {
        if (!Prepare(material, material.Shader, values, Keywords)) return;

        // The vertex stage makes up its three corners; the core profile wants some layout all the same.
        device.State.Bind(emptyLayout);
        if (!device.OnlyCounts) gl.DrawArrays(PrimitiveType.Triangles, 0, 3);
    }

    /// <summary>Makes ready to draw with a material. False when its shader is broken.</summary>
    public bool Prepare(Material material, Shader shader, PropertyBlock? values, int keywords, Facing facing = Facing.Usual)
    {
        if (values is null || !values.TryGetTexture(PropertyName.MainTexture.Id, out var texture)) texture = material.MainTexture;
        if (texture != null) keywords |= Shader.Textured;
        var program = CardShader.Of(shader, shader.Variant(material, keywords), device);
        if (!program.IsUsable) return false;

        program.Use();
        program.Set(material, values);
        device.State.Set(shader, facing);
        return true;
    }

    /// <summary>Draws a triangle without a size, since many drivers finish a program only when it first draws.</summary>
    public void Rehearse(CardShader program, Shader shader)
    {
        if (!program.IsUsable) return;

        program.Use();
        program.Set(Material.Plain, null);
        device.State.Set(shader, Facing.Usual);
        CardMesh.Of(Speck, device).Draw(0, AnyPlace(), 0, 1);
    }

    private ObjectBuffer AnyPlace()
    {
        if (anyPlace is not null) return anyPlace;

        anyPlace = new ObjectBuffer(device);
        anyPlace.Fill([default]);
        return anyPlace;
    }

    public struct State
    {
        public Surface? Surface;
        public FrameValues Values;
        public int X, Y;
        public uint Width, Height;
    }
}
