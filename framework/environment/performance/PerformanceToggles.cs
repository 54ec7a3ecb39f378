using System.Collections;

namespace QuillfenVR;

// Each of these acts once when it is created, then goes. What stands in both of its lists ends as the second one says.

/// <summary>Chooses components by how strong the device is.</summary>
public class ToggleComponentsBasedOnPerformance : Component
{
    [Authored] private PerformanceLevel performanceThreshold;

    /// <summary>Waits so many frames first.</summary>
    [Authored] private int _frameDelay;
    [Authored] private Component[] enableWhenBelowThreshold = [], enableWhenAtOrAboveThreshold = [];

    public PerformanceLevel PerformanceThreshold => performanceThreshold;
    public Component[] EnableWhenBelowThreshold => enableWhenBelowThreshold;
    public Component[] EnableWhenAtOrAboveThreshold => enableWhenAtOrAboveThreshold;

    protected override void OnCreated()
    {
        if (_frameDelay == 0) Toggle();
        else Start(ToggleLater());
    }

    private IEnumerator ToggleLater()
    {
        for (int i = 0; i < _frameDelay; i++) yield return null;

        Toggle();
    }

    private void Toggle()
    {
        foreach (var component in enableWhenBelowThreshold) component.Enabled = FenPlatformManager.GetPerformanceLevel() < performanceThreshold;
        foreach (var component in enableWhenAtOrAboveThreshold) component.Enabled = FenPlatformManager.GetPerformanceLevel() >= performanceThreshold;
        Destroy(this);
    }
}

/// <summary>Chooses objects by how strong the device is.</summary>
public class ToggleObjectsBasedOnPerformance : Component
{
    [Authored] private PerformanceLevel performanceThreshold;
    [Authored] private SceneObject[] activeWhenBelowThreshold = [], activeWhenAtOrAboveThreshold = [];

    protected override void OnCreated()
    {
        foreach (var thing in activeWhenAtOrAboveThreshold) thing.SetActive(FenPlatformManager.GetPerformanceLevel() >= performanceThreshold);
        foreach (var thing in activeWhenBelowThreshold) thing.SetActive(FenPlatformManager.GetPerformanceLevel() < performanceThreshold);
        Destroy(this);
    }
}

/// <summary>Chooses components by whether there are shadows.</summary>
public class ToggleComponentsBasedOnShadowSettings : Component
{
    [Authored] private Component[] enabledWhenShadowsAreUsed = [], enabledWhenShadowsAreNotUsed = [];

    protected override void OnCreated()
    {
        bool areShadowsUsed = WorldDrawing.Current is not { ShadowReach: 0f };
        foreach (var component in enabledWhenShadowsAreUsed) component.Enabled = areShadowsUsed;
        foreach (var component in enabledWhenShadowsAreNotUsed) component.Enabled = !areShadowsUsed;
        Destroy(this);
    }
}
