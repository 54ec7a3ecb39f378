/// <summary>Lets a photo show also what is hidden from where the player stands.</summary>
public class CacheZoneToggledRenderers : Component
{
    /// <summary>
    /// The value is the state that a renderer returns to; one that several toggles name has a
    /// single entry.
    /// </summary>
    private readonly Dictionary<Renderer, bool> rendererToState = [];

    protected override void OnEnabled()
    {
        rendererToState.Clear();
        foreach (var toggle in AllBelow<ToggleObjectBasedOnCurrentZone>(includeInactive: true))
            foreach (var renderer in toggle.RenderersToBeEnabledWhenInZone.Concat(toggle.RenderersToBeDisabledWhenInZone))
                if (renderer != null) rendererToState[renderer] = renderer.Enabled;
    }

    /// <summary>
    /// Call it before EnableAllRenderers, or the states are recorded as enabled and the restore
    /// changes nothing.
    /// </summary>
    public void SaveRendererEnabledStates()
    {
        foreach (var renderer in rendererToState.Keys)
            if (renderer != null) rendererToState[renderer] = renderer.Enabled;
    }

    public void EnableAllRenderers()
    {
        foreach (var renderer in rendererToState.Keys)
            if (renderer != null) renderer.Enabled = true;
    }

    /// <summary>
    /// Goes back to the last save, or to the states read on enabling if there was none since.
    /// Renderers destroyed meanwhile are skipped.
    /// </summary>
    public void RestoreRendererEnabledStates()
    {
        foreach (var (renderer, wasEnabled) in rendererToState)
            if (renderer != null) renderer.Enabled = wasEnabled;
    }
}
