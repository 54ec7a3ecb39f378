using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

// One thing at a time goes up or comes down. However a journey ends, the tube is ready for the next one, and what still lies there can be taken.
public partial class DeliveryBotController
{
    // Of the rushing sound: seconds at each end, and how high it sings at the bottom and at the top.
    private const float SoundFade = 0.2f, LowPitch = 0.5f, HighPitch = 1.3f;

    /// <summary>Seconds until he has picked it up, and until the guest may take it.</summary>
    private const float TimeToReceive = 0.3f, TimeToSettle = 0.25f;

    // Set in the template.
    [Authored] private AudioSourceHelper itemAnimAudio;
    [Authored] private AttachPoint itemAttachPoint;
    [Authored] private AttachItemAssimilator itemAssimilator;
    [Authored] private AttachItemSizeNormalizer attachSizeNormalizer;

    /// <summary>Travels, and all with it.</summary>
    [Authored] private Transform itemRoot;

    /// <summary>Metres above the tray from which things find it: where it is empty, and over something that waits there.</summary>
    [Authored] private float attachTriggerDefaultYOffset = -0.05f, attachTriggerTrayYOffset = 0.21f;

    private Routine receiveItemRoutine;

    /// <summary>Open, unless somebody asks for it to be closed.</summary>
    public LensManager<bool> CanUseTubeLens { get; } = new(static wishes => LensUtils.AllTrue(wishes));

    /// <summary>Something is on its way, up or down.</summary>
    public bool TransferringItem { get; private set; }

    private void ApplyUsability(bool isUsable)
    {
        if (TransferringItem) return; // it is asked again at the end

        itemAttachPoint.Enabled = isUsable;
        SetDoor(closed: !isUsable && !itemAttachPoint.HasChildren);
    }

    private void ReadySlot()
    {
        tubeAnimation.Stop();
        tubeAnimation.SetToNormalizedTimeAndSample(itemOutClip, 0f);
        ShowBulge(Vector3.Up * -1000f);
        SetReach(attachTriggerDefaultYOffset);
    }

    private void SetReach(float height)
    {
        if (itemAttachPoint.DetectionTrigger is SphereCollider trigger) trigger.Center = Vector3.Forward * height; // the point looks up
    }

    private void ItemDetached(AttachPoint point, Attachment attachment)
    {
        if (attachment.ChildItem.Alive is { } item && item.WorldItem.GetPropertyItem<MeltableItem>() is { } meltable) meltable.Enabled = true;
        if (TransferringItem) return;

        ReadySlot();
        SetTray(open: false);
        ApplyUsability(CanUseTubeLens);
    }

    private void ItemAttached(AttachPoint point, Attachment attachment)
    {
        if (attachment.ChildItem.WorldItem.GetPropertyItem<MeltableItem>() is { } meltable) meltable.Enabled = false;
        if (TransferringItem) return;

        if (point.AttachItem.IsBeingRestored) EndTransfer(); // it still waits for the guest
        else Start(Send(attachment.ChildItem));
    }

    private IEnumerator Send(AttachItem item)
    {
        bool isReturned = false;
        TransferringItem = true;
        try
        {
            SetTray(open: false);
            SetDoor(closed: true);
            item.GrabbableItem.Enabled = false;
            yield return Wait.Seconds(attachSizeNormalizer.AnimatedScaleDuration);

            if (item && !itemAttachPoint.HasChildren) Hang(item.WorldItem, playEffects: true);
            yield return Travel(itemOutClip, LowPitch, HighPitch);
            yield return Wait.Seconds(TimeToReceive);

            isReturned = itemAttachPoint.FirstAttachedItem is { } sent && Answer(sent.WorldItem);
        }
        finally
        {
            if (!isReturned) EndTransfer();
        }
    }

    /// <summary>Brings an item down to the guest. Nothing happens while another one comes.</summary>
    public void ReceiveItem(WorldItem item)
    {
        StartOnce(ref receiveItemRoutine, Receive(item));
    }

    private IEnumerator Receive(WorldItem item)
    {
        TransferringItem = true;
        try
        {
            SetDoor(closed: true);
            SetTray(open: false);
            if (itemAttachPoint.FirstAttachedItem is { } waiting && waiting.WorldItem != item)
                waiting.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            if (!Hang(item, playEffects: false)) yield break;

            item.GrabbableItem.Enabled = false;
            tubeAnimation.SetToNormalizedTimeAndSample(itemInClip, 0f);
            do yield return null; // he takes a breath before he speaks
            while (botController && (botController.VoiceController.IsCurrentlyLoadingVOClip || botController.VoiceController.IsVoicePlayingInProgress));

            yield return Travel(itemInClip, HighPitch, LowPitch);
            SetDoor(closed: false);
            SetTray(open: true);
            yield return Wait.Seconds(TimeToSettle);
        }
        finally
        {
            EndTransfer();
        }
    }

    /// <summary>False for what can't hang there. It is left where the tube ends.</summary>
    private bool Hang(WorldItem item, bool playEffects)
    {
        if (itemAttachPoint.HasChildren) return true;

        item.Transform.Position = itemAttachPoint.Transform.Position;
        itemAttachPoint.Enabled = true;
        return itemAssimilator.Assimilate(item) != null
            && item.GetPropertyItem<AttachItem>().ForceAttachTo(itemAttachPoint, playEffects, mute: !playEffects) != null;
    }

    private IEnumerator Travel(AnimationClip way, float fromPitch, float toPitch)
    {
        tubeAnimation.PlayForwards(way);
        (itemAnimAudio.VolumeScale, itemAnimAudio.PitchScale) = (0f, fromPitch);
        itemAnimAudio.Play();
        itemAnimAudio.ApplyPitchFadeToValue(toPitch, way.Length);
        itemAnimAudio.ApplyVolumeFadeToValue(1f, SoundFade);
        yield return Wait.Seconds(way.Length - SoundFade);

        itemAnimAudio.FadeOutAndStop(SoundFade);
        yield return Wait.Seconds(SoundFade);
    }

    private void EndTransfer()
    {
        TransferringItem = false;
        if (!this || !itemAttachPoint) return;

        ReadySlot();
        if (itemAttachPoint.FirstAttachedItem is { SceneObject.IsDoomed: false } left && left.GrabbableItem)
        {
            SetTray(open: true);
            left.GrabbableItem.Enabled = true;
            SetReach(attachTriggerTrayYOffset);
        }
        ApplyUsability(CanUseTubeLens);
    }
}
