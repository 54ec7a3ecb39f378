namespace Tidewick.Engine;

/// <summary>Where a panel lives: over a camera's picture, worked with the mouse, or in the world, worked with any number of pointers.</summary>
/// <remarks>
/// Its controls are the elements on the objects below.
/// <code>
/// Menu: { Panel: { isOnScreen: true } inside: {
///   Card: { Layout: { back: card padding: 20 } inside: {
///     Title: { Label: { text: Options size: 28 } }
///     Music: { Slider: { text: Music max: 1 } }
///     Done:  { Button: Done }
///   } } } }
/// </code>
/// </remarks>
public sealed class Panel : Renderer
{
    /// <summary>Points from the lower to the upper edge of the screen, however many pixels it has, where the zoom is 1.</summary>
    private const float UsualHeight = 720f;

    // Set in the template.
    [Authored] private bool isOnScreen;
    [Authored] private Camera? camera;

    /// <summary>While something stands on it, the mouse is there for it and not for the world.</summary>
    [Authored] private bool takesMouse;
    [Authored] private float zoom = 1f;
    [Authored] private Vector2 size = new(480, 320);
    [Authored] private float pointsPerMetre = 1000f;
    [Authored] private PanelLook? look;

    private static readonly PerWorld<(int Had, int Wanted)> mouseFrames = new(static () => (-2, -2));

    private readonly FlatMesh flat = new();
    private readonly CommandList commands = new("Panel");
    private readonly PanelPointer mouse = new();
    private readonly List<Element> roots = [];
    private readonly List<PanelPointer> pointers = [];
    private PanelPainter? painter;
    private Camera? shownOn;
    private int atlasVersion, wordingVersion;
    private Vector2 builtSize;
    private bool isStale = true;

    /// <summary>The mouse is on a panel of the screen, so it isn't meant for the world behind.</summary>
    public static bool HasMouse => Time.FrameCount - mouseFrames.Value.Had is 0 or 1;

    /// <summary>For a panel in the world that the mouse is on: the click is meant for it alone.</summary>
    public static void KeepMouse() => mouseFrames.Value.Had = Time.FrameCount;

    /// <summary>Something on the screen waits to be clicked.</summary>
    public static bool WantsMouse => Time.FrameCount - mouseFrames.Value.Wanted is 0 or 1;

    /// <summary>Points; a panel on the screen is as large as the picture.</summary>
    public Vector2 Size
    {
        get => isOnScreen ? new(ScreenHeight * (shownOn != null ? shownOn.Aspect : 16f / 9f), ScreenHeight) : size;
        set
        {
            size = value;
            Refresh();
        }
    }

    /// <summary>How large it stands in the world.</summary>
    public Vector2 SizeInMetres => Size / pointsPerMetre;

    public PanelLook Look => look != null ? look : PanelLook.Standard;

    protected internal override Bounds LocalBounds => isOnScreen ? default : new(Vector3.Zero, Size * (0.5f / pointsPerMetre));

    private float ScreenHeight => UsualHeight / zoom;

    private Rect Whole => new(Size * -0.5f, Size);

    /// <summary>Has everything laid out and drawn anew.</summary>
    public void Refresh() => isStale = true;

    /// <summary>Moves a pointer to where its ray meets the panel, and presses it or lets it go. False when the ray misses, or comes from behind.</summary>
    public bool Aim(PanelPointer pointer, Ray ray, bool isPressed)
    {
        Vector3 from = Transform.ToLocalPoint(ray.origin), way = Transform.ToLocalVector(ray.direction);
        float distance = way.z <= 0 ? -1 : -from.z / way.z;
        Move(pointer, distance < 0 ? null : (Vector2)(from + (way * distance)) * pointsPerMetre, isPressed);
        return pointer.Position is not null;
    }

