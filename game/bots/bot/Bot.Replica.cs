/*
 * Swaps the bot's body for a still copy and back. UpdateShouldBeReplica decides, SetIsReplica
 * carries out the change, and ShowReplica and ShowBody move the parts. The body must be active and
 * hang on the bot while it is copied; afterwards it is switched off and parked under the transient
 * scene root. isReplica tells the rest of the bot which of the two is in use, and
 * isForcingReplicaToBeHidden asks for a replica even near the player.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;

// From afar a still copy stands in for the body. The resort's own hosts do without: one sees them look around and work also from there.
public partial class Bot
{
    private bool isReplica, isForcingReplicaToBeHidden;

    public void SetUseReplicaOptimization(bool use)
    {
        // Switching off brings the body back at once. Switching on waits for the next
        // UpdateShouldBeReplica, as ForceUpdateReplica does nothing without a replica.
        if (use == useReplicaOptimization) return;

        useReplicaOptimization = use;
        ForceUpdateReplica();
    }

    /// <summary>Copies the body anew after its looks have changed.</summary>
    public void ForceUpdateReplica()
    {
        if (!isReplica) return;

        SetIsReplica(false, force: true);
        if (useReplicaOptimization) SetIsReplica(true, force: true);
    }

    /// <summary>A copy that nobody can see needs neither drawing nor moving.</summary>
    public void ForceHideReplica(bool hide)
    {
        if (hide == isForcingReplicaToBeHidden) return;

        // Set before the update, which reads it: hiding can turn a nearby bot into a replica
        // first.
        isForcingReplicaToBeHidden = hide;
        UpdateShouldBeReplica(force: false);
        // Needed for a bot that was a replica already, since SetIsReplica then returns without
        // touching it.
        if (isReplica) replicaBot.SceneObject.SetActive(!hide);
        if (fxContainer == null) return;

        fxContainer.SetActive(!(isReplica && hide));
        if (isReplica && hide) return;

        PlayLevitateEffect();
        OptimizeLevitateAudioSourceByDistance();
    }

    /// <summary>
    /// A bot occupied by an interaction keeps its body, even if hiding is asked for.
    /// </summary>
    private void UpdateShouldBeReplica(bool force) => SetIsReplica(
        useReplicaOptimization
        && replicaBot != null
        && CurrentInteractionState != InteractionStates.OccupiedByInteraction
        && (!IsPlayerHeadNearby || isForcingReplicaToBeHidden), force);

    private void SetIsReplica(bool value, bool force)
    {
        // Force repeats the change in the same state, which is how a replica gets copied anew.
        // Without a replicaBot the body stays.
        if (replicaBot == null || (value == isReplica && !force)) return;

        if (value) ShowReplica();
        else
        {
            replicaBot.Clear();
            replicaBot.SceneObject.SetActive(false);
            ShowBody();
        }
        physicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
        // Set before the effects and the levitate sound are brought up to date; the line after it
        // already reads the new value.
        isReplica = value;
        if (fxContainer != null) fxContainer.SetActive(!(isReplica && isForcingReplicaToBeHidden));
        OptimizeLevitateAudioSourceByDistance();
    }

    private void ShowReplica()
    {
        if (isLowPerformance) Hang(replicaBot.Transform);
        replicaBot.SceneObject.SetActive(true);
        // On a repeated copy the body is still parked and inactive, so it is fetched back first.
        if (!physicalBotRoot.ActiveSelf) ShowBody();
        UpdateReplica();

        // It is placed each frame, so the bot's body need not move as often.
        var away = this.GetTransientSceneRoot();
        // Hung on the bot above to get its place, the copy is let go only once it has been filled.
        if (isLowPerformance) replicaBot.Transform.SetParent(away);
        if (isForcingReplicaToBeHidden) replicaBot.SceneObject.SetActive(false);
        // Comes after UpdateReplica, which copies from this body.
        physicalBotRoot.SetActive(false);
        physicalBotRoot.Transform.SetParent(away, keepWorldPose: false);
    }

    private void ShowBody()
    {
        Hang(physicalBotRoot.Transform);
        physicalBotRoot.SetActive(true);
    }

    private void Hang(Transform part)
    {
        // Drops the old world pose on purpose: the part lands exactly on the bot, wherever it was
        // parked.
        part.SetParent(Transform, keepWorldPose: false);
        part.SetToDefaultPosRotScale();
    }

    public void UpdateReplica()
    {
        // Runs first, so that the copy takes the face as Cleanup leaves it.
        if (faceController != null) faceController.Cleanup();
        if (replicaBot != null) replicaBot.CopyFrom(physicalBotRoot.Transform, physicalBotRoot.Transform);
    }

    private void ReclaimReplica()
    {
        if (replicaBot != null) Hang(replicaBot.Transform);
    }

    // ---- hidden as a whole, as from a guest's camera ----

    public void ShowVisuals(bool show)
    {
        Show(bodyRenderer);
        Show(faceController);
        Show(screenGlowRenderer);
        Show(hatAttachPoint);
        Show(glassesAttachPoint);
        Show(leftMonocleAttachPoint);
        Show(rightMonocleAttachPoint);
        Show(levitateController);
        // Checked here because the location is read before Show can test for null.
        if (inventoryController != null) Show(inventoryController.InventoryLocation);
        Outfit.ShowArt(show);
        // Of the costume slots, just these two are switched here.
        ShowCostumeSlotVisuals(BotCostumeSlotType.None, show);
        ShowCostumeSlotVisuals(BotCostumeSlotType.Effect, show);

        void Show(Component part)
        {
            if (part != null) part.SceneObject.SetActive(show);
        }
    }

    public void ShowCostumeSlotVisuals(BotCostumeSlotType slot, bool show)
    {
        // A slot without an entry counts as empty.
        foreach (var piece in CurrentCostumePiecesBySlot.GetValueOrDefault(slot) ?? [])
            if (piece != null) piece.SceneObject.SetActive(show);
    }
}
