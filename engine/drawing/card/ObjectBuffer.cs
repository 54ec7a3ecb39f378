/*
 * Keeps one buffer on the card, made with the object: each Fill replaces its whole contents and
 * leaves it bound, and Free deletes it.
 */
using Silk.NET.OpenGL;

namespace Tidewick.Engine;

/// <summary>The objects' places and properties on the card.</summary>
internal sealed class ObjectBuffer(GraphicsDevice device) : OnCard(device)
{
    public uint Id { get; } = device.Gl.GenBuffer();

    public void Fill(ReadOnlySpan<Instance> data)
    {
        Gl.BindBuffer(BufferTargetARB.ArrayBuffer, Id);
        Gl.BufferData(BufferTargetARB.ArrayBuffer, data, BufferUsageARB.StreamDraw);
    }

    public override void Free() => Gl.DeleteBuffer(Id);
}
