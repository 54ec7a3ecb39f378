namespace QuillfenVR;

/// <summary>A shape that <see cref="DebugGraphics"/> shows for a while.</summary>
public abstract class DebugGraphicElement : Component
{
    private float _timeLeft;

    public bool HasExpired => _timeLeft < 0f;
    protected Color Color { get; private set; }

    public void SetColor(Color color) => Color = color;
    public void SetDuration(float seconds) => _timeLeft = seconds;

    /// <summary>Ages by a frame, also in a pause: shapes drawn anew each frame would pile up.</summary>
    public void Step() => _timeLeft -= Time.RealDelta;
}

/// <summary>A dot.</summary>
[Needs(typeof(Line))]
public class DebugGraphicElement_Point : DebugGraphicElement
{
    public void Configure(Vector3 position, float size)
    {
        // A line as long as it is wide.
        var line = Get<Line>();
        line.Points = [position - (Vector3.Up * size / 2f), position + (Vector3.Up * size / 2f)];
        (line.Width, line.Color) = (size, Color);
    }
}

/// <summary>A line through points.</summary>
[Needs(typeof(Line))]
public class DebugGraphicElement_Line : DebugGraphicElement
{
    public void Configure(ReadOnlySpan<Vector3> points, float thickness)
    {
        var line = Get<Line>();
        line.Points = points;
        (line.Width, line.Color) = (thickness, Color);
    }
}

/// <summary>A text that faces the player.</summary>
[Needs(typeof(Text))]
public class DebugGraphicElement_Text : DebugGraphicElement
{
    public void Configure(Vector3 position, string text, float fontSize)
    {
        var label = Get<Text>();
        (label.Value, label.Color, label.Size) = (text, Color, fontSize);
        Transform.Position = position;
    }

    protected override void OnLateFrame()
    {
        if (Camera.Main != null) Transform.Forward = Transform.Position - Camera.Main.Transform.Position;
    }
}

/// <summary>Shapes of one kind, on show and spare.</summary>
public class DebugGraphicQueue<T>(T template, int poolSize, Transform parent) where T : DebugGraphicElement
{
    private readonly List<T> _activeElements = [];
    private readonly ObjectPool<T> _elementPool = new(template, poolSize, parent);

    public bool IsEmpty => _activeElements.Count == 0;

    public T AddElement(Color color, float duration)
    {
        var element = _elementPool.Fetch(Vector3.Zero, Quaternion.Identity);
        element.SetColor(color);
        element.SetDuration(duration);
        _activeElements.Add(element);
        return element;
    }

    /// <summary>Ages all shapes and takes the old ones back.</summary>
    public void Process()
    {
        for (int i = _activeElements.Count - 1; i >= 0; i--)
        {
            var element = _activeElements[i];
            if (!element.HasExpired)
            {
                element.Step();
                continue;
            }
            _activeElements.RemoveAt(i);
            _elementPool.Release(element);
        }
    }
}
