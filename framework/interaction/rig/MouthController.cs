/*
 * Turns what enters the zones of a mouth into bites, sips, breaths and licks, with sounds, events
 * and, for the player, a face. OnEnabled subscribes to the zones that the support flags allow, and
 * OnDisabled undoes the same set, so the flags must not change in between. OnFrame then runs the
 * timers that space out bites and licks and notice when drinking has stopped. The sounds share one
 * audio source, and currentMouthSoundType decides which of them may interrupt another. A bite goes
 * to the item, which answers through _SendBiteEvents.
 */
using System.Globalization;
using QuillfenVR.Audio;

namespace QuillfenVR;

/// <summary>Lets a head eat, drink, blow and lick, each through a zone of its own. The player's mouth also makes faces.</summary>
public class MouthController : Component
{
    /// <summary>
    /// Says who holds the single audio source. Eating and Other keep drinking away, a bite may cut
    /// off a lick, and a lick waits for the source to fall silent.
    /// </summary>
    public enum MouthSoundTypes { None, Glug, Eating, Other, Licking }

    /// <summary>
    /// The item's own AdditionalEatingTimePerBite comes on top: 0.5 more makes 0.95 seconds until
    /// the next bite.
    /// </summary>
    public const float SECS_BETWEEN_BITES_WHEN_HELD_IN_MOUTH = 0.45f;

    private const float MostAskew = -0.75f, Still = 0.03f; // a held thing moves into the face or not at all
    /// <summary>
    /// Below this quantity in the zone a fluid makes sounds but raises no event.
    /// </summary>
    private const int NUM_OF_FLUID_UNITS_TO_BE_CONSUMED = 50;
    /// <summary>
    /// Pours less than SecondsUntilDrunk apart count as one drink. GlugLength is how long the sound
    /// outlasts the latest pour before it fades.
    /// </summary>
    private const float SecondsUntilDrunk = 0.3f, GlugLength = 0.2f, GlugFade = 0.2f;
    private const float PauseAfterLick = 0.2f, PauseWithoutLick = 2f;

    [Authored] private WorldItem headWorldItem;
    [Authored] private AudioSourceHelper mouthQuillfenAudioSource;
    [Authored] private MouthInteractionAudioMatrix mouthInteractionAudioMatrix;
    [Authored] private bool mouthBelongsToPlayer = true;
    [Authored] private bool supportEating = true;
    [Authored] private EdibleItemCollectionZone edibleItemCollectionZone;
    [Authored] private bool supportDrinking = true;
    [Authored] private ParticleCollectionZone drinkingParticleCollectionZone;
    [Authored] private bool supportBlowing = true;
    [Authored] private BlowableItemCollectionZone blowableItemCollectionZone;
    [Authored] private bool supportLicking = true;
    [Authored] private LickableItemCollectionZone lickableItemCollectionZone;

    /// <summary>
    /// Names and values belong together by index. ReportBite overwrites the values at each bite
    /// instead of making a new array.
    /// </summary>
    private readonly string[] analyticDataStrings = [AnalyticsEvents.DATA_ITEM_NAME, AnalyticsEvents.DATA_ITEM_VOLUME];
    private readonly string[] analyticEventStrings = new string[2];
    private MouthSoundTypes currentMouthSoundType;
    /// <summary>
    /// The latest fluid poured. A drink of several fluids is summed up and reported under this one.
    /// </summary>
    private WorldItemData drinkWID;
    /// <summary>
    /// Seconds that are left, except for drinkAmount, which is a quantity. The timers count down in
    /// the frame updates.
    /// </summary>
    private float drinkAmount, drinkTime, glugTime, nextAutomaticBiteTimer, nextAutomaticLickTimer;
    /// <summary>
    /// Stays null for a head without an avatar, and SetEmote then does nothing.
    /// </summary>
    private PlayerAvatarController avatar;
    private LensRequest<PlayerAvatarEmote> drinkingEmoteRequest, blowingEmoteRequest, eatingEmoteRequest;

    /// <summary>Another millilitre of a fluid, of which the player has had a good sip by now.</summary>
    public event Action<WorldItemData> OnFluidConsumed;
    public event Action<EdibleItem> OnBiteTaken;

