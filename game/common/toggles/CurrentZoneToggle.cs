/*
 * Tracks whether the player's current teleport zone is among the monitored ones, and switches
 * objects, renderers or a shader to match. OnEnabled subscribes to the TeleportManager and applies
 * the present state at once. After that, each teleport goes through Teleport, which calls SetState
 * on a change; SetState records the state and hands it to Apply, where each subclass does its own
 * switching.
 */
using QuillfenVR.Teleportation;

/// <summary>Knows whether the player stands in one of its zones.</summary>
public abstract class CurrentZoneToggle : Component
{
    [Authored] private List<TeleportZoneData> teleportZonesToMonitor = [];

    /// <summary>
    /// The list itself, not a copy: zones added through it count from the next check, but adding
    /// one doesn't cause a check.
    /// </summary>
    public List<TeleportZoneData> TeleportZonesToMonitor => teleportZonesToMonitor;
    public bool IsInZone { get; private set; }

    protected override void OnEnabled()
    {
        if (!TeleportManager.Instance) return;

        TeleportManager.Instance.OnTeleport += Teleport;
        // Skips the comparison made in Teleport: IsInZone starts as false, so a player who begins
        // outside would otherwise not get that state applied.
        SetState(ContainsTeleportData(TeleportManager.Instance.CurrentZoneData));
    }

    protected override void OnDisabled() => TeleportManager.Instance?.OnTeleport -= Teleport;

    public bool ContainsTeleportData(TeleportZoneData data) => teleportZonesToMonitor.Contains(data);

    public void Teleport(TeleportZone to, TeleportZone from)
    {
        if (!to) return;

        bool isIn = ContainsTeleportData(to.TeleportZoneData);
        // Going from one monitored zone to another gives true and true, so Apply doesn't run
        // again.
        if (isIn != IsInZone) SetState(isIn);
    }

    /// <summary>Switches everything, even if nothing has changed.</summary>
    public void SetState(bool isIn)
    {
        // Set before Apply, so that overrides and their listeners read the new value.
        IsInZone = isIn;
        Apply(isIn);
    }

    protected abstract void Apply(bool isIn);
}

/// <summary>Shows and hides things with the player's coming and going.</summary>
public class ToggleObjectBasedOnCurrentZone : CurrentZoneToggle
{
    [Authored] private List<Renderer> renderersToBeEnabledWhenInZone = [], renderersToBeDisabledWhenInZone = [];
    [Authored] private List<SceneObject> objectsToBeActiveWhenInZone = [], objectsToBeInactiveWhenInZone = [];

    /// <summary>Called after each switching, with the new state.</summary>
    public Action<ToggleObjectBasedOnCurrentZone, bool> OnToggle;

    public List<Renderer> RenderersToBeEnabledWhenInZone => renderersToBeEnabledWhenInZone;
    public List<Renderer> RenderersToBeDisabledWhenInZone => renderersToBeDisabledWhenInZone;
    public List<SceneObject> ObjectsToBeActiveWhenInZone => objectsToBeActiveWhenInZone;
    public List<SceneObject> ObjectsToBeInactiveWhenInZone => objectsToBeInactiveWhenInZone;

    protected override void Apply(bool isIn)
    {
        renderersToBeEnabledWhenInZone.SetEnabled(isIn, this);
        renderersToBeDisabledWhenInZone.SetEnabled(!isIn, this);
        objectsToBeActiveWhenInZone.SetActive(isIn, this);
        objectsToBeInactiveWhenInZone.SetActive(!isIn, this);
        // Comes last, so that listeners find all four lists already switched.
        OnToggle?.Invoke(this, isIn);
    }
}

/// <summary>Draws a thing in a simpler way for who is elsewhere.</summary>
public class ToggleShaderBasedOnCurrentZone : CurrentZoneToggle
{
    [Authored] private Renderer targetRenderer;
    [Authored] private Shader shaderWhenInZone, shaderWhenNotInZone;

    public Action<ToggleShaderBasedOnCurrentZone, bool> OnToggle;

    protected override void Apply(bool isIn)
    {
        targetRenderer.Material.Shader = isIn ? shaderWhenInZone : shaderWhenNotInZone;
        OnToggle?.Invoke(this, isIn);
    }
}
