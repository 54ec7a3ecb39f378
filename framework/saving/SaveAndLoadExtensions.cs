namespace QuillfenVR.Saving;

public static class SaveAndLoadExtensions
{
    /// <summary>A second item with all that has become of the first.</summary>
    public static WorldItem CloneFromState(this WorldItem item) => item.BuildWorldItemState(representsInstance: true).InstantiateItemFromSerializedInfo();

    public static WorldItem CloneFromState(this WorldItem item, Vector3 position, Quaternion rotation, Transform parent) =>
        item.BuildWorldItemState(representsInstance: true).InstantiateItemFromSerializedInfo(position, rotation, parent);
}