    /// <summary>An item of a known kind was eaten up.</summary>
    public event Action<EdibleItem> OnEdibleItemConsumed;

    /// <summary>Each frame while it is blown on.</summary>
    public event Action<BlowableItem> OnBlowableBlown;

    public bool MouthBelongsToPlayer => mouthBelongsToPlayer;
    public EdibleItemCollectionZone EdibleItemCollectionZone => edibleItemCollectionZone;
    public ParticleCollectionZone DrinkingParticleCollectionZone => drinkingParticleCollectionZone;
    public BlowableItemCollectionZone BlowableItemCollectionZone => blowableItemCollectionZone;
    public LickableItemCollectionZone LickableItemCollectionZone => lickableItemCollectionZone;

    /// <summary>Where the lips are. The component itself may sit in the middle of the head.</summary>
    public Vector3 Position => (edibleItemCollectionZone != null ? edibleItemCollectionZone.Transform : Transform).Position;

    /// <summary>Between one bite and the next.</summary>
    public bool IsChewing => nextAutomaticBiteTimer > 0f;

    /// <summary>Whether something would happen to an item that gets here.</summary>
    public bool CanTaste(WorldItem item) => FindTaste(item) != null;

    /// <summary>The item, or what lies on it and can be tasted: the top scoop of an ice cream.</summary>
    public WorldItem FindTaste(WorldItem item)
    {
        // The item itself goes before its load. Of the load, the last thing on each attach point
        // is looked at, one level deep, and the first that can be tasted wins.
        if (Tastes(item)) return item;
        if (item.GetPropertyItem<AttachItem>() is not { } carrier) return null;

        foreach (var point in carrier.AttachPoints)
            if (point.HasChildren && Tastes(point.LastAttachedItem.WorldItem)) return point.LastAttachedItem.WorldItem;
        return null;
    }

    /// <summary>
    /// A property counts if it is active and this mouth supports it. Things for the face count
    /// whatever the flags say.
    /// </summary>
    private bool Tastes(WorldItem item) =>
        (supportEating && item.GetPropertyItem<EdibleItem>() is { IsActive: true })
        || (supportLicking && item.GetPropertyItem<LickableItem>() is { IsActive: true })
        || (supportBlowing && item.GetPropertyItem<BlowableItem>() is { IsActive: true })
        || item.Get<IForTheFace>() is not null;

    private static HeadController PlayersHead => Rig?.Head;

    protected override void OnEnabled()
    {
        // The requests must exist before the zones are gone through below, since BlowableItemEnter
        // already uses one.
        drinkingEmoteRequest = new(this, PlayerAvatarEmote.Drinking);
        blowingEmoteRequest = new(this, PlayerAvatarEmote.Drinking); // there is no face for blowing
        eatingEmoteRequest = new(this, PlayerAvatarEmote.Eating);
        if (supportEating) edibleItemCollectionZone.OnPropertyItemEntered += EdibleItemEnter;
        if (supportDrinking)
        {
            drinkingParticleCollectionZone.OnParticleQuantityUnitAdded += ItemUnitPouredIntoMouth;
            drinkingParticleCollectionZone.OnParticleIsCollecting += ItemIsBeingPoured;
        }
        if (supportBlowing)
        {
            blowableItemCollectionZone.OnPropertyItemEntered += BlowableItemEnter;
            blowableItemCollectionZone.OnPropertyItemExited += BlowableItemExit;
            // Items that were in the zone before the subscription raise no event, so they are
            // entered by hand. The copy guards against a handler that changes the list. Eating
            // needs no such step, as UpdateEating goes through its zone anyway.
            foreach (var item in blowableItemCollectionZone.CollectionList.ToArray()) BlowableItemEnter(item);
        }
        if (supportLicking)
        {
            lickableItemCollectionZone.OnPropertyItemEntered += LickableItemEnter;
            lickableItemCollectionZone.OnPropertyItemExited += LickableItemExit;
            foreach (var item in lickableItemCollectionZone.CollectionList.ToArray()) LickableItemEnter(item);
        }
    }

