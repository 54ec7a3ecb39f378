/*
 * While enabled, asks BotManager's two lenses for a lowest and a highest local height, each only
 * if its flag is set. The request objects are kept in between, because they are what has to be
 * handed back on disabling.
 */
using QuillfenVR;

/// <summary>Keeps all bots higher or lower than they would float by themselves, as under a low roof.</summary>
public class BotFloatHeightLimitModifier : Component
{
    [Authored] private bool modifyMinHeight = true;
    [Authored] private float minHeightRequest = Bot.BOT_DEFAULT_MIN_LOCAL_Y;
    [Authored] private bool modifyMaxHeight = true;
    [Authored] private float maxHeightRequest = Bot.BOT_DEFAULT_MAX_LOCAL_Y;

    private LensRequest<float> minRequest, maxRequest;

    protected override void OnEnabled()
    {
        if (modifyMinHeight) BotManager.Instance.MinLocalYLens.AddRequest(minRequest = new(this, minHeightRequest, "Modifier"));
        if (modifyMaxHeight) BotManager.Instance.MaxLocalYLens.AddRequest(maxRequest = new(this, maxHeightRequest, "Modifier"));
    }

    protected override void OnDisabled()
    {
        // The manager may be gone first, as when a scene closes; then there is nothing to withdraw
        // from.
        if (BotManager.Instance)
        {
            BotManager.Instance.MinLocalYLens.RemoveRequest(minRequest);
            BotManager.Instance.MaxLocalYLens.RemoveRequest(maxRequest);
        }
        minRequest = maxRequest = null;
    }
}
