/*
 * Lets static calls draw points, lines and labels through the one component registered in Current;
 * the other shapes break down into these. Each call takes an element from one of three queues,
 * gives it a colour and a lifetime, and then configures it with positions put through the current
 * matrix. The late frame step ages the queues, takes back expired elements and resets the colour.
 */
namespace QuillfenVR;

/// <summary>Draws shapes into the world from anywhere in the code, to be seen from inside. Does nothing where no such object stands.</summary>
/// <remarks>Seconds of 0 show a shape for one frame. Colour and matrix hold for what is drawn after them; the colour only until the frame ends.</remarks>
public sealed class DebugGraphics : Component
{
    public const float DefaultLineThickness = 0.01f;
    private const float SideLength = 0.01f;
    private const int LeastSides = 10;
    private const int PoolSize = 16;

    private static readonly PerWorld<DebugGraphics> Current = new();

    [Authored] private DebugGraphicElement_Point _pointElementTemplate;
    [Authored] private DebugGraphicElement_Line _lineElementTemplate;
    [Authored] private DebugGraphicElement_Text _textElementTemplate;

    private DebugGraphicQueue<DebugGraphicElement_Point> _pointQueue;
    private DebugGraphicQueue<DebugGraphicElement_Line> _lineQueue;
    private DebugGraphicQueue<DebugGraphicElement_Text> _textQueue;
    private Color _color = Color.White;
    private Matrix4x4 _matrix = Matrix4x4.Identity;

    /// <summary>Whether anything drawn will show.</summary>
    public static bool ShouldRun => Current.Value;

    public static void SetColor(Color color)
    {
        if (ShouldRun) Current.Value._color = color;
    }

    public static void SetMatrix(Matrix4x4 matrix)
    {
        if (ShouldRun) Current.Value._matrix = matrix;
    }

    public static void ResetMatrix() => SetMatrix(Matrix4x4.Identity);

    public static void DrawPoint(Vector3 position, float diameter = 0.015f, float duration = 0f)
    {
        if (!ShouldRun) return;

        var at = Current.Value;
        // AddElement has to set the colour first, because Configure copies it into the line. The
        // matrix moves the position only; the diameter is not scaled by it.
        at._pointQueue.AddElement(at._color, duration).Configure(at._matrix.Point(position), diameter);
    }

    public static void DrawLine(Vector3 start, Vector3 end, float thickness = DefaultLineThickness, float duration = 0f) =>
        DrawLine([start, end], thickness, duration);

    /// <summary>Leaves the points moved by the current matrix.</summary>
    public static void DrawLine(Span<Vector3> points, float thickness = DefaultLineThickness, float duration = 0f)
    {
        if (!ShouldRun) return;

        var at = Current.Value;
        foreach (ref var point in points) point = at._matrix.Point(point);
        at._lineQueue.AddElement(at._color, duration).Configure(points, thickness);
    }

    public static void DrawLabel(Vector3 position, string text, float fontSize = 0.2f, float duration = 0f)
    {
        if (!ShouldRun) return;

        var at = Current.Value;
        at._textQueue.AddElement(at._color, duration).Configure(at._matrix.Point(position), text, fontSize);
    }

    /// <summary>Without a number of sides it looks round.</summary>
    public static void DrawCircle(
        Vector3 center, Vector3 normal, float radius, int sideCount = -1, float thickness = DefaultLineThickness, float duration = 0f)
    {
        // One side for each SideLength of the circumference, but no fewer than LeastSides: a
        // radius of 0.05 gives 31, while a radius of 0.01 comes to 6 and is raised to 10.
        if (sideCount < 0) sideCount = Math.Max(LeastSides, (int)(MathF.Tau * radius / SideLength));
        DrawRegularPolygon(center, normal, radius, sideCount, thickness, duration);
    }

    public static void DrawRegularPolygon(
        Vector3 center, Vector3 normal, float radius, int sideCount, float thickness = DefaultLineThickness, float duration = 0f)
    {
        if (!ShouldRun) return;

        var facing = Quaternion.LookRotation(normal, Vector3.Up);
        // One point more than there are sides, to close the line. Short lists live on the stack; a
        // circle of radius 1.6 without a given side count has 1005 sides and goes to the heap.
        Span<Vector3> points = sideCount < 1000 ? stackalloc Vector3[sideCount + 1] : new Vector3[sideCount + 1];
        for (int i = 0; i <= sideCount; i++)
        {
            // sideCount has to be above 0, as it is the divisor here. The remainder brings the
            // last point back to angle 0, so that it meets the first exactly: 4 sides give 0, 90,
            // 180, 270 and 0 degrees.
            var (sin, cos) = MathF.SinCos(i % sideCount * MathF.Tau / sideCount);
            points[i] = center + (facing * new Vector3(sin, cos, 0f) * radius);
        }
        DrawLine(points, thickness, duration);
    }