    protected override void OnStarted() => avatar = PlayersHead.Alive is { } head ? head.Avatar : null;

    protected override void OnDisabled()
    {
        // The faces are taken back first, as no frame update will do it while the component is
        // off.
        foreach (var request in (LensRequest<PlayerAvatarEmote>[])[drinkingEmoteRequest, blowingEmoteRequest, eatingEmoteRequest]) SetEmote(request, false);
        if (supportEating) edibleItemCollectionZone.OnPropertyItemEntered -= EdibleItemEnter;
        if (supportDrinking)
        {
            drinkingParticleCollectionZone.OnParticleQuantityUnitAdded -= ItemUnitPouredIntoMouth;
            drinkingParticleCollectionZone.OnParticleIsCollecting -= ItemIsBeingPoured;
        }
        if (supportBlowing)
        {
            blowableItemCollectionZone.OnPropertyItemEntered -= BlowableItemEnter;
            blowableItemCollectionZone.OnPropertyItemExited -= BlowableItemExit;
            // Ends the blowing for what is still in the zone. The handler is already gone, so each
            // item would otherwise wait for its end.
            foreach (var item in blowableItemCollectionZone.CollectionList.ToArray()) BlowableItemExit(item);
        }
        if (supportLicking)
        {
            lickableItemCollectionZone.OnPropertyItemEntered -= LickableItemEnter;
            lickableItemCollectionZone.OnPropertyItemExited -= LickableItemExit;
            foreach (var item in lickableItemCollectionZone.CollectionList.ToArray()) LickableItemExit(item);
        }
    }

    protected override void OnFrame()
    {
        if (supportDrinking) UpdateDrink();
        // Runs even without drinking, because PlayOtherMouthSounds uses the same timer to end its
        // sound.
        UpdateGlug();
        if (supportEating) UpdateEating();
        if (supportBlowing) UpdateBlowing();
        if (supportLicking) UpdateLicking();
    }

    private void SetEmote(LensRequest<PlayerAvatarEmote> request, bool isShown)
    {
        if (!mouthBelongsToPlayer || avatar == null) return;

        if (isShown) avatar.EmoteLens.AddRequest(request);
        else avatar.EmoteLens.RemoveRequest(request);
    }

    // ---- sounds, one at a time ----
    private void StartSound(MouthSoundTypes type, SoundClip clip, bool loop = false)
    {
        // The new sound takes over the source. The old volume curve has to stop before the volume
        // is reset, or a running fade could go on with the new clip.
        currentMouthSoundType = type;
        mouthQuillfenAudioSource.StopVolumeCurve();
        mouthQuillfenAudioSource.VolumeScale = 1f;
        mouthQuillfenAudioSource.Stop();
        mouthQuillfenAudioSource.Loop = loop;
        if (clip != null) mouthQuillfenAudioSource.Play(clip);
        // A single clip frees the mouth after its length, a missing one after 0 seconds. A loop
        // has no end of its own and is left to UpdateGlug.
        if (!loop) TimeManager.Invoke(ResetCurrentMouthSoundType, clip == null ? 0f : clip.Length);
    }

    public void ResetCurrentMouthSoundType()
    {
        // The timer of an earlier clip can come due while a drinking loop plays. The loop keeps
        // its type, so that UpdateGlug can still end it.
        if (currentMouthSoundType != MouthSoundTypes.Glug) currentMouthSoundType = MouthSoundTypes.None;
    }

    /// <summary>Burps, sighs and the like: heard at once, whatever the mouth does.</summary>
    public void PlayOtherMouthSounds(SoundClip clip)
    {
        StartSound(MouthSoundTypes.Other, clip);
        // Lets UpdateGlug close the sound when the clip is over. The clip must not be null, as its
        // length is read here.
        glugTime = clip.Length;
    }

    private void DoBiteSoundForWorldItem(WorldItemData kind)
    {
        // While this type is set, UpdateEating takes no further bite. Items without data are eaten
        // silently.
        if (kind != null && currentMouthSoundType is MouthSoundTypes.None or MouthSoundTypes.Licking)
            StartSound(MouthSoundTypes.Eating, mouthInteractionAudioMatrix.GetBiteAudioClip(kind));
    }

