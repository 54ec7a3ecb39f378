using QuillfenVR;

/// <summary>One of the photos from long ago.</summary>
public class OldTimeyPhotoPrefabIniter : ComponentTemplateIniter<OldTimeyPhotoFrame>
{
    [Authored] private WorldItemData photoData;
    [Authored] private Texture photoTexture;

    protected override void Init(OldTimeyPhotoFrame copy) => copy.Init(photoData, photoTexture);
}
