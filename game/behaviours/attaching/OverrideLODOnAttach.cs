using QuillfenVR;

/// <summary>Keeps one level of detail while it hangs on something, however near the player is.</summary>
public class OverrideLODOnAttach : OverrideOnAttach
{
    [Authored] private bool _useHighDetail;

    private LODController _lodController;

    protected override void OnCreated()
    {
        base.OnCreated();
        _lodController = Get<LODController>();
    }

    protected override void Override() => _lodController.OverrideLOD(_useHighDetail);
    protected override void Revert() => _lodController.ClearLODOverride();
}
