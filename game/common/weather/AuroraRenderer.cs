/// <summary>Northern lights, far behind everything: thin layers above one another, drawn small for each camera and laid over its sky.</summary>
/// <remarks>They follow the head within the play space, not the way through the world: teleporting leaves them where they are.</remarks>
public class AuroraRenderer : Component
{
    private const int PatternSize = 256;
    private const float FarEnd = 3000f;

    /// <summary>The root of the play space.</summary>
    [Authored] private Transform playspaceTransform;

    /// <summary>Where the first layer lies; the others follow along its forward axis. It only marks the place.</summary>
    [Authored] private Transform auroraBase;
    [Authored] private Mesh auroraMesh;
    [Authored] private int shellCount = 8;

    /// <summary>Metres from the first layer to where one more would follow the last.</summary>
    [Authored] private float auroraDepth = 400f;

    /// <summary>Paints the pattern that all layers show, anew each frame.</summary>
    [Authored] private Material auroraMaterial;
    [Authored] private Material blendMaterial;

    /// <summary>Lays the small picture over the sky.</summary>
    [Authored] private Material skyMaterial;

    /// <summary>How much smaller than the camera's the picture is.</summary>
    [Authored] private int downsample = 8;

    private readonly Dictionary<Camera, AuroraCameraData> cameraToCameraData = [];
    private readonly CommandList painting = new("Aurora");
    private RenderTarget auroraTexture;
    private Matrix4x4[] shellMatrices = [];

    protected override void OnEnabled()
    {
        auroraBase.SceneObject.SetActive(false);
        shellMatrices = CreateShellMatrices();
        auroraTexture = new RenderTarget(PatternSize, PatternSize, depthBits: 0) { Name = "AuroraRenderer.Aurora" };
        blendMaterial.MainTexture = auroraTexture;
        painting.Clear();
        painting.SetTarget(auroraTexture);
        painting.Cover(auroraMaterial);
    }

    protected override void OnDisabled()
    {
        foreach (var data in cameraToCameraData.Values) data.Dispose();
        cameraToCameraData.Clear();
        Destroy(auroraTexture);
    }

    protected override void OnLateFrame() => painting.Run();

    /// <summary>Whoever sees the sky sees them.</summary>
    protected override void OnBeforeDraw(Camera camera)
    {
        if (!IsActive || camera.Clear != ClearMode.Sky) return;

        if (!cameraToCameraData.TryGetValue(camera, out var data)) cameraToCameraData[camera] = data = new AuroraCameraData(camera, skyMaterial);
        data.Resize(Math.Max(camera.PixelWidth / downsample, 1), Math.Max(camera.PixelHeight / downsample, 1));
        RenderAurora(camera, data);
    }

    private Matrix4x4[] CreateShellMatrices()
    {
        var shells = new Matrix4x4[shellCount];
        for (int i = 0; i < shellCount; i++)
            shells[i] = Matrix4x4.PositionRotationScale(auroraBase.Forward * (auroraDepth / shellCount * i), Quaternion.Identity, Vector3.One) * auroraBase.ToWorld;
        return shells;
    }

    private void RenderAurora(Camera camera, AuroraCameraData data)
    {
        var eye = camera.Transform.Position - (playspaceTransform ? playspaceTransform.Position : Vector3.Zero);
        var list = data.List;
        list.Clear();
        list.SetTarget(data.Picture);
        list.ClearTarget(depth: false, color: true, Color.Black);
        list.SetView(
            Matrix4x4.PositionRotationScale(eye, camera.Transform.Rotation, Vector3.One).Inverse,
            Projections.Perspective(camera.FieldOfView, camera.Aspect, camera.Near, FarEnd));
        list.DrawInstanced(auroraMesh, 0, blendMaterial, shellMatrices);
        list.SetTarget(camera.Target);
        list.Cover(data.Sky);
    }

    /// <summary>What one camera sees of it, and how it is shown there.</summary>
    private sealed class AuroraCameraData : IDisposable
    {
        private readonly Camera camera;

        public AuroraCameraData(Camera camera, Material sky)
        {
            (this.camera, Sky) = (camera, new Material(sky) { MainTexture = Picture });
            camera.AddCommands(CameraMoment.BeforeBlended, List);
        }

        public CommandList List { get; } = new("Render Aurora");
        public RenderTarget Picture { get; } = new(1, 1, depthBits: 0);
        public Material Sky { get; }

        public void Resize(int width, int height)
        {
            if (Picture.Width != width || Picture.Height != height) Picture.Resize(width, height);
        }

        public void Dispose()
        {
            if (camera) camera.RemoveCommands(CameraMoment.BeforeBlended, List);
            Destroy(Picture);
            Destroy(Sky);
        }
    }
}
