/*
 * Keeps a list of drawing steps that is recorded once for each grid size and run anew for each
 * view with fresh numbers. RefreshTextures must come before Render, which reads the textures' size
 * and runs the steps recorded there. A run draws the heights, draws the normals from them, then
 * blurs the normals. The materials last as long as the component, the textures only until the size
 * changes.
 */
namespace QuillfenVR.Environment;

/// <summary>Works out the waves of a <see cref="ProjectedOcean"/> on the graphics card: one texel for each corner of its grid.</summary>
public class ProjectedOceanTextureRenderer : Component
{
    private static readonly PropertyName HeightTex = "_HeightTex", Waves = "_Waves", Step = "_Step";
    private static readonly PropertyName[] Corners =
    [
        "_WSPlaneIntersectionHomogeneous0", "_WSPlaneIntersectionHomogeneous1", "_WSPlaneIntersectionHomogeneous2", "_WSPlaneIntersectionHomogeneous3"
    ];

    private readonly CommandList steps = new("ProjectedOcean");
    private RenderTarget heightTexture, normalsTexture, blurredTexture;
    private Material heightMaterial, normalsMaterial, blurAcrossMaterial, blurUpMaterial;

    /// <summary>Where each corner stands in the world.</summary>
    public RenderTarget HeightTexture => heightTexture;

    /// <summary>Which way the water faces there, from 0 to 1 instead of -1 to 1.</summary>
    public RenderTarget NormalsTexture => normalsTexture;

    protected override void OnCreated()
    {
        heightMaterial = new Material(Shader.Find("OceanGenerateHeight"));
        normalsMaterial = new Material(Shader.Find("OceanGenerateNormals"));
        // Both directions blur within one run of the list, so each needs a material to hold its
        // own step.
        blurAcrossMaterial = new Material(Shader.Find("Blur"));
        blurUpMaterial = new Material(Shader.Find("Blur"));
    }

    protected override void OnDestroyed()
    {
        foreach (var material in (ReadOnlySpan<Material>)[heightMaterial, normalsMaterial, blurAcrossMaterial, blurUpMaterial]) Destroy(material);
        ForgetTextures();
    }

    public void RefreshTextures(int width, int height)
    {
        if (heightTexture != null && heightTexture.Width == width && heightTexture.Height == height) return;

        // The recorded steps and the normals material refer to the old textures, so all are set up
        // again below. Whoever holds the old textures must fetch the new ones.
        ForgetTextures();
        heightTexture = Make("Height");
        normalsTexture = Make("Normals");
        blurredTexture = Make("Blurred");
        normalsMaterial.SetTexture(HeightTex, heightTexture);
        steps.Clear();
        steps.SetTarget(heightTexture);
        steps.Cover(heightMaterial);
        steps.SetTarget(normalsTexture);
        steps.Cover(normalsMaterial);
        // Each round goes across into the spare texture and up back again, so the result ends in
        // the normals texture.
        for (int i = 0; i < 2; i++)
        {
            steps.Copy(normalsTexture, blurredTexture, blurAcrossMaterial);
            steps.Copy(blurredTexture, normalsTexture, blurUpMaterial);
        }

        RenderTarget Make(string name) =>
            new(width, height, depthBits: 0, TextureFormat.RgbaFloat) { Name = $"ProjectedOcean.{name}", Wrap = TextureWrap.Clamp };
    }

    /// <param name="corners">The grid's, as <see cref="ProjectedOcean.FindCorners"/> has them.</param>
    /// <param name="waves">How far they reach below and above the water, and its height.</param>
    /// <param name="normalsBlur">In texels.</param>
    public void Render(ReadOnlySpan<Vector4> corners, Vector3 waves, float normalsBlur)
    {
        // Needs four corners, in the order least x and y, most x, most y, most of both.
        for (int i = 0; i < Corners.Length; i++) heightMaterial.SetVector(Corners[i], corners[i]);
        heightMaterial.SetVector(Waves, new Vector4(waves.x, waves.y, waves.z, 0f));
        // A blur of 1 on a grid 10 wide gives 0.25 / 10 = 0.025 of the texture's width.
        blurAcrossMaterial.SetVector(Step, new Vector4(normalsBlur * 0.25f / normalsTexture.Width, 0f, 0f, 0f));
        blurUpMaterial.SetVector(Step, new Vector4(0f, normalsBlur * 0.25f / normalsTexture.Height, 0f, 0f));
        steps.Run();
    }

    private void ForgetTextures()
    {
        foreach (var texture in (ReadOnlySpan<RenderTarget>)[heightTexture, normalsTexture, blurredTexture]) Destroy(texture);
    }
}
