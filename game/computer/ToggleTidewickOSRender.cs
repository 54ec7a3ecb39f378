using System.Collections;
using QuillfenVR;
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
    [Authored] private BasicComputerDisplayController displayController;

    private RenderTarget contextTexture, lodTexture;

    public void ToggleLOD(bool on)
    {
        if (on) ShowCopy();
        else if (displayController != null && contextTexture != null) displayController.SetRuntimeTexture(contextTexture);
        uiContext.Enabled = uiInput.Enabled = !on;
    }

    protected override void OnEnabled()
    {
        if (TeleportManager.Instance) TeleportManager.Instance.OnTeleport += Teleported;
        Start(FreezeOnArrival());
    }

    protected override void OnDisabled()
    {
        if (TeleportManager.Instance) TeleportManager.Instance.OnTeleport -= Teleported;
        StopRoutines();
        ToggleLOD(false);
    }

    protected override void OnDestroyed()
    {
        Destroy(lodTexture);
        contextTexture = lodTexture = null;
    }

    private void ShowCopy()
    {
        if (!uiContext.ShouldRenderToTexture) return;

        var source = uiContext.Proxy.SourceTexture;
        if (lodTexture == null) lodTexture = new RenderTarget(source.Width / 2, source.Height / 2, depthBits: 0, source.Format, hasMipmaps: true) { Name = "ComputerFromAfar" };
        uiContext.ForceRenderNow();
        if (displayController == null) return;

        contextTexture = source;
        var copying = new CommandList("ComputerFromAfar");
        copying.Copy(source, lodTexture);
        copying.Run();
        displayController.SetRuntimeTexture(lodTexture);
    }

    private IEnumerator FreezeOnArrival()
    {
        while (MultiSceneController.Instance && MultiSceneController.Instance.IsChangingSceneOrLoadingGroup) yield return null;
        yield return null;
        yield return null;
        if (TeleportManager.Instance && TeleportManager.Instance.CurrentZoneData != computerZone) ToggleLOD(true);
    }

    private void Teleported(TeleportZone to, TeleportZone from)
    {
        bool isHere = to.TeleportZoneData == computerZone;
        if (isHere || uiContext.Enabled) ToggleLOD(!isHere);
    }
}
