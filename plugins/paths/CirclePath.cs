using Corvane.Paths;

/// <summary>A circle that lies flat, or a part of one. It begins ahead and runs clockwise, as seen from above.</summary>
public class CirclePath : PathBase
{
    [Authored] private float circleRadius = 1f;

    /// <summary>The part that there is, 0 to 1.</summary>
    [Authored] private float fillAmount = 1f;

    public override bool Loop => base.Loop && fillAmount == 1f;

    private Vector3 WayTo(float alpha) => Quaternion.AngleAxis(alpha * 360f * fillAmount, Vector3.Up) * Vector3.Forward;

    public override Vector3 GetPoint(float alpha) => Transform.ToWorldPoint(WayTo(alpha) * circleRadius);
    public override Vector3 GetDirection(float alpha) => Transform.ToWorldDirection(Vector3.Cross(Vector3.Up, WayTo(alpha)));
    public override Vector3 GetVelocity(float alpha) => GetDirection(alpha);
    public override Vector3 GetNormal(float t) => (GetPoint(t) - Transform.Position).Normalized;

    /// <summary>Of the whole circle.</summary>
    public override float GetLength() => circleRadius * MathF.PI * 2f;

    /// <summary>Who is in the part that is missing is sent to the end that is nearer.</summary>
    public override float GetNearestAlpha(Vector3 position, int iterations)
    {
        float angle = Vector3.SignedAngle(Transform.Forward, position - Transform.Position, Transform.Up);
        float turn = (angle <= 0f ? angle + 360f : angle) / 360f;
        if (turn > fillAmount) turn = turn > (fillAmount + 1f) * 0.5f ? 0f : fillAmount;
        return turn / fillAmount;
    }
}
