/// <summary>A trade for a while: brains offer it, and take it back.</summary>
[Content(Home = "VEROdirav")]
public class DeliveryItemTradeData : Asset
{
    [Authored] private DeliveryBotController.ItemSetTrades itemTrade = new();

    public DeliveryBotController.ItemSetTrades ItemTrade => itemTrade;
}
