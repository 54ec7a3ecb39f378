namespace Tidewick.Engine;

public enum Quality
{
    /// <summary>For software rendering: few shadow samples, no smoothing of edges.</summary>
    Lean,
    Full,
}

/// <summary>Draws a world: its cameras one after another, in the frame's place for it.</summary>
public sealed class Drawing : IDisposable
{
    /// <summary>The one that draws now; null where nothing does, as in tests of game logic.</summary>
    public static Drawing? Current { get; private set; }

    public Drawing(World world, GraphicsDevice device)
    {
        (World, Device) = (world, device);
        Quality = device.IsSoftware ? Quality.Lean : Quality.Full;
        Current = this;
    }

    public World World { get; }
    public GraphicsDevice Device { get; }
    public Quality Quality { get; set; }

    /// <summary>A colour over the whole window, after all cameras. Its alpha says how much.</summary>
    public Color Fade { get; set; }

    /// <summary>Draws a mesh in this frame only, for all cameras that see the layer.</summary>
    public static void DrawMesh(Mesh mesh, in Matrix4x4 place, Material material, int layer = 0, int subMesh = 0, PropertyBlock? values = null) { }

    /// <summary>The same for up to 100 objects, which may differ in the vectors of the property block.</summary>
    public static void DrawMeshes(Mesh mesh, ReadOnlySpan<Matrix4x4> places, Material material, int layer = 0, int subMesh = 0, PropertyBlock? values = null) { }

    public void Dispose() { }
}
