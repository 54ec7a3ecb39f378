/*
 * Lets an item be swatted: an optional effect plays where it is, and then its whole scene object
 * is destroyed, unless it is set to survive. The zone class only binds the generic zone to such
 * items.
 */
using QuillfenVR;

/// <summary>Falls to the swatter.</summary>
public class SwattableItem : PropertyItem
{
    [Authored] private bool destroyOnSwat = true;
    [Authored] private OneShotEffect optionalSwatParticle;

    public void Swat()
    {
        if (optionalSwatParticle != null) OneShotEffectManager.Instance.PlayEffect(optionalSwatParticle, Transform.Position, Transform.Rotation);
        if (destroyOnSwat) Destroy(SceneObject);
    }
}

public class SwattableItemCollectionZone : GenericPropertyItemCollectionZone<SwattableItem>;
