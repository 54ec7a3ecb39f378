using System.Collections;
using QuillfenVR.Computer;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using QuillfenVR.UI;

/// <summary>While the player is away from the computer, its display keeps a smaller copy of the last picture, and nothing is drawn.</summary>
public class ToggleTidewickOSRender : Component
{
    [Authored] private UIContext uiContext;
    [Authored] private UIStandardInput uiInput;
    [Authored] private TeleportZoneData computerZone;

    /// <summary>A guest can reach it from here, too.</summary>
    [Authored] private TeleportZoneData[] zonesWithinReach = [];
    [Authored] private BasicComputerDisplayController displayController;

    private RenderTarget lodTexture;

    private bool IsOn => uiContext.SceneObject.ActiveInHierarchy && uiContext.ShouldRenderToTexture;

    public void ToggleLOD(bool on)
    {
        if (IsOn && displayController != null)
        {
            if (on) ShowCopy(uiContext.Proxy.SourceTexture);
            else displayController.SetRuntimeTexture(uiContext.Proxy.SourceTexture);
        }
        uiContext.Enabled = uiInput.Enabled = !on;
    }

    protected override void OnEnabled()
    {
        TeleportManager.Instance?.OnTeleport += Teleported;
        Start(ShowOnArrival());
    }

    protected override void OnDisabled()
    {
        TeleportManager.Instance?.OnTeleport -= Teleported;
        StopRoutines();
        ToggleLOD(false);
    }

    protected override void OnDestroyed() => Destroy(lodTexture);

    private void ShowCopy(RenderTarget source)
    {
        if (lodTexture == null)
            lodTexture = new RenderTarget(source.Width / 2, source.Height / 2, depthBits: 0, source.Format, hasMipmaps: true) { Name = "ComputerFromAfar" };
        uiContext.ForceRenderNow();
        var copying = new CommandList("ComputerFromAfar");
        copying.Copy(source, lodTexture);
        copying.Run();
        displayController.SetRuntimeTexture(lodTexture);
    }

    private IEnumerator ShowOnArrival()
    {
        while (MultiSceneController.Instance && MultiSceneController.Instance.IsChangingSceneOrLoadingGroup) yield return null;
        yield return null;
        yield return null;
        if (TeleportManager.Instance) ToggleLOD(!IsNear(TeleportManager.Instance.CurrentZoneData)); // who comes back from afar would see the last copy for good
    }

    private void Teleported(TeleportZone to, TeleportZone from)
    {
        bool isHere = IsNear(to.TeleportZoneData);
        if (isHere || uiContext.Enabled) ToggleLOD(!isHere);
    }

    private bool IsNear(TeleportZoneData zone) => zone == computerZone || Array.IndexOf(zonesWithinReach, zone) >= 0;
}
