namespace Tidewick.Engine;

/// <summary>A shape that things knock against, or (as a trigger) that notices what is inside it.</summary>
public abstract class Collider : Component
{
}

/// <summary>Two bodies touching.</summary>
public sealed class Contact
{
}

/// <summary>The rigid bodies of a world.</summary>
public sealed class PhysicsWorld : IDisposable
{
    public void Step(float seconds) { }
    public void Dispose() { }
}
