/*
 * Keeps a card's picture as a saveable texture that the card itself cleans up. Setting a new
 * picture and clearing it both pass through the PostcardTexture setter, which releases the
 * previous texture and updates the renderer; OnDestroyed releases the last one.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A card with a photo printed on it, for good: it needs the photo no more.</summary>
public class PostcardController : PropertyItem
{
    private const string FileName = "Postcard";

    [Authored] private Picture pictureRenderer;

    private SaveableTexture saveablePictureTexture;

    public bool HasPicture => saveablePictureTexture?.Texture != null;
    public string GetTextureName => $"{saveablePictureTexture?.NamePrefix} PostCard";

    [SaveAndLoad]
    public SaveableTexture PostcardTexture
    {
        get => saveablePictureTexture;
        set
        {
            if (value != saveablePictureTexture) saveablePictureTexture?.ForceCleanupTexture();
            // Has to come before the next line, since HasPicture and GetTextureName read this
            // field and not the incoming value.
            saveablePictureTexture = value;
            if (HasPicture) value.Texture.Name = GetTextureName;
            pictureRenderer.Texture = value?.Texture;
        }
    }

    protected override void OnDestroyed()
    {
        saveablePictureTexture?.ForceCleanupTexture();
        base.OnDestroyed();
    }

    public void SetupFromPicture(CameraPicture photo)
    {
        // A photo without a texture leaves the old picture in place.
        if (photo.Texture is { } picture) SetPictureTexture(picture);
        StateChanged();
    }

    public void Clear()
    {
        PostcardTexture = null;
        StateChanged();
    }

    public void SetPictureTexture(Texture picture) => PostcardTexture = SaveableTexture.CopyOf(picture, FileName);
}
