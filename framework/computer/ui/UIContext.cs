namespace QuillfenVR.UI;

/// <summary>Draws a tree of elements into a texture, and only when something has changed. Without a texture they stand in the world themselves.</summary>
/// <remarks>Its plane runs from its own place to the right and up. What comes, goes or moves in the order is
/// noticed; whoever changes a text, a picture or a place calls <see cref="SetDirty"/>.</remarks>
public partial class UIContext : Component
{
    private static readonly PropertyName ScreenParams = "_ScreenParams";

    [Authored] private UIContextProxy proxy;

    /// <summary>Pixels of the texture that the context makes.</summary>
    [Authored] private int width = 640, height = 480;
    [Authored] private float pixelsPerUnit = 100f;

    /// <summary>Has a texture of its own while its scene is the active one.</summary>
    [Authored] private bool autoCreateRenderTexture;
    [Authored] private bool shouldClearBeforeRender;
    [Authored] private Color clearColor = new(0f, 0f, 0f, 0f);
    [Authored] private UIContainer container;

    private readonly CommandList commandBuffer = new("UIContext.RenderContext()");
    private UIRenderList _previousRenderList = new(), _renderList = new();
    private RenderTarget renderTexture;
    private bool _isDirty = true;

    /// <summary>The proxy's texture came or went.</summary>
    public event Action<UIContext> TextureChanged;

    public UIContextProxy Proxy { get => proxy; set => proxy = value; }
    public int Width { get => ShouldRenderToTexture ? proxy.SourceTexture.Width : width; set => width = value; }
    public int Height { get => ShouldRenderToTexture ? proxy.SourceTexture.Height : height; set => height = value; }
    public float PixelsPerUnit { get => pixelsPerUnit; set => pixelsPerUnit = value; }
    public bool ShouldClearBeforeRender { get => shouldClearBeforeRender; set => shouldClearBeforeRender = value; }
    public Color ClearColor { get => clearColor; set => clearColor = value; }
    public UIContainer Container => container;
    public bool ShouldRenderToTexture => proxy != null && proxy.SourceTexture != null;

    /// <summary>How many pictures it has drawn.</summary>
    public int DrawCount { get; private set; }

    /// <summary>Of the drawn area, in the context's own plane.</summary>
    public Vector2 CalculateUnitSize() => new(Width / pixelsPerUnit, Height / pixelsPerUnit);

    public void SetDirty() => _isDirty = true;

    /// <summary>Draws at once, whatever frame it is, also while the context is disabled.</summary>
    public void ForceRenderNow()
    {
        if (!ShouldRenderToTexture) return;

        UpdateRenderList();
        RenderContext();
        SwapLists();
    }

    protected override void OnCreated()
    {
        if (!autoCreateRenderTexture) return;

        World.Current.Scenes.OnActiveChanged += ActiveSceneChanged;
        if (World.Current.Scenes.Active == Transform.Scene) CreateRenderTexture();
    }

    protected override void OnDestroyed()
    {
        World.Current.Scenes.OnActiveChanged -= ActiveSceneChanged;
        CleanupRenderTexture();
    }

    protected override void OnLateFrame()
    {
        if (!ShouldRenderToTexture || !proxy.ShouldRenderThisFrame) return;

        UpdateRenderList();
        if (_isDirty) RenderContext();
        SwapLists();
    }

    protected override void OnAfterDraw(Camera camera)
    {
        if (autoCreateRenderTexture || ShouldRenderToTexture || !IsActive) return;

        UpdateRenderList();
        RenderContext(camera.Target, camera.WorldToCamera, camera.Projection);
        SwapLists();
    }

    private void UpdateRenderList()
    {
        _renderList.Clear();
        if (container != null) container.AddChildrenToRenderList(_renderList);
        _isDirty |= _renderList.ContentsHash != _previousRenderList.ContentsHash;
    }

    private void SwapLists() => (_previousRenderList, _renderList) = (_renderList, _previousRenderList);

    private void RenderContext()
    {
        var size = CalculateUnitSize();
        if (DrawCount == 0) TellScreenSize();
        RenderContext(proxy.SourceTexture, Transform.ToWorld.Inverse, Projections.Orthographic(0f, size.x, 0f, size.y, -1f, 1f));
    }

    /// <summary>For shaders of elements that count in pixels.</summary>
    private void TellScreenSize()
    {
        float pixelsWide = proxy.SourceTexture.Width / Transform.WorldScale.x, pixelsHigh = proxy.SourceTexture.Height / Transform.WorldScale.y;
        Shader.Globals.SetVector(ScreenParams, new Vector4(pixelsWide, pixelsHigh, 1f + (1f / pixelsWide), 1f + (1f / pixelsHigh)));
    }

    private void RenderContext(RenderTarget into, in Matrix4x4 view, in Matrix4x4 projection)
    {
        if (container != null)
        {
            container.IsRoot = true;
            container.UpdateRect();
        }
        commandBuffer.Clear();
        commandBuffer.SetTarget(into);
        commandBuffer.SetView(view, projection);
        if (shouldClearBeforeRender && ShouldRenderToTexture) commandBuffer.ClearTarget(depth: true, color: true, clearColor);
        _renderList.Render(commandBuffer);
        commandBuffer.Run();
        DrawCount++;
        _isDirty = false;
    }

    private void ActiveSceneChanged(Scene from, Scene to)
    {
        if (to == Transform.Scene) CreateRenderTexture();
        else CleanupRenderTexture();
    }

    private void CreateRenderTexture()
    {
        if (renderTexture == null)
        {
            string owner = Transform.Parent == null ? "" : Transform.Parent.Name;
            renderTexture = new RenderTarget(width, height, depthBits: 0, hasMipmaps: true) { Name = owner + ".UIContext" };
        }
        if (proxy == null || proxy.SourceTexture == renderTexture) return;

        proxy.SetRenderTexture(renderTexture, autoCreated: true);
        SetDirty();
        TextureChanged?.Invoke(this);
    }

    private void CleanupRenderTexture()
    {
        if (renderTexture == null) return;

        if (proxy != null && proxy.SourceTexture == renderTexture)
        {
            proxy.SetRenderTexture(null, autoCreated: false);
            TextureChanged?.Invoke(this);
        }
        Destroy(renderTexture);
        renderTexture = null;
    }
}
