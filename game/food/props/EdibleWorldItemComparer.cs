using QuillfenVR;

/// <summary>Kinds with the same full name are one kind to who eats them.</summary>
public sealed class EdibleWorldItemComparer : IEqualityComparer<WorldItemData>
{
    public bool Equals(WorldItemData a, WorldItemData b) => a?.ItemFullName == b?.ItemFullName;
    public int GetHashCode(WorldItemData kind) => kind.ItemFullName.GetHashCode(StringComparison.Ordinal);
}
