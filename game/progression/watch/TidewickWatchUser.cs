/*
 * Puts a watch on one hand and reacts when one is attached or removed. TidewickWatchManager calls
 * SpawnWatch on the hand given by the player's WatchHandedness, and PutOn writes that same value,
 * so the next watch appears where the last was worn. The attach points belong to the hand's
 * follower, which is created on demand.
 */
using QuillfenVR;

/// <summary>A hand that can wear a watch.</summary>
public class TidewickWatchUser : Component
{
    [Authored] private HandController hand;

    private readonly HapticInfoObject tickHaptic = new(1000f, 0.1f);

    /// <summary>A watch that appears there needs no click.</summary>
    private bool isRefill;

    public HandController Hand => hand;
    public AttachPoint WatchAttachPoint => Follower.WatchAttachPoint;
    public AttachPoint WatchDLCAttachPoint => Follower.WatchDLCAttachPoint;

    private HandFollower Follower
    {
        get
        {
            // Reading either attach point can therefore create the follower.
            hand.InteractionHandController.SpawnFollowerIfNecessary();
            return hand.InteractionHandController.Follower;
        }
    }

    protected override void OnEnabled()
    {
        WatchAttachPoint.OnChildAttached += PutOn;
        WatchAttachPoint.OnChildDetached += TakenOff;
    }

    protected override void OnDisabled()
    {
        // Reads the follower directly, because the Follower property could spawn a new one during
        // teardown.
        if (hand.InteractionHandController.Follower.Alive is not { } follower) return;

        follower.WatchAttachPoint.OnChildAttached -= PutOn;
        follower.WatchAttachPoint.OnChildDetached -= TakenOff;
    }

    /// <param name="isDLC">The watch for work instead of the one that counts memories.</param>
    public void SpawnWatch(bool isDLC)
    {
        // Must precede the refill, whose attachment PutOn then takes as silent; PutOn resets it,
        // so the next watch put on by hand clicks.
        isRefill = true;
        if (WatchDLCAttachPoint.Alive is { } maker) maker.SceneObject.SetActive(isDLC);
        WatchAttachPoint.SceneObject.SetActive(true);
        if (!isDLC)
        {
            WatchAttachPoint.ForceRefill(immediate: true, playAudio: true);
            return;
        }
        WatchDLCAttachPoint.ForceRefill(immediate: true, playAudio: true);
        var watch = WatchDLCAttachPoint.FirstAttachedItem;
        // The work watch is made at its own point, then moved to the one PutOn listens to, before
        // its maker is switched off.
        watch.MoveTo(WatchAttachPoint, playEffects: false);
        WatchDLCAttachPoint.SceneObject.SetActive(false);
    }

    private void PutOn(AttachPoint point, Attachment attachment)
    {
        Rig.Head.WorldItem.GetPropertyItem<PlayerPropertyItem>().WatchHandedness = hand.Handedness;
        if (!isRefill) hand.InteractionHandController.HapticsController.Play(tickHaptic);
        isRefill = false;
    }

    private void TakenOff(AttachPoint point, Attachment attachment) => hand.InteractionHandController.HapticsController.RemoveHaptic(tickHaptic);
}
