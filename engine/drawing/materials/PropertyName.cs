using System.Collections.Concurrent;

namespace Tidewick.Engine;

/// <summary>A shader property's name as a number, quick to compare. Text turns into one by itself; keep it where it is used every frame.</summary>
public readonly struct PropertyName : IEquatable<PropertyName>
{
    private static readonly ConcurrentDictionary<string, int> Ids = new();
    private static readonly List<string> Names = [];

    public static readonly PropertyName Color = "_Color", MainTexture = "_MainTex";

    /// <summary>The main texture's scale (x, y) and offset (z, w).</summary>
    public static readonly PropertyName MainTextureArea = "_MainTex_ST";

    public PropertyName(string name) => Id = IdOf(name);
    private PropertyName(int id) => Id = id;

    /// <summary>The same number for the same name while the program runs.</summary>
    public int Id { get; }

    public static implicit operator PropertyName(string name) => new(name);
    public static implicit operator PropertyName(int id) => new(id);

    public static bool operator ==(PropertyName a, PropertyName b) => a.Id == b.Id;
    public static bool operator !=(PropertyName a, PropertyName b) => a.Id != b.Id;

    public bool Equals(PropertyName other) => Id == other.Id;
    public override bool Equals(object? other) => other is PropertyName name && Equals(name);
    public override int GetHashCode() => Id;
    public override string ToString()
    {
        lock (Names) return Id < Names.Count ? Names[Id] : $"#{Id}";
    }

    private static int IdOf(string name)
    {
        if (Ids.TryGetValue(name, out int id)) return id;

        lock (Names)
        {
            if (Ids.TryGetValue(name, out id)) return id;

            Names.Add(name);
            return Ids[name] = Names.Count - 1;
        }
    }
}
