namespace QuillfenVR.Saving;

public static class SaveAndLoadExtensions
{
    /// <summary>A second item with all that has become of the first.</summary>
    public static WorldItem CloneFromState(this WorldItem item) => item.CloneFromState(Vector3.Zero, Quaternion.Identity, null);

    public static WorldItem CloneFromState(this WorldItem item, Vector3 position, Quaternion rotation, Transform parent) =>
        item.InstantiateCopy(position, rotation, parent, includeState: true);
}
