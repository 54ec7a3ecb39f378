using QuillfenVR;

/// <summary>A framed photo from long ago.</summary>
public class OldTimeyPhotoFrame : Component
{
    private static readonly PropertyName Picture = "_MainTex";

    [Authored] private WorldItem worldItem;
    [Authored] private Renderer photoRenderer;

    public void Init(WorldItemData kind, Texture photo)
    {
        worldItem.ManualSetData(kind);
        photoRenderer.Material.SetTexture(Picture, photo);
    }
}
