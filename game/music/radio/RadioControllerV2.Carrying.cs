/*
 * Moves a radio between hands and into a backpack without breaking off what is heard. Attaching it
 * to a backpack subscribes to stowing and deploying, and detaching ends that. Stowed passes the
 * programme to the player's own speaker and silences this one, and Deployed fetches it back. The
 * radio counts as switched on all the while.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;

// In two hands, and in the backpack, where it plays on.
public partial class RadioControllerV2
{
    [Authored] private AttachItem attachItem;
    [Authored] private WorldItemData backpackWID;

    /// <summary>The hands find the knobs by them; in the backpack they would only be in the way.</summary>
    [Authored] private SceneObject[] switchesPointerColliders = [];

    private BackpackController backpackController;

    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        InBackpack?.AssignRunningRadio(this);
        StateChanged();
    }

    /// <summary>A hand that turns a knob takes the radio instead of letting it fall.</summary>
    private void Released(GrabbableItem item, InteractionHandController hand)
    {
        var other = hand.OtherHandInteractionHandController;
        if (other.CurrGrabbedItem is not { } knob || (knob != radioKnob.Grabbable && knob != volumeKnob.Grabbable)) return;

        // The other hand must let go of the knob before it can grab the radio in the same frame.
        other.ReleaseCurrGrabbableTempPrepareForReattachOnSameFrame();
        other.GrabGrabbable(GrabbableItem);
    }

    // ---- backpack ----
    private void AttachedToParent(AttachItem child, Attachment attachment)
    {
        var parent = child.ParentItem;
        // For a parent of another kind the first test ends the condition, and backpackController
        // keeps its value.
        if (parent.WorldItem.Data != backpackWID || !parent.TryGet(out backpackController)) return;

        backpackController.OnStowed += Stowed;
        backpackController.OnDeployed += Deployed;
        // The newcomer silences the others that play, whether it is on itself or not.
        foreach (var slot in backpackController.Inventory)
            if (slot.FirstAttachedItem is { } item
                && item != attachItem
                && item.TryGet(out RadioControllerV2 radio)
                && IsRadioPlaying(radio.WorldItem))
            {
                // At volume 0 VolumeChanged switches that radio off.
                radio.VolumeKnobPos = 0f;
            }
        switchesPointerColliders.SetActive(false);
        // A backpack that is stowed already is treated as if it had just been stowed.
        if (backpackController.IsStowed) Stowed(backpackController);
    }

    private void DetachedFromParent(AttachItem child, Attachment attachment)
    {
        if (backpackController is null) return;

        backpackController.OnStowed -= Stowed;
        backpackController.OnDeployed -= Deployed;
        // IsNear reads this too: without a backpack, distance alone decides.
        backpackController = null;
        switchesPointerColliders.SetActive(true);
    }

    /// <summary>The player's own speaker goes on with what was heard.</summary>
    private void Stowed(BackpackController backpack)
    {
        if (!isDeviceOn || this.GetSceneController() is { SceneName: Scenes.TRAVEL_MUSEUM }) return;

        // The other speaker gets one factor for each sound, so knob and tuning are multiplied: 0.5
        // * 0.8 gives 0.4.
        float programmeVolume = Programme.Volume * Programme.VolumeScale, staticVolume = Static.Volume * Static.VolumeScale;
        if (IsOnLocalStation) InBackpack.PlayLocalLocalRadio(this, Programme.Clip, Programme.Time, Static.Time, programmeVolume, staticVolume);
        else InBackpack.PlayCurrentChannel(this, channelDatas[currentChannel], Static.Time, programmeVolume, staticVolume);
        // Only after the handover, which still reads the clip and times. isDeviceOn stays true,
        // and by it Deployed knows that there is something to fetch.
        EndBroadcast();
        Static.Stop();
    }

    private void Deployed(BackpackController backpack)
    {
        if (!isDeviceOn) return;

        var (radioTime, staticTime, isPlaying, clip) = InBackpack.StopPlayback();
        // A local programme resumes only if the other speaker was playing.
        if (isPlaying && IsOnLocalStation) PlayLocalStation(radioTime, clip);
        Hiss(staticTime);
    }
}
