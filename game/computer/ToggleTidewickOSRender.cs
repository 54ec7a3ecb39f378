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

    private ComputerController computer;
    private RenderTarget lodTexture;

    private bool IsGuestNear => !TeleportManager.Instance || IsNear(TeleportManager.Instance.CurrentZoneData);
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

    protected override void OnCreated() => computer = Get<ComputerController>();

    protected override void OnEnabled()
    {
        TeleportManager.Instance?.OnTeleport += Teleported;
        Start(Settle());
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

    private IEnumerator Settle()
    {
        while (MultiSceneController.Instance && MultiSceneController.Instance.IsChangingSceneOrLoadingGroup) yield return null;
        yield return null;
        yield return null;
        yield return Follow(); // who comes back from afar would see the last copy for good
    }

    /// <summary>What is still starting has no picture yet that could stay.</summary>
    private IEnumerator Follow()
    {
        while (!IsGuestNear && computer.IsStarting) yield return null;
        ToggleLOD(!IsGuestNear);
    }

    private void Teleported(TeleportZone to, TeleportZone from)
    {
        if (IsActive && (IsGuestNear || uiContext.Enabled)) Start(Follow()); // the way may have put its place to sleep
    }

    private bool IsNear(TeleportZoneData zone) => zone == computerZone || Array.IndexOf(zonesWithinReach, zone) >= 0;
}
