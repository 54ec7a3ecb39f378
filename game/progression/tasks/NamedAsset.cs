/// <summary>An asset that is its name: a copy with the same one equals it.</summary>
public abstract class NamedAsset : Asset
{
    public override bool Equals(object other) =>
        ReferenceEquals(this, other)
        || (other is NamedAsset asset && asset && asset.GetType() == GetType() && asset.Name == Name);

    public override int GetHashCode() => Name.GetHashCode(StringComparison.Ordinal);
    public static bool operator ==(NamedAsset a, NamedAsset b) => (EngineObject)a == b || (a && a.Equals(b));
    public static bool operator !=(NamedAsset a, NamedAsset b) => !(a == b);
}
