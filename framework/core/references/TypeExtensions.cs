/*
 * Tells arrays and constructed List types apart from other types.
 */
namespace QuillfenVR;

public static class TypeExtensions
{
    public static bool IsArrayOrList(this Type type) =>
        type.IsArray || (type.IsConstructedGenericType && type.GetGenericTypeDefinition() == typeof(List<>));
}
