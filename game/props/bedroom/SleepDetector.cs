/*
 * Grants an achievement when the player's head has been in the bed zone, no faster than
 * maxHeadVelocity, for more than timeToGetAchievement seconds on end. A single faster frame,
 * another zone or disabling sets timer back to 0. Once granted, gotAchievement ends the checks for
 * this component.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Notices who lies still in bed for a while.</summary>
public class SleepDetector : Component
{
    [Authored] private AchievementManager.TidewickAchievement achievementToGrant;
    [Authored] private float timeToGetAchievement = 20f;

    /// <summary>Metres a second that still count as sleep.</summary>
    [Authored] private float maxHeadVelocity = 0.08f;
    [Authored] private TeleportZoneData bedZone;

    private float timer;
    private bool gotAchievement;

    protected override void OnDisabled() => timer = 0f;

    protected override void OnFrame()
    {
        if (gotAchievement) return;

        bool isStill = TeleportManager.Instance.CurrentZoneData == bedZone && Rig.Head.HeadVelocity.Length <= maxHeadVelocity;
        timer = isStill ? timer + Time.Delta : 0f;
        if (timer <= timeToGetAchievement) return;

        gotAchievement = true;
        AchievementManager.CompleteAchievement(achievementToGrant);
    }
}
