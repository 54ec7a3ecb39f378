using QuillfenVR;

// What costumes and their parts are picked from.

public class BotCostumeDataCollection : Asset
{
    [Authored] private BotCostumeData[] collection = [];

    public BotCostumeData[] Collection => collection;
}

public class BotCostumeScreenColorPaletteData : Asset
{
    [Authored] private List<BotCostumeScreenColors> screenColors = [];

    public List<BotCostumeScreenColors> ScreenColors => screenColors;
    public BotCostumeScreenColors GetRandomColors() => MathUtils.Random(screenColors);
}

/// <summary>Parts for one place on a bot, any of which will do.</summary>
public class CostumePartCollection : Asset
{
    [Authored] public CostumePartData[] parts = [];
    [Authored] private BotCostumeSlotType slotType = BotCostumeSlotType.Body;

    public BotCostumeSlotType SlotType => slotType;

    /// <summary>The place of the part that is such an item, or -1.</summary>
    public int Find(WorldItemData kind) => Array.FindIndex(parts, p => p != null && SpawnUtils.GetBaseTemplate(p.prefab)?.Get<WorldItem>()?.Data == kind);

    /// <summary>It tells from then on that it is one of these, also the next day.</summary>
    public SceneObject Spawn(CostumePartData part)
    {
        var piece = SpawnUtils.SpawnFromTemplate(part.prefab);
        if (piece.TryGet(out WorldItem item)) Origin.Set(item, Name);
        return piece;
    }

    /// <summary>Whoever takes it off a host may keep it: from then on, it is of no collection. What lay somewhere at first still knows the way there.</summary>
    public static void GiveAway(WorldItem piece)
    {
        if (Origin.Of(piece)?.Contains('/') == false) Origin.Set(piece, null);
    }
}

public class CostumePartData : Asset
{
    [Authored] public SceneObject prefab;
    [Authored] public Vector3 offset;
}
