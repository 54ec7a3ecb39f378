/*
 * Copies a mesh into plain lists that JSON can hold and makes a new mesh from them. The triangles
 * of all parts stand one after another in a single list, with a start and a length for each part.
 * TypeSerialization flattens vectors into rows of numbers and puts them together again.
 */
namespace QuillfenVR.RuntimeSceneSerialization;

/// <summary>A mesh written out in full. The field names are those in the text.</summary>
public sealed class SerializedMesh
{
    public string Name;
    public int SubMeshCount;

    /// <summary>Where each part's triangles begin in <see cref="Indices"/>, and how many numbers they take.</summary>
    public List<uint> SubMeshBaseIndices = [], SubMeshIndexCounts = [];
    public List<int> Indices = [];
    public List<float> Positions = [], Normals = [], UVs = [];

    /// <summary>
    /// JSON reading needs this one: it creates the object empty and then sets the fields.
    /// </summary>
    public SerializedMesh() { }

    public SerializedMesh(Mesh mesh)
    {
        (Name, SubMeshCount) = (mesh.Name, mesh.SubMeshCount);
        for (int i = 0; i < SubMeshCount; i++)
        {
            var part = mesh.Triangles(i);
            // The start is the count before this part is added. Parts of 6 and 3 indices get
            // starts 0 and 6, and lengths 6 and 3.
            SubMeshBaseIndices.Add((uint)Indices.Count);
            SubMeshIndexCounts.Add((uint)part.Length);
            Indices.AddRange(part);
        }
        Positions = TypeSerialization.Vector3ArrayToFloats(mesh.Positions);
        Normals = TypeSerialization.Vector3ArrayToFloats(mesh.Normals);
        UVs = TypeSerialization.Vector2ArrayToFloats(mesh.Uv);
    }

    public Mesh CreateMesh()
    {
        var mesh = new Mesh(Name)
        {
            Positions = TypeSerialization.FloatArrayToVector3s(Positions),
            Normals = TypeSerialization.FloatArrayToVector3s(Normals),
            Uv = TypeSerialization.FloatArrayToVector2s(UVs),
            SubMeshCount = SubMeshCount,
        };
        // Starts and lengths must fit the list: GetRange throws when a part reaches past the end
        // of Indices.
        for (int i = 0; i < SubMeshCount; i++) mesh.SetTriangles([.. Indices.GetRange((int)SubMeshBaseIndices[i], (int)SubMeshIndexCounts[i])], i);
        // Bounds aren't among the written fields, so they are worked out anew once positions and
        // triangles are in.
        mesh.ComputeBounds();
        return mesh;
    }
}

/// <summary>Vectors as plain rows of numbers. What is left over at the end makes no vector.</summary>
public static class TypeSerialization
{
    public static List<float> Vector3ArrayToFloats(ReadOnlySpan<Vector3> vectors)
    {
        var floats = new List<float>(vectors.Length * 3);
        foreach (var v in vectors) floats.AddRange([v.x, v.y, v.z]);
        return floats;
    }

    public static List<float> Vector2ArrayToFloats(ReadOnlySpan<Vector2> vectors)
    {
        var floats = new List<float>(vectors.Length * 2);
        foreach (var v in vectors) floats.AddRange([v.x, v.y]);
        return floats;
    }

    public static Vector3[] FloatArrayToVector3s(IReadOnlyList<float> floats)
    {
        // Whole-number division drops the remainder: 7 numbers make 2 vectors, and an empty list
        // makes none.
        var vectors = new Vector3[floats.Count / 3];
        for (int i = 0; i < vectors.Length; i++) vectors[i] = new(floats[i * 3], floats[(i * 3) + 1], floats[(i * 3) + 2]);
        return vectors;
    }

    public static Vector2[] FloatArrayToVector2s(IReadOnlyList<float> floats)
    {
        var vectors = new Vector2[floats.Count / 2];
        // Vector i starts at number i * 2, so vector 3 takes numbers 6 and 7.
        for (int i = 0; i < vectors.Length; i++) vectors[i] = new(floats[i * 2], floats[(i * 2) + 1]);
        return vectors;
    }
}
