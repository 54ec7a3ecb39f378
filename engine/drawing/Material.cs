/*
 * Names the render queues by which DrawList sorts, and holds what a draw needs of a surface:
 * shader, queue, property values and keywords. The values lie in one PropertyBlock, which Color,
 * MainTexture and methods such as SetFloat all go through, so a change made by one way shows in
 * the others. The authored colour and texture lie outside that block until OnLoaded writes them
 * into it.
 */
namespace Tidewick.Engine;

/// <summary>Places in the drawing order. Below <see cref="Transparent"/> things are solid and drawn from near to far, from there on blended and drawn from far to near.</summary>
public static class RenderQueue
{
    /// <summary>
    /// DrawList puts the queue above the distance in its sort keys, so a cutout thing (2450) comes
    /// after a solid one (2000) even when it is nearer, yet still counts as solid, being below
    /// 3000.
    /// </summary>
    public const int Background = 1000, Solid = 2000, Cutout = 2450, Transparent = 3000, Overlay = 4000;
}

/// <summary>A shader together with values for its properties.</summary>
public sealed class Material : Asset
{
    public static readonly PropertyName ColorName = "_Color", TextureName = "_MainTex";

    // Set in the material's file.
    [Authored] private Color color = Color.White;
    [Authored] private Texture? texture;
    [Authored] private int queue = -1;

    private readonly List<string> keywords = [];
    private Shader shader = Shader.Lit;

    public Material() { }

    public Material(Shader shader) => Shader = shader;

    /// <summary>
    /// A copy never shares a batch with its source, as DrawList compares materials by reference.
    /// </summary>
    public Material(Material other)
    {
        Name = other.Name;
        CopyFrom(other);
    }

    /// <summary>Changing it brings the new shader's own render queue.</summary>
    public Shader Shader
    {
        get => shader;
        set
        {
            shader = value;
            // Drops a queue set before, so set RenderQueue after Shader: 3000 followed by a new
            // shader leaves -1.
            queue = -1;
        }
    }

    /// <summary>See <see cref="Engine.RenderQueue"/>; -1 asks for the shader's own.</summary>
    public int RenderQueue
    {
        get => queue;
        set => queue = value;
    }

    public Color Color
    {
        // White changes nothing when multiplied, so it stands for a colour that was never set.
        get => Properties.Has(ColorName) ? Properties.GetColor(ColorName) : Color.White;
        set => Properties.SetColor(ColorName, value);
    }

    public Texture? MainTexture
    {
        get => Properties.GetTexture(TextureName);
        set => Properties.SetTexture(TextureName, value);
    }

    public PropertyBlock Properties { get; } = new();

    public bool Has(PropertyName name) => Properties.Has(name);
    public float GetFloat(PropertyName name) => Properties.GetFloat(name);
    public int GetInt(PropertyName name) => Properties.GetInt(name);
    public Vector4 GetVector(PropertyName name) => Properties.GetVector(name);
    public Color GetColor(PropertyName name) => Properties.GetColor(name);
    public Matrix4x4 GetMatrix(PropertyName name) => Properties.GetMatrix(name);
    public Texture? GetTexture(PropertyName name) => Properties.GetTexture(name);
    public Vector2 GetTextureScale(PropertyName name) => default;
    public Vector2 GetTextureOffset(PropertyName name) => default;

    public void SetFloat(PropertyName name, float value) => Properties.SetFloat(name, value);
    public void SetInt(PropertyName name, int value) => Properties.SetInt(name, value);
    public void SetVector(PropertyName name, Vector4 value) => Properties.SetVector(name, value);
    public void SetColor(PropertyName name, Color value) => Properties.SetColor(name, value);
    public void SetMatrix(PropertyName name, in Matrix4x4 value) => Properties.SetMatrix(name, value);
    public void SetTexture(PropertyName name, Texture? value) => Properties.SetTexture(name, value);
    public void SetTextureScale(PropertyName name, Vector2 scale) { }
    public void SetTextureOffset(PropertyName name, Vector2 offset) { }

    public bool HasKeyword(string keyword) => keywords.Contains(keyword);

    public void SetKeyword(string keyword, bool isOn)
    {
        // One removal is enough, as the check below keeps out duplicates.
        if (!isOn) keywords.Remove(keyword);
        else if (!keywords.Contains(keyword)) keywords.Add(keyword);
    }

    /// <summary>Takes over everything: shader, queue, values and keywords.</summary>
    public void CopyFrom(Material other)
    {
        // Goes to the field, not the property, whose setter would reset the queue.
        shader = other.shader;
        queue = other.queue;
        Properties.CopyFrom(other.Properties);
        keywords.Clear();
        keywords.AddRange(other.keywords);
    }

    protected internal override void OnLoaded()
    {
        // Replaces what the block held under these two names; later changes to it don't flow back
        // into the authored fields.
        Color = color;
        MainTexture = texture;
    }
}
