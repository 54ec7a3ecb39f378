/*
 * Connects the events of a VisibilityEvents to things that need to run only while seen. The base
 * class subscribes while it is enabled and turns both events into one call of Switch, which each
 * subclass fills in for an animator, components or scene objects. Going out of sight may arrive
 * some frames late, as VisibilityEvents can delay it.
 */
namespace QuillfenVR;

/// <summary>Saves work while nobody looks.</summary>
public abstract class ToggleBasedOnVisibility : Component
{
    [Authored] protected VisibilityEvents visibilityEvents;

    protected override void OnEnabled()
    {
        visibilityEvents.OnObjectBecameVisible += SwitchOn;
        visibilityEvents.OnObjectBecameInvisible += SwitchOff;
    }

    protected override void OnDisabled()
    {
        visibilityEvents.OnObjectBecameVisible -= SwitchOn;
        visibilityEvents.OnObjectBecameInvisible -= SwitchOff;
    }

    protected abstract void Switch(bool isVisible);

    /// <summary>
    /// Named methods rather than lambdas, so that OnDisabled can remove the very handlers OnEnabled
    /// added.
    /// </summary>
    private void SwitchOn(VisibilityEvents seen) => Switch(true);
    private void SwitchOff(VisibilityEvents unseen) => Switch(false);
}

/// <summary>Animates only what is seen.</summary>
public class ToggleAnimatorBasedOnVisibility : ToggleBasedOnVisibility
{
    [Authored] private Animator animator;

    /// <summary>
    /// The events report only changes, so the present state is read once here; otherwise the
    /// animator would keep its old state until the next change.
    /// </summary>
    protected override void OnEnabled()
    {
        Switch(visibilityEvents.IsVisibleByAnyCamera);
        base.OnEnabled();
    }

    protected override void Switch(bool isVisible) => animator.Enabled = isVisible;
}

/// <summary>Runs components only while the object is seen.</summary>
public class ToggleBehaviorsBasedOnVisibility : ToggleBasedOnVisibility
{
    [Authored] private Component[] behaviors = [];

    protected override void Switch(bool isVisible)
    {
        foreach (var behaviour in behaviors) behaviour.Enabled = isVisible;
    }
}

/// <summary>Swaps objects for others while nobody looks.</summary>
public class ToggleObjectsBasedOnVisibility : ToggleBasedOnVisibility
{
    [Authored] private SceneObject[] activeWhileVisible = [];
    [Authored] private SceneObject[] inactiveWhileVisible = [];

    protected override void Switch(bool isVisible)
    {
        // An object in both lists ends up as the second loop leaves it: inactive while visible.
        foreach (var thing in activeWhileVisible) thing.SetActive(isVisible);
        foreach (var thing in inactiveWhileVisible) thing.SetActive(!isVisible);
    }
}
