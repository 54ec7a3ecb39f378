namespace QuillfenVR.Environment;

/// <summary>Draws the waves of a <see cref="PatchOcean"/> as a map when asked to: how high they stand, and which way they face.</summary>
public class PatchOceanTextureRenderer : Component
{
    private static readonly PropertyName UVScale = "_UVScale", MaxHeight = "_MaxHeight", HeightTex = "_HeightTex", TestHeight = "_TestHeight", HasTestHeight = "TEST_HEIGHT";

    /// <summary>A picture of heights, to try it out with other waves.</summary>
    [Authored] private Texture testHeight;
    [Authored] private int textureSize = 2048;

    private readonly CommandList passes = new("PatchOcean");
    private Material heightMaterial, normalsMaterial;

    /// <summary>The waves as a map of heights, from 0 to 1.</summary>
    public RenderTarget HeightTexture { get; private set; }

    /// <summary>Which way the waves face, from 0 to 1 instead of -1 to 1.</summary>
    public RenderTarget NormalsTexture { get; private set; }

    protected override void OnCreated()
    {
        heightMaterial = new Material(Shader.Find("PatchOceanGenerateHeight"));
        normalsMaterial = new Material(Shader.Find("PatchOceanGenerateNormals"));
        HeightTexture = new(textureSize, textureSize, depthBits: 0, TextureFormat.RgbaFloat) { Name = "PatchOcean.Height" };
        NormalsTexture = new(textureSize, textureSize, depthBits: 0, TextureFormat.RgbaFloat) { Name = "PatchOcean.Normals" };
        heightMaterial.SetTexture(TestHeight, testHeight);
        heightMaterial.SetKeyword(HasTestHeight, testHeight != null);
        normalsMaterial.SetTexture(HeightTex, HeightTexture);
        passes.SetTarget(HeightTexture);
        passes.Cover(heightMaterial);
        passes.SetTarget(NormalsTexture);
        passes.Cover(normalsMaterial);
    }

    protected override void OnDestroyed()
    {
        Destroy(heightMaterial);
        Destroy(normalsMaterial);
        Destroy(HeightTexture);
        Destroy(NormalsTexture);
    }

    /// <param name="uvScale">How many waves there are, as an angle across the map.</param>
    /// <param name="maxHeight">Of the waves, in widths of the map.</param>
    public void Render(float uvScale, float maxHeight)
    {
        heightMaterial.SetFloat(UVScale, uvScale);
        normalsMaterial.SetFloat(MaxHeight, maxHeight);
        passes.Run();
    }
}
