namespace QuillfenVR.Saving;

/// <summary>What kind of value follows in a save file. The first ones are numbered like <see cref="TypeCode"/>.</summary>
public enum SaveStateTypeCode : short
{
    Empty = 0,

    /// <summary>A plain object, by its members; also any array.</summary>
    Object = 1,
    DBNull = 2,
    Boolean = 3,
    Char = 4,
    SByte = 5,
    Byte = 6,
    Int16 = 7,
    UInt16 = 8,
    Int32 = 9,
    UInt32 = 10,
    Int64 = 11,
    UInt64 = 12,
    Single = 13,
    Double = 14,
    Decimal = 15,
    DateTime = 16,
    String = 18,

    // These two tell how a member of a plain object was saved.
    Field = 100,
    Property = 101,

    BrainVariableListState = 102,
    BrainVariableState = 103,
    WorldItemState = 104,
    PropertyItemState = 105,
    ObjectWithKey = 106,

    /// <summary>An asset, by its name.</summary>
    ResourceReference = 107,
    SaveableTexture = 108,
}

public static class SaveStateFileData
{
    public const string FileTag = "PCSS";
    public const int FileVersion = 1;
}
