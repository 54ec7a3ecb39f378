namespace Tidewick.Engine;

/// <summary>Which layers collide with which. All do at first.</summary>
public sealed class LayerTable
{
    private readonly int[] masks = [.. Enumerable.Repeat(-1, 32)];

    public bool Collide(int a, int b) => ((masks[a] >> b) & 1) != 0;

    /// <summary>One bit for each layer that a layer collides with.</summary>
    public int MaskOf(int layer) => masks[layer];

    public void Set(int a, int b, bool collide)
    {
        masks[a] = collide ? masks[a] | (1 << b) : masks[a] & ~(1 << b);
        masks[b] = collide ? masks[b] | (1 << a) : masks[b] & ~(1 << a);
    }
}
