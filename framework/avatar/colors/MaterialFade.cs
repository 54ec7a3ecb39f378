namespace QuillfenVR;

/// <summary>Values on their way into materials: from what these have now to what they are to have.</summary>
internal sealed class MaterialFade
{
    private readonly List<(Material Material, PropertyName Name, Vector4 From, Vector4 To)> values = [];
    private readonly List<(Material Material, PropertyName Name, Texture To)> textures = [];

    public void Clear()
    {
        values.Clear();
        textures.Clear();
    }

    public void Add(Material material, PropertyName name, Color to) => Add(material, name, new Vector4(to.r, to.g, to.b, to.a));
    public void Add(Material material, PropertyName name, float to) => Add(material, name, new Vector4(to, to, to, to));

    /// <summary>There is nothing between two pictures: they change halfway.</summary>
    public void Add(Material material, PropertyName name, Texture to)
    {
        if (material != null) textures.Add((material, name, to));
    }

    private void Add(Material material, PropertyName name, Vector4 to)
    {
        if (material != null) values.Add((material, name, material.GetVector(name), to));
    }

    /// <param name="share">0 is as it was, 1 as it is to be.</param>
    public void Write(float share)
    {
        foreach (var (material, name, from, to) in values) material.SetVector(name, share >= 1f ? to : from + ((to - from) * share));
        if (share < 0.5f) return;

        foreach (var (material, name, to) in textures) material.SetTexture(name, to);
    }
}
