namespace QuillfenVR;

// Looking at one's wrist.
public partial class DesktopPlayer
{
    /// <summary>From the wrist to the palm.</summary>
    private const float WristToPalm = 0.145f;

    private static readonly Vector3 Raised = new(0.13f, 0f, 0.36f);

    /// <summary>Inwards, up and ahead of the eyes, where a watch that nobody asked for leaves the middle of the view free.</summary>
    private static readonly Vector3 InTheCorner = new(-0.23f, -0.14f, 0.5f);

    private const float SecondsOfCalm = 1f, SecondsAfterUse = 0.5f, StillPointer = 0.08f; // half pictures a second
    private const float AlmostThere = 0.04f;
    private const float InWayOfWatch = 0.6f; // half pictures aside

    private float showWristUntil = float.NegativeInfinity, secondsToShowWrist, calmSince, lastUse = float.NegativeInfinity;
    private Vector3? wristTarget;

    /// <summary>The wrist on which somebody waits to be looked at. Unknown for that with the watch.</summary>
    public Handedness CallingWrist { get; set; } = Handedness.Unknown;

    /// <summary>The watch is before the eyes, and no longer on its way there.</summary>
    public bool ShowsWatch { get; private set; }

    private bool WantsToSeeWrist => controls.readWatch.IsDown || (Time.Now < showWristUntil && !controls.teleport.IsDown && !StandsStill);

    /// <summary>Lifts the hand with the watch, or with a call, before the player's eyes once these have nothing else to follow; or at once to a place in the world. Only if it is free.</summary>
    public void ShowWrist(float seconds, Vector3? at = null)
    {
        wristTarget = at;
        if (at is null) secondsToShowWrist = seconds;
        else showWristUntil = Time.Now + seconds;
    }

    /// <summary>Pours, eats or paints, or has just done so.</summary>
    public bool IsUsingHand => IsPlaying && Time.Now < lastUse + SecondsAfterUse;

    /// <summary>The hand that points holds something.</summary>
    public bool HasFullHand => IsPlaying && Hand.Held != null;

    private void WaitForCalm()
    {
        if (Hand.Held != null && (controls.use.IsDown || toFace.IsDown || pouring.IsLeaning)) lastUse = Time.Now;
        if (StandsStill || Hand.Held != null || pointerSpeed.Length > StillPointer || controls.grab.WentDown || controls.use.IsDown || toFace.IsDown || controls.teleport.IsDown) calmSince = Time.Now;
        if ((controls.grab.WentDown || LooksWhereWatchComes) && CallingWrist == Handedness.Unknown && wristTarget is null) showWristUntil = Time.Now; // out of the way
        if (secondsToShowWrist == 0f || Time.Now < calmSince + SecondsOfCalm || LooksWhereWatchComes) return;

        showWristUntil = Time.Now + secondsToShowWrist;
        secondsToShowWrist = 0f;
    }

    /// <summary>It would cover what the player points at.</summary>
    private bool LooksWhereWatchComes => pointer.y < 0f && pointer.x * (Player is { WatchHandedness: Handedness.Left } ? -1f : 1f) > InWayOfWatch;

    /// <summary>The forearm lies across the view, with the back of the hand towards the eyes. False for a hand that has other things to do.</summary>
    private bool LiftWrist(DesktopHand hand, float seconds)
    {
        if (!WantsToSeeWrist || hand.Held != null || Player is not { } player) return false;
        if (hand.Side != (CallingWrist == Handedness.Unknown ? player.WatchHandedness : CallingWrist)) return false;

        hand.Guide.IsSoft = true;
        float inwards = -hand.SideSign;
        var position = controls.readWatch.IsDown || CallingWrist != Handedness.Unknown ? Raised : InTheCorner;
        position.x *= inwards;
        var rotation = HeadRotation * Quaternion.LookRotation(new Vector3(inwards, 0.12f, 0.1f), new Vector3(0f, 0.35f, -1f));
        bool isHeldOut = wristTarget is not null && Time.Now < showWristUntil;
        var place = isHeldOut ? rig.Origin.ToLocalPoint(wristTarget.Value) + (rotation * Vector3.Forward * WristToPalm) : Eyes + (HeadRotation * position);
        hand.Follow(place, rotation, seconds);
        ShowsWatch = !isHeldOut && CallingWrist == Handedness.Unknown && Vector3.Distance(hand.Position, place) < AlmostThere;
        return true;
    }

    private PlayerPropertyItem Player => rig.Head != null && rig.Head.WorldItem != null ? rig.Head.WorldItem.GetPropertyItem<PlayerPropertyItem>() : null;
}
