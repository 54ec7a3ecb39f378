/*
 * Moves each added badge to the next location in authored order; the index only grows, so no entry
 * is used twice.
 */
using QuillfenVR;

/// <summary>Where a bot wears its badges, one beside the other.</summary>
public class BotScoutBadgeHolder : Component
{
    [Authored] private Transform[] badgeLocations = [];
    [Authored] private OneShotEffect badgeAddEffect;

    private int currentBadgeLocation;

    public OneShotEffect BadgeAddEffect => badgeAddEffect;

    public void AddBadge(Transform badge)
    {
        if (currentBadgeLocation >= badgeLocations.Length)
        {
            Log.Error("Trying to add a badge after badge holder is full", this);
            return;
        }
        badge.SetParent(badgeLocations[currentBadgeLocation++], keepWorldPose: false);
        badge.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        // Plays after the badge has its new pose, so the effect appears where the badge is worn.
        if (badgeAddEffect != null) OneShotEffectManager.Instance.PlayEffect(badgeAddEffect, badge.Position, badge.Rotation);
    }
}
