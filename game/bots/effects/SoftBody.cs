/// <summary>Stretches when it rises or drops, and squashes when that ends, as if it were soft.</summary>
public class SoftBody : Component
{
    private const float LongestStep = 0.03f;

    /// <summary>The part of its height that it gains for each metre a second.</summary>
    [Authored] private float give = 0.16f;
    [Authored] private float most = 0.09f;

    // A spring that swings a little before it rests.
    [Authored] private float stiffness = 190f, damping = 10f;

    private float lastHeight, stretch, speed;

    protected override void OnEnabled() => (lastHeight, stretch, speed) = (Transform.Position.y, 0f, 0f);

    protected override void OnLateFrame()
    {
        float seconds = MathF.Min(Time.Delta, LongestStep), height = Transform.Position.y;
        if (seconds <= 0f) return;

        float wanted = Math.Clamp(MathF.Abs(height - lastHeight) / seconds * give, 0f, most);
        lastHeight = height;
        speed += (((wanted - stretch) * stiffness) - (speed * damping)) * seconds;
        stretch = Math.Clamp(stretch + (speed * seconds), -most, most);
        Transform.LocalScale = new Vector3(1f - (stretch * 0.5f), 1f + stretch, 1f - (stretch * 0.5f));
    }
}
