namespace QuillfenVR;

/// <summary>A shader as it is drawn with some keywords: the graphics card has a program for each such set.</summary>
public struct ShaderVariantInfo
{
    public Shader shader;
    public string passName;

    /// <summary>All keywords but those that the flags stand for.</summary>
    public string[] keywords;
    public bool isStereo, isShadowCaster, isShadowReceiver, usesInstancing, usesDirectionalLight, usesPointLight;

    public static ShaderVariantInfo Create(Shader shader, string passName, IEnumerable<string> keywords)
    {
        var rest = keywords.ToList();
        return new()
        {
            shader = shader,
            passName = passName,
            isStereo = rest.Remove("STEREO_INSTANCING_ON"),
            isShadowCaster = rest.Remove("SHADOWS_DEPTH") || passName == "ShadowCaster",
            isShadowReceiver = rest.Remove("SHADOWS_SCREEN") || rest.Remove("SHADOWS_CUBE"),
            usesInstancing = rest.Remove("INSTANCING_ON"),
            usesDirectionalLight = rest.Remove("DIRECTIONAL"),
            usesPointLight = rest.Remove("POINT"),
            keywords = [.. rest],
        };
    }
}

/// <summary>What should be ready before the player sees it.</summary>
public class ShaderVariantInfoList : Asset
{
    [Authored] private ShaderVariantInfo[] _variantInfos = [];

    public ShaderVariantInfo[] VariantInfos => _variantInfos;

    // Headsets draw both eyes at once, by programs of their own.
    public ShaderVariantInfo[] GetStereoVariantInfos() => Array.FindAll(_variantInfos, static v => v.isStereo);
    public ShaderVariantInfo[] GetMonoVariantInfos() => Array.FindAll(_variantInfos, static v => !v.isStereo);
    public ILookup<Shader, ShaderVariantInfo> GetStereoShaderToVariantInfos() => GetStereoVariantInfos().ToLookup(static v => v.shader);
    public ILookup<Shader, ShaderVariantInfo> GetMonoShaderToVariantInfos() => GetMonoVariantInfos().ToLookup(static v => v.shader);

    public void SetVariantInfos(ShaderVariantInfo[] infos) => _variantInfos = infos;
}
