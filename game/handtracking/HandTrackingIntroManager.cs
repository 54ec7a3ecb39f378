using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>Tells a player who lays the controllers down how bare hands work: on a card that
/// stays until they have made their first gesture to travel.</summary>
/// <remarks>That gesture only puts the card away. The card comes once in a run of the game.</remarks>
public class HandTrackingIntroManager : SingletonBehaviour<HandTrackingIntroManager>
{
    private const float CardDistance = 1f;

    [Authored] private CaptionBoxController customCaptionBox;

    private Caption displayCaption;
    private bool displayAcknowledged;

    public event Action IntroClosed = delegate { };

    /// <summary>It shows, or will once the view is clear.</summary>
    public bool ShowingDisplay { get; private set; }

    /// <summary>It closes only to open again in another language.</summary>
    public bool Reopening { get; private set; }
    public bool Closing { get; private set; }

    private static bool CanShowDisplay =>
        World.Current.Scenes.Active.Name is not (Scenes.LOADING or Scenes.TRAVEL_MUSEUM) && TeleportManager.Instance.CurrentZone != null;

    protected override void OnStarted()
    {
        Rig.OnHandTrackingUseChanged += OnHandTrackingUseChanged;
        Rig.ScreenFader.OnFadeInComplete += OpenWhenClear;
        TeleportManager.Instance.OnTeleport += OnTeleport;
        CaptionManager.Instance.OnCaptionLanguageChanged += OnCaptionLanguageChanged;
        foreach (var hand in Rig.Hands) hand.HandTrackingController.TeleportConfirmed += OnTeleportConfirmed;
    }

    protected override void OnDisabled() => ShowDisplay(false);

    protected override void OnDestroyed()
    {
        TeleportManager.Instance?.OnTeleport -= OnTeleport;
        CaptionManager.Instance?.OnCaptionLanguageChanged -= OnCaptionLanguageChanged;
        if (Rig)
        {
            Rig.OnHandTrackingUseChanged -= OnHandTrackingUseChanged;
            Rig.ScreenFader.OnFadeInComplete -= OpenWhenClear;
            foreach (var hand in Rig.Hands) hand.HandTrackingController.TeleportConfirmed -= OnTeleportConfirmed;
        }
        base.OnDestroyed();
    }

    private void OnHandTrackingUseChanged(bool isUsing) => ShowDisplay(isUsing && !displayAcknowledged && CanShowDisplay);

    /// <summary>Shows the card to who began with bare hands where there was none.</summary>
    private void OnTeleport(TeleportZone to, TeleportZone from)
    {
        if (Rig.IsUsingHandTracking && !displayAcknowledged && CanShowDisplay) ShowDisplay(true);
    }

    public void ShowDisplay(bool show)
    {
        if (show == ShowingDisplay) return;

        ShowingDisplay = show;
        if (show) OpenWhenClear();
        else Close();
    }

    private void OpenWhenClear()
    {
        if (ShowingDisplay && displayCaption is null && Rig.ScreenFader is { CurrentAlpha: <= 0f } fader && !fader.IsFading()) Open();
    }

    private void Open()
    {
        var zone = TeleportManager.Instance.CurrentZone.Transform;
        displayCaption = new(CaptionType.Speech, "", 0f, speaker: this, customCaptionBox, contextData: this)
        {
            LocalSourcePosition = MathUtils.SetY(zone.Position, Rig.CameraTransform.Position.y) + (zone.Forward * CardDistance),
        };
        CaptionManager.Instance.AddCaption(displayCaption);
        Reopening = false;
    }

    private void Close()
    {
        Closing = true;
        if (displayCaption is not null) CaptionManager.Instance?.RemoveCaption(displayCaption);
        displayCaption = null;
        IntroClosed();
        Closing = false;
    }

    private void OnTeleportConfirmed()
    {
        if (displayCaption is null) return;

        if (!displayAcknowledged) AnalyticsManager.CustomEvent(AnalyticsEvents.HAND_TRACKING_INTRO_COMPLETE, AnalyticsEvents.HAND_TRACKING_INTRO_COMPLETE, "");
        displayAcknowledged = true;
        ShowDisplay(false);
        foreach (var hand in Rig.Hands) hand.HandTrackingController.CancelTeleportConfirmation();
    }

    /// <summary>With the old language went all its captions.</summary>
    private void OnCaptionLanguageChanged(CaptionLibraryData library)
    {
        if (displayCaption is null) return;

        Reopening = true;
        Open();
    }
}