    /// <summary>Starts the sound of drinking, or keeps it up.</summary>
    private void GlugSound(WorldItemData fluid)
    {
        if (currentMouthSoundType is MouthSoundTypes.Eating or MouthSoundTypes.Other) return;
        // A lick, or the tail of a fading sound, is heard out before drinking starts.
        if (mouthQuillfenAudioSource.IsPlaying && currentMouthSoundType != MouthSoundTypes.Glug) return;

        if (!mouthQuillfenAudioSource.IsPlaying) StartSound(MouthSoundTypes.Glug, mouthInteractionAudioMatrix.GetDrinkingAudioClip(fluid), loop: true);
        // Each pour sets the time anew, so the loop lasts until 0.2 seconds after the last one.
        glugTime = GlugLength;
        SetEmote(drinkingEmoteRequest, true);
    }

    private void UpdateGlug()
    {
        if (glugTime <= 0f) return;

        glugTime -= Time.Delta;
        if (glugTime > 0f) return;

        glugTime = 0f;
        SetEmote(drinkingEmoteRequest, false);
        // A bite may have taken over the source meanwhile, and its sound must not be faded out.
        if (currentMouthSoundType is not (MouthSoundTypes.Glug or MouthSoundTypes.Other)) return;

        mouthQuillfenAudioSource.Loop = false;
        mouthQuillfenAudioSource.FadeOutAndStop(GlugFade);
        currentMouthSoundType = MouthSoundTypes.None;
    }

    // ---- drinking ----
    private void ItemIsBeingPoured(ParticleCollectionZone zone, WorldItemData fluid, float quantity)
    {
        drinkWID = fluid;
        drinkAmount += quantity;
        // Starts the wait again, so UpdateDrink reports once the flow has ceased for this long.
        drinkTime = SecondsUntilDrunk;
        GlugSound(fluid);
    }

    private void ItemUnitPouredIntoMouth(ParticleCollectionZone zone, WorldItemData fluid)
    {
        GlugSound(fluid);
        // Once the zone holds enough of this fluid, each further unit raises the events.
        if (zone.GetQuantityOfFluidOfTypeInContainer(fluid) < NUM_OF_FLUID_UNITS_TO_BE_CONSUMED) return;

        WorldEventsManager.Instance?.EventOccurredItemAppliedToItem(fluid, headWorldItem.Data, WorldEvents.ADDED_TO);
        OnFluidConsumed?.Invoke(fluid);
    }

    private void UpdateDrink()
    {
        if (drinkTime <= 0f) return;

        drinkTime -= Time.Delta;
        if (drinkTime > 0f) return;

        // One report for the whole drink: three pours of 10 in quick succession give 30. Other
        // mouths clear the sum without a report.
        if (mouthBelongsToPlayer) WorldEventsManager.Instance?.EventOccurredSingleItemWithAmount(drinkWID, WorldEvents.FINISHED_DRINKING, drinkAmount);
        drinkAmount = drinkTime = 0f;
    }

    // ---- eating ----
    private void EdibleItemEnter(EdibleItem item)
    {
        // Bites on arrival without waiting for the next frame, unless the pause after the last
        // bite is still running.
        if (nextAutomaticBiteTimer <= 0f) BiteIfReady(item);
    }

    /// <summary>At most one bite a frame, and none while the last one is still heard.</summary>
    private void UpdateEating()
    {
        if (nextAutomaticBiteTimer > 0f) nextAutomaticBiteTimer -= Time.Delta;
        if (nextAutomaticBiteTimer > 0f) return;

        if (currentMouthSoundType != MouthSoundTypes.Eating)
        {
            // The return ends the loop right after a bite, which may have changed the list.
            foreach (var item in edibleItemCollectionZone.CollectionList)
                if (item != null && BiteIfReady(item)) return;
        }
        // Reached when the pause is over and nothing was bitten, so the face lasts through a row
        // of bites.
        SetEmote(eatingEmoteRequest, false);
    }

