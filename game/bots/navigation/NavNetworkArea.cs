namespace QuillfenVR;

/// <summary>A round place where a bot can stand.</summary>
public class NavNetworkArea : Component
{
    [Authored] private float radius = 0.5f;

    /// <summary>Degrees about y that a bot faces which rests here.</summary>
    [Authored] private float defaultLookAngle;

    public Vector3 Position => Transform.Position;
    public float Radius => radius;
    public float DefaultLookAngle => defaultLookAngle;

    public void EditorSetPosition(Vector3 position) => Transform.Position = position;
    public void EditorSetRadius(float metres) => radius = metres;
    public void EditorSetEnabled(bool value) => Enabled = value;
    public void EditorSetDefaultLookAngle(float degrees) => defaultLookAngle = degrees;

    /// <summary>Below zero inside. Of areas that overlap, the lowest is the one that counts.</summary>
    internal float DistanceScore(Vector3 point) => (point - Position).LengthSquared - (radius * radius);
    internal bool Contains(Vector3 point) => Vector3.Distance(point, Position) <= radius;
}
