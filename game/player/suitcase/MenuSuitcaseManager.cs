/*
 * Polls the menu button on every manual update and turns it into three states of one suitcase: put
 * away, previewed at the hand, deployed. The suitcase is spawned at the start and then switched on
 * and off, so its own IsDeployed tells whether a press means hiding or showing. A press runs
 * through BeginPreview, then Place on each update while it is held, then EndPreview on release,
 * which deploys only where the last check found room. SuitcaseKey drives the same suitcase through
 * the public Place, Deploy and PutAway.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;

/// <summary>The menu button where the backpack doesn't come along. Held, it shows a suitcase at the
/// hand; let go, it leaves it there. Pressed again, it puts it away.</summary>
public class MenuSuitcaseManager : SingletonBehaviour<MenuSuitcaseManager>, IManualUpdate
{
    [Authored] private MenuSuitcaseController menuPrefab;
    [Authored] private OneShotEffect menuAppearEffect;
    [Authored] private SoundClip menuPreviewAppearSound, menuPlacementFailSound;

    /// <summary>Seconds that the button is held first.</summary>
    [Authored] private float menuPreviewDelay = 0.15f;

    private readonly MenuButton button = new();
    private HandController handOfButtonPress;
    private bool isPreviewingSuitcase;

    public MenuSuitcaseController MenuSuitcase { get; private set; }

    /// <summary>Elsewhere the backpack has the options.</summary>
    public static bool IsUsable => World.Current.Scenes.Active.Name == Scenes.VOID;

    protected override void OnStarted()
    {
        MenuSuitcase = SpawnUtils.SpawnFromTemplate(menuPrefab);
        World.Current.Scenes.Keep(MenuSuitcase.SceneObject);
        MenuSuitcase.Get<PersistentItem>().Register(); // a photo in it is kept while it sleeps, too
        MenuSuitcase.SceneObject.SetActive(false);
        TeleportManager.Instance.OnTeleport += Teleported;
    }

    protected override void OnEnabled() => UpdateManager.RegisterManualUpdate(this);
    protected override void OnDisabled() => UpdateManager.UnRegisterManualUpdate(this);

    protected override void OnDestroyed()
    {
        TeleportManager.Instance?.OnTeleport -= Teleported;
        base.OnDestroyed();
    }

    private void Teleported(TeleportZone to, TeleportZone from) => MenuSuitcase.SceneObject.SetActive(false);

    public void ManualUpdate()
    {
        if (MenuSuitcase == null) return;

        // Read before PutAway, which switches the suitcase off; its OnDisabled then clears
        // IsDeployed.
        bool hides = MenuSuitcase.IsDeployed && MenuButton.WentDown;
        if (hides) PutAway();
        if (button.IsSpent(hides)) return;

        // The timer is asked before IsUsable, so it counts and resets in other scenes too. With
        // the default 0.15 and updates of 0.06 seconds, it says yes on the third, at 0.18.
        bool isWanted = button.IsHeldLongerThan(menuPreviewDelay, MenuButton.IsHeld) && IsUsable;
        if (isWanted && !isPreviewingSuitcase) BeginPreview();
        if (isWanted) Place(handOfButtonPress.Transform.Position);
        else if (isPreviewingSuitcase) EndPreview();
    }

    private void BeginPreview()
    {
        isPreviewingSuitcase = true;
        handOfButtonPress = MenuButton.HandOfPress;
        // Placed before it is switched on, so it doesn't show at its old spot. A new preview
        // highlight sets IsClearToDeploy to false, and the Place that follows in ManualUpdate
        // finds it out again.
        Place(handOfButtonPress.Transform.Position);
        MenuSuitcase.SceneObject.SetActive(true);
        MenuSuitcase.SetPreviewMode(true);
        AudioManager.Instance.Play(menuPreviewAppearSound, MenuSuitcase.Transform);
    }

    private void EndPreview()
    {
        isPreviewingSuitcase = false;
        if (MenuSuitcase.IsClearToDeploy)
        {
            Deploy();
            return;
        }
        AudioManager.Instance.Play(menuPlacementFailSound, MenuSuitcase.Transform.Position);
        // The suitcase's OnDisabled takes the preview highlight away.
        MenuSuitcase.SceneObject.SetActive(false);
    }

    /// <returns>Whether there is room for it.</returns>
    public bool Place(Vector3 position)
    {
        (MenuSuitcase.Transform.Position, MenuSuitcase.Transform.Rotation) = (position, BackpackController.FacingHead(position, Vector3.Up));
        // The check reads the suitcase's transform, so the pose has to be set first.
        return MenuSuitcase.CheckIsClearToDeploy();
    }

    /// <summary>Leaves it where it is.</summary>
    public void Deploy()
    {
        MenuSuitcase.SceneObject.SetActive(true);
        MenuSuitcase.SetPreviewMode(false);
        Puff();
    }

    public void PutAway()
    {
        Puff();
        MenuSuitcase.SceneObject.SetActive(false);
    }

    private void Puff() => OneShotEffectManager.Instance.PlayEffect(menuAppearEffect, MenuSuitcase.Transform.Position);
}
