namespace QuillfenVR.Computer;

/// <summary>A display: shows the picture it is given, says when there is none, and blinks when it can't be switched on.</summary>
[Order(Wake = 1)] // after its screen
public class BasicComputerDisplayController : ComputerDisplay, ILedFromAfar
{
    [Authored] private MeshRenderer screenRenderer;
    [Authored] private Material offMaterial, onMaterial, noSignalMaterial, powerAlertMaterial;
    [Authored] private ComputerHardwarePowerProvider powerProvider;

    /// <summary>Tells how to get a picture, as long as there is none.</summary>
    [Authored] private SceneObject noSignalHint;

    [Authored] private BasicComputerMouseController mouse;
    [Authored] private int numPowerAlertFlashes = 4;

    /// <summary>Seconds.</summary>
    [Authored] private float powerAlertFlashInterval = 0.25f;

    private Material runtimeOnMaterial;
    private bool isPowerAlertFlashing;
    private int currPowerAlertTick;

    /// <summary>None before there is a picture. A mouse may point here while the place is still waking.</summary>
    public GrabbableItem Leader => mouse != null && IsActive && HasPicture ? mouse.Grip : null;

    private bool HasPicture => runtimeOnMaterial?.MainTexture != null;

    public MeshRenderer GetScreenRenderer() => screenRenderer;

    public override void SetSignalTexture(RenderTarget texture)
    {
        runtimeOnMaterial.MainTexture = texture;
        Show(runtimeOnMaterial);
    }

    /// <summary>Another picture in place of the one that it gets, if it gets any.</summary>
    public void SetRuntimeTexture(RenderTarget texture)
    {
        if (HasPicture) runtimeOnMaterial.MainTexture = texture;
    }

    public override void ClearSignal()
    {
        runtimeOnMaterial.MainTexture = null;
        Show(noSignalMaterial);
    }

    protected override void OnCreated()
    {
        runtimeOnMaterial = new Material(onMaterial);
        Show(offMaterial);
        if (powerProvider != null) powerProvider.OnFailedToTurnOn += StartPowerAlert;
    }

    protected override void OnDestroyed()
    {
        if (powerProvider is not null) powerProvider.OnFailedToTurnOn -= StartPowerAlert;
        Destroy(runtimeOnMaterial);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled(); // may bring the picture at once
        Show(HasPicture ? runtimeOnMaterial : noSignalMaterial);
        isPowerAlertFlashing = false;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Show(offMaterial);
    }

    private void Show(Material material)
    {
        screenRenderer.SharedMaterial = material;
        if (noSignalHint) noSignalHint.SetActive(material == noSignalMaterial);
    }

    private void StartPowerAlert(ComputerHardwarePowerProvider provider)
    {
        if (numPowerAlertFlashes <= 0 || powerAlertMaterial == null) return;

        if (isPowerAlertFlashing) TimeManager.CancelInvoke(PowerAlertTick, currPowerAlertTick);
        PowerAlertTick(0);
    }

    private void PowerAlertTick(int tick)
    {
        isPowerAlertFlashing = !IsActive && tick + 1 < 2 * numPowerAlertFlashes;
        if (IsActive) return;

        Show(tick % 2 == 0 ? powerAlertMaterial : offMaterial);
        if (!isPowerAlertFlashing) return;

        currPowerAlertTick = tick + 1;
        TimeManager.Invoke(PowerAlertTick, currPowerAlertTick, powerAlertFlashInterval);
    }
}
