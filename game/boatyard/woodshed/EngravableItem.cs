using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Bears a name, once somebody has cut one into it.</summary>
public class EngravableItem : PropertyItem
{
    /// <summary>What goes with the words.</summary>
    [Authored] private SceneObject prefix;
    [Authored] private Text engraving;

    private string words = "";

    /// <summary>Empty while nothing is cut in.</summary>
    [SaveAndLoad]
    public string Words
    {
        get => words;
        set => Engrave(value);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        prefix.SetActive(words.Length > 0);
    }

    public void Engrave(string text)
    {
        words = text ?? "";
        prefix.SetActive(words.Length > 0);
        engraving.Value = words;
        StateChanged();
    }
}

public class EngravableItemCollectionZone : GenericPropertyItemCollectionZone<EngravableItem>;