    /// <summary>The way of something thrown, without drag.</summary>
    /// <param name="origin">Where it leaves the hand.</param>
    /// <param name="velocity">Metres a second.</param>
    /// <param name="sampleInterval">Seconds between two corners of the line.</param>
    /// <param name="travelSeconds">How far ahead.</param>
    /// <param name="thickness">Of the line.</param>
    /// <param name="duration">Seconds that it is seen.</param>
    public static void DrawTrajectory(
        Vector3 origin, Vector3 velocity, float sampleInterval, float travelSeconds, float thickness = DefaultLineThickness, float duration = 0f)
    {
        // The negated test turns away NaN as well as zero and negative times, none of which give a
        // usable point count below.
        if (!ShouldRun || !(sampleInterval > 0f && travelSeconds > 0f)) return;

        // Covers both ends. For 1 second in steps of 0.3 this makes 5 points, at 0, 0.3, 0.6, 0.9
        // and 1: the Min below cuts the last from 1.2, so the final piece is shorter.
        var points = new Vector3[(int)MathF.Ceiling(travelSeconds / sampleInterval) + 1];
        for (int i = 0; i < points.Length; i++)
            PhysicalProjectilePathPredictor.GetProjectilePositionAtTimeOffset(
                origin, velocity, 0f, Physics.Gravity.y, MathF.Min(i * sampleInterval, travelSeconds), out points[i]);
        DrawLine(points, thickness, duration);
    }

    /// <summary>Red to the right, green up, blue forward.</summary>
    public static void DrawAxes(
        Vector3 position, Quaternion rotation, float axisThickness = 0.003f, float axisLength = 0.05f, float alpha = 1f, float duration = 0f)
    {
        // The caller's colour is overwritten and the last one set here, blue, stays in force, so
        // set a colour again before drawing more in this frame.
        SetColor(new Color(1f, 1f, 1f, alpha));
        DrawPoint(position, axisThickness * 2.5f, duration);
        SetColor(new Color(1f, 0f, 0f, alpha));
        DrawLine(position, position + (rotation * Vector3.Right * axisLength), axisThickness, duration);
        SetColor(new Color(0f, 1f, 0f, alpha));
        DrawLine(position, position + (rotation * Vector3.Up * axisLength), axisThickness, duration);
        SetColor(new Color(0f, 0f, 1f, alpha));
        DrawLine(position, position + (rotation * Vector3.Forward * axisLength), axisThickness, duration);
    }

    public static void DrawAxes(Transform transform, float axisThickness = 0.003f, float axisLength = 0.05f, float duration = 0f) =>
        DrawAxes(transform.Position, transform.Rotation, axisThickness, axisLength, 1f, duration);

    public static void DrawBox(Vector3 center, Vector3 size, Quaternion rotation, float thickness = DefaultLineThickness, float duration = 0f)
    {
        for (int axis = 0; axis < 3; axis++)
        {
            for (int edge = 0; edge < 4; edge++)
            {
                var corner = size / 2f;
                // The two bits of edge pick the signs on the other two axes, and the line runs
                // along axis itself, which makes 3 by 4 lines. With axis 0 and edge 3 it goes from
                // (+, -, -) to (-, -, -).
                if ((edge & 1) != 0) corner[(axis + 1) % 3] *= -1f;
                if ((edge & 2) != 0) corner[(axis + 2) % 3] *= -1f;
                var opposite = corner;
                opposite[axis] *= -1f;
                DrawLine(center + (rotation * corner), center + (rotation * opposite), thickness, duration);
            }
        }
    }

    public static void DrawSphere(Vector3 center, float radius, Quaternion rotation, float thickness = DefaultLineThickness, float duration = 0f)
    {
        DrawCircle(center, rotation * Vector3.Up, radius, -1, thickness, duration);
        DrawCircle(center, rotation * Vector3.Right, radius, -1, thickness, duration);
        DrawCircle(center, rotation * Vector3.Forward, radius, -1, thickness, duration);
    }

    /// <summary>A capsule shows as the box around it.</summary>
    public static void DrawCollider(Collider collider, float thickness = DefaultLineThickness, float duration = 0f)
    {
        if (collider == null) return;

        var (place, scale) = (collider.Transform, collider.Transform.WorldScale);
        switch (collider)
        {
            case BoxCollider or CapsuleCollider:
                var box = collider.LocalBounds;
                // The points are in world space already, yet DrawLine puts them through the
                // current matrix as well, so they land on the collider only while that is the
                // identity.
                DrawBox(place.ToWorldPoint(box.center), Vector3.Scale(box.Size, scale), place.Rotation, thickness, duration);
                break;
            case SphereCollider sphere:
                DrawSphere(place.ToWorldPoint(sphere.Center), sphere.Radius * scale.Largest, place.Rotation, thickness, duration);
                break;
        }
    }

    protected override void OnCreated()
    {
        var shapes = new SceneObject("DebugGraphics", Transform).Transform;
        _pointQueue = new(_pointElementTemplate, PoolSize, shapes);
        _lineQueue = new(_lineElementTemplate, PoolSize, shapes);
        _textQueue = new(_textElementTemplate, PoolSize, shapes);
        // Comes last: from here on ShouldRun is true and draw calls use the queues, which have to
        // exist by then.
        Current.Value = this;
    }

    protected override void OnLateFrame()
    {
        // Process tests for expiry before it ages an element, so one with 0 seconds drops below 0
        // in this pass, is still shown, and is taken back in the next.
        _pointQueue.Process();
        _lineQueue.Process();
        _textQueue.Process();
        _color = Color.White;
    }
}
