using QuillfenVR;

/// <summary>Puts up a rack of postcards.</summary>
public class PostcardRackPrefabIniter : ComponentTemplateIniter<PostcardRackController>
{
    [Authored] private UniqueObjectData uniqueObjectData;

    protected override void Init(PostcardRackController rack) => rack.Init(uniqueObjectData);
}
