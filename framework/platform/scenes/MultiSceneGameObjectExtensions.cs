using QuillfenVR.Teleportation;

namespace QuillfenVR.SceneManagement;

/// <summary>Leads from any object to the scene in which it lives.</summary>
public static class MultiSceneGameObjectExtensions
{
    private const float Beside = 4f; // metres, from the middle of a zone

    public static SceneController GetSceneController(this Component component) => component.SceneObject.GetSceneController();
    public static Transform GetSceneRoot(this Component component) => component.SceneObject.GetSceneRoot();
    public static Transform GetTransientSceneRoot(this Component component) => component.SceneObject.GetTransientSceneRoot();

    public static SceneController GetSceneController(this SceneObject thing)
    {
        if (!MultiSceneController.Instance)
        {
            Log.Error($"Tried to find the SceneController of {(thing == null ? "NULL" : thing.Name)} when MultiSceneController did not exist.", thing);
            return null;
        }
        if (thing.Scene is { IsValid: true } scene) return MultiSceneController.Instance.GetSceneController(scene.BuildIndex);

        Log.Error($"Tried to GetSceneController for a sceneObject with no scene: {thing.Name}", thing);
        return null;
    }

    public static Transform GetSceneRoot(this SceneObject thing)
    {
        var controller = thing.GetSceneController();
        if (controller != null) return controller.Transform;

        return thing.Scene is { IsValid: true, Roots: [var first, ..] } ? first.Transform : null;
    }

    /// <summary>Where things belong that are made while the game runs. For an object outside all scenes, such as a hand, and
    /// for a host who visits the player from a place that sleeps, it is that of the place where the player stands.</summary>
    public static Transform GetTransientSceneRoot(this SceneObject thing)
    {
        var zone = TeleportManager.Instance ? TeleportManager.Instance.CurrentZone : null;
        if (thing.Scene.BuildIndex < 0 && zone == null) return null;

        if (thing.Scene.BuildIndex < 0 || IsVisiting(thing, zone)) thing = zone.SceneObject;
        if (thing.GetAbove<ScenePlace>(includeInactive: true) is { } place) return place.TransientRoot;

        var controller = thing.GetSceneController();
        return controller == null ? null : controller.TransientRoot;
    }

    private static bool IsVisiting(SceneObject thing, TeleportZone zone) =>
        thing.ActiveInHierarchy
        && zone != null
        && zone.SceneObject.Scene == thing.Scene
        && thing.GetAbove<ScenePlace>(includeInactive: true) is { Near.ActiveInHierarchy: false }
        && Vector3.Distance(thing.Transform.Position, zone.Position) < Beside;
}
