using System.Collections.Concurrent;
using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;

namespace Tidewick.Engine;

/// <summary>What a class says of itself, read from its assembly: reflection takes ten times as long, and a start looks at a thousand classes.</summary>
internal readonly struct Declaration
{
    private static readonly ConcurrentDictionary<Module, MetadataReader?> Readers = new();

    private readonly MetadataReader? reader;
    private readonly TypeDefinition definition;

    private Declaration(MetadataReader reader, Type type) =>
        (this.reader, definition) = (reader, reader.GetTypeDefinition((TypeDefinitionHandle)MetadataTokens.EntityHandle(type.MetadataToken)));

    /// <summary>Null for a class that was made while the program runs.</summary>
    public static Declaration? Of(Type type) => Readers.GetOrAdd(type.Module, ReaderOf) is { } reader ? new(reader, type) : null;

    /// <summary>Names of the base's methods that the class replaces.</summary>
    public List<string> Overrides()
    {
        var names = new List<string>();
        foreach (var handle in definition.GetMethods())
        {
            var method = reader!.GetMethodDefinition(handle);
            if ((method.Attributes & (MethodAttributes.Virtual | MethodAttributes.NewSlot)) == MethodAttributes.Virtual)
                names.Add(reader.GetString(method.Name));
        }
        return names;
    }

    /// <summary>Whether it wears an attribute of this name.</summary>
    public bool Has(string attribute) => Has(definition.GetCustomAttributes(), attribute);

    /// <summary>Tokens of its fields that wear an attribute of this name.</summary>
    public HashSet<int> FieldsWith(string attribute)
    {
        var tokens = new HashSet<int>();
        foreach (var handle in definition.GetFields())
            if (Has(reader!.GetFieldDefinition(handle).GetCustomAttributes(), attribute)) tokens.Add(MetadataTokens.GetToken(handle));
        return tokens;
    }

    private bool Has(CustomAttributeHandleCollection attributes, string name)
    {
        foreach (var handle in attributes)
        {
            var maker = reader!.GetCustomAttribute(handle).Constructor;
            var owner = maker.Kind == HandleKind.MethodDefinition
                ? reader.GetTypeDefinition(reader.GetMethodDefinition((MethodDefinitionHandle)maker).GetDeclaringType()).Name
                : reader.GetMemberReference((MemberReferenceHandle)maker).Parent is { Kind: HandleKind.TypeReference } type
                    ? reader.GetTypeReference((TypeReferenceHandle)type).Name
                    : default;
            if (!owner.IsNil && reader.StringComparer.Equals(owner, name)) return true;
        }
        return false;
    }

    private static unsafe MetadataReader? ReaderOf(Module module) =>
        !module.Assembly.IsDynamic && module.Assembly.TryGetRawMetadata(out byte* start, out int length) ? new MetadataReader(start, length) : null;
}
