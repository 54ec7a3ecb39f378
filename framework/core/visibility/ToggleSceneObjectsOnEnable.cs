/*
 * Both callbacks share one method, which gives the listed objects the component's own new state
 * and passes over empty entries.
 */
namespace QuillfenVR;

/// <summary>Switches other objects on and off with itself.</summary>
public class ToggleSceneObjectsOnEnable : Component
{
    [Authored] private SceneObject[] gameObjs = [];

    protected override void OnEnabled() => Switch(true);
    protected override void OnDisabled() => Switch(false);

    private void Switch(bool active)
    {
        foreach (var thing in gameObjs)
            if (thing != null) thing.SetActive(active);
    }
}
