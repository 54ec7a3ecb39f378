/*
 * Exercises the update manager beside the engine's own frame call. Two components do the same
 * increment, one called through the manager and one by the engine. The other two log their calls:
 * one leaves each list after its first call, the other stays registered in load-balanced buckets.
 * Those that use the manager register when enabled and unregister when disabled.
 */
namespace QuillfenVR.Testing;

/// <summary>Counts its calls by the update manager.</summary>
public class Test_UpdateManager_SimpleManualUpdateFunction : Component, IManualUpdate
{
    private int i;

    public void ManualUpdate() => i++;

    protected override void OnEnabled() => UpdateManager.RegisterManualUpdate(this);
    protected override void OnDisabled() => UpdateManager.UnRegisterManualUpdate(this);
}

/// <summary>Counts its calls by the engine.</summary>
public class Test_UpdateManager_SimpleUpdate : Component
{
    private int i;

    protected override void OnFrame() => i++;
}

/// <summary>Logs one call of each kind. The warnings when it is disabled are part of the test.</summary>
public class Test_UpdateManager_FullManualUpdateFunction : Component, IManualUpdate, IManualLateUpdate, IManualFixedUpdate
{
    public void ManualUpdate()
    {
        Log.Info("Test-ManualUpdate", this);
        // Leaving from within the call itself limits the log to one line each time the component
        // is enabled, and tests removal while the manager is calling.
        UpdateManager.UnRegisterManualUpdate(this);
    }

    public void ManualLateUpdate()
    {
        Log.Info("Test-ManualLateUpdate", this);
        UpdateManager.UnRegisterManualLateUpdate(this);
    }

    public void ManualFixedUpdate()
    {
        Log.Info("Test-ManualFixedUpdate", this);
        UpdateManager.UnRegisterManualFixedUpdate(this);
    }

    protected override void OnEnabled()
    {
        UpdateManager.RegisterManualUpdate(this);
        UpdateManager.RegisterManualLateUpdate(this);
        UpdateManager.RegisterManualFixedUpdate(this);
    }

    protected override void OnDisabled()
    {
        // Each kind that has already run has unregistered itself, so this is a second removal; for
        // a kind that has not run yet, it is the one that counts.
        UpdateManager.UnRegisterManualUpdate(this);
        UpdateManager.UnRegisterManualLateUpdate(this);
        UpdateManager.UnRegisterManualFixedUpdate(this);
    }
}

/// <summary>Logs on which frames its buckets run.</summary>
public class Test_UpdateManager_FullManualUpdateLoadBalancedFunction : Component, IManualUpdate, IManualLateUpdate, IManualFixedUpdate
{
    /// <summary>
    /// The logged frame number shows which frames the bucket gets, to compare with the late
    /// update's.
    /// </summary>
    public void ManualUpdate() => Log.Info($"Update-LoadBalanced:{Time.FrameCount}", this);
    public void ManualLateUpdate() => Log.Info($"LateUpdate-LoadBalanced:{Time.FrameCount}", this);
    /// <summary>
    /// The interface demands this method, but OnEnabled does not register for fixed updates.
    /// </summary>
    public void ManualFixedUpdate() { }

    protected override void OnEnabled()
    {
        Log.Info("Test_Update_OnEnabled", this);
        UpdateManager.RegisterManualUpdate(this, UpdateManager.LoadBalancedTypes.Frame0_Mod3);
        UpdateManager.RegisterManualLateUpdate(this, UpdateManager.LoadBalancedTypes.Frame1_Mod3);
    }

    protected override void OnDisabled()
    {
        // Names the same bucket as the registration, here and for the late update.
        UpdateManager.UnRegisterManualUpdate(this, UpdateManager.LoadBalancedTypes.Frame0_Mod3);
        UpdateManager.UnRegisterManualLateUpdate(this, UpdateManager.LoadBalancedTypes.Frame1_Mod3);
    }
}
