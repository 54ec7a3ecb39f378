/// <summary>Shows other pictures in place of some: one set of tasks can then be told with another set of icons.</summary>
public class SpriteRemapCollectionData : Asset
{
    public class SpriteRemap
    {
        [Authored] public Sprite fromSprite, toSprite;
    }

    [Authored] private List<SpriteRemap> spriteRemaps = [];

    private readonly Dictionary<Sprite, Sprite> spriteToSpriteMap = [];

    /// <summary>The picture itself when there is no other.</summary>
    public Sprite GetRemappedSprite(Sprite sprite)
    {
        if (sprite == null) return null;

        if (spriteToSpriteMap.Count != spriteRemaps.Count)
            foreach (var remap in spriteRemaps) spriteToSpriteMap[remap.fromSprite] = remap.toSprite;
        return spriteToSpriteMap.GetValueOrDefault(sprite, sprite);
    }
}
