/*
 * Lets brain effects dress a guest at random, test an item against a collection, speak task
 * responses and wait for causes. Each method gets the effect that asked, and ends it at once
 * through Complete or hands it on to a callback or to the robot. Guests speak through Say, the
 * tube's robot through a method of his own. Both draw their lines from infiniteModeManager, which
 * knows none until InitializeTask has run; a response it can't find ends as Skipped.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets the brains of endless tasks dress their guests, and speak through them.</summary>
public class BrainControlledModule_InfiniteMode : BrainControlledModule
{
    private const string Finished = "Finished", Interrupted = "Interrupted", Skipped = "Skipped";

    [Authored] private InfiniteModeManager infiniteModeManager;

    public void RandomizeBotCostume(BrainEffectInstance requestingEffect, UniqueObjectData bot)
    {
        // A bot that can't be found changes nothing, but the effect is still completed below.
        if (UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(bot) is { } guest)
        {
            // Somebody new, who has nothing of the guest before.
            foreach (var slot in guest.CurrentCostumePiecesBySlot.Keys.ToArray()) guest.RemoveCostumePiecesFromSlot(null, slot, BotCostumeRemovalMethod.Destroy);
            guest.ChangeCostume(null, infiniteModeManager.GetRandomBotCostumeData(out string name, out string description), playEffects: false);
            // The old name and description are taken off by their source, the guest, before new
            // ones are added under that same source. This lets the method run again for a guest
            // who was dressed before.
            guest.WorldItem.RemoveNameAffixes(guest);
            guest.WorldItem.RemoveOverrideDescription(guest);
            guest.WorldItem.AddNameAffix(new AffixAndType(name, NameAffixes.Name), guest);
            guest.WorldItem.AddOverrideDescription(description, guest);
        }
        Complete(requestingEffect);
    }

    /// <summary>
    /// The two strings passed to Complete have to match the outcomes listed here, so change them
    /// together.
    /// </summary>
    [BrainEffectOutcomes("True", "False")]
    public void DetermineIfWIDIsInWIDCollection(BrainEffectInstance requestingEffect, WorldItemDataCollection collection, WorldItemData item) =>
        Complete(requestingEffect, collection.Contains(item, topLevelSearch: true) ? "True" : "False");

    /// <summary>
    /// Passing null as the speaker makes Say use the guest whom the line itself names.
    /// </summary>
    [BrainEffectOutcomes(Finished, Interrupted, Skipped)]
    public void PlayBotsTaskResponse(BrainEffectInstance requestingEffect, string response, WorldItemData item = null) =>
        Say(requestingEffect, response, item, null);

    /// <summary>Another says it than the guest whom the line belongs to.</summary>
    [BrainEffectOutcomes(Finished, Interrupted, Skipped)]
    public void PlayTaskResponseFromBot(BrainEffectInstance requestingEffect, string response, WorldItemData item, UniqueObjectData speaker) =>
        Say(
            requestingEffect,
            response,
            item,
            speaker != null && UniqueObjectManager.Instance.UniqueObjectExists(speaker)
                ? UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(speaker)
                : null);

    /// <summary>
    /// A given speaker goes before the guest of the line. The conditions run in order, so a
    /// response that varies has already moved on to its next line even if no bot is then found to
    /// say it.
    /// </summary>
    private void Say(BrainEffectInstance effect, string response, WorldItemData item, Bot speaker)
    {
        if (infiniteModeManager.TryGetBotResponse(response, item, out var actions, out var guest)
            && (speaker ?? guest) is { } bot
            && bot.PlayBotActionDataList(actions, BotVoiceController.VOImportance.OverrideAllSpeakers, BotVoiceController.VOType.Normal))
        {
            // The effect stays open while the actions play, and the callback completes it.
            // Complete is called here only when nothing began to play.
            RegisterCallback(new BrainCallback_PlayBotActionList(effect, AutoUnregisterCallbackAndComplete, bot.VoiceController, actions));
        }
        else Complete(effect, Skipped);
    }

    /// <summary>Out of the tube's screen.</summary>
    [BrainEffectOutcomes(Finished, Interrupted, Skipped)]
    public void PlayDeliveryBotTaskResponse(BrainEffectInstance requestingEffect, string response, WorldItemData item = null)
    {
        // The robot is checked first, so that no line is drawn when there is none. The guest whom
        // the line names is dropped, since the robot says it whoever it was meant for.
        if (infiniteModeManager.DeliveryBot is { } robot && infiniteModeManager.TryGetBotResponse(response, item, out var actions, out _))
            robot.TryPlayBotActionDataList(actions, requestingEffect);
        else Complete(requestingEffect, Skipped);
    }

    /// <summary>Causes that depend on what was drawn for the task.</summary>
    public void WaitForCustomCauseGroup(BrainEffectInstance requestingEffect, CustomBrainCauseGroup causeGroup) =>
        RegisterCallback(new BrainCallback_CauseGroup(requestingEffect, AutoUnregisterCallbackAndComplete, causeGroup.ConvertToRegularCauseGroup()));
}
