namespace Tidewick.Engine;

/// <summary>Watches whether one camera sees a sphere, and tells when that changes.</summary>
public sealed class CullingSphere : IDisposable
{
    public CullingSphere(Camera camera, Vector3 center, float radius)
    {
        (Camera, Center, Radius) = (camera, center, radius);
        World.Current.Stage.Spheres.Add(this);
    }

    public Camera Camera { get; set; }
    public Vector3 Center { get; set; }
    public float Radius { get; set; }
    public bool IsVisible { get; private set; }

    /// <summary>Raised with the new state, after the cameras have drawn.</summary>
    public event Action<bool>? OnChanged;

    public void Dispose()
    {
        World.Current.Stage.Spheres.Remove(this);
        OnChanged = null;
    }

    internal void Refresh()
    {
        bool isVisible = Camera != null && Camera.IsActive && Camera.View.Sees(Center, Radius);
        if (isVisible == IsVisible) return;

        IsVisible = isVisible;
        OnChanged?.Invoke(isVisible);
    }
}
