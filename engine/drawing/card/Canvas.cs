using Silk.NET.OpenGL;

namespace Tidewick.Engine;

/// <summary>Where drawing goes at the moment, and what the shaders know of the view and its light.</summary>
internal sealed class Canvas(GraphicsDevice device)
{
    private readonly uint buffer = device.Gl.GenBuffer();
    private State now;

    public ref readonly FrameValues Values => ref now.Values;
    public Surface? Surface => now.Surface;

    /// <summary>To be given back to <see cref="Restore"/> by whoever draws in between.</summary>
    public State Keep() => now;

    public void Restore(in State state)
    {
        now = state;
        if (now.Surface is null) return;

        now.Surface.Bind();
        device.Gl.Viewport(now.X, now.Y, now.Width, now.Height);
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
        device.Gl.Viewport(x, y, now.Width, now.Height);
    }

    public void Use(in FrameValues values)
    {
        now.Values = values;
        var gl = device.Gl;
        gl.BindBuffer(BufferTargetARB.UniformBuffer, buffer);
        gl.BufferData(BufferTargetARB.UniformBuffer, new ReadOnlySpan<FrameValues>(in now.Values), BufferUsageARB.StreamDraw);
        gl.BindBufferBase(BufferTargetARB.UniformBuffer, 0, buffer);
    }

    public struct State
    {
        public Surface? Surface;
        public FrameValues Values;
        public int X, Y;
        public uint Width, Height;
    }
}
