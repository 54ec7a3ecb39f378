using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets brains pin badges on a host.</summary>
public class BrainControlledModule_BotScoutBadgeHolder : BrainControlledModule
{
    [Authored] private BotScoutBadgeHolder botScoutBadgeHolder;

    private readonly HashSet<SceneObject> pinned = [];

    /// <summary>Each badge once, however often the brain that knows of it starts anew.</summary>
    public void AddInventoryToBotScoutBadgeHolder(BrainEffectInstance effect, SceneObject badgePrefab)
    {
        if (pinned.Add(badgePrefab))
        {
            var badge = SpawnUtils.SpawnFromTemplate(badgePrefab);
            if (badge.GetBelow<Body>() is { } body) body.IsKinematic = true;
            botScoutBadgeHolder.AddBadge(badge.Transform);
        }
        Complete(effect);
    }
}
