using System.Collections.Concurrent;
using System.Reflection;

namespace Tidewick.Engine;

/// <summary>The fields of a class that content files set: marked ones, and in plain data also the public ones.</summary>
/// <remarks>A class's own fields come first, then each base's, in the order in which they are written down.</remarks>
internal sealed class AuthoredFields
{
    private static readonly ConcurrentDictionary<Type, AuthoredFields> Known = new();

    public readonly FieldInfo[] All;
    private readonly Dictionary<string, FieldInfo> byName = [];

    private AuthoredFields(Type type)
    {
        var all = new List<FieldInfo>();
        bool isEngines = typeof(EngineObject).IsAssignableFrom(type);
        for (var at = type; at is not null && at != typeof(object); at = at.BaseType)
        {
            const BindingFlags own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
            var marked = Declaration.Of(at)?.FieldsWith(nameof(AuthoredAttribute));
            all.AddRange(at.GetFields(own)
                .Where(f => marked?.Contains(f.MetadataToken) == true || (!isEngines && f.IsPublic && !f.IsInitOnly))
                .OrderBy(f => f.MetadataToken));
        }
        All = [.. all];
        foreach (var field in All) byName.TryAdd(field.Name.TrimStart('_'), field);
    }

    public static AuthoredFields Of(Type type) => Known.GetOrAdd(type, static t => new AuthoredFields(t));

    public FieldInfo? Find(string name) => byName.GetValueOrDefault(name);

    /// <summary>For a fault's message: what could have been meant.</summary>
    public string Names => string.Join(", ", byName.Keys);
}
