/// <summary>While it is on, another shader draws all that one shader draws elsewhere.</summary>
public class RuntimeSwapShader : Component
{
    [Authored] private Shader _baseShader, _replacementShader;

    /// <summary>What the replacement needs to know, by the names of its properties.</summary>
    [Authored] private Dictionary<string, float> numbers = [];
    [Authored] private Dictionary<string, Color> colors = [];

    private readonly HashSet<Material> _changedMaterials = [];

    protected override void OnEnabled()
    {
        Add(Material.Plain);
        foreach (var renderer in World.Current.Scenes.FindAll<MeshRenderer>())
            foreach (var material in renderer.SharedMaterials) Add(material);
    }

    protected override void OnDisabled()
    {
        foreach (var material in _changedMaterials) Swap(material, _baseShader);
        _changedMaterials.Clear();
    }

    private void Add(Material material)
    {
        if (material == null || material.Shader != _baseShader || !_changedMaterials.Add(material)) return;

        Swap(material, _replacementShader);
        foreach (var (name, value) in numbers) material.SetFloat(name, value);
        foreach (var (name, value) in colors) material.SetColor(name, value);
    }

    /// <summary>A place in the drawing order that is the material's own stays.</summary>
    private static void Swap(Material material, Shader shader)
    {
        int queue = material.RenderQueue;
        bool isOwn = queue != material.Shader.RenderQueue;
        material.Shader = shader;
        if (isOwn) material.RenderQueue = queue;
    }
}
