/// <summary>A current over a body of water, painted as a field on a flat mesh that lies over it.</summary>
/// <remarks>
/// The mesh lies in its own x-y plane, with x mirrored on the texture. Its texture coordinates may be scaled evenly, turned and shifted, not stretched.
/// </remarks>
public class FlowSurface : Component
{
    private const float Tiny = 1e-5f;

    [Authored] private VectorField2D flowmap;

    /// <summary>The strength of the current: that of the painted vectors doesn't matter.</summary>
    [Authored] private float forceMultiplier = 1f;

    private Matrix4x4 localSpaceToUvMatrix = Matrix4x4.Identity, localSpaceToUvMatrixInverse = Matrix4x4.Identity;

    public float ForceMultiplier => forceMultiplier;
    public void SetForceMultiplier(float value) => forceMultiplier = value;

    protected override void OnCreated()
    {
        var mesh = Get<MeshRenderer>() is { } renderer ? renderer.Mesh : null;
        if (mesh == null || mesh.VertexCount < 2 || mesh.Uv.Length < 2 || Vector3.Distance(mesh.Positions[0], mesh.Positions[1]) < Tiny)
        {
            Log.Error($"The flow surface {Name} has no mesh that maps places to its texture", this);
            return;
        }
        localSpaceToUvMatrix = MapToTexture(mesh.Positions, mesh.Uv);
        localSpaceToUvMatrixInverse = localSpaceToUvMatrix.Inverse;
    }

    /// <summary>Finds scale, turn and shift from the first two corners and the middles of both.</summary>
    private static Matrix4x4 MapToTexture(ReadOnlySpan<Vector3> positions, ReadOnlySpan<Vector2> uv)
    {
        float scale = (uv[1] - uv[0]).Length / (positions[1] - positions[0]).Length;
        Vector2 middle = default, uvMiddle = default;
        for (int i = 0; i < uv.Length; i++)
        {
            middle += Mirrored(positions[i]) * (scale / uv.Length);
            uvMiddle += uv[i] / uv.Length;
        }
        var turn = Turn((Mirrored(positions[0]) * scale) - middle, uv[0] - uvMiddle);
        return Matrix4x4.PositionRotationScale(uvMiddle, turn, Vector3.One) * Matrix4x4.PositionRotationScale(-(Vector3)middle, Quaternion.Identity, Vector3.One * scale);
    }

    /// <summary>In the plane: half a turn has no other way to go.</summary>
    private static Quaternion Turn(Vector2 from, Vector2 to) =>
        Quaternion.AngleAxis((MathF.Atan2(to.y, to.x) - MathF.Atan2(from.y, from.x)) * Maths.ToDegrees, Vector3.Forward);

    private static Vector2 Mirrored(Vector3 local) => new(-local.x, local.y);

    public Vector2 WorldPointToUVPoint(Vector3 worldPosition)
    {
        var point = localSpaceToUvMatrix.Point((Vector3)Mirrored(Transform.ToLocalPoint(worldPosition)));
        return new Vector2(point.x, point.y);
    }

    /// <summary>The push at a place, in the world.</summary>
    public Vector3 GetFlowVectorAtWorldPoint(Vector3 worldPosition, bool interpolate) =>
        forceMultiplier == 0f ? Vector3.Zero : GetFlowVectorAtWorldPointWithoutForceMultiplier(worldPosition, interpolate) * forceMultiplier;

    /// <summary>The direction alone, of length 1; zero where nothing flows.</summary>
    public Vector3 GetFlowVectorAtWorldPointWithoutForceMultiplier(Vector3 worldPosition, bool interpolate)
    {
        var flow = localSpaceToUvMatrixInverse.Vector((Vector3)flowmap.GetVector(WorldPointToUVPoint(worldPosition), interpolate));
        return flow.Length <= Tiny ? Vector3.Zero : Transform.ToWorldDirection(new Vector3(flow.x, -flow.y, flow.z).Normalized);
    }

    /// <summary>Reads a painted flowmap: red is x and green is y, with the middle for 0.</summary>
    public static Vector2[] CreateVectorField(Texture texture)
    {
        var field = new Vector2[texture.Width * texture.Height];
        for (int i = 0; i < field.Length; i++)
        {
            var pixel = texture.GetPixel(i % texture.Width, i / texture.Width);
            field[i] = new Vector2((pixel.r * 2f) - 1f, (pixel.g * 2f) - 1f).Normalized;
        }
        return field;
    }
}
