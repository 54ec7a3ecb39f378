namespace QuillfenVR.Saving;

/// <summary>A picture that is part of the player's progress: a photo, a painting. It is kept as a file beside the save.</summary>
public sealed partial class SaveableTexture
{
    public SaveableTexture() { }
    public SaveableTexture(TextureTags tags) => Tags = tags;

    public SaveableTexture(Texture texture, TextureTags tags) : this(tags) => SetTexture(texture);

    /// <summary>Begins the file's name.</summary>
    public string NamePrefix { get; set; } = "";
    public int Width { get; private set; }
    public int Height { get; private set; }
    public TextureTags Tags { get; set; }

    /// <summary>Owned by this object: it is destroyed when another takes its place.</summary>
    public Texture Texture { get; private set; }

    public void SetTexture(Texture texture)
    {
        if (Texture != null) EngineObject.Destroy(Texture);
        Texture = texture;
        if (texture != null) (Width, Height) = (texture.Width, texture.Height);
    }
}
