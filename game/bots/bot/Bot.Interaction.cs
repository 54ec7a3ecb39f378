/*
 * Lets the player start an interaction by waving at a bot, and passes the wave on to the brain.
 * Effects that wait for a wave have callbacks in pendingInteractions; whether one of them is
 * possible decides between CannotInteract and CouldInteract, while the two occupied states stay
 * until another state is set outright. Gaze switches the gesture listener on, a wave then reaches
 * WaveIdentified, and that marks the bot as occupied before it offers the wave to the waiting
 * callbacks. LookForGuest raises a separate event for a player who only looks or stands near.
 */
using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.Teleportation;

// The player talks to a bot by looking at it and waving.
public partial class Bot
{
    private const float FaceDistance = 0.5f, SecondsToNotice = 2.5f;
    private const float FarthestAside = 50f; // degrees from the middle of the player's view

    // Set in the template.
    [Authored] private GazeTargetController gazeTarget;
    [Authored] private CapsuleCollider gazeTargetCollider;
    [Authored] private HandGestureListener gestureListener;
    [Authored] private BodyPartItemCollectionZone bodyTouchZone;
    [Authored] private CollisionEvents bodyCollisionEvents;

    private readonly List<BrainCallback_BotInteraction> pendingInteractions = [];
    private bool isBeingGazedAt;
    /// <summary>
    /// The last moment at which nobody counted as a guest; LookForGuest measures the player's stay
    /// from here.
    /// </summary>
    private float lastWithoutGuest;
    private (float Radius, float Height)? originalGazeTargetSize;

    public event Action<Bot, HandGestureController> OnWasInteractedWith = delegate { };
    public event Action<Bot, InteractionStates> OnInteractionStateChanged = delegate { };

    /// <summary>Raised again and again, as long as there is somebody to greet.</summary>
    public event Action OnGuestNoticed;

    public InteractionStates CurrentInteractionState { get; private set; } = InteractionStates.CannotInteract;

    // ---- verbs ----

    public void WaitForInteraction(BrainEffectInstance effect, InteractionImportance importance) =>
        RegisterCallback(BrainCallback_BotInteraction.WhenNearby(effect, AutoUnregisterCallbackAndComplete, this, importance));

    public void WaitForInteractionFromZone(BrainEffectInstance effect, InteractionImportance importance, TeleportZoneData zone) =>
        RegisterCallback(BrainCallback_BotInteraction.WhenInZone(effect, AutoUnregisterCallbackAndComplete, this, importance, zone));

    public void WaitForInteractionWhileHoldingItem(BrainEffectInstance effect, WorldItemData item) =>
        RegisterCallback(BrainCallback_BotInteraction.WhileHoldingItem(effect, AutoUnregisterCallbackAndComplete, this, item));

    /// <summary>Until the player looks at the bot, or has stood before it for a moment in which nobody spoke.</summary>
    public void WaitForGuest(BrainEffectInstance effect) => RegisterCallback(new BrainCallback_BotGuest(effect, AutoUnregisterCallbackAndComplete, this));

    public void WaitForInteractionState(BrainEffectInstance effect, InteractionStates state) => WaitForInteractionState(effect, state, reverse: false);
    public void WaitForNotInteractionState(BrainEffectInstance effect, InteractionStates state) => WaitForInteractionState(effect, state, reverse: true);

    private void WaitForInteractionState(BrainEffectInstance effect, InteractionStates state, bool reverse)
    {
        // Reads as (current == state) != reverse. Waiting for not CouldInteract while at
        // CannotInteract gives false != true, so the effect completes at once.
        if (CurrentInteractionState == state != reverse) Complete(effect);
        else RegisterCallback(new BrainCallback_BotInteractionState(effect, AutoUnregisterCallbackAndComplete, this, state, reverse));
    }

    [BrainEffectOutcomes("true", "false")]
    public void IfInteractionState(BrainEffectInstance effect, InteractionStates state) =>
        Complete(effect, CurrentInteractionState == state ? "true" : "false");

    /// <summary>The bot is free for the next wave.</summary>
    public void FinishedInteracting(BrainEffectInstance effect)
    {
        // Worked out anew from the interactions still waiting.
        // UpdateCouldInteractBasedOnCurrentState comes here too, with no effect.
        SetInteractionState(IsAnyPendingInteractionPossible() ? InteractionStates.CouldInteract : InteractionStates.CannotInteract);
        Complete(effect);
    }

