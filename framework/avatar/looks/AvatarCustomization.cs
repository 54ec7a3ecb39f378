namespace QuillfenVR;

/// <summary>A look made by a designer.</summary>
public class AvatarCustomization : Asset
{
    [Authored] private AvatarCustomizationData customizationData = new();

    public AvatarCustomizationData Data { get => customizationData; set => customizationData = value; }

    /// <summary>For designers: the look as text that can be passed on.</summary>
    public void DumpJson() => Log.Info($"{Name} JSON: {PortableAvatarCustomizationData.From(customizationData).ToJson()}");
}
