using System.Runtime.InteropServices;

namespace Tidewick.Engine;

/// <summary>Writing and pictures that follow one another in the drawing order, as one mesh: a place full of signs would cost a draw for each.</summary>
internal sealed class JoinedFlats
{
    private readonly FlatMesh flat = new();
    private List<Part> parts = [], partsOfMesh = [];

    public Mesh Mesh => flat.Mesh;

    public void Begin() => parts.Clear();
    public void Add(Mesh mesh, in Instance thing) => parts.Add(new Part(mesh, mesh.ShapeVersion, mesh.SurfaceVersion, thing.X, thing.Y, thing.Z));

    /// <summary>Most frames show the same signs in the same order: then the mesh is there already.</summary>
    public void Finish()
    {
        if (CollectionsMarshal.AsSpan(parts).SequenceEqual(CollectionsMarshal.AsSpan(partsOfMesh))) return;

        (parts, partsOfMesh) = (partsOfMesh, parts);
        flat.Clear();
        foreach (var part in partsOfMesh) flat.Add(part.Mesh, part.X, part.Y, part.Z);
        flat.ClosePart(0);
        flat.Finish(default);
    }

    /// <param name="Mesh">One of a <see cref="FlatMesh"/>.</param>
    /// <param name="Shape">Its version, as <paramref name="Surface"/>.</param>
    /// <param name="X">The first row of its place, before <paramref name="Y"/> and <paramref name="Z"/>.</param>
    private readonly record struct Part(Mesh Mesh, int Shape, int Surface, Vector4 X, Vector4 Y, Vector4 Z);
}