    /// <summary>Takes a pointer off the panel. What it held is let go.</summary>
    public void Leave(PanelPointer pointer)
    {
        Move(pointer, null, isPressed: false);
        pointers.Remove(pointer);
    }

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        Refresh();
    }

    protected internal override void OnDisabled()
    {
        base.OnDisabled();
        while (pointers.Count > 0) Leave(pointers[^1]);
        ShowOn(null);
    }

    protected internal override void OnFrame()
    {
        if (isOnScreen)
        {
            ShowOn(camera != null ? camera : Camera.Main);
            FollowMouse();
            if (takesMouse && roots.Count > 0) mouseFrames.Value.Wanted = Time.FrameCount;
        }
        bool isMoving = false;
        foreach (var root in roots) isMoving |= root.Advance(Time.RealDelta);
        if (isMoving) Refresh();
    }

    protected internal override void OnLateFrame()
    {
        if (isOnScreen && shownOn != null) Build();
    }

    protected internal override void Emit(DrawList list, Material? replacement = null, int subMesh = -1)
    {
        if (isOnScreen) return;

        Build();
        var place = Transform.ToWorld * Matrix4x4.PositionRotationScale(Vector3.Zero, Quaternion.Identity, Vector3.One / pointsPerMetre);
        for (int i = 0; i < painter!.Materials.Count; i++)
            if (subMesh < 0 || subMesh == i) list.Add(flat.Mesh, i, replacement ?? painter.Materials[i], place, Values, SortingOrder);
    }

    private void Build()
    {
        if (!isStale && atlasVersion == GlyphAtlas.Version && wordingVersion == Wording.Version && builtSize == Size) return;

        (isStale, builtSize, wordingVersion) = (false, Size, Wording.Version);
        painter ??= new PanelPainter(flat);
        roots.Clear();
        foreach (var child in Transform.Children)
            if (child.SceneObject.Get<Element>() is { IsActive: true } root) roots.Add(root);

        atlasVersion = GlyphAtlas.Version;
        Draw(painter);
        if (atlasVersion != GlyphAtlas.Version)
        {
            // New letters made the atlas start anew, which took away those drawn before.
            atlasVersion = GlyphAtlas.Version;
            Draw(painter);
        }
        if (isOnScreen) Record();
    }

    private void Draw(PanelPainter into)
    {
        Element.LayoutPass++;
        into.Begin(Whole);
        foreach (var root in roots) root.ArrangeIn(Whole);
        foreach (var root in roots) root.Draw(into);
        foreach (var root in roots) root.DrawOnTop(into);
        into.Finish(new Bounds(Vector3.Zero, Size * 0.5f));
    }

    /// <summary>Writes down how to draw the panel over a finished picture.</summary>
    private void Record()
    {
        commands.Clear();
        var half = Size * 0.5f;
        commands.SetView(Matrix4x4.Identity, Projections.Orthographic(-half.x, half.x, -half.y, half.y, 0, 1));
        for (int i = 0; i < painter!.Materials.Count; i++) commands.Draw(flat.Mesh, Matrix4x4.Identity, painter.Materials[i], i);
    }

    private void ShowOn(Camera? next)
    {
        if (shownOn == next) return;

        if (shownOn != null) shownOn.RemoveCommands(CameraMoment.AfterAll, commands);
        shownOn = next;
        if (shownOn != null) shownOn.AddCommands(CameraMoment.AfterAll, commands);
        Refresh();
    }

    private void FollowMouse()
    {
        if (shownOn == null) return;

        var input = Input.Mouse;
        var pixels = new Vector2(shownOn.PixelWidth, shownOn.PixelHeight);
        Vector2? at = input.IsHeld ? null : (input.Position - (pixels * 0.5f)) * (ScreenHeight / pixels.y);
        Move(mouse, at, input[MouseControl.Left].IsDown);
        if (mouse.Over != null || mouse.Held != null) mouseFrames.Value.Had = Time.FrameCount;
        if (at is not { } spot) return;

        for (int i = roots.Count - 1; i >= 0; i--)
        {
            if (!roots[i].Place.Contains(spot)) continue;

            mouseFrames.Value.Had = Time.FrameCount;
            if (input.Wheel.y != 0 && roots[i].Scroll(spot, input.Wheel.y)) return;
        }
    }

    /// <param name="pointer">The one that moves.</param>
    /// <param name="at">May lie beside the panel: what the pointer holds follows it there.</param>
    /// <param name="isPressed">It is down now.</param>
    private void Move(PanelPointer pointer, Vector2? at, bool isPressed)
    {
        Build();
        if (!pointers.Contains(pointer)) pointers.Add(pointer);
        bool isOnPanel = at is { } place && Whole.Contains(place);
        var over = isOnPanel ? Find(at!.Value) : null;
        if (pointer.Over != over)
        {
            if (pointer.Over != null) pointer.Over.PointersOver--;
            if (over != null) over.PointersOver++;
            pointer.Over = over;
        }
        bool wentDown = isPressed && !pointer.IsPressed, wentUp = !isPressed && pointer.IsPressed;
        (pointer.Position, pointer.IsPressed) = (isOnPanel ? at : null, isPressed);

        if (wentDown)
        {
            // Each panel on the screen hears of a click: beside it is not yet beside the field.
            if (TextField.Focused is { } field && field != over && (over != null || field.Panel == this)) field.Leave();
            if (over is null || !over.IsUsable) return;

            pointer.Held = over;
            over.PointersHolding++;
            over.Press(at!.Value);
        }
        else if (pointer.Held is { } held)
        {
            if (at is { } spot && isPressed) held.Drag(spot);
            if (!wentUp) return;

            pointer.Held = null;
            held.PointersHolding--;
            held.Release(held == over);
        }
    }

    private Pressable? Find(Vector2 at)
    {
        if (DropDown.Open is { } list && list.Panel == this) return list.Find(at);

        for (int i = roots.Count - 1; i >= 0; i--)
            if (roots[i].Find(at) is { } found) return found;
        return null;
    }
}
