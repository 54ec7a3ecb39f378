namespace QuillfenVR.Saving;

internal interface ISaveKeyOverride
{
    /// <summary>The key in the save; the member's name when empty. Keeps old saves readable when a member is renamed.</summary>
    string ForcedKey { get; }
}

/// <summary>The member is part of its behaviour's saved state.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class SaveAndLoadAttribute(string forcedKey = "") : Attribute, ISaveKeyOverride
{
    public string ForcedKey { get; } = forcedKey;
}

/// <summary>On an item query: its result is saved when true, so that items that aren't loaded can still be asked.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class SaveResultWhenSerializedAttribute(string forcedKey = "") : Attribute, ISaveKeyOverride
{
    public string ForcedKey { get; } = forcedKey;
}

/// <summary>An object of this class, saved as a value, keeps only its marked members.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class SaveAndLoadSupportedClassAttribute : Attribute
{
    /// <summary>Images inside are neither written nor loaded.</summary>
    public bool IgnoreSaveableTextures { get; set; }
}

/// <summary>A saved behaviour of this class is not added to an item that lacks it.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class DontAddIfMissingAttribute : Attribute;

/// <summary>How brains and saves treat a behaviour class, and those derived from it that don't say otherwise.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class PropertyItemSettingsAttribute : Attribute
{
    public string Comment { get; set; } = "";
    public string Category { get; set; } = "";
    public bool VisibleInBrainEditor { get; set; } = true;
    public bool SaveAndLoad { get; set; } = true;

    /// <summary>Whether another item that is made like this one has it, too.</summary>
    public bool IsCopied { get; set; } = true;
}
