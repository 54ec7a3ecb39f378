using QuillfenVR;
using QuillfenVR.Audio;

// Its two sides: what the player carries, and the options. A zipper leads from one to the other.
public partial class BackpackController
{
    private const float ZipVolume = 0.3f, LowestZip = 1.3f, HighestZip = 1.6f;

    [Authored] private SceneObject stuffPage, optionsPage;
    [Authored] private Text pageLabel;

    /// <summary>Its cloth, which is another one around the options.</summary>
    [Authored] private Renderer[] backpackRenderers = [];
    [Authored] private Material backpackOptionsMaterial;

    /// <summary>Its lower end is the side with the player's stuff.</summary>
    [Authored] private GrabbableSlider zipperTabSlider;

    /// <summary>The zipper with all that belongs to it. It shows once the player knows the backpack: from the second time on.</summary>
    [Authored] private SceneObject[] zipperRoot = [];

    /// <summary>The backpack was put away, on holiday or at work.</summary>
    [Authored] private GoalData putAwayBackpackGoal, putAwayBackpackDLCGoal;

    /// <summary>The share of the way at each end in which a tab that is let go slips home.</summary>
    [Authored] private float minZipSnapDistance = 0.2f;
    [Authored] private float scaleTweenTime = 0.15f, scaleTweenScale = 1.05f;
    [Authored] private SoundClip[] zipClips = [];

    // The faster it is pulled, the stronger its teeth are felt.
    [Authored] private float zipHapticBaseStrength = 325f, minZipAxisChangeForHaptic = 0.03f;
    private const float ZipSeconds = 0.15f, SmallestPull = 0.005f;

    // Who only tries the game at a fair doesn't change it for the next one, and stays until the turn is over.
    [Authored] private bool disableZipperForDemo = true, disableSpectatorCamForDemo = true, disableExitBurritoForDemo = true;
    [Authored] private SceneObject spectatorCameraSlot, exitBurritoPocket;

    private ElementSequence<SoundClip> zipClipSequence;
    private HapticInfoObject zipHaptic;
    private float prevZipAxis;

    /// <summary>The side with the player's stuff shows, not the options.</summary>
    public bool IsStuffMode { get; private set; } = true;

    /// <summary>Whether the options are offered. A single "no" hides them.</summary>
    public LensManager<bool> AllowOptionsLens { get; } = new(static wishes => LensUtils.AllTrue(wishes, true));

    private GoalData PutAwayGoal => VEROdiravManager.IsAtWork ? putAwayBackpackDLCGoal : putAwayBackpackGoal;

    /// <summary>In free play all is open from the start.</summary>
    private bool IsZipperHidden => VEROdiravManager.Instance && ProgressionManager.Instance is { CurrentGameMode: var mode } && mode switch
    {
        ProgressionManager.GameModes.Normal => !AllowOptionsLens || PutAwayGoal is { IsComplete: false },
        ProgressionManager.GameModes.Demo => disableZipperForDemo,
        _ => false,
    };

    private void ShowZipper()
    {
        foreach (var part in zipperRoot) part.SetActive(!IsZipperHidden);
    }

    private void ListenToPages()
    {
        zipClipSequence = new(zipClips);
        zipHaptic = new(zipHapticBaseStrength, ZipSeconds);
        zipperTabSlider.OnAxisValueChanged += FeelZipper;
        AllowOptionsLens.OnEvaluate += _ => ShowZipper();
        if (ProgressionManager.IsDemo) HideFromDemo();
        zipperTabSlider.OnUpperLocked += (_, _) => TurnTo(stuffMode: false);
        zipperTabSlider.OnLowerLocked += (_, isInitial) =>
        {
            if (!isInitial) TurnTo(stuffMode: true);
            else if (!IsStuffMode) zipperTabSlider.LockUpper(suppressEvents: true, suppressSounds: true); // it was opened at the options right away
        };
        zipperTabSlider.Grabbable.OnReleasedWasNotSwappedBetweenHands += (_, _) => SnapZipper();
    }

    private void HideFromDemo()
    {
        if (disableZipperForDemo) AllowOptionsLens.AddRequest(new(this, false));
        if (disableSpectatorCamForDemo) spectatorCameraSlot.SetActive(false);
        if (disableExitBurritoForDemo) exitBurritoPocket.SetActive(false);
    }

    protected override void OnDisabled()
    {
        SetBackpackMode(stuffMode: true, playEffects: false);
        zipperTabSlider.LockLower(suppressEvents: true, suppressSounds: true); // it may have been left half open
        prevZipAxis = 0f;
        CaptionManager.Instance?.KeptClear.Remove(this);
        base.OnDisabled();
    }

    private void TurnTo(bool stuffMode)
    {
        SetBackpackMode(stuffMode, playEffects: true);
        zipperTabSlider.Grabbable.LeaveHand();
    }

    private void FeelZipper(LimitedIndirectGrabbableController slider)
    {
        float pull = MathF.Abs(slider.NormalizedAxisValue - prevZipAxis);
        prevZipAxis = slider.NormalizedAxisValue;
        if (!slider.Grabbable.IsCurrInHand) return;

        zipHaptic.PulseRateMultiplier = pull < SmallestPull ? 0f : Math.Min(pull / minZipAxisChangeForHaptic, 2f);
        slider.Grabbable.CurrInteractableHand.HapticsController.Play(zipHaptic);
    }

    private void SnapZipper()
    {
        if (zipperTabSlider.NormalizedAxisValue > 1f - minZipSnapDistance) zipperTabSlider.LockUpper();
        else if (zipperTabSlider.NormalizedAxisValue < minZipSnapDistance) zipperTabSlider.LockLower();
    }

    public void SetBackpackMode(bool stuffMode, bool playEffects)
    {
        if (stuffMode == IsStuffMode) return;

        IsStuffMode = stuffMode;
        pageLabel.Value = stuffMode ? "STUFF" : "OPTIONS";
        stuffPage.SetActive(stuffMode);
        optionsPage.SetActive(!stuffMode);
        foreach (var part in backpackRenderers) part.SharedMaterials = stuffMode ? [] : [backpackOptionsMaterial];
        if (stuffMode) zipperTabSlider.LockLower(suppressEvents: true, suppressSounds: true);
        else zipperTabSlider.LockUpper(suppressEvents: true, suppressSounds: true);
        if (playEffects) Pop(stuffMode ? stuffPage : optionsPage);
    }

    private void Pop(SceneObject page)
    {
        AudioManager.Instance.Play(zipClipSequence.GetNext(), zipperTabSlider.Transform, ZipVolume, SharedRandom.Range(LowestZip, HighestZip));
        page.Transform.StopTweens();
        page.Transform.LocalScale = Vector3.One;
        page.Transform.ScaleTo(scaleTweenScale, scaleTweenTime * 0.5f).Ease(Easing.CubicOut).Repeat(2, pingPong: true);
    }
}
