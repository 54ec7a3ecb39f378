namespace QuillfenVR;

/// <summary>Adds boxes to a mesh, to show where something is. Sizes are those of the mesh's own space.</summary>
public static class DebugMeshes
{
    // Of the corners in the order below; the front of a triangle is where they run clockwise.
    private static readonly int[] CubeTriangles = [0, 1, 3, 1, 2, 3, 0, 3, 4, 3, 7, 4, 3, 2, 7, 7, 2, 6, 5, 4, 7, 6, 5, 7, 5, 1, 0, 4, 5, 0, 1, 5, 2, 2, 5, 6];

    public static void AddCubeToMesh(Mesh mesh, int subMesh, Vector3 center, Vector3 size)
    {
        int first = mesh.VertexCount;
        var (x, y, z) = (size.x / 2f, size.y / 2f, size.z / 2f);
        mesh.Positions =
        [
            .. mesh.Positions,
            center + new Vector3(-x, y, z), center + new Vector3(x, y, z), center + new Vector3(x, y, -z), center + new Vector3(-x, y, -z),
            center + new Vector3(-x, -y, z), center + new Vector3(x, -y, z), center + new Vector3(x, -y, -z), center + new Vector3(-x, -y, -z),
        ];
        int[] before = subMesh < mesh.SubMeshCount ? mesh.Triangles(subMesh).ToArray() : [];
        mesh.SetTriangles([.. before, .. CubeTriangles.Select(corner => first + corner)], subMesh);
        mesh.ComputeBounds();
        mesh.ComputeNormals();
    }

    /// <summary>Twelve bars along the edges, inside the box.</summary>
    public static void AddWireBoxToMesh(Mesh mesh, int subMesh, Vector3 center, Vector3 size, float thickness = 0.05f)
    {
        for (int axis = 0; axis < 3; axis++)
        {
            var bar = Vector3.One * thickness;
            bar[axis] = size[axis];
            for (int edge = 0; edge < 4; edge++)
            {
                var offset = Vector3.Zero;
                int side = (axis + 1) % 3, other = (axis + 2) % 3;
                offset[side] = ((edge & 1) == 0 ? 0.5f : -0.5f) * (size[side] - thickness);
                offset[other] = ((edge & 2) == 0 ? 0.5f : -0.5f) * (size[other] - thickness);
                AddCubeToMesh(mesh, subMesh, center + offset, bar);
            }
        }
    }

    /// <summary>Shows a collider where it stands seen from another object, upright and at full size. With a thickness, only its edges.</summary>
    public static void AddBoxColliderVisualizationToMesh(Mesh mesh, int subMesh, Transform reference, BoxCollider box, float thickness = 0f)
    {
        var center = reference.ToLocalPoint(box.Transform.Position) + box.Center;
        if (thickness > 0f) AddWireBoxToMesh(mesh, subMesh, center, box.Size, thickness);
        else AddCubeToMesh(mesh, subMesh, center, box.Size);
    }
}