    /// <summary>Bites an item, or what it is a part of.</summary>
    private bool BiteIfReady(EdibleItem item)
    {
        var bitten = IsReady(item) ? item : SearchForValidParentEdibleItem(item);
        if (bitten == null) return false;

        ForceTakeBiteOfEdibleItem(bitten);
        return true;
    }

    /// <summary>
    /// Skips the checks for readiness and movement that BiteIfReady makes. The pause starts even if
    /// the item gave no bite. The item must not be null.
    /// </summary>
    public void ForceTakeBiteOfEdibleItem(EdibleItem item)
    {
        TakeBiteOfEdibleItem(item);
        nextAutomaticBiteTimer = item.AdditionalEatingTimePerBite + SECS_BETWEEN_BITES_WHEN_HELD_IN_MOUTH;
    }

    private bool IsReady(EdibleItem item)
    {
        if (!item.IsActive) return false;
        // For the player, a thing in the hand has to come towards the face or rest there. One that
        // is not in the hand is refused while a desktop player bends to reach. Other mouths skip
        // both tests.
        if (mouthBelongsToPlayer && (item.PickupableItem is { IsCurrInHand: true } ? !CheckItemVelocity(item) : DesktopPlayer.BendsToReach)) return false;

        // A part of something edible is left to SearchForValidParentEdibleItem, which finds the
        // whole. The player also can't eat what is still inside a packing item.
        return !item.DoesHaveAEdibleItemParent() && !(mouthBelongsToPlayer && item.GetAbove<IPacksThings>() is not null);
    }

    /// <summary>What a hand only carries past the face is no food yet.</summary>
    private bool CheckItemVelocity(EdibleItem item)
    {
        // A held thing moves with its hand, so the hand's speed comes first, then that of the
        // body. Without either it counts as at rest.
        var velocity = item.GrabbableItem is { IsCurrInHand: true } held ? held.CurrInteractableHand.GrabbedItemCurrVelocity
            : item.GrabbableItem is { Rigidbody: { } body } && body ? body.Velocity
            : Vector3.Zero;
        // Taking off the head's own speed lets a player walk while eating.
        var towardsHead = headWorldItem.Transform.ToLocalVector(velocity - PlayersHead.HeadVelocity);
        float speed = towardsHead.Length;
        // The test for stillness comes first and keeps a speed of 0 out of the division. The rest
        // is the share of the movement along the head's backward axis: (0, 0.3, -0.4) has a speed
        // of 0.5 and gives -0.8, which passes, while (0.3, 0, -0.3) gives about -0.71 and fails.
        return speed < Still || towardsHead.z / speed <= MostAskew;
    }

    private EdibleItem SearchForValidParentEdibleItem(EdibleItem item)
    {
        if (item.PhysicsItem == null) return null;

        for (var at = item.PhysicsItem.PhysicsItemParent; at != null; at = at.PhysicsItemParent)
        {
            // Climbs through edible parents without a gap. A parent that is in the zone itself
            // ends the search, because UpdateEating meets it there on its own.
            if (EdibleItem.EdibleOf(at) is not { } parent || edibleItemCollectionZone.CollectionList.Contains(parent)) return null;
            if (IsReady(parent)) return parent;
        }
        return null;
    }

    private void TakeBiteOfEdibleItem(EdibleItem item)
    {
        if (item == null || item.IsFullyConsumed) return;

        // Reported before the bite, so that the volume is the one the item had until then.
        if (mouthBelongsToPlayer) ReportBite(item);
        SetEmote(eatingEmoteRequest, true);
        // Read before the bite, which may use up the item.
        var kind = item.WorldItem.Data;
        if (item.TakeBite(this) != EdibleItem.BiteResultType.NoBite) DoBiteSoundForWorldItem(kind);
    }

