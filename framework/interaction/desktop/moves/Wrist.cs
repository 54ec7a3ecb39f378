namespace QuillfenVR.Desktop;

/// <summary>Looking at one's wrist, for the watch.</summary>
internal sealed class Wrist(DesktopPlayer player)
{
    /// <summary>How far it is from the wrist to the palm.</summary>
    private const float WristToPalm = 0.145f;

    private static readonly Vector3 Raised = new(0.13f, 0f, 0.36f);

    /// <summary>Inwards, up and ahead of the eyes, where a watch that nobody asked for leaves the middle of the view free.</summary>
    private static readonly Vector3 InTheCorner = new(-0.33f, -0.22f, 0.5f);

    private const float SecondsOfCalm = 1f, StillPointer = 0.08f; // half pictures a second
    private const float AlmostThere = 0.04f;
    private const float InWayOfWatch = 0.6f; // half pictures

    private const float LongestTap = 0.3f, SecondsToRead = 3f;

    private float showUntil = float.NegativeInfinity, secondsToShow, calmSince, pressedAt, readUntil = float.NegativeInfinity;
    private Vector3? target;

    /// <summary>The player looks at the watch: while the key is held, or from a short press for a moment, until the next click.</summary>
    public bool IsAskedFor =>
        player.Controls.readWatch.IsDown || (Time.Now < readUntil && IsFree);

    /// <summary>The watch is before the eyes, and no longer on its way there.</summary>
    public bool ShowsWatch { get; private set; }

    public bool IsHandFull => Player is { } wearer && Array.Exists(player.Hands, h => h.Side == wearer.WatchHandedness && h.Held != null);

    public bool IsWanted => IsAskedFor || (Time.Now < showUntil && IsFree);

    /// <summary>The eyes are on nothing else that was opened before them.</summary>
    private bool IsFree => !player.Travelling.IsChoosing && !player.StandsStill;

    /// <summary>Lifts the hand with the watch before the player's eyes once these have nothing else to
    /// follow; or at once to a place in the world. Only if it is free.</summary>
    public void Show(float seconds, Vector3? at = null)
    {
        target = at;
        if (at is null) secondsToShow = seconds;
        else showUntil = Time.Now + seconds;
    }

    /// <summary>What it was held out to is elsewhere.</summary>
    public void Arrive()
    {
        if (target is not null) (target, showUntil) = (null, Time.Now);
    }

    /// <summary>The hand has yet to come up again.</summary>
    public void BeginFrame()
    {
        ShowsWatch = false;
        var key = player.Controls.readWatch;
        if (key.WentDown) pressedAt = Time.RealNow;
        if (key.WentUp && Time.RealNow < pressedAt + LongestTap) readUntil = Time.Now + SecondsToRead;
        if (player.Controls.grab.WentDown) readUntil = Time.Now;
    }

    public void WaitForCalm()
    {
        bool clicks = player.Controls.grab.WentDown || player.Controls.switchHands.WentDown;
        if (player.StandsStill
            || player.Hand.Held != null
            || player.View.Speed.Length > StillPointer
            || clicks
            || player.Controls.use.IsDown
            || player.AtFace.Key.IsDown
            || player.Travelling.IsChoosing)
        {
            calmSince = Time.Now;
        }
        if ((clicks || LooksWhereWatchComes || HasFoundSomething) && target is null) showUntil = Time.Now; // out of the way
        if (!player.Travelling.HasPointed) secondsToShow = 0f; // it would cover what this place is for
        if (secondsToShow == 0f || Time.Now < calmSince + SecondsOfCalm || LooksWhereWatchComes) return;

        showUntil = Time.Now + secondsToShow;
        secondsToShow = 0f;
    }

    /// <summary>The mouse was moved onto something to take.</summary>
    private bool HasFoundSomething => player.Hand.Guide.Wanted != null && player.View.IsPushed;

    /// <summary>It would cover what the player points at.</summary>
    private bool LooksWhereWatchComes =>
        player.View.Pointer.y < 0f
        && player.View.Pointer.x * (Player is { WatchHandedness: Handedness.Left } ? -1f : 1f) > InWayOfWatch;

    /// <summary>The forearm lies across the view, with the back of the hand towards the eyes. False for a hand that has other things to do.</summary>
    public bool Lift(DesktopHand hand, in Aim aim, float seconds)
    {
        if (!IsWanted || hand.Held != null || Player is not { } wearer) return false;
        if (IsAskedFor
            && hand.Interaction.Follower.WatchAttachPoint is not { HasChildren: true })
        {
            return false; // nothing to read yet
        }

        if (hand.Side != wearer.WatchHandedness) return false;

        hand.Guide.IsSoft = true;
        float inwards = -hand.SideSign;
        var position = IsAskedFor ? Raised : InTheCorner;
        position.x *= inwards;
        var rotation = player.HeadRotation * Quaternion.LookRotation(new Vector3(inwards, 0.12f, 0.1f), new Vector3(0f, 0.35f, -1f));
        bool isHeldOut = target is not null && Time.Now < showUntil;
        var place = isHeldOut
            ? player.Origin.ToLocalPoint(target.Value) + (rotation * Vector3.Forward * WristToPalm)
            : player.Eyes + (player.HeadRotation * position);
        hand.Follow(place, rotation, seconds);
        ShowsWatch = !isHeldOut && Vector3.Distance(hand.Position, place) < AlmostThere;
        return true;
    }

    public PlayerPropertyItem Player =>
        player.Head != null && player.Head.WorldItem != null ? player.Head.WorldItem.GetPropertyItem<PlayerPropertyItem>() : null;
}
