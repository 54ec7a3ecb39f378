/// <summary>While it is switched on, an onlooker hovers about, and F11 shows what they see larger.</summary>
public class SpectatorModeLogic : Component
{
    [Authored] private SceneObject physicalSpectatorPrefab;
    [Authored] private SimpleClickableButton switchButton;

    private SceneObject physicalSpectator;
    private bool isFullScreen;

    protected override void OnCreated()
    {
        Enabled = false;
        // Subscribed from creation to destruction and not in OnEnabled, because the button must
        // also be heard while this is disabled: its click is what enables it.
        switchButton.OnClicked += Switch;
    }

    protected override void OnDestroyed() => switchButton.OnClicked -= Switch;

    private void Switch(SimpleClickableButton button) => Enabled = !Enabled;

    protected override void OnEnabled()
    {
        EnsureDroneExists();
        physicalSpectator?.SetActive(true);
    }

    protected override void OnDisabled()
    {
        if (physicalSpectator == null) return;

        physicalSpectator.SetActive(false);
        SpectatorInterfaceController.Instance?.SetSpectating(false); // nobody sees with their eyes any more
        // The large view doesn't outlast the mode; otherwise it would stay with no F11 handling to
        // leave it.
        if (isFullScreen) SetFullScreen(false);
    }

    protected override void OnFrame()
    {
        if (Input.Keys[Key.F11].WentDown) SetFullScreen(!isFullScreen);
    }

    public void SetFullScreen(bool isFullScreen)
    {
        this.isFullScreen = isFullScreen;
        SpectatorInterfaceController.Instance?.IsLarge = isFullScreen;
    }

    public void EnsureDroneExists()
    {
        // Copies only if no onlooker is there, so later enablings reuse the first one. Without a
        // prefab the field stays null, which OnEnabled and OnDisabled allow for.
        if (physicalSpectator == null && physicalSpectatorPrefab != null) physicalSpectator = physicalSpectatorPrefab.Copy(Transform);
    }
}