    private void ReportBite(EdibleItem item)
    {
        // The share of one bite: a volume of 0.3 in 6 bites gives 0.05. An item without physics
        // reports 0.
        float volume = item.PhysicsItem == null ? 0f : item.PhysicsItem.LocalVolume / item.TotalNumOfBites;
        analyticEventStrings[0] = item.WorldItem.ItemName;
        // Keeps the decimal point the same in every language of the system.
        analyticEventStrings[1] = volume.ToString(CultureInfo.InvariantCulture);
        AnalyticsManager.CustomEvent(AnalyticsEvents.EVENT_EAT, analyticDataStrings, analyticEventStrings);
    }

    /// <summary>Called by an item for each bite that this mouth takes.</summary>
    public void _SendBiteEvents(EdibleItem item, bool isFullyConsumed)
    {
        // Listeners hear of the bite before they hear that the item is gone. An item without data
        // still counts as used by the head, but raises no OnEdibleItemConsumed.
        OnBiteTaken?.Invoke(item);
        if (!isFullyConsumed) return;

        headWorldItem.Report(WorldEvents.USED);
        if (item.WorldItem.Data != null) OnEdibleItemConsumed?.Invoke(item);
    }

    // ---- blowing ----
    private void BlowableItemEnter(BlowableItem item)
    {
        SetEmote(blowingEmoteRequest, true);
        item._NotifyBlowBegin(blowableItemCollectionZone.Transform);
    }

    private void BlowableItemExit(BlowableItem item)
    {
        SetEmote(blowingEmoteRequest, false);
        item._NotifyBlowEnd(blowableItemCollectionZone.Transform);
    }

    private void UpdateBlowing()
    {
        var items = blowableItemCollectionZone.CollectionList;
        // Goes by index and reads the count anew at each step, since an item may leave the list
        // while it is being notified.
        for (int i = 0; i < items.Count && items[i].WorldItem != headWorldItem; i++)
        {
            var item = items[i];
            item._NotifyBlowUpdate(blowableItemCollectionZone.Transform);
            OnBlowableBlown?.Invoke(item);
        }
    }

    // ---- licking ----
    private void LickableItemEnter(LickableItem item) => item._NotifyStartLick(this);
    private void LickableItemExit(LickableItem item) => item._NotifyEndLick(this);

    private void UpdateLicking()
    {
        if (nextAutomaticLickTimer > 0f) nextAutomaticLickTimer -= Time.Delta;
        if (lickableItemCollectionZone.Count == 0 || nextAutomaticLickTimer > 0f) return;
        // Does not reset the timer, so a lick follows as soon as the mouth is quiet.
        if (currentMouthSoundType is MouthSoundTypes.Glug or MouthSoundTypes.Eating or MouthSoundTypes.Licking || mouthQuillfenAudioSource.IsPlaying) return;

        if (FindNearestLickable() is not { } nearest)
        {
            // Spares the search through the colliders for 2 seconds when the zone holds nothing
            // that qualifies.
            nextAutomaticLickTimer = PauseWithoutLick;
            return;
        }
        var clip = mouthInteractionAudioMatrix.GetLickingAudioClip(nearest.WorldItem.Data);
        StartSound(MouthSoundTypes.Licking, clip);
        // A clip of 1 second leads to the next lick after 1.2 seconds. Without a clip the pause
        // alone remains.
        nextAutomaticLickTimer = (clip == null ? 0f : clip.Length) + PauseAfterLick;
    }

    private LickableItem FindNearestLickable()
    {
        LickableItem nearest = null;
        // Any real distance beats infinity, so the first usable collider is taken. Without one the
        // result is null.
        float nearestDistance = float.PositiveInfinity;
        var mouth = Position;
        foreach (var item in lickableItemCollectionZone.CollectionList)
        {
            if (item.GrabbableItem is not { PhysicsItem: { } body }) continue; // part of the furniture

            foreach (var collider in body.AllColliders)
            {
                // Triggers and inactive colliders are no surface that could be licked.
                if (collider == null || collider.IsTrigger || !collider.IsActive) continue;

                // Squared lengths have the same order as lengths, so the root is not needed. On a
                // tie the later collider wins.
                float distance = (collider.ClosestPoint(mouth) - mouth).LengthSquared;
                if (distance <= nearestDistance) (nearest, nearestDistance) = (item, distance);
            }
        }
        return nearest;
    }
}
