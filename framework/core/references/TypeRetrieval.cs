namespace QuillfenVR;

/// <summary>Classes by the names that saves and brains store, with or without the module that defines them.</summary>
public static class TypeRetrieval
{
    private static readonly Dictionary<string, Type> _assemblyQualifiedTypeNameMap = new(50);

    /// <summary>The class, or null when no loaded module knows it; a later call looks again.</summary>
    public static Type GetType(string name)
    {
        if (_assemblyQualifiedTypeNameMap.TryGetValue(name, out var known)) return known;

        // A class may have moved to another module since the name was stored.
        string className = name.Split(',')[0];
        var found = ClassTable.Find(className);
        try
        {
            found ??= Type.GetType(name, throwOnError: false);
        }
        catch (Exception fault) when (fault is IOException or ArgumentException or TypeLoadException or BadImageFormatException)
        {
            Log.Warning($"'{name}' can't be the name of a class: {fault.Message}");
        }
        if (found is not null) _assemblyQualifiedTypeNameMap[name] = found;
        return found;
    }
}
