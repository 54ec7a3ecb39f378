using QuillfenVR.Environment;

/// <summary>Draws maps of the waves anew each frame, shows them, and lets a patch stand as high as they say.</summary>
public class SeaMapTest : Component
{
    [Authored] private PatchOceanTextureRenderer maps;
    [Authored] private PatchRenderer patch;
    [Authored] private Picture heights, normals;

    /// <summary>The waves' number, as an angle across the patch, and their height in its widths.</summary>
    [Authored] private float uvScale = 18f, maxHeight = 0.12f;

    protected override void OnStarted()
    {
        heights.Texture = maps.HeightTexture;
        normals.Texture = maps.NormalsTexture;
        patch.Material.SetTexture("_HeightTex", maps.HeightTexture);
        patch.Material.SetTexture("_NormalsTex", maps.NormalsTexture);
        patch.Material.SetFloat("_MaxHeight", maxHeight);
    }

    protected override void OnFrame() => maps.Render(uvScale, maxHeight);
}
