using System.Text;

namespace QuillfenVR.Testing;

/// <summary>Writes down what there is to eat in a zone.</summary>
public class Test_EdibleItemCollectionZone : Component
{
    [Authored] private EdibleItemCollectionZone triggerEvents;
    [Authored] private Text textMesh;

    protected override void OnFrame()
    {
        var text = new StringBuilder("EdibleItems\n");
        foreach (var item in triggerEvents.CollectionList) text.Append(item.Name).Append('\n');
        textMesh.Value = text.ToString();
    }
}
