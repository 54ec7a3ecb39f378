/*
 * Init gives the world item its kind and the picture its photo, once for each copy.
 */
using QuillfenVR;

/// <summary>A framed photo from long ago.</summary>
public class OldTimeyPhotoFrame : Component
{
    [Authored] private WorldItem worldItem;
    [Authored] private Picture photoRenderer;

    public void Init(WorldItemData kind, Texture photo)
    {
        worldItem.ManualSetData(kind);
        photoRenderer.Texture = photo;
    }
}
