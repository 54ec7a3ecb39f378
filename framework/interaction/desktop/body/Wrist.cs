namespace QuillfenVR.Desktop;

/// <summary>Looking at one's wrist, for the watch or for who calls.</summary>
internal sealed class Wrist(DesktopPlayer player)
{
    /// <summary>From the wrist to the palm.</summary>
    private const float WristToPalm = 0.145f;

    private static readonly Vector3 Raised = new(0.13f, 0f, 0.36f);

    /// <summary>Inwards, up and ahead of the eyes, where a watch that nobody asked for leaves the middle of the view free.</summary>
    private static readonly Vector3 InTheCorner = new(-0.33f, -0.22f, 0.5f), CallInTheCorner = new(-0.12f, -0.15f, 0.5f);

    private const float SecondsOfCalm = 1f, SecondsOfCalmForCall = 2.5f, StillPointer = 0.08f; // half pictures a second
    private const float AlmostThere = 0.04f;
    private const float InWayOfWatch = 0.6f, NearCorner = 0.14f; // half pictures

    private float showUntil = float.NegativeInfinity, secondsToShow, calmSince;
    private Vector3? target;

    /// <summary>The wrist on which somebody waits to be looked at. Unknown for that with the watch.</summary>
    public Handedness Calling { get; private set; } = Handedness.Unknown;

    /// <summary>The watch is before the eyes, and no longer on its way there.</summary>
    public bool ShowsWatch { get; private set; }

    /// <summary>The same for the wrist with a call.</summary>
    public bool ShowsCall { get; private set; }

    public bool IsWanted =>
        player.Controls.readWatch.IsDown
        || (Time.Now < showUntil && !player.Controls.teleport.IsDown && !player.StandsStill);

    /// <summary>Lifts the hand with the watch, or with a call, before the player's eyes once these have nothing else to follow; or at once to a place in the world. Only if it is free.</summary>
    public void Show(float seconds, Vector3? at = null)
    {
        target = at;
        if (at is null) secondsToShow = seconds;
        else showUntil = Time.Now + seconds;
    }

    /// <summary>The same with a call: until that is over.</summary>
    public void ShowCall(Handedness wrist, float seconds)
    {
        Calling = wrist;
        if (ShowsCall) showUntil = Time.Now + seconds;
        else Show(seconds);
    }

    public void EndCall()
    {
        if (Calling == Handedness.Unknown) return;

        (Calling, secondsToShow, showUntil) = (Handedness.Unknown, 0f, Time.Now);
    }

    /// <summary>Holds or presses something, or points about; or has just done so. A thing that waits in the other hand may do so for long: only a moment more is left to whoever needs both.</summary>
    public bool HasBusyHands =>
        player.IsPlaying
        && (player.Controls.grab.IsDown || !IsCalmFor(player.OtherHand.Held == null ? SecondsOfCalm : SecondsOfCalmForCall));

    /// <summary>The hand has yet to come up again.</summary>
    public void BeginFrame() => ShowsWatch = ShowsCall = false;

    private bool IsCalmFor(float seconds) => Time.Now >= calmSince + seconds;

    /// <summary>An empty hand points as far up and to the left as it can without turning the view.</summary>
    public bool ReachesForCorner =>
        !player.HasFullHand
        && player.View.Pointer.x < -(View.EdgeX * player.Camera.Aspect) + NearCorner
        && player.View.Pointer.y > View.EdgeY - NearCorner;

    public void WaitForCalm()
    {
        if (player.StandsStill
            || player.Hand.Held != null
            || player.View.Speed.Length > StillPointer
            || player.Controls.grab.WentDown
            || player.Controls.use.IsDown
            || player.AtFace.Key.IsDown
            || player.Controls.teleport.IsDown)
        {
            calmSince = Time.Now;
        }
        if ((player.Controls.grab.WentDown || LooksWhereWatchComes) && target is null) showUntil = Time.Now; // out of the way
        if (secondsToShow == 0f
            || !IsCalmFor(Calling == Handedness.Unknown ? SecondsOfCalm : SecondsOfCalmForCall)
            || LooksWhereWatchComes) return;

        showUntil = Time.Now + secondsToShow;
        secondsToShow = 0f;
    }

    /// <summary>It would cover what the player points at.</summary>
    private bool LooksWhereWatchComes =>
        player.View.Pointer.y < 0f
        && player.View.Pointer.x * (Player is { WatchHandedness: Handedness.Left } ? -1f : 1f) > InWayOfWatch;

    /// <summary>The forearm lies across the view, with the back of the hand towards the eyes. False for a hand that has other things to do.</summary>
    public bool Lift(DesktopHand hand, in Aim aim, float seconds)
    {
        if (!IsWanted || hand.Held != null || Player is not { } wearer) return false;
        if (player.Controls.readWatch.IsDown
            && Calling == Handedness.Unknown
            && hand.Interaction.Follower.WatchAttachPoint is not { HasChildren: true }) return false; // nothing to read yet
        if (hand.Side != (Calling == Handedness.Unknown ? wearer.WatchHandedness : Calling)) return false;

        hand.Guide.IsSoft = true;
        float inwards = -hand.SideSign;
        var position = player.Controls.readWatch.IsDown ? Raised : Calling == Handedness.Unknown ? InTheCorner : CallInTheCorner;
        position.x *= inwards;
        var rotation = player.HeadRotation * Quaternion.LookRotation(new Vector3(inwards, 0.12f, 0.1f), new Vector3(0f, 0.35f, -1f));
        bool isHeldOut = target is not null && Time.Now < showUntil;
        var place = isHeldOut ? player.Origin.ToLocalPoint(target.Value) + (rotation * Vector3.Forward * WristToPalm) : player.Eyes + (player.HeadRotation * position);
        hand.Follow(place, rotation, seconds);
        bool isThere = !isHeldOut && Vector3.Distance(hand.Position, place) < AlmostThere;
        (ShowsWatch, ShowsCall) = (isThere && Calling == Handedness.Unknown, isThere && Calling != Handedness.Unknown);
        return true;
    }

    public PlayerPropertyItem Player => player.Head != null && player.Head.WorldItem != null ? player.Head.WorldItem.GetPropertyItem<PlayerPropertyItem>() : null;
}
