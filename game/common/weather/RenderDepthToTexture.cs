/// <summary>Looks down on a place while it rains there, so that drops end on what is under them. Beside a camera that sees only as far as the ground.</summary>
public class RenderDepthToTexture : Component
{
    private const int TextureSize = 256;
    private const float Nothing = -1000f;

    private static readonly PropertyName CoverTex = "_CoverTex", CoverArea = "_CoverArea";

    [Authored] private ParticleSystem rain;

    /// <summary>Worn by the drops.</summary>
    [Authored] private Material rainMaterial;

    private Camera cam;
    private RenderTarget heights;

    protected override void OnCreated()
    {
        Transform.Rotation = Quaternion.Euler(90f, 0f, 0f); // its top to the north, wherever its parent looks
        cam = Get<Camera>();
        heights = new RenderTarget(TextureSize, TextureSize, format: TextureFormat.RFloat) { Name = "Heights", Wrap = TextureWrap.Clamp };
        (cam.Target, cam.OverrideShader, cam.Clear, cam.ClearColor, cam.IsSmooth) = (heights, Shader.Find("Height"), ClearMode.Color, new Color(Nothing, 0f, 0f), false);
        rainMaterial.SetTexture(CoverTex, heights);
    }

    protected override void OnDestroyed()
    {
        rainMaterial.SetTexture(CoverTex, null);
        Destroy(heights);
    }

    protected override void OnFrame()
    {
        cam.Enabled = rain.Count > 0;
        float side = cam.OrthographicSize * 2f;
        rainMaterial.SetVector(CoverArea, new Vector4(Transform.Position.x, Transform.Position.z, side, side));
    }
}
