using QuillfenVR;

/// <summary>Pushes away all things in a zone, and blows up those that can be.</summary>
public static class Blast
{
    private const float Radius = 5f;

    public static void Hit(PhysicsItemCollectionZone zone, Vector3 center, float force)
    {
        var explosion = new Explosion(center, force * Time.UsualStep, Radius);
        foreach (var item in zone.CollectionList.ToArray()) // some may vanish on the way
        {
            if (!item || !item.HasRigidbody) continue;

            explosion.Push(item.PrimaryRigidbody, ForceKind.Impulse);
            if (item.WorldItem.GetPropertyItem<DestructibleItem>() is { } destructible) destructible.TriggerDestruction(ignoreEffects: false);
        }
    }
}
