/// <summary>A button that comes towards who points at it, and lies flat while it is pushed or can't be used.</summary>
public class PopOutSelectable : Component
{
    private const float Quickness = 30f, Still = 0.05f;

    /// <summary>Below zero is nearer to the viewer.</summary>
    [Authored] private float restingZ = -5f, hoveredZ = -10f;
    [Authored] private Button button;

    private float z;

    protected override void OnEnabled() => button.Height = -(z = restingZ);

    protected override void OnFrame()
    {
        float targetZ = !button.IsUsable || button.IsPushed ? 0f : button.IsPointedAt ? hoveredZ : restingZ;
        if (z == targetZ) return;

        z = MathF.Abs(targetZ - z) < Still ? targetZ : Maths.Lerp(z, targetZ, Math.Clamp(Time.RealDelta * Quickness, 0f, 1f));
        button.Height = -z;
    }
}
