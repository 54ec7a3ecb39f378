using QuillfenVR;

/// <summary>Tells whoever holds the hover camera whether the whole resort sees its picture, and has the player's lips move for it.</summary>
public class SpectatorCameraQuestCastingHandler : Component
{
    private const string OnAir = "Casting Success", OffAir = "Not Casting";

    /// <summary>One on each of its screens.</summary>
    [Authored] private SpectatorCameraLiveIndicator[] indicators = [];
    [Authored] private PlaceableSpectatorCamera specCam;

    private bool hadLipSync;

    private static PlayerAvatarController Avatar => Rig.Head.Avatar;

    protected override void OnEnabled()
    {
        MRCCastingManager.Instance.IsCastingDidChange += CastingChanged;
        specCam.PowerOn += SpecCam_PowerOn;
        specCam.PowerOff += SpecCam_PowerOff;
    }

    protected override void OnDisabled()
    {
        MRCCastingManager.Instance?.IsCastingDidChange -= CastingChanged;
        specCam.PowerOn -= SpecCam_PowerOn;
        specCam.PowerOff -= SpecCam_PowerOff;
    }

    private void CastingChanged(MRCCastingManager casting)
    {
        if (specCam.IsPowerOn) Show(casting.IsCasting);
    }

    private void SpecCam_PowerOn()
    {
        Show(MRCCastingManager.Instance.IsCasting);
        hadLipSync = Avatar.LipSyncerEnabled;
        Avatar.EnableLipSync(true);
    }

    private void SpecCam_PowerOff()
    {
        Show(false);
        Avatar.EnableLipSync(hadLipSync);
    }

    private void Show(bool isOnAir)
    {
        foreach (var indicator in indicators) indicator.SetMessage(isOnAir ? OnAir : OffAir, isOnAir);
    }
}

/// <summary>A few words and a red dot. They stay upright when their screen is turned over.</summary>
public class SpectatorCameraLiveIndicator : Component
{
    [Authored] private MeshRenderer redDot;
    [Authored] private Text message;

    protected override void OnCreated() => SetMessage("", showRedDot: false);

    protected override void OnFrame()
    {
        if (Transform.Up.y < -0.3f) Transform.LocalRotation *= Quaternion.Euler(0f, 0f, 180f);
    }

    public void SetMessage(string text, bool showRedDot) => (message.Value, redDot.Enabled) = (text, showRedDot);
}
