/// <summary>Bends a text round the cup that it stands on.</summary>
public class CurvedLabel : Component
{
    [Authored] private Text text;

    /// <summary>Metres from its axis, which lies behind the text.</summary>
    [Authored] private float radius = 0.05f;

    protected override void OnCreated() => Warp();

    public void Warp() => text.Bend = corner =>
    {
        var (sin, cos) = MathF.SinCos(corner.x / radius);
        return new(sin * radius, corner.y, corner.z + ((1f - cos) * radius));
    };
}
