/// <summary>Makes a camera count for what is seen.</summary>
public class CustomCullingCamera : Component
{
    [Authored] private Camera cam;

    /// <summary>
    /// True while the manager has this camera, so that it is added once and taken off only if it
    /// was added.
    /// </summary>
    private bool registered;

    public Camera Camera => cam;

    protected override void OnEnabled() => RegisterIfNeeded();
    /// <summary>
    /// A second try, as the manager may not exist yet when this is enabled.
    /// </summary>
    protected override void OnStarted() => RegisterIfNeeded();

    protected override void OnDisabled()
    {
        if (registered) CustomCullingManager.Instance?.UnregisterCamera(this);
        registered = false;
    }

    private void RegisterIfNeeded()
    {
        if (registered || !CustomCullingManager.Instance) return;

        registered = true;
        CustomCullingManager.Instance.RegisterCamera(this);
    }
}
