/// <summary>A piece of cooled lava, which grows as it gets more water.</summary>
public class LavaStone : Component
{
    /// <summary>The part of its scale that it grows with each hit.</summary>
    [Authored] private float growRate = 0.2f;
    [Authored] private float maxSize = 10f;

    public bool IsMaxSize { get; private set; }

    public void TryAddToSize()
    {
        var scale = Transform.LocalScale;
        IsMaxSize = scale.x + growRate > maxSize;
        if (!IsMaxSize) Transform.LocalScale = new Vector3(scale.x + growRate, scale.y, scale.z + growRate);
    }
}
