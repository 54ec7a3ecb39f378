using QuillfenVR;

/// <summary>What bots say first when a new line cuts off their own.</summary>
public class BotInterruptDataMatrix : Asset
{
    [Authored] private BotInterruptData[] botInterruptDatas = [];

    public BotInterruptData[] BotInterruptDatas => botInterruptDatas;
}

/// <summary>Lines for one bot, or for several that speak alike.</summary>
public class BotInterruptData
{
    [Authored] private UniqueObjectData[] botsUniqueObject = [];
    [Authored] private BotActionData[] interruptActionDatas = [];

    public UniqueObjectData[] BotsUniqueObject => botsUniqueObject;
    public BotActionData[] InterruptActionDatas => interruptActionDatas;
}
