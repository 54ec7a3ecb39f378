/*
 * A adds a child under the test parent, and Space destroys the chosen object. Each child, whether
 * placed by hand or made here, has the same handler, which takes it out from under its parent when
 * the end is announced.
 */
using QuillfenVR.Events;

/// <summary>Children that outlive their parent: they hear of its end, and leave it.</summary>
public class DispatchOnParentDestroyEvent_Example : Component
{
    [Authored] private DispatchOnParentDestroyEvent manualChild;
    [Authored] private Transform testParent;
    [Authored] private SceneObject sceneObjectToDestroy;

    protected override void OnStarted() => manualChild.OnParentDestroyed += Leave;

    protected override void OnFrame()
    {
        if (Input.Keys[Key.A].WentDown && testParent)
            new SceneObject("DetachableChild", testParent).Add<DispatchOnParentDestroyEvent>().OnParentDestroyed += Leave;
        else if (Input.Keys[Key.Space].WentDown) Destroy(sceneObjectToDestroy);
    }

    private static void Leave(DispatchOnParentDestroyEvent child) => child.Transform.SetParent(null);
}
