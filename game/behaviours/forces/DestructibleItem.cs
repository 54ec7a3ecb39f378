using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Is blown up once and for all, also in saved games.</summary>
public class DestructibleItem : PropertyItem
{
    [Authored] private SceneObject explosionFX;
    [Authored] private SceneObject[] objectsToDisableOnExplosion = [];

    [SaveAndLoad] private bool destroyed;

    public static bool IsDestroyed(WorldItem worldItem) => worldItem.GetPropertyItem<DestructibleItem>() is { destroyed: true };

    /// <summary>Whoever comes back later finds it blown up, and doesn't see it happen again.</summary>
    protected override void OnDisabled()
    {
        base.OnDisabled();
        explosionFX.Alive?.SetActive(false);
    }

    public void TriggerDestruction(bool ignoreEffects)
    {
        foreach (var thing in objectsToDisableOnExplosion) thing.SetActive(false);
        if (!ignoreEffects) explosionFX.SetActive(true);
        destroyed = true;
        StateChanged();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (destroyed) TriggerDestruction(ignoreEffects: true);
    }
}
