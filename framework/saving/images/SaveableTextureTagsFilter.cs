namespace QuillfenVR.Saving;

/// <summary>What a saved picture belongs to. Stored by number.</summary>
[Flags]
public enum TextureTags { None, DLC }

public enum SaveableTextureTagsFilterType { None, Include, Exclude }

/// <summary>Which pictures a load brings into memory. The others are kept by reference, and written back unchanged.</summary>
public readonly struct SaveableTextureTagsFilter(TextureTags tags, SaveableTextureTagsFilterType filterType)
{
    public readonly TextureTags tags = tags;
    public readonly SaveableTextureTagsFilterType filterType = filterType;

    public bool Allows(TextureTags picture) => tags == TextureTags.None || filterType switch
    {
        SaveableTextureTagsFilterType.Include => (tags & picture) != 0,
        SaveableTextureTagsFilterType.Exclude => (tags & picture) == 0,
        _ => true,
    };
}
