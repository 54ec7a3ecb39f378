/*
 * Runs the phone from the lifted handset to the order. Lifted clears the choices and picks the
 * first option, and Speak plays it. KeyPushed hands each key to Dial while the dial tone is the
 * current option, and otherwise to Answer, which records the choice and moves on. When the handset
 * reports that an option has been played to its end, HandsetController_OnFinishedSequence makes
 * the meal or books the wake-up call. RefreshHandsetController moves the subscription whenever the
 * handset changes.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

/// <summary>The phone in the guest's room: two keys lead through a menu, to meals and other favours.</summary>
public partial class PhoneSetController : Component
{
    private const float KeyVolume = 0.15f, SecondsToSleep = 60f, SecondsToArrive = 0.5f;

    [Authored] private PushableButton zeroButton, oneButton;
    [Authored] private SoundClip dialButton0, dialButton1;
    [Authored] private AttachPoint handsetAttach;
    [Authored] private PhoneOptionData startPhoneOption, wakeUpCallOption;

    /// <summary>While the resort celebrates, nobody takes orders.</summary>
    [Authored] private SoundClip firstPartyClip;
    [Authored] private SoundClip[] randomPartyClips = [];
    [Authored] private FloatRange timeBetweenPartyClips = new(4f, 8f);

    /// <summary>What the keys have added since the handset was lifted.</summary>
    private readonly List<PhoneOptionData.Choices> phoneChoices = [];
    /// <summary>
    /// Stays set while the handset is off the cradle. The "is not null" tests decide about the
    /// subscription, the plain truth tests about whether the handset can still be used.
    /// </summary>
    private PhoneHandsetController handsetController;
    /// <summary>
    /// Without a current option the keys click but lead nowhere.
    /// </summary>
    private PhoneOptionData overrideStartPhoneOption, currentPhoneOption;
    private Routine partyLines;

    /// <summary>
    /// Also false where there is no PartyManager.
    /// </summary>
    private static bool IsPartyOn => PartyManager.Instance is { IsPartyActive: true };

    protected override void OnEnabled()
    {
        handsetAttach.OnRefilled += Cradle_OnRefilled;
        handsetAttach.OnChildAttached += HungUp;
        handsetAttach.OnChildDetached += Lifted;
        zeroButton.OnButtonPushed += KeyPushed;
        oneButton.OnButtonPushed += KeyPushed;
        if (handsetAttach.FirstAttachedItem is { } handset) RefreshHandsetController(handset.WorldItem);
        else if (handsetController) Speak(); // it comes back with the guest
        Start(HangUpForGuest());
    }

    /// <summary>
    /// The subscription to OnFinishedSequence is kept on purpose until OnDestroyed: a handset
    /// carried elsewhere can still book a wake-up call while the phone is inactive.
    /// </summary>
    protected override void OnDisabled()
    {
        handsetAttach.OnRefilled -= Cradle_OnRefilled;
        handsetAttach.OnChildAttached -= HungUp;
        handsetAttach.OnChildDetached -= Lifted;
        zeroButton.OnButtonPushed -= KeyPushed;
        oneButton.OnButtonPushed -= KeyPushed;
        if (handsetController && !handsetAttach.HasChildren) handsetController.StopPlaying(); // it may go along with the guest
    }

    protected override void OnDestroyed()
    {
        // The handset can outlive the phone, and would otherwise go on calling a destroyed one.
        if (handsetController is not null) handsetController.OnFinishedSequence -= HandsetController_OnFinishedSequence;
    }

    /// <summary>Another menu from the next lift on; none brings back the usual one.</summary>
    public void SetOverridePhoneTree(PhoneOptionData startData)
    {
        // Setting the same menu again must not cut off what is being said.
        if (startData == overrideStartPhoneOption) return;

        overrideStartPhoneOption = startData;
        // Only silences a lifted handset; currentPhoneOption stays until Lifted reads the
        // override.
        if (handsetController && !handsetAttach.HasChildren) handsetController.StopPlaying();
    }

    // ---- the handset ----
    private void Cradle_OnRefilled(AttachPoint cradle, Attachment attachment) => RefreshHandsetController(attachment.ChildItem.WorldItem);

    /// <summary>An order that is still being read out isn't placed.</summary>
    private void RefreshHandsetController(WorldItem handset)
    {
        // The old subscription goes first, even if the same handset comes again. Otherwise the
        // handler would be attached twice and one order delivered twice. It also goes before
        // StopPlaying, so nothing raised by the stop can place an order.
        if (handsetController is not null)
        {
            handsetController.OnFinishedSequence -= HandsetController_OnFinishedSequence;
            if (handsetController) handsetController.StopPlaying();
        }
        handsetController = handset ? handset.Get<PhoneHandsetController>() : null;
        if (handsetController is not null) handsetController.OnFinishedSequence += HandsetController_OnFinishedSequence;
    }

    private void Lifted(AttachPoint cradle, Attachment attachment)
    {
        phoneChoices.Clear();
        currentPhoneOption = overrideStartPhoneOption != null ? overrideStartPhoneOption : startPhoneOption;
        if (!handsetController)
        {
            Log.Error("Phone handset was removed but somehow no handsetController was found", SceneObject);
            return;
        }
        // The handset is the same one; this stops whatever it was still playing before the menu
        // begins.
        RefreshHandsetController(handsetController.AttachItem.WorldItem);
        Speak();
    }

    /// <summary>
    /// A party takes precedence over the menu but leaves currentPhoneOption as it is. Only the dial
    /// tone loops; without an option nothing is played.
    /// </summary>
    private void Speak()
    {
        if (IsPartyOn) partyLines = Start(Celebrate());
        else if (currentPhoneOption != null) handsetController.PlayOption(currentPhoneOption, loopMainClip: currentPhoneOption == dialToneData);
    }

    /// <summary>Whoever has left it lying in the corridor would find the phone dead from then on. In the hand of who comes from another scene it is a new one.</summary>
    private System.Collections.IEnumerator HangUpForGuest()
    {
        yield return Wait.Seconds(SecondsToArrive); // it may be in a hand

        // Goes on only if the cradle is empty and a handset without a parent is found in the
        // scene.
        if (handsetAttach.HasChildren || this.GetTransientSceneRoot().GetBelow<PhoneHandsetController>() is not { AttachItem: { HasParent: false } handset }) yield break;

        // A handset lying about goes back on the cradle. One in a hand is taken over only if the
        // phone has none yet.
        if (!handset.PickupableItem.IsCurrInHand) handset.ForceAttachTo(handsetAttach, playEffects: false, mute: true);
        else if (!handsetController)
        {
            RefreshHandsetController(handset.WorldItem);
            Speak();
        }
    }

    private void HungUp(AttachPoint cradle, Attachment attachment)
    {
        // The world event is fired before playback stops, and both come before the refresh, so
        // they concern the handset that was in use.
        if (handsetController)
        {
            handsetController.FireOptionWorldEvent();
            handsetController.StopPlaying();
        }
        Stop(partyLines);
        RefreshHandsetController(attachment.ChildItem.WorldItem);
    }

    /// <summary>
    /// Plays firstPartyClip once and random clips after it, until HungUp stops the routine or the
    /// handset is gone.
    /// </summary>
    private System.Collections.IEnumerator Celebrate()
    {
        for (var clip = firstPartyClip; handsetController; clip = MathUtils.Random(randomPartyClips))
        {
            // Loading has to be over before the clip is played and its length is used for the
            // wait.
            for (clip.Load(); clip.State == SoundClipState.Loading;) yield return null;

            handsetController.PlayClip(clip);
            // The pause counts from the end of the clip: with 6 seconds of clip and a range of 4
            // to 8, the next one follows after 10 to 14.
            yield return Wait.Seconds(clip.Length + timeBetweenPartyClips.Random());
        }
    }

    // ---- the keys ----
    private void KeyPushed(PushableButton key)
    {
        if (!handsetController || handsetAttach.HasChildren) return;

        bool isOne = key == oneButton;
        // The click comes before the checks below, so a key is heard even when it doesn't count.
        AudioManager.Instance.Play(isOne ? dialButton1 : dialButton0, handsetController.AudioHelper.Transform, KeyVolume);
        if (IsPartyOn || currentPhoneOption == null || handsetController.GetCurrentlyPlayingClip == dialToneData.Clips[0]) return;

        // Dial leaves currentPhoneOption at the dial tone, so further keys go on being digits.
        if (currentPhoneOption == dialToneData) Dial(isOne);
        else Answer(isOne);
    }

    /// <summary>
    /// The choices belong to the option being left, so they are recorded before moving on. A key
    /// without choices adds nothing; one without a following option leaves no current option, and
    /// Speak then starts nothing new.
    /// </summary>
    private void Answer(bool isOne)
    {
        var answered = currentPhoneOption;
        if ((isOne ? answered.OneChoices : answered.ZeroChoices) is { } choices) phoneChoices.Add(choices);
        currentPhoneOption = isOne ? answered.OneOption : answered.ZeroOption;
        Speak();
    }

    /// <summary>The handset may have gone along to another place. No meals come to a room without a guest.</summary>
    private void HandsetController_OnFinishedSequence(PhoneOptionData option)
    {
        if (!IsActive && option is not WakeUpCallOptionData) return;

        // From here on the keys only click, and coming back with the handset doesn't repeat the
        // option. An option reached by dialling isn't the current one, so the tone stays.
        if (option == currentPhoneOption && option != dialToneData) currentPhoneOption = null; // all is said
        switch (option)
        {
            case DeliveryPhoneOptionData order: MakeDelivery(detachWhenDone: true, Array.ConvertAll(order.DeliveryItems, Cook)); break;
            case BurgerPhoneOptionData: MakeBurger(); break;
            case PancakePhoneOptionData: MakePancake(); break;
            // Needs Start, since calling the iterator alone would make nothing.
            case HotdogPhoneOptionData: Start(MakeHotdog_Async()); break;
            case AssortmentPhoneOptionData: MakeAssortment(); break;
            case WakeUpCallOptionData: TimeManager.Invoke(PlayWakeUpCall, SecondsToSleep); break;
        }
    }

    /// <summary>
    /// A minute has passed since the booking, so the handset may be gone. The call breaks off
    /// whatever is playing, but currentPhoneOption stays, and the keys still answer the earlier
    /// option.
    /// </summary>
    private void PlayWakeUpCall()
    {
        if (!handsetController) return;

        handsetController.StopPlaying();
        handsetController.PlayOption(wakeUpCallOption, loopMainClip: false);
    }
}
