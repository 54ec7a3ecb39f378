using QuillfenVR.Audio;

/// <summary>How all that is knitted looks and feels.</summary>
public class KnitSettings : Asset
{
    private static readonly PropertyName RampThreshold = "_RampThreshold", RampSmooth = "_RampSmooth", Bump = "_Bump";

    /// <summary>Draws the stitches.</summary>
    [Authored] private Shader knitShader;
    [Authored] private Material highlightOverrideMaterial;

    // How deep the yarn's shade reaches, how soft it is, and how far stitches stand out.
    [Authored] private float rampThreshold = 0.81f, rampSmoothing = 1f, bump = 0.5f;
    [Authored] private SurfaceTypeData clothSurfaceTypeData;

    /// <summary>What it draws is a pattern, and nothing for yarn.</summary>
    [Authored] private Shader patternShader;

    private readonly Dictionary<Material, Material> knitted = [];

    public Material HighlightOverrideMaterial => highlightOverrideMaterial;
    public SurfaceTypeData ClothSurfaceTypeData => clothSurfaceTypeData;

    /// <summary>One for each material.</summary>
    public Material Knit(Material source)
    {
        if (knitted.TryGetValue(source, out var known)) return known;

        var copy = new Material(source) { Shader = knitShader };
        copy.SetFloat(RampThreshold, rampThreshold);
        copy.SetFloat(RampSmooth, rampSmoothing);
        copy.SetFloat(Bump, bump);
        ProcessKnittedMaterial(copy, source);
        return knitted[source] = copy;
    }

    public void ProcessKnittedMaterial(Material knittedMaterial, Material source) => DropPattern(knittedMaterial, source);

    private void DropPattern(Material material, Material source)
    {
        if (patternShader != null && source.Shader == patternShader) material.MainTexture = null;
    }
}
