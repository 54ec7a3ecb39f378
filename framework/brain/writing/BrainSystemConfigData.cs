namespace QuillfenVR.Brain;

/// <summary>Where modules live that exist once, so that a brain can name their verbs without saying on which object.</summary>
public class BrainSystemConfigData : Asset
{
    private const string AssetName = "BrainSystemConfig";
    private static readonly BrainSystemConfigData Empty = new();

    [Authored] private BrainEnforcedContextDefinition[] moduleContextDefinitions = [];
    [Authored] private BrainEnforcedContextDefinition[] propertyItemContextDefinitions = [];

    internal static BrainSystemConfigData Current => Assets.Load<BrainSystemConfigData>(AssetName) is { } config ? config : Empty;

    /// <summary>Null for a module that any object can have.</summary>
    public UniqueObjectData GetDefinedContextForModuleClass(string className) => Find(moduleContextDefinitions, className);
    public UniqueObjectData GetDefinedContextForPropertyItemClass(string className) => Find(propertyItemContextDefinitions, className);

    private static UniqueObjectData Find(BrainEnforcedContextDefinition[] definitions, string className) =>
        Array.Find(definitions, d => d.enforceOnName == className)?.uniqueContext;
}

/// <summary>The one object that has a module or behaviour.</summary>
public class BrainEnforcedContextDefinition
{
    public string enforceOnName = "";
    public UniqueObjectData uniqueContext;
}
