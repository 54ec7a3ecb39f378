using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;

namespace Tidewick.Engine;

/// <summary>The classes of the engine and the game by name, for content files, saved games and brains.</summary>
/// <remarks>
/// Reads only the names at first; a type is loaded when somebody asks for it. Covers each assembly that uses the engine,
/// from the moment it is loaded, with all that it refers to.
/// </remarks>
public static class ClassTable
{
    private static readonly Assembly Engine = typeof(ClassTable).Assembly;
    private static readonly Lock Gate = new();
    private static readonly HashSet<Assembly> Read = [];
    private static readonly Dictionary<string, List<Entry>> ByName = [];

    static ClassTable()
    {
        AppDomain.CurrentDomain.AssemblyLoad += static (_, load) => Add(load.LoadedAssembly);
        Add(Engine);
        foreach (var assembly in AppDomain.CurrentDomain.GetAssemblies()) Add(assembly);
    }

    /// <summary>The class with a simple name (<c>BoxCollider</c>) or a full one, if it is of the kind asked for; null when there is none.</summary>
    public static Type? Find(string name, Type? kind = null)
    {
        string simpleName = name[(name.AsSpan().LastIndexOfAny('.', '+') + 1)..];
        lock (Gate)
        {
            Type? found = null;
            foreach (var entry in ByName.GetValueOrDefault(simpleName) ?? [])
            {
                var type = entry.Type;
                if ((name.Length > simpleName.Length && type.FullName != name) || kind?.IsAssignableFrom(type) == false) continue;

                if (type.FullName == name) return type; // one outside all namespaces, too

                if (found is not null) Log.Warning($"'{name}' can be {found} or {type}: write the full name");
                found ??= type;
            }
            return found;
        }
    }

    /// <summary>All classes of a kind, itself included, ordered by full name. Slow: for start-up and tools.</summary>
    public static Type[] All(Type kind)
    {
        lock (Gate)
        {
            return [.. ByName.Values.SelectMany(static entries => entries).Select(static e => e.Type).Where(kind.IsAssignableFrom)
                .OrderBy(static t => t.FullName, StringComparer.Ordinal)];
        }
    }

    private static unsafe void Add(Assembly assembly)
    {
        lock (Gate)
        {
            if (assembly.IsDynamic || !Read.Add(assembly) || !assembly.TryGetRawMetadata(out byte* start, out int length)) return;

            var names = new MetadataReader(start, length);
            string engine = Engine.GetName().Name!;
            if (assembly != Engine && !names.AssemblyReferences.Any(r => names.StringComparer.Equals(names.GetAssemblyReference(r).Name, engine))) return;

            foreach (var handle in names.TypeDefinitions)
            {
                string name = names.GetString(names.GetTypeDefinition(handle).Name);
                if (name[0] == '<') continue; // made by the compiler

                if (!ByName.TryGetValue(name, out var entries)) ByName[name] = entries = [];
                entries.Add(new Entry(assembly.ManifestModule, MetadataTokens.GetToken(handle)));
            }
            if (assembly == Engine) return;

            // The runtime loads an assembly when its code first runs, but its classes can be named before that.
            foreach (var reference in assembly.GetReferencedAssemblies())
                if (!reference.Name!.StartsWith("System.", StringComparison.Ordinal)) Add(Assembly.Load(reference));
        }
    }

    private sealed class Entry(Module module, int token)
    {
        private Type? type;

        public Type Type => type ??= module.ResolveType(token);
    }
}
