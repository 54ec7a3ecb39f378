namespace QuillfenVR;

/// <summary>Copies templates asleep, so that a copy can be named, moved and set up before it wakes, once and in its place.</summary>
public static class TemplateDeactivation
{
    // Nothing wakes below an inactive parent.
    private static readonly PerWorld<Transform> DeactivatedParent = new(static () =>
    {
        var parent = new SceneObject("DeactivatedParent");
        parent.SetActive(false);
        World.Current.Scenes.Keep(parent);
        return parent.Transform;
    });

    /// <summary>An inactive copy at a pose in the world; without a parent in the active scene.</summary>
    public static SceneObject InstantiateDeactivated(SceneObject template, Vector3 position, Quaternion rotation, Transform parent = null) =>
        Settle(template.Copy(position, rotation, DeactivatedParent.Value), parent);

    /// <summary>An inactive copy of a template given by one of its components; gives the copy's.</summary>
    public static T InstantiateDeactivated<T>(T template, Vector3 position, Quaternion rotation, Transform parent = null) where T : Component
    {
        var copy = template.Copy(position, rotation, DeactivatedParent.Value);
        Settle(copy.SceneObject, parent);
        return copy;
    }

    private static SceneObject Settle(SceneObject copy, Transform parent)
    {
        copy.SetActive(false);
        copy.Transform.SetParent(parent);
        if (parent == null) World.Current.Scenes.Move(copy, World.Current.Scenes.Active);
        return copy;
    }
}
