using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets a brain fire a host's snow cannon.</summary>
public class BrainControlledModule_SnowCannon : BrainControlledModule
{
    private const float TimeToTurn = 1f;

    private BotSnowCannon snowCannon;

    protected override void OnStarted() => snowCannon = GetBelow<BotSnowCannon>();

    /// <summary>Completes at once; the shot comes when the cannon has turned, if anybody is still there.</summary>
    public void ThrowCannonBotSnowball(BrainEffectInstance effect, SceneObject snowBallPrefab, float shootSpeed, UniqueObjectData targetUniqueObjectData)
    {
        if (snowCannon.IsActive) snowCannon.ThrowSnowball(snowBallPrefab, targetUniqueObjectData, TimeToTurn, shootSpeed);
        Complete(effect);
    }
}
