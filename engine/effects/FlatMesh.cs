using System.Runtime.InteropServices;

namespace Tidewick.Engine;

/// <summary>What a corner of a flat picture carries beside its place: the shader "Flat" reads it from the mesh's streams.</summary>
internal struct FlatCorner
{
    /// <summary>Where it is; for pictures that face the viewer, where their middle is.</summary>
    public Vector3 position;
    public Color color;
    public Vector2 uv;

    /// <summary>Way from the middle to the corner in metres, for pictures that face the viewer.</summary>
    public Vector2 offset;

    /// <summary>An axis that the picture keeps while it turns to the viewer; zero turns it freely.</summary>
    public Vector3 axis;

    /// <summary>Letters are cut out of a field of distances: 1 for them, 0 for pictures. Then how much bolder, and how much it shines.</summary>
    public Finish kind;
}

/// <summary>Gathers the corners of flat pictures and hands them to a mesh, over and over without garbage.</summary>
internal sealed partial class FlatMesh
{
    private readonly List<Vector3> positions = [], axes = [];
    private readonly List<Color> colors = [];
    private readonly List<Vector2> uv = [], offsets = [];
    private readonly List<Finish> kinds = [];
    private readonly List<int> triangles = [];
    private int trianglesDone;

    public Mesh Mesh { get; } = new("Flat");
    public int Count => positions.Count;
    public Span<Vector3> Positions => CollectionsMarshal.AsSpan(positions);
    public Span<Vector2> Uv => CollectionsMarshal.AsSpan(uv);
    public Span<Color> Colors => CollectionsMarshal.AsSpan(colors);

    public void Clear()
    {
        positions.Clear();
        axes.Clear();
        colors.Clear();
        uv.Clear();
        offsets.Clear();
        kinds.Clear();
        triangles.Clear();
        trianglesDone = 0;
    }

    public int Add(in FlatCorner corner)
    {
        positions.Add(corner.position);
        axes.Add(corner.axis);
        colors.Add(corner.color);
        uv.Add(corner.uv);
        offsets.Add(corner.offset);
        kinds.Add(corner.kind);
        return positions.Count - 1;
    }

    /// <summary>Takes over what another one made, moved to the place with these rows.</summary>
    public void Add(Mesh other, Vector4 x, Vector4 y, Vector4 z)
    {
        int first = positions.Count;
        var middle = new Vector3(x.w, y.w, z.w);
        foreach (var position in other.Positions) positions.Add(Turned(position) + middle);
        foreach (var axis in other.Normals) axes.Add(Turned(axis).Normalized);
        colors.AddRange(other.Colors);
        uv.AddRange(other.Uv);
        offsets.AddRange(other.Uv2);
        kinds.AddRange(other.Finishes);
        foreach (int corner in other.Triangles(0)) triangles.Add(first + corner);

        Vector3 Turned(Vector3 v) => new(Vector3.Dot((Vector3)x, v), Vector3.Dot((Vector3)y, v), Vector3.Dot((Vector3)z, v));
    }

    public void Triangle(int a, int b, int c)
    {
        triangles.Add(a);
        triangles.Add(b);
        triangles.Add(c);
    }

    /// <summary>Two triangles over the last four corners: lower left, upper left, upper right, lower right.</summary>
    public void CloseQuad() => CloseQuad(positions.Count - 4);

    /// <summary>Room for so many pictures that face the viewer, in the mesh itself: there are thousands of them in a frame.</summary>
    public Mesh.NewCorners MakeFacing(int count)
    {
        if (Mesh.Triangles().Length != count * 6)
        {
            // All that were there before stay as they are.
            for (int first = triangles.Count / 6 * 4; first < count * 4; first += 4) CloseQuad(first);
            Mesh.SetTriangles(CollectionsMarshal.AsSpan(triangles)[..(count * 6)]);
        }
        return Mesh.MakeCorners(count * 4, isFlat: true);
    }

    private void CloseQuad(int first)
    {
        ReadOnlySpan<int> corners = [first, first + 1, first + 2, first, first + 2, first + 3];
        corners.CopyTo(More(triangles, corners.Length));
    }

    private static Span<T> More<T>(List<T> list, int count)
    {
        int first = list.Count;
        CollectionsMarshal.SetCount(list, first + count);
        return CollectionsMarshal.AsSpan(list)[first..];
    }

    /// <summary>An upright rectangle in the xy plane.</summary>
    public void Quad(Rect place, Rect picture, Color color, Finish kind = default)
    {
        var corner = new FlatCorner { color = color, kind = kind };
        for (int i = 0; i < 4; i++)
        {
            float right = i >= 2 ? 1 : 0, up = i is 1 or 2 ? 1 : 0;
            corner.position = new(place.x + (place.width * right), place.y + (place.height * up), 0);
            corner.uv = new(picture.x + (picture.width * right), picture.y + (picture.height * up));
            Add(in corner);
        }
        CloseQuad();
    }

    /// <summary>Goes on with a band that turns its broad side to the viewer, across the way from one neighbour to the other.</summary>
    /// <param name="along">Place on the texture's length.</param>
    /// <param name="isFirst">Starts a band of its own.</param>
    public void Rib(Vector3 at, Vector3 before, Vector3 after, float width, Color color, float along, bool isFirst)
    {
        Vector3 coming = (at - before).Normalized, going = (after - at).Normalized;
        var axis = (coming + going).Normalized;
        if (axis == Vector3.Zero) axis = coming == Vector3.Zero ? Vector3.Up : coming;
        // At a bend the band is cut aslant and has to be wider there, within reason.
        if (coming != Vector3.Zero && going != Vector3.Zero) width /= MathF.Max(Vector3.Dot(axis, coming), 0.5f);

        var corner = new FlatCorner { position = at, axis = axis, color = color, uv = new(along, 0), offset = new(width * -0.5f, 0) };
        int first = Add(in corner);
        corner.uv.y = 1;
        corner.offset.x = width * 0.5f;
        Add(in corner);
        if (isFirst) return;

        Triangle(first - 2, first, first + 1);
        Triangle(first - 2, first + 1, first - 1);
    }

    /// <summary>Ends a part that wears a material of its own.</summary>
    public void ClosePart(int part)
    {
        Mesh.SetTriangles(CollectionsMarshal.AsSpan(triangles)[trianglesDone..], part);
        trianglesDone = triangles.Count;
    }

    /// <summary>Hands everything to the mesh.</summary>
    public void Finish(Bounds bounds)
    {
        Mesh.Positions = CollectionsMarshal.AsSpan(positions);
        Mesh.Normals = CollectionsMarshal.AsSpan(axes);
        Mesh.Colors = CollectionsMarshal.AsSpan(colors);
        Mesh.Uv = CollectionsMarshal.AsSpan(uv);
        Mesh.Uv2 = CollectionsMarshal.AsSpan(offsets);
        Mesh.Finishes = CollectionsMarshal.AsSpan(kinds);
        Mesh.Bounds = bounds;
    }
}
