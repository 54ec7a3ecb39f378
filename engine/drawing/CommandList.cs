using Silk.NET.OpenGL;

namespace Tidewick.Engine;

/// <summary>Drawing steps, written down once and run now, again, or as a part of a camera's drawing.</summary>
/// <remarks>Things are drawn in the order of the steps, whatever their render queues. Renderers show their state at the time of running.</remarks>
public sealed class CommandList(string name = "")
{
    private static readonly Material Copying = new(Shader.Find("Copy")!);

    private readonly List<Step> steps = [];
    private readonly List<Matrix4x4> places = [];
    private readonly DrawList things = new();
    private readonly PropertyBlock source = new();

    private enum Kind { Target, Viewport, View, Clear, Keyword, Renderer, Mesh, Copy, Grab, Cover }

    public string Name { get; } = name;

    /// <summary>Forgets all steps.</summary>
    public void Clear()
    {
        steps.Clear();
        places.Clear();
    }

    /// <summary>Draws into the whole of it from here on. Null is the window.</summary>
    public void SetTarget(RenderTarget? target) => steps.Add(new Step { Kind = Kind.Target, Target = target });

    /// <summary>In pixels of the target or the window, from the lower left corner.</summary>
    public void SetViewport(Rect pixels) => steps.Add(new Step { Kind = Kind.Viewport, Area = pixels });

    /// <summary>See <see cref="Camera.WorldToCamera"/> and <see cref="Projections"/>.</summary>
    public void SetView(in Matrix4x4 worldToCamera, in Matrix4x4 projection) =>
        steps.Add(new Step { Kind = Kind.View, First = AddPlaces([worldToCamera, projection]) });

    /// <summary>Clears the whole target, whatever the viewport.</summary>
    public void ClearTarget(bool depth, bool color, Color to = default) =>
        steps.Add(new Step { Kind = Kind.Clear, IsOn = depth, Number = color ? 1 : 0, Color = to });

    /// <summary>Switches a global keyword when the list gets here; it stays so afterwards.</summary>
    public void SetKeyword(PropertyName keyword, bool isOn) => steps.Add(new Step { Kind = Kind.Keyword, Number = keyword.Id, IsOn = isOn });

    /// <summary>Draws a renderer, active or not. Without a material it wears its own; -1 draws all its parts.</summary>
    public void Draw(Renderer renderer, Material? material = null, int subMesh = -1) =>
        steps.Add(new Step { Kind = Kind.Renderer, Renderer = renderer, Material = material, Number = subMesh });

    public void Draw(Mesh mesh, in Matrix4x4 place, Material material, int subMesh = 0, PropertyBlock? values = null) =>
        DrawInstanced(mesh, subMesh, material, new ReadOnlySpan<Matrix4x4>(in place), values);

    /// <summary>Draws many at once, which may differ in the vectors of the property block.</summary>
    public void DrawInstanced(Mesh mesh, int subMesh, Material material, ReadOnlySpan<Matrix4x4> places, PropertyBlock? values = null) =>
        steps.Add(new Step { Kind = Kind.Mesh, Mesh = mesh, Material = material, Number = subMesh, Values = values, First = AddPlaces(places), Count = places.Length });

    /// <summary>Fills a target with a texture, scaled to it; a material can change the picture on the way.</summary>
    public void Copy(Texture from, RenderTarget? to, Material? through = null) =>
        steps.Add(new Step { Kind = Kind.Copy, Texture = from, Target = to, Material = through });

    /// <summary>Takes a picture of what has been drawn so far, scaled to a target, and goes on drawing where it was.</summary>
    public void Grab(RenderTarget into) => steps.Add(new Step { Kind = Kind.Grab, Target = into });

    /// <summary>Draws a material over the whole view.</summary>
    public void Cover(Material material) => steps.Add(new Step { Kind = Kind.Cover, Material = material });

    /// <summary>Does all steps now.</summary>
    public void Run()
    {
        if (WorldDrawing.Current is not { Device: { } device } drawing) return;

        var before = device.Canvas.Keep();
        if (before.Surface is null) device.Canvas.DrawInto(RenderTarget.Active != null ? RenderTarget.Active!.SurfaceOn(device) : device.Screen);
        foreach (var step in steps) Do(step, drawing, device);
        device.Canvas.Restore(before);
    }

    private void Do(in Step step, WorldDrawing drawing, GraphicsDevice device)
    {
        switch (step.Kind)
        {
            case Kind.Target:
                device.Canvas.DrawInto(step.Target != null ? step.Target!.SurfaceOn(device) : device.Screen);
                break;
            case Kind.Viewport:
                var area = step.Area;
                float scale = device.Canvas.Surface == device.Screen ? device.Scale : 1f;
                device.Canvas.SetViewport((int)(area.x * scale), (int)(area.y * scale), (int)(area.width * scale), (int)(area.height * scale));
                break;
            case Kind.View:
                device.Canvas.Use(drawing.ValuesFor(new CameraView(places[step.First], places[step.First + 1]), device.Canvas.Surface!));
                break;
            case Kind.Clear:
                device.State.WriteDepth(true);
                device.Gl.ClearColor(step.Color.r, step.Color.g, step.Color.b, step.Color.a);
                device.Gl.Clear((step.IsOn ? ClearBufferMask.DepthBufferBit : 0) | (step.Number > 0 ? ClearBufferMask.ColorBufferBit : 0));
                break;
            case Kind.Keyword:
                Shader.SetGlobalKeyword(step.Number, step.IsOn);
                break;
            case Kind.Renderer when step.Renderer != null:
                things.Begin(device.Canvas.Values.Eye);
                step.Renderer!.Emit(things, step.Material, step.Number);
                things.Finish(device);
                things.Draw(device);
                break;
            case Kind.Mesh:
                things.Begin(device.Canvas.Values.Eye);
                for (int i = 0; i < step.Count; i++) things.Add(step.Mesh, step.Number, step.Material, places[step.First + i], step.Values, 0, null, i);
                things.Finish(device);
                things.Draw(device);
                break;
            case Kind.Copy:
                device.Canvas.DrawInto(step.Target != null ? step.Target!.SurfaceOn(device) : device.Screen);
                source.SetTexture(PropertyName.MainTexture, step.Texture);
                device.Canvas.Cover(step.Material ?? Copying, source);
                break;
            case Kind.Grab:
                device.Canvas.Surface!.CopyTo(step.Target!.SurfaceOn(device));
                break;
            case Kind.Cover:
                device.Canvas.Cover(step.Material!);
                break;
        }
    }

    private int AddPlaces(ReadOnlySpan<Matrix4x4> added)
    {
        int first = places.Count;
        places.AddRange(added);
        return first;
    }

    private struct Step
    {
        public Kind Kind;
        public RenderTarget? Target;
        public Renderer? Renderer;
        public Mesh? Mesh;
        public Material? Material;
        public Texture? Texture;
        public PropertyBlock? Values;
        public Rect Area;
        public Color Color;
        public int Number, First, Count;
        public bool IsOn;
    }
}
