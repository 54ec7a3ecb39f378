/*
 * Draws two wire spheres at the source's minimum and maximum distance and two cones for the angles
 * of its DirectionalAudio. OnFrame compares these four values with those drawn last and rebuilds
 * the points only when one differs, on lines that are made once and reused. The shapes come from
 * Arc, whose points lie in the xy plane until DrawSphere and DrawCone turn them to other planes by
 * swapping coordinates.
 */
namespace QuillfenVR.Audio;

/// <summary>Draws how far a source is heard, and to which side, for whoever places it.</summary>
public class DirectionalAudioRenderer : Component
{
    private const int SpherePoints = 64, RimPoints = 32, ArcPoints = 16;

    private static readonly Color Grey = new(0.5f, 0.5f, 0.5f), Red = new(1f, 0f, 0f), Yellow = new(1f, 0.92156863f, 0.015686275f);

    [Authored] private AudioSourceHelper audioSource;
    [Authored] private DirectionalAudio directionalAudio;
    [Authored] private Material lineMaterial;
    [Authored] private float lineWidth = 0.1f;

    /// <summary>
    /// Groups of three, in this order: 0 to 2 the minimum sphere, 3 to 5 the maximum, 6 to 8 the
    /// cone, 9 to 11 the falloff. The spans in OnFrame rely on it.
    /// </summary>
    private Line[] renderers = [];
    private (float Min, float Max, float Cone, float Falloff) drawn;

    public AudioSourceHelper AudioSource => audioSource;
    public DirectionalAudio DirectionalAudio => directionalAudio;
    public Material LineMaterial => lineMaterial;
    public float LineWidth => lineWidth;

    protected override void OnFrame()
    {
        if (audioSource == null || directionalAudio == null || lineMaterial == null) return;

        var wanted = (audioSource.MinDistance, audioSource.MaxDistance, directionalAudio.DirectionConeAngle, directionalAudio.DirectionFalloffAngle);
        // The length check lets the first drawing happen even if the values equal the initial
        // zeros of drawn.
        if (renderers.Length > 0 && wanted == drawn) return;

        drawn = wanted;
        if (renderers.Length == 0)
            renderers = [.. NewLines("Min", Grey, 1f), .. NewLines("Max", Grey, 1f), .. NewLines("Cone", Red, 3f), .. NewLines("Falloff", Yellow, 2f)];
        DrawSphere(renderers.AsSpan(0, 3), drawn.Min);
        DrawSphere(renderers.AsSpan(3, 3), drawn.Max);
        DrawCone(renderers.AsSpan(6, 3), drawn.Max, drawn.Cone);
        DrawCone(renderers.AsSpan(9, 3), drawn.Max, drawn.Falloff);
    }

    private IEnumerable<Line> NewLines(string name, Color color, float widths)
    {
        // The widths argument counts thirds of lineWidth: 3 gives the full width, 1 a third.
        for (int i = 0; i < 3; i++)
        {
            var line = new SceneObject($"{name}{i}", Transform).Add<Line>();
            (line.Color, line.Width, line.SharedMaterial) = (color, lineWidth / 3f * widths, lineMaterial);
            yield return line;
        }
    }

    /// <summary>Three circles.</summary>
    private static void DrawSphere(Span<Line> lines, float radius)
    {
        // 65 points make 64 segments of 5.625 degrees; the last lies on the first and closes the
        // circle.
        var circle = Arc(radius, 0f, 360f, SpherePoints + 1);
        lines[0].Points = circle;
        lines[1].Points = Array.ConvertAll(circle, static p => new Vector3(0f, p.y, p.x));
        lines[2].Points = Array.ConvertAll(circle, static p => new Vector3(p.y, 0f, p.x));
    }

    /// <summary>Two slices that cross, and the rim.</summary>
    private static void DrawCone(Span<Line> lines, float length, float angle)
    {
        // The angle counts to either side of the front, which is at 90 degrees here because y
        // becomes forward: 25 gives an arc from 65 to 115.
        Vector3[] slice = [Vector3.Zero, .. Arc(length, 90f - angle, 90f + angle, ArcPoints), Vector3.Zero];
        // The first arc point lies on the cone's edge and so gives the rim. Length 10 and angle 25
        // put it about 4.2 from the axis and 9.1 ahead; at 90 degrees the radius is 10 and the rim
        // is level with the source.
        var (radius, ahead) = (slice[1].x, slice[1].y);
        lines[0].Points = Array.ConvertAll(slice, static p => new Vector3(p.x, 0f, p.y));
        lines[1].Points = Array.ConvertAll(slice, static p => new Vector3(0f, p.x, p.y));
        lines[2].Points = Array.ConvertAll(Arc(radius, 0f, 360f, RimPoints + 1), p => new Vector3(p.x, p.y, ahead));
    }

    /// <summary>In the xy plane, from x towards y.</summary>
    private static Vector3[] Arc(float radius, float from, float to, int points)
    {
        var arc = new Vector3[points];
        for (int i = 0; i < points; i++)
        {
            // Dividing by points - 1 puts the last point at the end of the range, and needs at
            // least two points. The f keeps it from being an integer division.
            var (sin, cos) = MathF.SinCos(Maths.Lerp(from, to, i / (points - 1f)) * Maths.ToRadians);
            arc[i] = new(cos * radius, sin * radius, 0f);
        }
        return arc;
    }
}
