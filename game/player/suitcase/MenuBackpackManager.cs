using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>The menu button of the controllers. Held, it shows the backpack at the hand, with its
/// options; let go, it leaves it there. Pressed again, it puts it away.</summary>
/// <remarks>A bare hand's gesture is over at once: then the backpack stays at the hand until there is room for it.</remarks>
public class MenuBackpackManager : SingletonBehaviour<MenuBackpackManager>, IManualUpdate
{
    private const float HandTrackingPlacementTime = 10f;

    [Authored] private BackpackShoulderZone backpackOwner;
    [Authored] private OneShotEffect backpackAppearEffect;
    [Authored] private SoundClip previewAppearSound, placementFailSound;

    /// <summary>Seconds that the button is held first.</summary>
    [Authored] private float previewDelay = 0.15f;

    private readonly MenuButton button = new();
    private HandController handOfButtonPress;
    private bool isPreviewing;

    /// <summary>When a bare hand that finds no room gives up.</summary>
    private float? handTrackingPlacementTimeout;

    private BackpackController Backpack => backpackOwner.Backpack;

    protected override void OnEnabled() => UpdateManager.RegisterManualUpdate(this);
    protected override void OnDisabled() => UpdateManager.UnRegisterManualUpdate(this);

    public void ManualUpdate()
    {
        // Where there is no backpack yet, a bare hand can still ask to stand in the middle.
        if (Rig.IsUsingHandTracking && MenuButton.WentDown && World.Current.Scenes.Active.Name == Scenes.TRAVEL_MUSEUM) Rig.Recenter();
        if (Backpack == null) return;

        if (Backpack.IsDeployed && IsHeldOutOfSight()) Backpack.Stow(force: true);
        bool hides = Backpack.IsDeployed && Backpack.AllowOptionsLens && MenuButton.WentDown;
        if (hides)
        {
            Puff();
            Backpack.Stow(force: true);
        }
        if (button.IsSpent(hides)) return;

        bool isAsked = (MenuButton.IsHeld && Backpack.AllowOptionsLens) || handTrackingPlacementTimeout is not null;
        bool isWanted = (button.IsHeldLongerThan(previewDelay, isAsked) || (isAsked && Rig.IsUsingHandTracking)) && BackpackShoulderZone.IsBackpackUsable;
        if (isWanted && !isPreviewing) BeginPreview();
        if (isWanted) FollowHand();
        else if (isPreviewing) EndPreview();
    }

    /// <summary>A bare hand that vanishes has taken it over the shoulder.</summary>
    private bool IsHeldOutOfSight() =>
        Backpack.GrabbableItem.IsCurrInHand && Backpack.GrabbableItem.CurrInteractableHand.HandController.IsUsingHandTracking(out var bare) && !bare.IsTracking;

    private void BeginPreview()
    {
        isPreviewing = true;
        handOfButtonPress = MenuButton.HandOfPress;
        if (Rig.IsUsingHandTracking) handTrackingPlacementTimeout = Time.Now + HandTrackingPlacementTime;
        Backpack.SceneObject.SetActive(true);
        Backpack.SetBackpackMode(stuffMode: false, playEffects: false);
        AudioManager.Instance.Play(previewAppearSound, Backpack.Transform);
    }

    private void FollowHand()
    {
        var position = handOfButtonPress.Transform.Position;
        if (!Rig.IsUsingHandTracking) position.y += BackpackController.DEPLOY_HEIGHT_VERTICAL_OFFSET;
        Backpack.GrabbableItem.Rigidbody.SetPose(position, BackpackController.FacingHead(position, Vector3.Up));
        Backpack.BecomePreview(Backpack.CheckIsClearToDeploy());
        if (Backpack.IsClearToDeploy || Time.Now >= handTrackingPlacementTimeout) handTrackingPlacementTimeout = null;
    }

    private void EndPreview()
    {
        (isPreviewing, handTrackingPlacementTimeout) = (false, null);
        if (Backpack.IsClearToDeploy)
        {
            Backpack.Deploy(Backpack.Transform.Position, Backpack.Transform.Rotation, expectingToBeHeld: false);
            Puff();
            return;
        }
        AudioManager.Instance.Play(placementFailSound, Backpack.Transform.Position);
        Backpack.HidePreview();
        Backpack.SceneObject.SetActive(false);
    }

    private void Puff() => OneShotEffectManager.Instance.PlayEffect(backpackAppearEffect, Backpack.Transform.Position);
}
