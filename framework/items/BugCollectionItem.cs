namespace QuillfenVR;

/// <summary>A small animal that can be collected.</summary>
public class BugCollectionItem : PropertyItem
{
    [Authored] private BugTypes myType;

    public enum BugTypes { Firefly, Butterfly, Caterpillar }

    public static bool IsFirefly(WorldItem item) => item.GetPropertyItem<BugCollectionItem>() is { myType: BugTypes.Firefly };
}
