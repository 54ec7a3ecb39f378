namespace Tidewick.Engine;

public enum Quality
{
    /// <summary>For software rendering: small shadow map, few samples of it, no smoothing of edges, and fewer pixels while the pace would suffer.</summary>
    Lean,
    Full,
}

/// <summary>Draws a world: its cameras one after another, in the frame's place for it.</summary>
/// <remarks>Without a device it draws nothing, but tells the game all the same what its cameras see.</remarks>
public sealed class WorldDrawing : IDisposable
{
    private readonly List<CameraPass> spare = [];
    private readonly Material fade = new(Shader.Find("Fade")!);
    private readonly Sharpness sharpness = new();
    private ShadowMap? shadowMap;
    private Quality quality;
    private int frameOfKeptPicture = -1;

    public WorldDrawing(World world, GraphicsDevice? device)
    {
        (World, Device) = (world, device);
        Quality = device is { IsSoftware: false } ? Quality.Full : Quality.Lean;
        world.OnDraw += DrawCameras;
        Current = this;
    }

    /// <summary>The one that draws now; null where nothing does, as in tests of game logic.</summary>
    public static WorldDrawing? Current { get; private set; }

    public World World { get; }
    public GraphicsDevice? Device { get; }
    public int Width => Device?.Width ?? 1280;
    public int Height => Device?.Height ?? 720;

    public Quality Quality
    {
        get => quality;
        set
        {
            quality = value;
            if (Device is null) return;

            Device.Canvas.IsLean = value == Quality.Lean;
            Device.Samples = value == Quality.Lean ? 1 : 4;
            Device.Scale = 1;
            shadowMap?.Dispose();
            shadowMap = null;
        }
    }

    /// <summary>Multiplies how far shadows reach; 0 switches them off. Counts at once, also between two cameras.</summary>
    public float ShadowReach { get; set; } = 1f;

    /// <summary>Cameras draw nothing meanwhile, as on the way into the game.</summary>
    public bool IsResting { get; set; }

    /// <summary>This frame goes undrawn: nobody will look at it.</summary>
    public bool IsSkipped { get => field || World.Clock.FramesLeft > 1; set; }

    /// <summary>A colour over the whole window, after all cameras. Its alpha says how much.</summary>
    public Color Fade { get; set; }

    internal ShadowMap ShadowMap => shadowMap ??= quality == Quality.Lean ? new ShadowMap(Device!, 1024, 1) : new ShadowMap(Device!, 2048, 2);

    /// <summary>Draws a mesh in this frame only, for all cameras that see the layer. It throws no shadow.</summary>
    public static void DrawMesh(Mesh mesh, in Matrix4x4 place, Material material, int layer = 0, int subMesh = 0, PropertyBlock? values = null) =>
        World.Current.Stage.Add(new ReadOnlySpan<Matrix4x4>(in place), mesh, material, layer, subMesh, values);

    /// <summary>Draws a mesh at many places, which may differ in the vectors of the property block.</summary>
    public static void DrawMeshes(Mesh mesh, ReadOnlySpan<Matrix4x4> places, Material material, int layer = 0, int subMesh = 0, PropertyBlock? values = null) =>
        World.Current.Stage.Add(places, mesh, material, layer, subMesh, values);

    /// <summary>Makes a shader ready for these keywords, so that its first use costs no time.</summary>
    public void Prepare(Shader shader, ReadOnlySpan<string> keywords)
    {
        if (Device is null) return;

        int variant = shader.VariantOf(keywords) | (Device.Canvas.IsLean && !keywords.Contains("SHADOW") ? Shader.Lean : 0);
        var (canvas, before) = (Device.Canvas, Device.Canvas.Keep());
        if ((variant & Shader.ShadowPass) != 0) ShadowMap.Begin();
        else canvas.DrawInto(Device.Screen);
        canvas.SetViewport(0, 0, 0, 0); // one that covers the whole view would be seen
        canvas.Use(default);
        ShadowMap.Bind();
        canvas.Rehearse(CardShader.Of(shader, variant, Device), shader);
        ShadowMap.End();
        canvas.Restore(before);
    }

    /// <summary>Makes what the first picture needs, as far as that can be before there is anything to see.</summary>
    public void WarmUp()
    {
        if (Device is null) return;

        _ = (Device.Screen, ShadowMap);
        CardTexture.Bind(SpriteAtlas.Texture, CardShader.FirstMaterialUnit, Device);
        CardTexture.Bind(GlyphAtlas.Texture, CardShader.FirstMaterialUnit, Device);
        Device.RehearsePresent();
    }

    public void Dispose()
    {
        World.OnDraw -= DrawCameras;
        shadowMap?.Dispose();
        if (Current == this) Current = null;
    }

    /// <summary>Shows at once what a camera sees, without its shadows: for a player who waits while no frame of the game is drawn.</summary>
    public void Show(Camera camera)
    {
        if (Device is null) return;

        (float reach, ShadowReach) = (ShadowReach, 0f);
        Draw(camera);
        ShadowReach = reach;
        Device.Present();
    }

    /// <summary>The window shows its last picture once more in this frame: one that was drawn by itself, such as a photo, has taken its time.</summary>
    public void KeepPicture() => frameOfKeptPicture = World.Clock.PictureCount;

    /// <summary>One camera's picture. May be called while another one is being drawn, from its calls.</summary>
    internal void Draw(Camera camera)
    {
        NoteExtra(camera);
        camera.DrawnInFrame = World.Clock.PictureCount;

        var pass = spare.Count > 0 ? spare[^1] : new CameraPass(this);
        if (spare.Count > 0) spare.RemoveAt(spare.Count - 1);
        pass.Draw(camera);
        spare.Add(pass);
    }

    /// <summary>What shaders know of a view: its own light and air, but no shadows yet.</summary>
    internal FrameValues ValuesFor(in CameraView view, Surface surface)
    {
        var values = default(FrameValues);
        values.SetLook(SceneLook.Active);
        values.SetView(view, surface.Width, surface.Height);
        values.SetLights(World.Stage.Lights, quality == Quality.Lean ? 2 : FrameValues.MostLamps);
        // The game's clock, so that the sea stands still in a pause.
        values.Time = (float)World.Clock.Now;
        return values;
    }

    /// <summary>A picture that this frame has, and the one before had not.</summary>
    private void NoteExtra(Camera camera)
    {
        int now = World.Clock.PictureCount;
        if (camera.Target != null && camera.DrawnInFrame < now - 1) World.Stage.FrameOfExtraPicture = now;
    }

    private void DrawCameras()
    {
        World.Stage.ForgetOldLooseMeshes();
        if (IsResting || IsSkipped || frameOfKeptPicture == World.Clock.PictureCount)
        {
            World.Stage.AgeLooseMeshes();
            return;
        }

        if (Device is { IsHidden: false } && quality == Quality.Lean)
        {
            sharpness.Watch(World.Clock.SincePicture);
            Device.Scale = sharpness.In(Device.Height);
        }
        var stage = World.Stage;
        foreach (var camera in stage.Cameras) NoteExtra(camera); // whichever draws first should know
        for (int i = 0; i < stage.Cameras.Count; i++)
            if (Fade.a < 1 || stage.Cameras[i].Target != null) Draw(stage.Cameras[i]); // under a full cover nobody would see it
        if (Fade.a > 0 && Device is not null)
        {
            fade.Color = Fade;
            Device.Canvas.DrawInto(Device.Screen);
            Device.Canvas.Cover(fade);
        }
        stage.TellSight(World.Clock.FrameCount);
    }
}
