/// <summary>A piece of a costume, and how it looks in a portrait.</summary>
public struct IconCostumePiecePair
{
    public Sprite Icon;
    public SceneObject Prefab;
}

/// <summary>Puts portraits together from the pieces of a costume.</summary>
public class BotCostumePieceToIconData : Asset
{
    [Authored] public List<IconCostumePiecePair> HatPairList = [], GlassPairList = [], BodyPairList = [];

    public Sprite GetIconFromRandomCostumeInformation(BotCostumeData costume)
    {
        var icon = BotCaptionIconBuilder.Instance.BuildBotCaptionIcon(new()
        {
            Hat = GetSpriteForAttachItem(HatPairList, costume.HatPrefab == null ? null : costume.HatPrefab.SceneObject),
            Glasses = GetSpriteForAttachItem(GlassPairList, costume.GlassesPrefab == null ? null : costume.GlassesPrefab.SceneObject),
            Body1 = Piece(0),
            Body2 = Piece(1),
            Body3 = Piece(2),
            ScreenColor = costume.TopScreenColor,
            ScreenColor2 = costume.BottomScreenColor,
        });
        return costume.CaptionIcon = icon;

        Sprite Piece(int place) => place < costume.CostumePieces.Length ? GetSpriteForAttachItem(BodyPairList, costume.CostumePieces[place].ArtPrefab) : null;
    }

    /// <summary>Found by name, which copies share with their template, but for what some add to it.</summary>
    public static Sprite GetSpriteForAttachItem(List<IconCostumePiecePair> pairs, SceneObject template) =>
        template == null ? null : pairs.Find(p => p.Prefab != null && p.Prefab.Name == template.Name.Replace("(Clone)", "")).Icon;
}

public struct IconCostumePair
{
    public Sprite Icon;
    public BotCostumeData CostumeData;
}

/// <summary>Portraits of costumes that always look the same.</summary>
public class BotCostumeToIconData : Asset
{
    [Authored] private List<IconCostumePair> iconsToCostumes = [];

    public bool TryGetIconFromCostume(BotCostumeData costume, out Sprite icon)
    {
        int place = iconsToCostumes.FindIndex(p => p.CostumeData == costume);
        icon = place < 0 ? null : iconsToCostumes[place].Icon;
        return place >= 0;
    }
}
