using QuillfenVR;

/// <summary>Burns from its first log on, and warms what is near.</summary>
public class Campfire : Component
{
    [Authored] private Renderer[] fireRenderers = [];
    [Authored] private AttachPoint logAttachPoint;
    [Authored] private TemperatureModifierArea[] heatingZones = [];

    /// <summary>What else there is only while it burns.</summary>
    [Authored] private SceneObject[] companions = [];

    public IReadOnlyList<Renderer> GetFireRenderers => fireRenderers;

    protected override void OnEnabled()
    {
        SetFireState(false);
        if (logAttachPoint.FirstAttachedItem is { } burned) Destroy(burned.SceneObject); // while everybody was away; the next log finds room
        logAttachPoint.OnAttached += LogAttachPoint_OnAttached;
    }

    protected override void OnDisabled() => logAttachPoint.OnAttached -= LogAttachPoint_OnAttached;

    public void SetFireState(bool isLit)
    {
        foreach (var renderer in fireRenderers) renderer.Enabled = isLit;
        foreach (var zone in heatingZones) zone.Enabled = isLit;
        foreach (var companion in companions) companion.SetActive(isLit);
    }

    /// <summary>Lays a log on, which lights it.</summary>
    public void DoCampfireSetup() => logAttachPoint.ForceRefill(immediate: true, playAudio: true);

    private void LogAttachPoint_OnAttached(AttachPoint point, Attachment attachment) => SetFireState(true);
}
