// What one cube looks like.
public partial class VoxelModel
{
    private const int Top = 3;

    /// <summary>Left, right, bottom, top, back and front.</summary>
    private static readonly Vector3[] faceNormals = [Vector3.Left, Vector3.Right, Vector3.Down, Vector3.Up, Vector3.Back, Vector3.Forward];

    /// <summary>For each face: the direction of its upper edge, and the one to its right, as seen from outside.</summary>
    private static readonly (Vector3 Up, Vector3 Right)[] faceAxes =
    [
        (Vector3.Up, Vector3.Back), (Vector3.Up, Vector3.Forward), (Vector3.Back, Vector3.Right),
        (Vector3.Forward, Vector3.Right), (Vector3.Up, Vector3.Right), (Vector3.Up, Vector3.Left),
    ];

    private readonly Vector3[,] faceMainSquareVertices = new Vector3[6, 4], faceBevelSquareVertices = new Vector3[6, 4], faceBevelNormals = new Vector3[6, 4];
    private float bevelSize;

    public Vector3[] FaceNormals => faceNormals;

    /// <summary>Each face is a square, pushed out a little, with a slope down to each of the cube's edges. All run clockwise.</summary>
    private void InitializeModularMeshData()
    {
        bevelSize = cellSize * bevelRatio * 0.5f;
        for (int face = 0; face < 6; face++)
        {
            var normal = faceNormals[face];
            var (up, right) = faceAxes[face];
            Vector3[] edges = [up, right, -up, -right];
            for (int edge = 0; edge < 4; edge++)
            {
                // The corner where this edge begins: between it and the one before.
                var outwards = edges[edge] + edges[(edge + 3) % 4];
                var corner = 0.5f * cellSize * (Vector3.One + normal + outwards);
                faceMainSquareVertices[face, edge] = corner;
                faceBevelSquareVertices[face, edge] = corner + (bevelSize * (normal - outwards));
                faceBevelNormals[face, edge] = (normal + edges[edge]).Normalized;
            }
        }
    }
}
