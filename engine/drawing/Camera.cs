namespace Tidewick.Engine;

/// <summary>An eye in the world.</summary>
public sealed class Camera : Component
{
}
