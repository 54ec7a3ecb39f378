/*
 * Passes the effects of brains on to a DeliveryBotController. Screen, tube and trade effects
 * change something there and complete in the same call. A line to speak takes its effect along
 * instead, and the controller completes it once he has spoken.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets brains use the tube, and the robot at its end.</summary>
public class BrainControlledModule_Deliveries : BrainControlledModule
{
    [Authored] private DeliveryBotController deliveryBotController;

    /// <summary>
    /// Its value is false, and the controller's lens wants all wishes true, so this one alone
    /// closes the tube.
    /// </summary>
    private LensRequest<bool> preventTubeUseRequest;

    protected override void OnCreated()
    {
        base.OnCreated();
        preventTubeUseRequest = new(this, false, "Brain Module Preventing Tube Use");
    }

    public void SetScreenShown(BrainEffectInstance requestingEffect, bool showScreen)
    {
        deliveryBotController.SetScreenShown(showScreen);
        Complete(requestingEffect);
    }

    /// <summary>Waits for ever if he keeps silent.</summary>
    [BrainEffectOutcomes("Finished", "Interrupted")]
    public void PlayBotActionData(BrainEffectInstance requestingEffect, BotActionData botActionData) =>
        deliveryBotController.TryPlayBotActionData(botActionData, requestingEffect);

    public void SetTubeUsable(BrainEffectInstance requestingEffect, bool tubeIsUsable)
    {
        // Takes back this module's own wish only: the tube stays closed while another request is
        // still false.
        if (tubeIsUsable) deliveryBotController.CanUseTubeLens.RemoveRequest(preventTubeUseRequest);
        else deliveryBotController.CanUseTubeLens.AddRequest(preventTubeUseRequest);
        Complete(requestingEffect);
    }

    public void AddTradeOverride(BrainEffectInstance requestingEffect, DeliveryItemTradeData tradeData)
    {
        deliveryBotController.AddTradeOverride(tradeData.ItemTrade);
        Complete(requestingEffect);
    }

    public void RemoveTradeOverride(BrainEffectInstance requestingEffect, DeliveryItemTradeData tradeData)
    {
        deliveryBotController.RemoveTradeOverride(tradeData.ItemTrade);
        Complete(requestingEffect);
    }
}
