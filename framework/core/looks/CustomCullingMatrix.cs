namespace QuillfenVR;

/// <summary>Lets a camera leave out what would show only at the rim of its view: there a lens or a frame hides it.</summary>
public class CustomCullingMatrix : Component
{
    [Authored] private Camera _camera;

    /// <summary>The parts of the view's half width and half height that are left out at each side.</summary>
    [Authored] private float _insetRatioX, _insetRatioY;

    public static Matrix4x4 CreateInsetProjection(Camera camera, Vector2 planeInsetRatios, float nearInset = 0f, float farInset = 0f)
    {
        var projection = Projections.Perspective(camera.FieldOfView, camera.Aspect, camera.Near + nearInset, camera.Far - farInset);
        return Matrix4x4.PositionRotationScale(Vector3.Zero, Quaternion.Identity, new Vector3(1f / (1f - planeInsetRatios.x), 1f / (1f - planeInsetRatios.y), 1f)) * projection;
    }

    protected override void OnCreated()
    {
        if (_camera == null) _camera = Get<Camera>();
    }

    protected override void OnLateFrame()
    {
        if (_camera != null) _camera.CullingProjection = CreateInsetProjection(_camera, new Vector2(_insetRatioX, _insetRatioY));
    }

    protected override void OnDisabled()
    {
        if (_camera != null) _camera.CullingProjection = null;
    }
}
