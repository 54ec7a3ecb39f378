/*
 * Rates what enters its zone while the scanner is held, with lit stars, a label and two spoken
 * clips. Grabbed and Released switch the zone; Scan finds the touched part and its kind, and
 * GiveRatingToItem gets the stars from StarRatedItem and starts Present, which speaks and then
 * returns to the instruction text. A new rating or disabling goes through CutShort, which relies
 * on presenting being set only while a presentation runs. Apart from that, voice events of the
 * hosts lower and raise the speaker's volume.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Gives stars to whatever is held before it, and says why.</summary>
public class StarScanner : Component, ICaptionTrigger, IExamines
{
    /// <summary>
    /// Compared with the name a scan passes on, so the full name of handKind has to be this for the
    /// cooldown to apply to hands.
    /// </summary>
    private const string HandName = "Hand";
    private const float SecondsToDuck = 0.5f;

    // Set in the template.
    [Authored] private PickupableItem pickupable;
    [Authored] private BaseCollectionZone collectionZone;

    /// <summary>The first star first.</summary>
    [Authored] private SceneObject[] ratingStars = [];
    [Authored] private Text scannedItemLabel, instructionLabel;
    [Authored] private StarScannerWIDMatrix starMatrix;

    /// <summary>What a hand is rated as.</summary>
    [Authored] private WorldItemData handKind;

    // What it says: the number of stars, and a review for few, some, or all of them.
    [Authored] private SoundClip scanClip;
    [Authored] private SoundClip[] ratingNumClips = [], oneTwoStarClips = [], threeFourStarClips = [], fiveStarClips = [];
    [Authored] private AudioSourceHelper speakerSource;
    [Authored] private ParticleSystem speakerPFX;
    [Authored] private Transform speakerTransform;
    [Authored] private float speakerRelativeScale = 1.05f, speakerTweenTime = 0.3f;

    [Authored] private float returnToInstructionTextTime = 2f, minTimeBeforeRescanningItem = 0.1f;

    /// <summary>Volume while a host speaks.</summary>
    [Authored] private float duckingVolume = 0.25f;
    [Authored] private float rescanHandCooldownDuration = 4f;

    /// <summary>
    /// Parts rated within the last minTimeBeforeRescanningItem seconds; Forget takes each out
    /// again.
    /// </summary>
    private readonly List<PhysicsItem> recentlyScannedItems = [];
    private WorldItemData lastScannedKind;
    private Routine presenting;
    /// <summary>
    /// isSpeaking covers less than presenting: it ends with the review, while the stars stay up for
    /// returnToInstructionTextTime more.
    /// </summary>
    private bool canScanHand = true, isSpeaking;

    /// <summary>With the kind, and its stars less one.</summary>
    public event Action<WorldItemData, int> OnItemScanned = delegate { };

    public CaptionEvents Captions { get; } = new();

    Transform IExamines.Sight => collectionZone.Transform;

    // ---- life ----

    protected override void OnCreated()
    {
        // Off until a hand takes the scanner, so one that lies about rates nothing.
        collectionZone.SceneObject.SetActive(false);
        speakerPFX.IsEmissionOn = false;
        Invite();
    }

    protected override void OnEnabled()
    {
        pickupable.OnGrabbed += Grabbed;
        pickupable.OnReleased += Released;
        collectionZone.OnItemEnterTrigger += Scan;
        BotVoiceController.OnGlobalSomethingBeganSpeaking += LowerVoice;
        BotVoiceController.OnGlobalAllBotsDoneSpeaking += RaiseVoice;
        Captions.Enable(this);
    }

    protected override void OnDisabled()
    {
        pickupable.OnGrabbed -= Grabbed;
        pickupable.OnReleased -= Released;
        collectionZone.OnItemEnterTrigger -= Scan;
        BotVoiceController.OnGlobalSomethingBeganSpeaking -= LowerVoice;
        BotVoiceController.OnGlobalAllBotsDoneSpeaking -= RaiseVoice;
        // Comes before Captions.Disable, so that a running caption is ended while captions are
        // still enabled.
        CutShort();
        speakerSource.VolumeScale = 1f; // nobody tells it when the hosts that it left behind are done
        recentlyScannedItems.Clear();
        (lastScannedKind, canScanHand) = (null, true);
        Captions.Disable(this);
    }

    private void Grabbed(GrabbableItem item, InteractionHandController by) => collectionZone.SceneObject.SetActive(true);

    private void Released(GrabbableItem item, InteractionHandController by)
    {
        collectionZone.SceneObject.SetActive(false);
        // After the next grab, the same kind can get its own review again.
        lastScannedKind = null;
    }

    // ---- rating ----

    /// <summary>The very part that was touched counts: a slice, not the sandwich.</summary>
    private void Scan(PhysicsItem item, BaseCollectionZone zone)
    {
        var entry = zone.ActivePhysicsItemsTriggerInfo.Find(i => i.PhysicsItem == item);
        // The first collider inside leads to the PhysicsItem above it; without an entry or
        // colliders, the reported item itself is taken.
        var part = entry is { CollidersInside: [var first, ..] } ? first.GetAbove<PhysicsItem>() : item;
        if (part == null || part.SceneObject == SceneObject) return;

        // A body part without a hand controller does not count as a hand and needs a WorldItem to
        // be rated. What has neither ends with a null kind and is ignored.
        bool isHand = part.TryGet(out BodyPartItem body) && body.HandController != null;
        var thing = part.Get<WorldItem>();
        var kind = isHand ? handKind : thing == null ? null : thing.Data;
        if (kind != null) GiveRatingToItem(part, kind, isHand ? kind.ItemFullName : thing.ItemName);
    }

    private void GiveRatingToItem(PhysicsItem item, WorldItemData kind, string name)
    {
        if (Rig.IsUsingHandTracking && !MayScanBareHands(name)) return;
        // Covers hosts who began to speak before the scanner was enabled and whose event it
        // therefore missed.
        if (BotVoiceController.IsAnyoneSpeaking) speakerSource.VolumeScale = duckingVolume;
        if (recentlyScannedItems.Contains(item)) return;

        // Only after the refusals above, so a repeated touch leaves the running presentation
        // alone.
        CutShort();
        recentlyScannedItems.Add(item);
        Start(Forget(item));

        AudioManager.Instance.Play(scanClip, collectionZone.Transform.Position);
        instructionLabel.SceneObject.SetActive(false);
        scannedItemLabel.Value = name;
        scannedItemLabel.SceneObject.SetActive(true);
        int stars = StarRatedItem.GetStarRatingOfWID1To5(kind);
        // Three stars light the indices 0, 1 and 2, and switch off what an earlier rating left on
        // beyond them.
        for (int i = 0; i < ratingStars.Length; i++) ratingStars[i].SetActive(i < stars);

        // A kind's own review is played only when the kind differs from the last one; the same
        // kind again gets a random review for its number of stars. That is why lastScannedKind is
        // set after this choice.
        var review = lastScannedKind != kind && starMatrix != null && starMatrix.TryGetAudioFromWorldItemData(kind, out var own)
            ? own
            : MathUtils.Random(ReviewsFor(stars));
        // Stars run from 1 to 5, so ratingNumClips needs five entries, with the clip for one star
        // at index 0.
        presenting = Start(Present(ratingNumClips[stars - 1], review));
        lastScannedKind = kind;
        OnItemScanned(kind, stars - 1);
        pickupable.WorldItem.Report(WorldEvents.USED);
    }

    /// <summary>Bare hands are always about. They are rated now and then.</summary>
    private bool MayScanBareHands(string name)
    {
        if (name != HandName)
        {
            // Rating another thing lifts the cooldown at once. The old timer has to go as well, or
            // it would end the next cooldown too early.
            TimeManager.CancelInvoke(AllowHands);
            return canScanHand = true;
        }
        if (!canScanHand) return false;

        canScanHand = false;
        TimeManager.Invoke(AllowHands, rescanHandCooldownDuration);
        return true;
    }

    private void AllowHands() => canScanHand = true;

    private IEnumerator Forget(PhysicsItem item)
    {
        yield return Wait.Seconds(minTimeBeforeRescanningItem);
        recentlyScannedItems.Remove(item);
    }

    private SoundClip[] ReviewsFor(int stars) => stars switch
    {
        <= 2 => oneTwoStarClips,
        5 => fiveStarClips,
        _ => threeFourStarClips,
    };

    // ---- telling ----

    private IEnumerator Present(SoundClip rating, SoundClip review)
    {
        isSpeaking = true;
        speakerPFX.IsEmissionOn = true;
        speakerPFX.Play();
        // Swings between normal height and speakerRelativeScale until FallSilent stops it.
        if (speakerTransform != null) speakerTransform.ScaleTo(new Vector3(1f, speakerRelativeScale, 1f), speakerTweenTime).RepeatForever(pingPong: true);

        Say(rating);
        yield return Wait.Seconds(rating.Length);
        // Say begins a caption for each line, so that of the number is closed before the review
        // opens its own.
        Captions.End(this, speakerSource);
        Say(review);
        yield return Wait.Seconds(review.Length);
        FallSilent();
        yield return Wait.Seconds(returnToInstructionTextTime);
        // From here a CutShort finds nothing to stop.
        presenting = null;
        Invite();
    }

    private void Say(SoundClip line)
    {
        speakerSource.Play(line);
        Captions.Begin(this, speakerSource);
    }

    private void FallSilent()
    {
        // CutShort may come during the last wait, when Present has already been through here; the
        // captions are not ended a second time.
        if (!isSpeaking) return;

        isSpeaking = false;
        Captions.End(this, speakerSource);
        speakerPFX.Stop();
        speakerPFX.IsEmissionOn = false;
        if (speakerTransform == null) return;

        speakerTransform.StopTweens();
        // A tween stopped halfway leaves the scale where it was, so it is set back by hand.
        speakerTransform.LocalScale = Vector3.One;
    }

    private void Invite()
    {
        scannedItemLabel.SceneObject.SetActive(false);
        instructionLabel.SceneObject.SetActive(true);
        ratingStars.SetActive(false);
    }

    private void CutShort()
    {
        if (presenting is null) return;

        Stop(presenting);
        presenting = null;
        FallSilent();
        Invite();
    }

    private void LowerVoice() => SetVoice(duckingVolume);
    private void RaiseVoice() => SetVoice(1f);

    private void SetVoice(float volume)
    {
        // A line under way is faded; in silence the volume is set at once, ready for the next
        // line.
        if (speakerSource.IsPlaying) speakerSource.ApplyVolumeFadeToValue(volume, SecondsToDuck);
        else speakerSource.VolumeScale = volume;
    }
}
