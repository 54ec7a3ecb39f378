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

    public static Matrix4x4 Orthographic(float left, float right, float bottom, float top, float near, float far) =>
        new System.Numerics.Matrix4x4(
            2f / (right - left), 0, 0, 0,
            0, 2f / (top - bottom), 0, 0,
            0, 0, 2f / (far - near), 0,
            -(right + left) / (right - left), -(top + bottom) / (top - bottom), -(far + near) / (far - near), 1);
}