    public void ManuallyStartInteraction(BrainEffectInstance effect)
    {
        SetInteractionState(InteractionStates.OccupiedByInteraction);
        Complete(effect);
    }

    public void ManuallyMarkAsOccupied(BrainEffectInstance effect)
    {
        SetInteractionState(InteractionStates.OccupiedButNotInteracting);
        Complete(effect);
    }

    /// <summary>A factor of the size that the template gave it.</summary>
    public void SetGazeTriggerSize(BrainEffectInstance effect, float sizeMultiplier)
    {
        // Kept from the first call only, so factors don't pile up: 2 and then 3 gives three times
        // the template's size, not six, and 1 brings it back.
        originalGazeTargetSize ??= (gazeTargetCollider.Radius, gazeTargetCollider.Height);
        (gazeTargetCollider.Radius, gazeTargetCollider.Height) = (originalGazeTargetSize.Value.Radius * sizeMultiplier, originalGazeTargetSize.Value.Height * sizeMultiplier);
        Complete(effect);
    }

    public void PlayGeneralSuccessEffect(BrainEffectInstance effect, EffectLocation location)
    {
        var place = location == EffectLocation.Inventory ? inventoryController.InventoryLocation.Position : GetPosition() + (Transform.Forward * FaceDistance);
        if (TidewickWatchManager.Instance) OneShotEffectManager.Instance.PlayEffect(TidewickWatchManager.Instance.GeneralProgressEffect, place);
        Complete(effect);
    }

    // ---- state ----

    public void SetInteractionState(InteractionStates state)
    {
        if (state == CurrentInteractionState) return;

        // Set before the event, so that a listener that reads the property sees the new state.
        CurrentInteractionState = state;
        OnInteractionStateChanged(this, state);
        UpdateShouldBeReplica(force: false);
    }

    public bool IsAnyPendingInteractionPossible()
    {
        if (!Teleports) return false;

        foreach (var interaction in pendingInteractions)
            if (interaction.CanInteractFromHere) return true;
        return false;
    }

    /// <summary>A bot that is occupied stays so until its brain says otherwise.</summary>
    public void UpdateCouldInteractBasedOnCurrentState()
    {
        if (CurrentInteractionState is InteractionStates.CannotInteract or InteractionStates.CouldInteract) FinishedInteracting(null);
    }

    public InteractionImportance GetHighestImportanceOfPendingInteractions()
    {
        // Relies on the order of the enum's values. Silent is also the answer when nothing waits.
        var highest = InteractionImportance.Silent;
        foreach (var interaction in pendingInteractions)
            if (interaction.Importance > highest) highest = interaction.Importance;
        return highest;
    }

    internal void BeginWaiting(BrainCallback_BotInteraction interaction)
    {
        // One effect may wait only once; the second wait is logged and not added. Interactions
        // without an effect aren't compared.
        if (interaction.RequestingEffect is { } effect && pendingInteractions.Exists(p => p.RequestingEffect == effect))
        {
            Log.Error($"The same effect began waiting for an interaction twice: {interaction}", this);
            return;
        }
        // Added before the two updates, since the possible state is worked out from this list.
        pendingInteractions.Add(interaction);
        UpdateAttentionStateBasedOnInteractionPossibility();
        UpdateCouldInteractBasedOnCurrentState();
    }

    internal void StopWaiting(BrainCallback_BotInteraction interaction, bool wasInteraction)
    {
        if (!pendingInteractions.Remove(interaction)) Log.Error($"Interaction callback stopped waiting before it began: {interaction}", this);
        UpdateAttentionStateBasedOnInteractionPossibility();
        // After a wave the state stays occupied until the brain is done with the player. A wait
        // that ended otherwise may have been the last possible one, so CouldInteract may have to
        // fall back to CannotInteract.
        if (!wasInteraction) UpdateCouldInteractBasedOnCurrentState();
    }

    // ---- what the player does ----

