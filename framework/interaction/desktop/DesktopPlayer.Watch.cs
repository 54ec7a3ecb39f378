namespace QuillfenVR;

// Looking at one's wrist.
public partial class DesktopPlayer
{
    /// <summary>From the wrist to the palm.</summary>
    private const float WristToPalm = 0.145f;

    private static readonly Vector3 Raised = new(0.13f, 0f, 0.36f);

    /// <summary>Inwards, up and ahead of the eyes, where a watch that nobody asked for leaves the middle of the view free.</summary>
    private static readonly Vector3 InTheCorner = new(-0.33f, -0.22f, 0.5f), CallInTheCorner = new(-0.12f, -0.15f, 0.5f);

    private const float SecondsOfCalm = 1f, SecondsOfCalmForCall = 2.5f, StillPointer = 0.08f; // half pictures a second
    private const float AlmostThere = 0.04f;
    private const float InWayOfWatch = 0.6f, NearCorner = 0.14f; // half pictures

    private float showWristUntil = float.NegativeInfinity, secondsToShowWrist, calmSince;
    private Vector3? wristTarget;

    /// <summary>The wrist on which somebody waits to be looked at. Unknown for that with the watch.</summary>
    public Handedness CallingWrist { get; private set; } = Handedness.Unknown;

    /// <summary>The watch is before the eyes, and no longer on its way there.</summary>
    public bool ShowsWatch { get; private set; }

    /// <summary>The same for the wrist with a call.</summary>
    public bool ShowsCall { get; private set; }

    private bool WantsToSeeWrist => controls.readWatch.IsDown || (Time.Now < showWristUntil && !controls.teleport.IsDown && !StandsStill);

    /// <summary>Lifts the hand with the watch, or with a call, before the player's eyes once these have nothing else to follow; or at once to a place in the world. Only if it is free.</summary>
    public void ShowWrist(float seconds, Vector3? at = null)
    {
        wristTarget = at;
        if (at is null) secondsToShowWrist = seconds;
        else showWristUntil = Time.Now + seconds;
    }

    /// <summary>The same with a call: until that is over.</summary>
    public void ShowCall(Handedness wrist, float seconds)
    {
        CallingWrist = wrist;
        if (ShowsCall) showWristUntil = Time.Now + seconds;
        else ShowWrist(seconds);
    }

    public void EndCall()
    {
        if (CallingWrist == Handedness.Unknown) return;

        (CallingWrist, secondsToShowWrist, showWristUntil) = (Handedness.Unknown, 0f, Time.Now);
    }

    /// <summary>Holds or presses something, or points about; or has just done so. A thing that waits in the other hand may do so for long: only a moment more is left to whoever needs both.</summary>
    public bool HasBusyHands => IsPlaying && (controls.grab.IsDown || !IsCalmFor(OtherHand.Held == null ? SecondsOfCalm : SecondsOfCalmForCall));

    private bool IsCalmFor(float seconds) => Time.Now >= calmSince + seconds;

    /// <summary>The hand that points holds something.</summary>
    public bool HasFullHand => IsPlaying && Hand.Held != null;

    /// <summary>An empty hand points as far up and to the left as it can without turning the view.</summary>
    public bool ReachesForCorner => !HasFullHand && view.Pointer.x < -(View.EdgeX * rig.HMDCamera.Aspect) + NearCorner && view.Pointer.y > View.EdgeY - NearCorner;

    private void WaitForCalm()
    {
        if (StandsStill || Hand.Held != null || view.Speed.Length > StillPointer || controls.grab.WentDown || controls.use.IsDown || atFace.Key.IsDown || controls.teleport.IsDown) calmSince = Time.Now;
        if ((controls.grab.WentDown || LooksWhereWatchComes) && wristTarget is null) showWristUntil = Time.Now; // out of the way
        if (secondsToShowWrist == 0f || !IsCalmFor(CallingWrist == Handedness.Unknown ? SecondsOfCalm : SecondsOfCalmForCall) || LooksWhereWatchComes) return;

        showWristUntil = Time.Now + secondsToShowWrist;
        secondsToShowWrist = 0f;
    }

    /// <summary>It would cover what the player points at.</summary>
    private bool LooksWhereWatchComes => view.Pointer.y < 0f && view.Pointer.x * (Player is { WatchHandedness: Handedness.Left } ? -1f : 1f) > InWayOfWatch;

    /// <summary>The forearm lies across the view, with the back of the hand towards the eyes. False for a hand that has other things to do.</summary>
    private bool LiftWrist(DesktopHand hand, in Aim aim, float seconds)
    {
        if (!WantsToSeeWrist || hand.Held != null || Player is not { } player) return false;
        if (controls.readWatch.IsDown && CallingWrist == Handedness.Unknown && hand.Interaction.Follower.WatchAttachPoint is not { HasChildren: true }) return false; // nothing to read yet
        if (hand.Side != (CallingWrist == Handedness.Unknown ? player.WatchHandedness : CallingWrist)) return false;

        hand.Guide.IsSoft = true;
        float inwards = -hand.SideSign;
        var position = controls.readWatch.IsDown ? Raised : CallingWrist == Handedness.Unknown ? InTheCorner : CallInTheCorner;
        position.x *= inwards;
        var rotation = HeadRotation * Quaternion.LookRotation(new Vector3(inwards, 0.12f, 0.1f), new Vector3(0f, 0.35f, -1f));
        bool isHeldOut = wristTarget is not null && Time.Now < showWristUntil;
        var place = isHeldOut ? rig.Origin.ToLocalPoint(wristTarget.Value) + (rotation * Vector3.Forward * WristToPalm) : Eyes + (HeadRotation * position);
        hand.Follow(place, rotation, seconds);
        bool isThere = !isHeldOut && Vector3.Distance(hand.Position, place) < AlmostThere;
        (ShowsWatch, ShowsCall) = (isThere && CallingWrist == Handedness.Unknown, isThere && CallingWrist != Handedness.Unknown);
        return true;
    }

    private PlayerPropertyItem Player => rig.Head != null && rig.Head.WorldItem != null ? rig.Head.WorldItem.GetPropertyItem<PlayerPropertyItem>() : null;
}
