namespace AddressableHandler;

/// <summary>Gives a material that comes late the shader with which the game draws others of its name.</summary>
public static class AddressableLoader_ShaderFixer
{
    private static readonly PerWorld<Dictionary<string, Shader>> correctShaderCrossReference = new(static () => []);

    public static void FixMaterialAsset(Material material)
    {
        if (!material) return;

        if (!correctShaderCrossReference.Value.TryGetValue(material.Name, out var shader))
            correctShaderCrossReference.Value[material.Name] = shader = Shader.Find(material.Shader.Name) ?? material.Shader;
        int queue = material.RenderQueue; // another shader would bring its own
        (material.Shader, material.RenderQueue) = (shader, queue);
    }
}
