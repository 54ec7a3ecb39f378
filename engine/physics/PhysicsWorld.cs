namespace Tidewick.Engine;

/// <summary>The rigid bodies of a world, and questions about where things are.</summary>
/// <remarks>
/// Questions into a caller's buffer return how many they found and never write past its end.
/// A layer mask has one bit per layer. Triggers answer only when asked for.
/// </remarks>
public sealed partial class PhysicsWorld : IDisposable
{
    public const int AllLayers = -1;

    /// <summary>Metres per second squared.</summary>
    public Vector3 Gravity { get; set; } = new(0, -9.81f, 0);

    public LayerTable Layers { get; } = new();

    /// <summary>Lets two colliders pass through each other, until told otherwise or until one is gone.</summary>
    public void IgnorePair(Collider a, Collider b, bool ignore = true) { }
    public bool IsIgnored(Collider a, Collider b) => false;

    public void Step(float seconds) { }
    public void Dispose() { }
}

/// <summary>Which layers collide with which. All do at first.</summary>
public sealed class LayerTable
{
    private readonly int[] masks = [.. Enumerable.Repeat(-1, 32)];

    /// <summary>The layers that a layer collides with, one bit each.</summary>
    public int MaskOf(int layer) => masks[layer];
    public bool Collide(int a, int b) => (masks[a] >> b & 1) != 0;

    public void Set(int a, int b, bool collide)
    {
        masks[a] = collide ? masks[a] | 1 << b : masks[a] & ~(1 << b);
        masks[b] = collide ? masks[b] | 1 << a : masks[b] & ~(1 << a);
    }
}
