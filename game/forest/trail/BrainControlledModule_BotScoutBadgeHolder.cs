using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets brains pin badges on a host.</summary>
public class BrainControlledModule_BotScoutBadgeHolder : BrainControlledModule
{
    [Authored] private BotScoutBadgeHolder botScoutBadgeHolder;

    public void AddInventoryToBotScoutBadgeHolder(BrainEffectInstance effect, SceneObject badgePrefab)
    {
        var badge = SpawnUtils.SpawnFromTemplate(badgePrefab);
        if (badge.GetBelow<Body>() is { } body) body.IsKinematic = true;
        botScoutBadgeHolder.AddBadge(badge.Transform);
        Complete(effect);
    }
}
