using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A watch on the player's wrist: it opens for who looks at it and holds still.</summary>
/// <remarks>Here: when it is open, and how it makes itself felt. The rest stands beside it: Wearing (on which hand, and in the other one).</remarks>
public abstract partial class WristWatch : PropertyItem, ILaidOutAnew
{
    private const float SlackOfGaze = 10f, Volume = 0.25f, RejectionSeconds = 1f, HologramOverWatch = 0.085f, HologramBeforeWatch = 0.02f;
    private const float NearestInView = 0.2f, NearestWithoutWatch = 0.4f; // where it would hang larger than over the wrist
    private static readonly Vector3 BeforeEyes = new(0f, -0.06f, 0.5f);
    private static readonly Vector2 HologramInView = new(0.1f, 0.065f);

    // Set in the template. Cones in degrees around the eyes' and the watch's own way, speeds in metres a second.
    [Authored] private Transform gazeTarget;
    [Authored] private float gazeEyeConeAngle = 30f, gazeWatchConeAngle = 30f;
    [Authored] private float maxSpeedToOpen = 3f, maxSpeedBeforeClose = 5f;
    [Authored] private PointVelocityTracker velocityTracker;

    /// <summary>What hides with the hand.</summary>
    [Authored] private Renderer[] watchRenderers = [];
    [Authored] private ClipPlayer anim;
    [Authored] private AnimationClip showHologramAnimClip;
    [Authored] private SoundClip holoShowClip, holoHideClip;
    [Authored] private Transform pulseTransform;

    /// <summary>Hovers over the watch as the player sees it, upright.</summary>
    [Authored] protected Transform hologram;

    /// <summary>How a refusal shakes the wrist.</summary>
    [Authored] private Curve tierTooLowHapticAnimation = new();

    private readonly HapticInfoObject tickHaptic = new(1000f, 0.05f), rejectionAnimationHaptic = new(1000f);
    private bool hasGaze, isSlow;
    private Routine rejecting;

    public bool IsOpen { get; private set; }

    /// <summary>Something has to be seen, whether or not the player looks.</summary>
    protected virtual bool MustBeOpen => rejecting is not null;

    /// <summary>Switches what hovers over the watch.</summary>
    protected abstract void ShowHologram(bool shown);

    // ---- open or closed ----

    protected override void OnFrame()
    {
        hasGaze = IsLookedAt(hasGaze ? SlackOfGaze : 0f);
        isSlow = velocityTracker.Velocity.Length < (isSlow ? maxSpeedBeforeClose : maxSpeedToOpen);
        RefreshOpen();
        ReturnIfLost();
    }

    protected override void OnLateFrame()
    {
        if (!hologram.SceneObject.ActiveInHierarchy) return;

        var eyes = Rig.CameraTransform;
        hologram.Position = gazeTarget.Position + (eyes.Up * HologramOverWatch) - (eyes.Forward * HologramBeforeWatch);
        hologram.Rotation = Quaternion.LookRotation(hologram.Position - eyes.Position, eyes.Up);
        if (DesktopPlayer is { } player)
        {
            if (player is { ReadsWatch: true, ShowsWatch: false }) hologram.Position = eyes.ToWorldPoint(BeforeEyes); // over a full hand, which stays down
            (hologram.Position, hologram.Rotation) =
                (Rig.HMDCamera.KeepInView(hologram.Position, HologramInView, player.ShowsWatch ? NearestInView : NearestWithoutWatch), eyes.Rotation);
        }
    }

    /// <summary>Null while a headset or a script moves the player.</summary>
    private static DesktopPlayer DesktopPlayer => Rig.TryGet(out DesktopPlayer player) && player.IsPlaying ? player : null;

    private bool IsLookedAt(float slack)
    {
        if (DesktopPlayer is { } player) return player.ShowsWatch || player.ReadsWatch;

        var eyes = Rig.CameraTransform;
        var way = gazeTarget.Position - eyes.Position;
        return Vector3.Angle(eyes.Forward, way) <= gazeEyeConeAngle + slack && Vector3.Angle(gazeTarget.Forward, -way) <= gazeWatchConeAngle + slack;
    }

    protected void RefreshOpen()
    {
        bool open = MustBeOpen || (hasGaze && isSlow && (IsWornByFreeHand || DesktopPlayer is { ReadsWatch: true }));
        if (open == IsOpen) return;

        IsOpen = open;
        RefreshVisible();
        TimeManager.CancelInvoke(FoldHologram);
        if (open)
        {
            ShowHologram(true);
            anim.PlayForwards(showHologramAnimClip);
        }
        else
        {
            anim.PlayBackwards(showHologramAnimClip);
            TimeManager.Invoke(FoldHologram, showHologramAnimClip.Length);
        }
        AudioManager.Instance?.Play(open ? holoShowClip : holoHideClip, gazeTarget, Volume);
    }

    private void FoldHologram() => ShowHologram(false);

    private void CloseAtOnce()
    {
        IsOpen = false;
        TimeManager.CancelInvoke(FoldHologram);
        anim.SetToNormalizedTimeAndSample(showHologramAnimClip, 0f);
        FoldHologram();
    }

    private void RefreshVisible()
    {
        bool visible = IsOpen || IsHeld || isHandVisible;
        foreach (var renderer in watchRenderers) renderer.Enabled = visible;
    }

    // ---- signals ----

    /// <summary>Where memories fly to.</summary>
    public Vector3 GetWorldPositionOfBitTarget() => pulseTransform.Position;

    public void PulseWatch(bool big)
    {
        pulseTransform.StopTweens();
        pulseTransform.LocalScale = Vector3.One * (big ? 1.25f : 1.2f);
        pulseTransform.ScaleTo(1f, big ? 0.7f : 0.1f).Ease(big ? Easing.BounceOut : Easing.QuadOut);
    }

    public void QuickHaptic()
    {
        if (hand != null) hand.InteractionHandController.HapticsController.Play(tickHaptic);
    }

    /// <summary>Shows that there are too few memories for what the player wants.</summary>
    public void PlayTierTooLowAnimation()
    {
        if (rejecting is not null) return;

        rejecting = Start(Reject());
        RefreshOpen();
    }

    private IEnumerator Reject()
    {
        if (hand != null) hand.InteractionHandController.HapticsController.Play(rejectionAnimationHaptic);
        for (float time = 0f; time <= RejectionSeconds; time += Time.Delta)
        {
            rejectionAnimationHaptic.PulseRateMultiplier = tierTooLowHapticAnimation.Evaluate(time * tierTooLowHapticAnimation.Count);
            rejectionAnimationHaptic.Restart();
            yield return null;
        }
        EndRejection();
    }

    private void EndRejection()
    {
        Stop(rejecting);
        rejecting = null;
        if (hand != null) hand.InteractionHandController.HapticsController.RemoveHaptic(rejectionAnimationHaptic);
    }
}