    private void ListenToPlayer(bool listens)
    {
        // Each handler is taken off before it is put on, so calling this twice with true doesn't
        // make one gaze or wave count twice; with false it only takes off. Parts that the template
        // leaves unset are passed over.
        if (gazeTarget != null)
        {
            gazeTarget.OnGazeStart -= GazeStarted;
            gazeTarget.OnGazeEnd -= GazeEnded;
            if (listens) gazeTarget.OnGazeStart += GazeStarted;
            if (listens) gazeTarget.OnGazeEnd += GazeEnded;
        }
        if (gestureListener != null)
        {
            gestureListener.OnWaveIdentified -= WaveIdentified;
            if (listens) gestureListener.OnWaveIdentified += WaveIdentified;
        }
        if (bodyCollisionEvents != null)
        {
            bodyCollisionEvents.OnEnterCollision -= BodyHit;
            if (listens) bodyCollisionEvents.OnEnterCollision += BodyHit;
        }
        if (bodyTouchZone != null)
        {
            bodyTouchZone.OnFirstHandEntered -= FirstHandTouches;
            bodyTouchZone.OnLastHandExited -= LastHandLeft;
            if (listens) bodyTouchZone.OnFirstHandEntered += FirstHandTouches;
            if (listens) bodyTouchZone.OnLastHandExited += LastHandLeft;
        }
        // Leaves the method, so handlers for other parts must be dealt with above this line.
        if (bodyVisibilityEvents == null) return;

        bodyVisibilityEvents.OnObjectBecameVisible -= BodyVisibilityChanged;
        bodyVisibilityEvents.OnObjectBecameInvisible -= BodyVisibilityChanged;
        if (listens) bodyVisibilityEvents.OnObjectBecameVisible += BodyVisibilityChanged;
        if (listens) bodyVisibilityEvents.OnObjectBecameInvisible += BodyVisibilityChanged;
    }

    private void BodyVisibilityChanged(VisibilityEvents body) => UpdateIdleAnimationBasedOnState();
    private void GazeStarted(GazeTargetController target) => SetGazedAt(true);
    private void GazeEnded(GazeTargetController target) => SetGazedAt(false);

    private void SetGazedAt(bool isGazedAt)
    {
        isBeingGazedAt = isGazedAt;
        if (gestureListener != null) gestureListener.Enabled = isGazedAt;
        UpdateAttentionStateBasedOnInteractionPossibility();
    }

    private void LookForGuest()
    {
        // True while the wearer's wristband speaks and somebody waits for a guest. It keeps both a
        // look and a long stay from counting.
        bool hearsCall = OnGuestNoticed is not null && WristbandUser.Wearer is { Band.IsSpeaking: true };
        // Any one of these starts the count afresh. The angle lies between where the head points
        // and where the bot is: 50 degrees aside still counts, 51 doesn't.
        if (OnGuestNoticed is null
            || hearsCall
            || !IsPlayerHeadNearby
            || BotVoiceController.IsAnyoneSpeaking
            || playerHead == null
            || Vector3.Angle(playerHead.Forward, positionThisFrame - playerHead.Position) > FarthestAside)
        {
            lastWithoutGuest = Time.Now;
        }
        // A look counts at once, a stay only after 2.5 seconds without a reset: reset at 10, it
        // counts from just past 12.5. From then on each call raises the event, until the next
        // reset.
        if ((isBeingGazedAt && !hearsCall) || Time.Now > lastWithoutGuest + SecondsToNotice) OnGuestNoticed?.Invoke();
    }

    /// <summary>From far away, too, when the player has picked this one to wave to.</summary>
    internal bool IsPlayerWithinCall => IsPlayerHeadNearby || (gazeTarget != null && gazeTarget.IsMeant);

    /// <summary>
    /// Without a voice controller there is no speech to ask about, so only the waiting interactions
    /// decide.
    /// </summary>
    public bool IsWavePermitted() => IsAnyPendingInteractionPossible() && (voiceController == null || voiceController.DoesCurrentSpeechAllowWaving());

    private void WaveIdentified(HandGestureListener listener, HandGestureController hand)
    {
        if (!IsWavePermitted()) return;

        worldItem.Report(WorldEvents.BOT_GAZED_AT);
        OnWasInteractedWith(this, hand);
        // Occupied before anybody goes on: a brain may be done with the player at once.
        SetInteractionState(InteractionStates.OccupiedByInteraction);
        // Goes through a copy, because a wave that is taken can make its interaction leave the
        // list through StopWaiting, and changing a list while it is being enumerated throws.
        foreach (var interaction in pendingInteractions.ToArray()) interaction.OfferWave(hand);
    }
}
