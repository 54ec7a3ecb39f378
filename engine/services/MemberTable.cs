using System.Collections.Concurrent;
using System.Reflection;

namespace Tidewick.Engine;

/// <summary>The members of a class in a lasting order: its own as they are declared, then those of each base, nearest first.</summary>
/// <remarks>Public and not, instance and static. A base's private members and overridden ones are left out.</remarks>
public sealed class MemberTable
{
    private static readonly ConcurrentDictionary<Type, MemberTable> Known = new();

    private MemberTable(Type type)
    {
        const BindingFlags all = BindingFlags.Instance | BindingFlags.Static | BindingFlags.FlattenHierarchy | BindingFlags.Public | BindingFlags.NonPublic;
        Fields = InOrder(type.GetFields(all));
        Properties = InOrder(type.GetProperties(all));
        Methods = InOrder(type.GetMethods(all));
    }

    public FieldInfo[] Fields { get; }
    public PropertyInfo[] Properties { get; }
    public MethodInfo[] Methods { get; }

    public static MemberTable Of(Type type) => Known.GetOrAdd(type, static t => new MemberTable(t));

    private static T[] InOrder<T>(T[] members) where T : MemberInfo =>
        [.. members.OrderByDescending(static m => Depth(m.DeclaringType)).ThenBy(static m => m.MetadataToken)];

    private static int Depth(Type? type)
    {
        int depth = 0;
        for (; type is not null; type = type.BaseType) depth++;
        return depth;
    }
}
