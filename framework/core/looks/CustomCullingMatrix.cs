namespace QuillfenVR;

/// <summary>Lets a camera leave out what would show only at the rim of its view: there a lens or a frame hides it.</summary>
public class CustomCullingMatrix : Component
{
    private static readonly Vector3[] ViewCorners =
        [new(-1f, 1f, -1f), new(1f, 1f, -1f), new(1f, -1f, -1f), new(-1f, -1f, -1f), new(-1f, 1f, 1f), new(1f, 1f, 1f), new(1f, -1f, 1f), new(-1f, -1f, 1f)];

    [Authored] private Camera _camera;

    /// <summary>The parts of the view's half width and half height that are left out at each side.</summary>
    [Authored] private float _insetRatioX, _insetRatioY;

    public static Matrix4x4 CreateInsetProjection(Camera camera, Vector2 planeInsetRatios, float nearInset = 0f, float farInset = 0f)
    {
        var projection = Projections.Perspective(camera.FieldOfView, camera.Aspect, camera.Near + nearInset, camera.Far - farInset);
        return Matrix4x4.PositionRotationScale(Vector3.Zero, Quaternion.Identity, new Vector3(1f / (1f - planeInsetRatios.x), 1f / (1f - planeInsetRatios.y), 1f)) * projection;
    }

    /// <summary>The corners of all that a matrix brings into the view: four at its near end, then four at its far end.</summary>
    public static void CalculateFrustumPoints(Vector3[] points, Matrix4x4 matrix)
    {
        if (points.Length != ViewCorners.Length) throw new ArgumentException("Incorrect point count");

        ViewCorners.CopyTo(points, 0);
        TransformFrustumPoints(points, matrix.Inverse);
    }

    public static void TransformFrustumPoints(Vector3[] points, Matrix4x4 matrix)
    {
        foreach (ref var point in points.AsSpan())
        {
            var moved = matrix * new Vector4(point.x, point.y, point.z, 1f);
            point = new Vector3(moved.x, moved.y, moved.z) / moved.w;
        }
    }

    protected override void OnCreated()
    {
        if (_camera == null) _camera = Get<Camera>();
    }

    protected override void OnLateFrame()
    {
        if (_camera == null) return;

        var inset = CreateInsetProjection(_camera, new Vector2(_insetRatioX, _insetRatioY));
        _camera.CullingProjection = inset;
        if (!DebugGraphics.ShouldRun) return;

        Show(CreateInsetProjection(_camera, Vector2.Zero), Color.Red);
        Show(inset, Color.Green);
    }

    protected override void OnDisabled()
    {
        if (_camera != null) _camera.CullingProjection = null;
    }

    private void Show(Matrix4x4 projection, Color color)
    {
        var points = new Vector3[ViewCorners.Length];
        CalculateFrustumPoints(points, projection);
        TransformFrustumPoints(points, _camera.Transform.ToWorld);
        DebugGraphics.SetColor(color);
        DebugGraphics.DrawLine([.. points[..4], points[0]]);
        DebugGraphics.DrawLine([.. points[4..], points[4]]);
        for (int i = 0; i < 4; i++) DebugGraphics.DrawLine(points[i], points[i + 4]);
    }
}
