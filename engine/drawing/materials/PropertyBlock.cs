/*
 * Stores shader values in four lists by kind, each searched from the front by the name's number.
 * Floats, integers and colours all become vectors, so they share one entry per name, and the last
 * one set counts. Set and the private TryGet do the work for every kind. The same name may stand
 * in several lists at once; for instanced draws, a value from an array then goes before the common
 * vector.
 */
namespace Tidewick.Engine;

/// <summary>Values for a shader's properties, by name. On a renderer they win over its materials' own.</summary>
public sealed class PropertyBlock
{
    private readonly List<(int Id, Vector4 Value)> vectors = [];
    private readonly List<(int Id, Matrix4x4 Value)> matrices = [];
    private readonly List<(int Id, Texture? Value)> textures = [];
    private readonly List<(int Id, Vector4[] Values)> arrays = [];

    public bool IsEmpty => vectors.Count + matrices.Count + textures.Count + arrays.Count == 0;

    /// <summary>
    /// Fills all four parts, so 0.5 becomes (0.5, 0.5, 0.5, 0.5), and GetFloat needs only the
    /// first.
    /// </summary>
    public void SetFloat(PropertyName name, float value) => Set(vectors, name, new Vector4(value, value, value, value));
    /// <summary>
    /// Kept as a float, so whole numbers are exact only up to 16777216 either way from zero.
    /// </summary>
    public void SetInt(PropertyName name, int value) => SetFloat(name, value);
    public void SetVector(PropertyName name, Vector4 value) => Set(vectors, name, value);
    public void SetColor(PropertyName name, Color value) => Set(vectors, name, new Vector4(value.r, value.g, value.b, value.a));
    public void SetMatrix(PropertyName name, in Matrix4x4 value) => Set(matrices, name, value);
    /// <summary>
    /// Null is stored like any other value: Has then says true, though GetTexture gives null just
    /// as for a name never set.
    /// </summary>
    public void SetTexture(PropertyName name, Texture? value) => Set(textures, name, value);

    /// <summary>One value for each object of an instanced draw, or a list of four-part values for a shader that has
    /// one. The array is read when drawing: it may be reused from frame to frame.</summary>
    public void SetVectorArray(PropertyName name, Vector4[] values) => Set(arrays, name, values);

    public float GetFloat(PropertyName name) => GetVector(name).x;
    public int GetInt(PropertyName name) => (int)GetFloat(name);
    /// <summary>
    /// A missing name gives zeros, and so 0 from GetFloat and GetInt; Has tells that apart from a
    /// zero that was set.
    /// </summary>
    public Vector4 GetVector(PropertyName name) => TryGet(vectors, name, out var value) ? value : default;
    public Color GetColor(PropertyName name)
    {
        var v = GetVector(name);
        return new Color(v.x, v.y, v.z, v.w);
    }
    public Texture? GetTexture(PropertyName name) => TryGet(textures, name, out var value) ? value : null;

    public bool Has(PropertyName name) =>
        TryGet(vectors, name, out _) || TryGet(textures, name, out _) || TryGet(matrices, name, out _) || TryGet(arrays, name, out _);

    public void Clear()
    {
        vectors.Clear();
        matrices.Clear();
        textures.Clear();
        arrays.Clear();
    }

    /// <summary>
    /// The entries are copied but not the arrays they refer to: both blocks then see later changes
    /// to an array's contents.
    /// </summary>
    public void CopyFrom(PropertyBlock other)
    {
        Clear();
        vectors.AddRange(other.vectors);
        matrices.AddRange(other.matrices);
        textures.AddRange(other.textures);
        arrays.AddRange(other.arrays);
    }

    internal bool TryGetVector(int id, out Vector4 value) => TryGet(vectors, id, out value);
    /// <summary>The value for one object of an instanced draw: its own from an array, or the common one.</summary>
    internal bool TryGet(int id, int number, out Vector4 value)
    {
        // Objects past the end of the array fall back to the common value. With three entries,
        // numbers 0 to 2 get their own and number 3 gets the vector, if there is one.
        if (arrays.Count > 0 && TryGet(arrays, id, out var values) && number < values.Length)
        {
            value = values[number];
            return true;
        }
        return TryGet(vectors, id, out value);
    }

    /// <summary>Holds nothing but values for these names.</summary>
    internal bool IsOnly(PropertyName[] names)
    {
        // A single matrix or texture rules the block out, whatever its name. An empty block
        // passes.
        if (matrices.Count + textures.Count > 0) return false;

        foreach (var (id, _) in vectors)
            if (Array.IndexOf(names, id) < 0) return false;
        foreach (var (id, _) in arrays)
            if (Array.IndexOf(names, id) < 0) return false;
        return true;
    }

    /// <summary>
    /// When this returns false, the array handed out is null.
    /// </summary>
    internal bool TryGetArray(int id, out Vector4[] values) => TryGet(arrays, id, out values);
    internal bool TryGetMatrix(int id, out Matrix4x4 value) => TryGet(matrices, id, out value);
    internal bool TryGetTexture(int id, out Texture? value) => TryGet(textures, id, out value);

    /// <summary>
    /// Overwrites the entry in place where the name is known, so each list holds a name at most
    /// once and a value set every frame doesn't make it grow.
    /// </summary>
    private void Set<T>(List<(int Id, T Value)> list, PropertyName name, T value)
    {
        for (int i = 0; i < list.Count; i++)
        {
            if (list[i].Id != name.Id) continue;

            list[i] = (name.Id, value);
            return;
        }
        list.Add((name.Id, value));
    }

    /// <summary>
    /// Callers with a bare number get here too, as it turns into a PropertyName by itself. The
    /// result tells whether there is an entry, not whether its value is null.
    /// </summary>
    private static bool TryGet<T>(List<(int Id, T Value)> list, PropertyName name, out T value)
    {
        foreach (var (id, found) in list)
        {
            if (id != name.Id) continue;

            value = found;
            return true;
        }
        value = default!;
        return false;
    }
}
