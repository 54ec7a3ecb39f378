/*
 * Joins a shader, a place in the drawing order, keywords and a PropertyBlock of values. A material
 * from a file gets its authored fields first, and OnLoaded then turns them into the live state;
 * one made in code starts from a shader or a copy. After that, the getters and setters work on the
 * live state alone, and of the authored fields only the queue still counts. Most accessors pass
 * straight through to the block, while colour and texture area add defaults for values that were
 * never set.
 */
using System.Collections.Concurrent;

namespace Tidewick.Engine;

/// <summary>Places in the drawing order. Below <see cref="Transparent"/> things are solid and drawn from
/// near to far, from there on blended and drawn from far to near.</summary>
public static class RenderQueue
{
    public const int Background = 1000, Solid = 2000, Cutout = 2450, Transparent = 3000, Overlay = 4000;
}

/// <summary>A shader together with values for its properties.</summary>
public sealed class Material : Asset
{
    /// <summary>
    /// From a texture's name to that of its area, both as numbers, so that the text is not put
    /// together anew at each look-up.
    /// </summary>
    private static readonly ConcurrentDictionary<int, int> AreaNames = new();

    // Set in the material's file.
    [Authored] private string shader = "Lit";
    [Authored] private Color color = Color.White;
    [Authored] private Texture? texture;
    /// <summary>
    /// Anything below 0 means that the shader decides.
    /// </summary>
    [Authored] private int queue = -1;
    [Authored] private string[] keywords = [];
    [Authored] private Dictionary<string, float> numbers = [];
    [Authored] private Dictionary<string, Color> colors = [];
    [Authored] private Dictionary<string, Texture> textures = [];

    /// <summary>
    /// Holds each keyword at most once, which SetKeyword sees to.
    /// </summary>
    private readonly List<int> keywordIds = [];
    private Shader drawnBy = Shader.Lit;

    public Material() { }

    public Material(Shader shader) => drawnBy = shader;

    public Material(Material other)
    {
        Name = other.Name;
        CopyFrom(other);
    }

    /// <summary>What a renderer without materials wears: the colours of its mesh, in the light.</summary>
    public static Material Plain { get; } = new(Shader.Lit) { Name = "Plain" };

    /// <summary>Changing it brings the new shader's own render queue.</summary>
    public Shader Shader
    {
        get => drawnBy;
        set
        {
            drawnBy = value;
            // A queue of one's own therefore has to be set after the shader, not before it.
            queue = -1;
        }
    }

    /// <summary>See <see cref="Engine.RenderQueue"/>. Set -1 to follow the shader again.</summary>
    public int RenderQueue
    {
        get => queue >= 0 ? queue : drawnBy.RenderQueue;
        set => queue = value;
    }

    public Color Color
    {
        // The block gives zeros for a missing colour, which would be black and fully transparent,
        // so an unset one counts as white here.
        get => Properties.Has(PropertyName.Color) ? Properties.GetColor(PropertyName.Color) : Color.White;
        set => Properties.SetColor(PropertyName.Color, value);
    }

    public Texture? MainTexture
    {
        get => Properties.GetTexture(PropertyName.MainTexture);
        set => Properties.SetTexture(PropertyName.MainTexture, value);
    }

    internal PropertyBlock Properties { get; } = new();

    /// <summary>Whether the material sets this property or its shader reads it.</summary>
    public bool Has(PropertyName name) => Properties.Has(name) || drawnBy.Reads(name);
    public float GetFloat(PropertyName name) => Properties.GetFloat(name);
    public int GetInt(PropertyName name) => Properties.GetInt(name);
    public Vector4 GetVector(PropertyName name) => Properties.GetVector(name);
    /// <summary>
    /// Goes through the property above, so that asking by name gives the same white for an unset
    /// main colour.
    /// </summary>
    public Color GetColor(PropertyName name) => name == PropertyName.Color ? Color : Properties.GetColor(name);
    public Texture? GetTexture(PropertyName name) => Properties.GetTexture(name);

    public void SetFloat(PropertyName name, float value) => Properties.SetFloat(name, value);
    public void SetInt(PropertyName name, int value) => Properties.SetInt(name, value);
    public void SetVector(PropertyName name, Vector4 value) => Properties.SetVector(name, value);
    public void SetColor(PropertyName name, Color value) => Properties.SetColor(name, value);
    public void SetMatrix(PropertyName name, in Matrix4x4 value) => Properties.SetMatrix(name, value);
    public void SetTexture(PropertyName name, Texture? value) => Properties.SetTexture(name, value);

    public Vector2 GetTextureOffset(PropertyName texture) => new(Area(texture).z, Area(texture).w);
    /// <summary>
    /// Scale and offset share one vector, so the scale is read and written back with it. On an
    /// untouched texture, an offset of (0.5, 0) stores (1, 1, 0.5, 0).
    /// </summary>
    public void SetTextureOffset(PropertyName texture, Vector2 offset) =>
        SetVector(AreaName(texture), new Vector4(Area(texture).x, Area(texture).y, offset.x, offset.y));

    public bool HasKeyword(PropertyName keyword) => keywordIds.Contains(keyword.Id);

    public void SetKeyword(PropertyName keyword, bool isOn)
    {
        // One removal is enough, as the line below never adds a keyword twice.
        if (!isOn) keywordIds.Remove(keyword.Id);
        else if (!keywordIds.Contains(keyword.Id)) keywordIds.Add(keyword.Id);
    }

    /// <summary>Takes over everything: shader, queue, values and keywords.</summary>
    public void CopyFrom(Material other)
    {
        (drawnBy, queue) = (other.drawnBy, other.queue);
        // Values that only this material had are gone afterwards; nothing is merged.
        Properties.CopyFrom(other.Properties);
        keywordIds.Clear();
        keywordIds.AddRange(other.keywordIds);
    }

    protected internal override void OnLoaded()
    {
        // Sets the field and not the property, whose setter would throw away the queue from the
        // file. If the shader is not found, the present one stays and the rest is still taken
        // over.
        if (Shader.Find(shader) is { } found) drawnBy = found;
        else Log.Error($"Material {Name}: there is no shader '{shader}'", this);
        // Comes before the lists, so an entry for the same property in colors or textures wins
        // over these two.
        Color = color;
        if (texture != null) MainTexture = texture;
        foreach (string keyword in keywords) SetKeyword(keyword, true);
        foreach (var (name, value) in numbers) SetFloat(name, value);
        foreach (var (name, value) in colors) SetColor(name, value);
        foreach (var (name, value) in textures) SetTexture(name, value);
    }

    /// <summary>
    /// Without a stored area the texture is used at its own scale and unshifted.
    /// </summary>
    private Vector4 Area(PropertyName texture) => Properties.TryGetVector(AreaName(texture).Id, out var area) ? area : new Vector4(1, 1, 0, 0);
    /// <summary>
    /// Turning the number back into a PropertyName gives its text, so _MainTex leads to
    /// _MainTex_ST. Should two threads add the same one at once, both get the same number.
    /// </summary>
    private static PropertyName AreaName(PropertyName texture) => AreaNames.GetOrAdd(texture.Id, static id => new PropertyName($"{(PropertyName)id}_ST").Id);
}
