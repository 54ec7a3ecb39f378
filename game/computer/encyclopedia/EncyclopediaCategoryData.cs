using QuillfenVR;

/// <summary>A section of the encyclopedia that isn't a letter.</summary>
[Content(Home = "Computer")]
public class EncyclopediaCategoryData : Asset
{
    [Authored] private Sprite icon;
    [Authored] private string displayName = "";
    [Authored] private WorldItemDataCollection collection;

    public Sprite Icon => icon;
    public string DisplayName => displayName;
    public WorldItemDataCollection Collection => collection;
}
