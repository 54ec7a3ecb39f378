using QuillfenVR;

/// <summary>Passes through certain things until it has got away from them, as a nut through the leaves that it grew in.</summary>
public class IgnoreCollisionUntilMoved : Component
{
    /// <summary>Metres.</summary>
    [Authored] private float maxIgnoreDistance = 0.5f;

    private readonly List<Collider> collidersToIgnore = [];
    private PhysicsItem physicsItem;
    private Vector3? startPosition;

    protected override void OnCreated()
    {
        physicsItem = Get<PhysicsItem>();
        Enabled = collidersToIgnore.Count > 0;
    }

    protected override void OnEnabled() => startPosition ??= Transform.Position;

    /// <param name="colliders">What it passes through.</param>
    /// <param name="overrideColliders">Instead of those before, not besides.</param>
    public void SetCollidersToIgnore(List<Collider> colliders, bool overrideColliders)
    {
        Pass(false);
        if (overrideColliders) collidersToIgnore.Clear();
        collidersToIgnore.AddRange(colliders);
        Pass(true);
        Enabled = true;
    }

    protected override void OnFrame()
    {
        if (Vector3.Distance(Transform.Position, startPosition.Value) <= maxIgnoreDistance) return;

        Pass(false);
        (Enabled, startPosition) = (false, null);
    }

    private void Pass(bool passes)
    {
        foreach (var own in physicsItem.AllColliders)
            foreach (var other in collidersToIgnore)
                if (own != null && other != null) Physics.IgnorePair(own, other, passes);
    }
}
