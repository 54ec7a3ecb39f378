/*
 * Shows one order, which the board hands over through SetOrderData, and ticks it when its goal is
 * completed. SetOrderData chooses between picture and sentence and sets the tick silently from the
 * order's present state. Only a goal completed while the card is enabled raises OnBecameComplete,
 * which the board uses for its effect.
 */
using QuillfenVR;

/// <summary>One order on the board: its picture, or a sentence, and a tick once it is done.</summary>
public class OrderCardController : Component
{
    [Authored] private SpriteRenderer fallbackSpriteRenderer, orderSpriteRenderer;
    [Authored] private SceneObject checkmark;
    [Authored] private Text fallbackLabel, optionalColorLabel;

    /// <summary>
    /// Raised for a completion seen live, not for an order that was already done when it was shown.
    /// </summary>
    public event Action<OrderCardController> OnBecameComplete;

    public OrderData OrderData { get; private set; }
    public Text OptionalColorLabel => optionalColorLabel;

    protected override void OnCreated() => SetComplete(isComplete: false, sendEvent: true);

    protected override void OnEnabled()
    {
        // Shows the order again, since a goal completed while the card was off was not heard.
        SetOrderData(OrderData);
        GoalManager.Instance?.OnGoalCompleted += Goals_OnGoalCompleted;
    }

    protected override void OnDisabled() => GoalManager.Instance?.OnGoalCompleted -= Goals_OnGoalCompleted;

    private void Goals_OnGoalCompleted(GoalData goal)
    {
        if (OrderData != null && OrderData.CompletionGoal == goal) SetComplete(isComplete: true, sendEvent: true);
    }

    public void ClearOrderData() => SetOrderData(null);

    public void SetOrderData(OrderData order)
    {
        OrderData = order;
        // Three cases: no order shows neither, an order with a sprite shows the picture, and one
        // without shows the sentence.
        bool hasPicture = order is { OrderSprite: not null }, hasSentence = order != null && !hasPicture;
        orderSpriteRenderer.Sprite = order?.OrderSprite;
        orderSpriteRenderer.SceneObject.SetActive(hasPicture);
        fallbackSpriteRenderer.SceneObject.SetActive(hasSentence);
        fallbackLabel.SceneObject.SetActive(hasSentence);
        // The goal's name is read here, so an order without a picture must have a goal.
        if (hasSentence) fallbackLabel.Value = $"To Complete {order.CompletionGoal.FriendlyName} you must give {order.FallbackOrderText}";
        if (optionalColorLabel != null)
        {
            optionalColorLabel.Enabled = order != null;
            if (order != null) (optionalColorLabel.Color, optionalColorLabel.Value) = (order.OptionalColor, order.OptionalColorText);
        }
        // No event here, or each new deal would celebrate orders that were done long ago.
        SetComplete(order is { IsComplete: true }, sendEvent: false);
    }

    public void SetComplete(bool isComplete, bool sendEvent)
    {
        checkmark.SetActive(isComplete);
        // Taking a tick away raises nothing, whatever sendEvent says.
        if (isComplete && sendEvent) OnBecameComplete?.Invoke(this);
    }

    public void OverrideSpriteScale(Vector3 scale) => orderSpriteRenderer.Transform.LocalScale = fallbackSpriteRenderer.Transform.LocalScale = scale;
}
