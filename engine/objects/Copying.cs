namespace Tidewick.Engine;

/// <summary>Copies of templates and of live objects. The copy wakes in its place before the call returns, and is named "...(Clone)".</summary>
public static class Copying
{
    /// <summary>Under a parent, the original's local pose is kept.</summary>
    public static SceneObject Copy(this SceneObject original, Transform? parent = null) => Settle(Copier.Copy(original), parent);

    /// <summary>At a pose in the world.</summary>
    public static SceneObject Copy(this SceneObject original, Vector3 position, Quaternion rotation, Transform? parent = null)
    {
        var copy = Copier.Copy(original);
        if (parent != null) copy.Transform.HangQuietly(parent);
        copy.Transform.SetPose(position, rotation);
        return Settle(copy, parent);
    }

    /// <summary>Copies the whole object that carries a component, and gives the copy's own.</summary>
    public static T Copy<T>(this T original, Transform? parent = null) where T : Component =>
        Counterpart(original, original.SceneObject.Copy(parent));

    public static T Copy<T>(this T original, Vector3 position, Quaternion rotation, Transform? parent = null) where T : Component =>
        Counterpart(original, original.SceneObject.Copy(position, rotation, parent));

    private static SceneObject Settle(SceneObject copy, Transform? parent)
    {
        copy.Name += "(Clone)";
        if (parent == null) copy.Transform.PlaceInScene(World.Current.Scenes.Active);
        else if (copy.Transform.Parent is null) copy.Transform.HangQuietly(parent);
        copy.Unshelve();
        return copy;
    }

    private static T Counterpart<T>(T original, SceneObject copy) where T : Component
    {
        int place = original.SceneObject.Components.IndexOf(original);
        return (T)copy.Components[place];
    }
}
