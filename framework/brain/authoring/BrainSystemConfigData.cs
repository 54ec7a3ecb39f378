namespace QuillfenVR.Brain;

/// <summary>Where modules live that exist once, so that a brain can name their verbs without saying on which object.</summary>
public class BrainSystemConfigData : Asset
{
    private const string AssetName = "Brains/BrainSystemConfig";
    private static readonly BrainSystemConfigData Empty = new();

    [Authored] private BrainEnforcedContextDefinition[] moduleContextDefinitions = [];
    [Authored] private BrainEnforcedContextDefinition[] propertyItemContextDefinitions = [];

    internal static BrainSystemConfigData Current => Assets.Load<BrainSystemConfigData>(AssetName) is { } config ? config : Empty;

    /// <summary>Null for a module that any object can have.</summary>
    public UniqueObjectData GetDefinedContextForModuleClass(string className) => Find(moduleContextDefinitions, className);
    public UniqueObjectData GetDefinedContextForPropertyItemClass(string className) => Find(propertyItemContextDefinitions, className);

    private static UniqueObjectData Find(BrainEnforcedContextDefinition[] definitions, string className) =>
        Array.Find(definitions, d => className == d.enforceOnName || className.EndsWith('.' + d.enforceOnName))?.uniqueContext;
}

/// <summary>The one object that has a module or behaviour.</summary>
public class BrainEnforcedContextDefinition
{
    /// <summary>The class's name, with or without its namespace.</summary>
    public string enforceOnName = "";
    public UniqueObjectData uniqueContext;
}
