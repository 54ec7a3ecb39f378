namespace Tidewick.Engine;

/// <summary>Projection matrices for views that look along z.</summary>
public static class Projections
{
    /// <param name="fieldOfView">Vertical, in degrees.</param>
    /// <param name="aspect">Width by height.</param>
    /// <param name="near">Metres ahead.</param>
    /// <param name="far">Metres ahead.</param>
    public static Matrix4x4 Perspective(float fieldOfView, float aspect, float near, float far)
    {
        float y = 1f / MathF.Tan(fieldOfView * MathF.PI / 360f);
        return new System.Numerics.Matrix4x4(
            y / aspect, 0, 0, 0,
            0, y, 0, 0,
            0, 0, (far + near) / (far - near), 1,
            0, 0, -2f * far * near / (far - near), 0);
    }

    /// <summary>Its near plane lies askew.</summary>
    /// <param name="start">As seen from the eye, which is behind it.</param>
    public static Matrix4x4 Perspective(float fieldOfView, float aspect, float far, Plane start)
    {
        var map = Perspective(fieldOfView, aspect, 0f, far);
        // The far plane tilts with the near one. So much, and it still passes behind the corner that is farthest from the start.
        var corner = new Vector3(MathF.CopySign(1f / map[0, 0], start.normal.x), MathF.CopySign(1f / map[1, 1], start.normal.y), 1f);
        float scale = 2f / (Vector3.Dot(start.normal, corner) + (start.distance / far));
        (map[2, 0], map[2, 1], map[2, 2], map[2, 3]) = (start.normal.x * scale, start.normal.y * scale, (start.normal.z * scale) - 1f, start.distance * scale);
        return map;
    }

    public static Matrix4x4 Orthographic(float left, float right, float bottom, float top, float near, float far) =>
        new System.Numerics.Matrix4x4(
            2f / (right - left), 0, 0, 0,
            0, 2f / (top - bottom), 0, 0,
            0, 0, 2f / (far - near), 0,
            -(right + left) / (right - left), -(top + bottom) / (top - bottom), -(far + near) / (far - near), 1);
}
