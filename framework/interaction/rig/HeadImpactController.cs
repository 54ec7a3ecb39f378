namespace QuillfenVR;

/// <summary>What a knock on the head does to the player.</summary>
public abstract class HeadImpactEffectBase : Component
{
    [Authored] private float minImpactForceSquared;

    public new bool IsActive { get; protected set; }
    protected float MinImpactForceSquared => minImpactForceSquared;

    /// <summary>True when the knock was enough to start the effect.</summary>
    public abstract bool HandleImpact(Contact contact);
}

/// <summary>Tells each effect what the head knocks against.</summary>
public class HeadImpactController : Component
{
    [Authored] private HeadImpactEffectBase[] impactEffects = [];

    protected override void OnContactBegan(Contact contact)
    {
        if (contact.OtherBody?.Get<PhysicsItem>() is { } item && IsBrought(item)) return;

        foreach (var effect in impactEffects) effect.HandleImpact(contact);
    }

    /// <summary>Nobody stuns themselves with the bowl that they bring to their face, nor with what lies in it.</summary>
    private static bool IsBrought(PhysicsItem item)
    {
        foreach (var hand in Rig.Hands)
            if (hand.InteractionHandController.CurrGrabbedItem.Alive?.PhysicsItem.Alive is { } held && (held == item || held.HasOnIt(item))) return true;
        return false;
    }
}
