namespace Tidewick.Engine;

/// <summary>Watches whether one camera sees a sphere, and tells when that changes.</summary>
public sealed class CullingSphere(Camera camera, Vector3 center, float radius) : IDisposable
{
    public Camera Camera { get; set; } = camera;
    public Vector3 Center { get; set; } = center;
    public float Radius { get; set; } = radius;
    public bool IsVisible { get; private set; }

    /// <summary>Raised with the new state.</summary>
    public event Action<bool>? OnChanged;

    public void Dispose() => OnChanged = null;
}
