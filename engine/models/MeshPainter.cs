/*
 * Collects the triangles of many surfaces in shared lists and hands them out as one mesh.
 * ModelBuilder calls Add for each placed surface and ToMesh at the end. Add places the points,
 * finds a normal for each triangle's corners, makes a vertex wherever point, stripe or normal
 * differ, and then colours the new vertices. Corner numbers tie these steps together: corner c
 * belongs to face c / 3 and is its A, B or C by c % 3.
 */
using System.Runtime.InteropServices;

namespace Tidewick.Engine;

/// <summary>Puts painted surfaces together to one mesh.</summary>
internal sealed class MeshPainter(Palette palette)
{
    /// <summary>
    /// Entry i of positions, normals, colors, finishes and weights is the same vertex, so Add must
    /// leave all five equally long. Three entries of indices make a triangle.
    /// </summary>
    private readonly List<Vector3> positions = [], normals = [];
    private readonly List<Color> colors = [];
    private readonly List<Finish> finishes = [];
    private readonly List<BoneWeight> weights = [];
    private readonly List<int> indices = [];
    /// <summary>
    /// Offsets by shape name: parts that name the same shape change together. The lists may be
    /// shorter than positions until ToMesh fills them up.
    /// </summary>
    private readonly Dictionary<string, (List<Vector3> Positions, List<Vector3> Normals)> shapes = [];

    public Palette Palette => palette;
    /// <summary>
    /// Asks the indices, so a surface whose triangles were all skipped as too thin counts as
    /// nothing.
    /// </summary>
    public bool IsEmpty => indices.Count == 0;

    /// <param name="chains">The bones of each strand.</param>
    /// <param name="variants">The surface in other shapes, point for point.</param>
    public void Add(
        BareShape surface, in Matrix4x4 place, in Paint paint, int[][] chains, float seam,
        ReadOnlySpan<(string Name, BareShape Surface, Matrix4x4 Place)> variants)
    {
        var (points, bends) = Placed(surface, place);
        bool isMirrored = place.Determinant < 0;
        int first = positions.Count;
        // Triangles share a vertex only if point, stripe and normal agree. A point where three
        // faces meet with three normals gets three vertices.
        var made = new Dictionary<(int Point, bool IsStriped, Vector3 Normal), int>();
        // The corner that made each new vertex, in the order of the vertices, so that colours and
        // blend shapes find their face again.
        var corners = new List<int>();
        for (int i = 0; i < surface.Faces.Count; i++)
        {
            var face = surface.Faces[i];
            // The tips of balls and tubes.
            if (Vector3.Cross(points[face.B] - points[face.A], points[face.C] - points[face.A]).LengthSquared < 1e-17f) continue;

            bool isStriped = paint.IsStriped(face);
            AddCorner(face.A, 3 * i);
            // A mirror turns the winding round, so B and C change places, and their corner numbers
            // with them: mirrored face 4 gives corners 12, 14, 13. Skipped faces count in i too,
            // since bends has three entries for each face.
            AddCorner(isMirrored ? face.C : face.B, (3 * i) + (isMirrored ? 2 : 1));
            AddCorner(isMirrored ? face.B : face.C, (3 * i) + (isMirrored ? 1 : 2));

            void AddCorner(int point, int corner)
            {
                if (!made.TryGetValue((point, isStriped, bends[corner]), out int vertex))
                {
                    made[(point, isStriped, bends[corner])] = vertex = positions.Count;
                    corners.Add(corner);
                    positions.Add(points[point]);
                    normals.Add(bends[corner]);
                    weights.Add(Skeleton.Weigh(surface, point, chains, seam));
                }
                indices.Add(vertex);
            }
        }
        foreach (int corner in corners)
        {
            var face = surface.Faces[corner / 3];
            colors.Add(Paint.Painted(paint.At(surface.Grades[PointAt(face, corner)], paint.IsStriped(face))));
            finishes.Add(paint.Finish);
        }
        foreach (var (name, variant, variantPlace) in variants) AddShape(name, variant, variantPlace, surface, points, bends, first, corners);
    }

    public Mesh ToMesh(string name, Bone[] bones)
    {
        var mesh = new Mesh(name)
        {
            Positions = CollectionsMarshal.AsSpan(positions),
            Normals = CollectionsMarshal.AsSpan(normals),
            Colors = CollectionsMarshal.AsSpan(colors),
            Finishes = CollectionsMarshal.AsSpan(finishes),
        };
        mesh.SetTriangles(CollectionsMarshal.AsSpan(indices));
        if (bones.Length > 0)
        {
            mesh.BoneWeights = CollectionsMarshal.AsSpan(weights);
            mesh.SetBones(bones);
        }
        foreach (var (shape, offsets) in shapes)
        {
            Fill(offsets.Positions);
            Fill(offsets.Normals);
            mesh.BlendShapes.Add(new BlendShape(shape, [.. offsets.Positions], [.. offsets.Normals]));
        }
        return mesh;
    }

