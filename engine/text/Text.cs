namespace Tidewick.Engine;

/// <summary>Colours for the corners of each letter; they multiply the text's own.</summary>
public struct CornerColors(Color topLeft, Color topRight, Color bottomLeft, Color bottomRight)
{
    public Color topLeft = topLeft, topRight = topRight, bottomLeft = bottomLeft, bottomRight = bottomRight;

    public CornerColors(Color top, Color bottom) : this(top, top, bottom, bottom) { }
}

/// <summary>Writing in the world: in its object's xy plane, to be read from where z is negative.</summary>
/// <remarks>
/// Tags change it on the way: <c>&lt;b&gt; &lt;size=3&gt; &lt;color=coral&gt; &lt;sprite=icons/star&gt;</c>,
/// <c>&lt;voffset=.2&gt;</c> (higher), <c>&lt;cspace=.1&gt;</c> (wider apart), each until its closing tag.
/// <code>
/// Sign: { Text: { value: "Waffles\n&lt;size=.6&gt;all day&lt;/size&gt;" size: 1.2 color: cream area: [.8 .4] } }
/// </code>
/// </remarks>
public sealed class Text : FlatRenderer
{
    /// <summary>Metres in one unit of size, so that sizes in tags stay handy.</summary>
    private const float Unit = 0.1f;

    // Set in the template.
    [Authored] private string value = "";
    [Authored] private Font? font;
    [Authored] private float size = 0.5f;
    [Authored] private Color color = Color.White;
    [Authored] private CornerColors? gradient;
    [Authored] private TextAlign align = TextAlign.Center;
    [Authored] private TextRise rise = TextRise.Middle;
    [Authored] private Vector2 area;
    [Authored] private bool wraps = true;

    /// <summary>What is too long for the area is written smaller, as names that somebody puts together.</summary>
    [Authored] private bool shrinks;
    [Authored] private Vector4 margins;
    [Authored] private float lineSpacing = 1f;

    /// <summary>Metres behind the writing where it stands once more, for who reads the board from there; 0 for a board with one side.</summary>
    [Authored] private float back;

    private readonly TextLayout layout = new();
    private Vector2 zero;
    private int atlasVersion, wordingVersion;
    private bool isPainted;
    private Bounds bounds;
    private Func<Vector3, Vector3>? bend;

    public Text() => Flat.Mesh.CanBeJoined = true;

    public string Value
    {
        get => value;
        set => Change(ref this.value, value ?? "");
    }

    /// <summary>Null is the one of the player's language.</summary>
    public Font? Font { get => font; set => Change(ref font, value); }

    /// <summary>How large the type is, in tenths of a metre: capitals are about 0.7 of it high.</summary>
    public float Size { get => size; set => Change(ref size, value); }

    public Color Color { get => color; set => Change(ref color, value); }
    public CornerColors? Gradient { get => gradient; set => Change(ref gradient, value); }

    /// <summary>Within the area; without one, to which side of the object the lines go.</summary>
    public TextAlign Align { get => align; set => Change(ref align, value); }
    public TextRise Rise { get => rise; set => Change(ref rise, value); }

    /// <summary>Width and height around the object in metres; 0 is no limit.</summary>
    public Vector2 Area { get => area; set => Change(ref area, value); }

    /// <summary>Metres kept free at the left, top, right and bottom of the area.</summary>
    public Vector4 Margins { get => margins; set => Change(ref margins, value); }

    /// <summary>Moves each corner of each letter, as round a cup.</summary>
    public Func<Vector3, Vector3>? Bend { get => bend; set => Change(ref bend, value); }

    /// <summary>The box around the lines in the object's space, as of now.</summary>
    public Bounds TextBounds
    {
        get
        {
            if (HasChanged) Build();
            return bounds;
        }
    }

    public int LineCount
    {
        get
        {
            if (HasChanged) Build();
            return layout.LineCount;
        }
    }

    protected internal override Bounds LocalBounds => TextBounds;

    private bool HasChanged => IsStale || wordingVersion != Wording.Version;

    /// <summary>Sets the text anew, at once. Reading its bounds does so too, when something has changed.</summary>
    public void Build()
    {
        (IsStale, isPainted, wordingVersion) = (false, false, Wording.Version);
        layout.Lay(value, new TextFormat
        {
            font = font != null ? font : Wording.Font,
            size = size,
            color = color,
            align = align,
            rise = rise,
            room = wraps && area.x > 0 ? MathF.Max(area.x - margins.x - margins.z, Unit) / Unit : 0,
            height = MathF.Max(area.y - margins.y - margins.w, 0) / Unit,
            readsTags = true,
            keepsWidth = true,
            lineSpacing = lineSpacing,
            shrinks = shrinks,
        });

        // Where the layout's zero lies: at the area's edge or middle that the text is aligned to.
        float left = (area.x * -0.5f) + margins.x, right = (area.x * 0.5f) - margins.z;
        float bottom = (area.y * -0.5f) + margins.w, top = (area.y * 0.5f) - margins.y;
        zero = new Vector2(
            align switch { TextAlign.Left => left, TextAlign.Center => (left + right) * 0.5f, _ => right },
            rise switch { TextRise.Top => top, TextRise.Middle => (top + bottom) * 0.5f, _ => bottom });
        var box = layout.Bounds;
        bounds = new Bounds(zero + (box.Center * Unit), box.Size * (0.5f * Unit));
        if (back > 0f) bounds.Encapsulate(new Bounds(OnTheBack(bounds.center), bounds.extents));
        if (bend is not null) Paint(); // only its corners tell how far it reaches
    }

    protected internal override void Emit(DrawList list, Material? replacement = null, int subMesh = -1)
    {
        if (HasChanged) Build();
        if (!isPainted || atlasVersion != GlyphAtlas.Version) Paint();
        if (Flat.Count > 0) Show(list, replacement, SpriteAtlas.Texture, Transform.ToWorld);
    }

    /// <summary>Makes the letters' pictures: many a text is never seen.</summary>
    private void Paint()
    {
        isPainted = true;
        Flat.Clear();
        atlasVersion = GlyphAtlas.Version;
        Write();
        if (atlasVersion != GlyphAtlas.Version)
        {
            // The atlas started anew in the middle of this text: its first letters are gone.
            Flat.Clear();
            atlasVersion = GlyphAtlas.Version;
            Write();
        }
        if (bend is not null)
        {
            foreach (ref var p in Flat.Positions) p = bend(p);
            bounds = Bounds.Around(Flat.Positions);
        }
        Flat.ClosePart(0);
        Flat.Finish(bounds);
    }

    private void Write()
    {
        Flat.Letters(layout.Letters, zero, Unit, gradient);
        if (back <= 0f) return;

        int first = Flat.Count;
        Flat.Letters(layout.Letters, zero, Unit, gradient);
        foreach (ref var p in Flat.Positions[first..]) p = OnTheBack(p);
    }

    private Vector3 OnTheBack(Vector3 p) => new(-p.x, p.y, back - p.z);
}
