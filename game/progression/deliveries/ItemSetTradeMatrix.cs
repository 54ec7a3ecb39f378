/// <summary>What the robot at the end of the tube always trades.</summary>
[Content(Home = "VEROdirav")]
public class ItemSetTradeMatrix : Asset
{
    [Authored] private DeliveryBotController.ItemSetTrades[] itemSetTrades = [];

    public IReadOnlyList<DeliveryBotController.ItemSetTrades> ItemSetTrades => itemSetTrades;
}