    private void AddShape(
        string name, BareShape variant, in Matrix4x4 place, BareShape surface, Vector3[] points, Vector3[] bends, int first, List<int> corners)
    {
        if (!shapes.TryGetValue(name, out var offsets)) shapes[name] = offsets = ([], []);
        // Zeros for the vertices of earlier parts without this shape. With 100 vertices before and
        // 24 new ones, the list is filled to 100 and ends at 124.
        Fill(offsets.Positions, first);
        Fill(offsets.Normals, first);
        var (newPoints, newBends) = Placed(variant, place);
        foreach (int corner in corners)
        {
            int point = PointAt(surface.Faces[corner / 3], corner);
            offsets.Positions.Add(newPoints[point] - points[point]);
            offsets.Normals.Add(newBends[corner] - bends[corner]);
        }
    }

    /// <summary>A shape says nothing about the parts that it doesn't change.</summary>
    private void Fill(List<Vector3> offsets, int? count = null)
    {
        while (offsets.Count < (count ?? positions.Count)) offsets.Add(Vector3.Zero);
    }

    private static int PointAt(in Face face, int corner) => (corner % 3) switch { 0 => face.A, 1 => face.B, _ => face.C };

    /// <summary>The points in their place, and the normal of each triangle's corners.</summary>
    private static (Vector3[] Points, Vector3[] Normals) Placed(BareShape surface, in Matrix4x4 place)
    {
        var points = new Vector3[surface.Points.Count];
        for (int i = 0; i < points.Length; i++) points[i] = place.Point(surface.Points[i]);
        var normals = new Vector3[surface.Faces.Count * 3];
        if (surface.Normals.Count > 0)
        {
            // Normals go through the transposed inverse, or uneven sizes would tilt them off the
            // surface: with x doubled, (1, 1, 0) becomes (0.5, 1, 0) before it is normalized. This
            // holds behind a mirror too, so no side is needed here.
            var back = place.Inverse;
            for (int i = 0; i < normals.Length; i++)
            {
                var n = surface.Normals[PointAt(surface.Faces[i / 3], i)];
                normals[i] = new Vector3(
                    (back[0, 0] * n.x) + (back[1, 0] * n.y) + (back[2, 0] * n.z),
                    (back[0, 1] * n.x) + (back[1, 1] * n.y) + (back[2, 1] * n.z),
                    (back[0, 2] * n.x) + (back[1, 2] * n.y) + (back[2, 2] * n.z)).Normalized;
            }
            return (points, normals);
        }
        // The cross product of mirrored points looks the wrong way; -1 turns it back.
        Smooth(surface, points, normals, place.Determinant < 0 ? -1 : 1);
        return (points, normals);
    }

    /// <summary>Splits edges sharper than 50 degrees. Elsewhere large faces win the normal, so they stay calm and narrow bevels look round.</summary>
    private static void Smooth(BareShape surface, Vector3[] points, Vector3[] normals, float side)
    {
        var faces = surface.Faces;
        // Not normalized: the length is twice the triangle's area, which is what lets large faces
        // weigh more in the sum.
        var flat = new Vector3[faces.Count];
        for (int i = 0; i < flat.Length; i++)
            flat[i] = Vector3.Cross(points[faces[i].B] - points[faces[i].A], points[faces[i].C] - points[faces[i].A]) * side;

        // Points at the same place count as one, though stripes or seams keep them apart.
        float grain = (surface.High - surface.Low).Length * 1e-4f;
        var places = new Dictionary<(int, int, int), int>();
        // The place number of each point. With a grain of 0.0002, x = 1 and x = 1.00005 both round
        // to 5000 and can share a place.
        int[] spots = [.. surface.Points.Select(p =>
        {
            var key = ((int)MathF.Round(p.x / grain), (int)MathF.Round(p.y / grain), (int)MathF.Round(p.z / grain));
            if (!places.TryGetValue(key, out int spot)) places[key] = spot = places.Count;
            return spot;
        })];
        var touching = new List<int>[places.Count];
        for (int corner = 0; corner < normals.Length; corner++)
            (touching[spots[PointAt(faces[corner / 3], corner)]] ??= []).Add(corner / 3);

        for (int corner = 0; corner < normals.Length; corner++)
        {
            var own = flat[corner / 3];
            var sum = Vector3.Zero;
            // The test compares cosines. Neighbours around a tube of 8 sides are 45 degrees apart,
            // 0.71, and blend; with 7 sides it is 51 degrees, 0.62, and the edge stays. A face
            // passes against itself unless it has no area.
            foreach (int near in touching[spots[PointAt(faces[corner / 3], corner)]])
                if (Vector3.Dot(flat[near], own) > 0.64f * flat[near].Length * own.Length) sum += flat[near];
            // Not Normalized, which gives up on vectors as short as these.
            normals[corner] = sum / MathF.Max(1e-20f, sum.Length);
        }
    }
}
