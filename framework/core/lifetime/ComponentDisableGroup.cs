/*
 * Remembers the enabled state a component had when it was added, switches it off, and writes that
 * state back on removal or clearing.
 */
namespace QuillfenVR;

/// <summary>Disables components for a while and gives them back as they were.</summary>
public class ComponentDisableGroup
{
    private readonly Dictionary<Component, bool> originalEnableStates = [];

    public void Add(Component component)
    {
        // A second add does nothing, or the false set here would be remembered as the original
        // state.
        if (originalEnableStates.TryAdd(component, component.Enabled)) component.Enabled = false;
    }

    public void Add(Component[] components)
    {
        foreach (var component in components) Add(component);
    }

    public void Remove(Component component, bool returnToOriginalState = true)
    {
        // Without returnToOriginalState the component is only forgotten and keeps its present
        // state.
        if (originalEnableStates.Remove(component, out bool wasEnabled) && returnToOriginalState) component.Enabled = wasEnabled;
    }

    public void Clear()
    {
        foreach (var (component, wasEnabled) in originalEnableStates) component.Enabled = wasEnabled;
        originalEnableStates.Clear();
    }
}
