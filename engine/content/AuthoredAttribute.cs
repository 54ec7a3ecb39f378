namespace Tidewick.Engine;

/// <summary>Marks a field that content files set by its name, and that a copy of a template takes along.</summary>
/// <remarks>
/// The field may be private. Its type can be a number, text, enumeration, value type, asset, component, scene object,
/// a list or array of these, or a plain class, whose public fields are authored without the mark.
/// </remarks>
[AttributeUsage(AttributeTargets.Field)]
public sealed class AuthoredAttribute : Attribute;
