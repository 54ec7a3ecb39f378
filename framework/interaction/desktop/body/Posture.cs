using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>The player bends towards what is a little too far away or too low, and takes a step or kneels for what is farther.</summary>
internal sealed class Posture(DesktopPlayer player)
{
    private const float LeastBend = 0.03f, AroundHead = 0.35f, StandingGain = 0.05f, SlightLean = 0.12f; // metres
    private const float BetweenKeys = 0.12f, MostLeanOverKeys = 0.95f; // metres
    private const float SecondsToSettle = 0.6f;
    private const float Flying = 2f; // metres a second
    private const float BeforeWall = 0.13f; // metres; closer to it, the view gets dark

    private readonly Collider[] aroundPointer = new Collider[32];

    private readonly List<Collider> belowHead = [];
    private (Vector2 Feet, float Yaw, float Pitch, Vector2 Pointer, GrabbableItem Held) before;
    private float lastMove = float.NegativeInfinity;
    private Vector3 settled, back, whenTaken;
    private Body played; // a key, all keys that make one body, or a wheel
    private Bounds aroundPlayed; // in the world

    /// <summary>How far the player bends: from where the shoulders are of somebody who stands upright. In the play space.</summary>
    public Vector3 Lean { get => player.IsImagining ? default : field; private set; }

    /// <summary>The eyes go along, but not into a wall: from there on only the arm reaches farther.</summary>
    public Vector3 LeanOfHead { get => player.IsImagining ? default : field; private set; }

    public bool IsBent => LeanOfHead.Length > LeastBend;

    /// <summary>Where that is going.</summary>
    public Vector3 Wanted { get; private set; }

    public void StandUpright() => Wanted = Vector3.Zero;
    public void LeanBy(Vector3 way) => Wanted = way;

    /// <summary>Leans at once, however long nobody has touched the mouse.</summary>
    public void Sway(Vector3 way) => (Wanted, lastMove) = (way, Time.RealNow);

    /// <summary>Remembers how far the player bends for what the hand has just taken.</summary>
    public void Note() => whenTaken = Wanted;
    public void LeanAsNoted() => Wanted = whenTaken;

    /// <summary>What has no room at arm's length is seen whole from farther back, as long as the player stands still before it.</summary>
    public void LeanBack(Vector3 way) => back = way;

    /// <summary>The pointer moves, but not by the player's hand.</summary>
    public void IgnorePointer() => before.Pointer = player.View.Pointer;

    /// <summary>Only what players do bends them: before a thing that comes and goes under a still pointer, as they bend, they would sway.</summary>
    public void Bend(float seconds)
    {
        var posture = (player.Walking.Feet, player.View.Yaw, player.View.Pitch, player.View.Pointer, player.Hand.Held);
        if (posture != before
            || player.Controls.grab.WentDown
            || player.Controls.grab.WentUp
            || player.Controls.switchHands.WentDown
            || player.Controls.use.IsDown
            || player.AtFace.Key.IsDown)
        {
            lastMove = Time.RealNow;
        }
        before = posture;
        if (Time.RealNow < lastMove + SecondsToSettle) settled = Wanted;
        // Before the open backpack, which hangs at arm's length, only the arm reaches farther.
        var ofHead = player.StandsStill ? back : settled;
        float share = 1f - MathF.Exp(-7f * seconds);
        Lean = Vector3.Lerp(Lean, settled == default ? ofHead : settled, share);
        LeanOfHead = Vector3.Lerp(LeanOfHead, StopBeforeWall(ofHead), share);
    }

    private Vector3 StopBeforeWall(Vector3 lean)
    {
        if (lean == default) return lean;

        for (int tenths = 10; tenths > 0; tenths--)
        {
            var part = lean * (tenths / 10f);
            if (HeadPenetrationEffect_Fade.FindWall(player.Origin.ToWorldPoint(player.HeadPosition + part), BeforeWall, aroundPointer) == BeforeWall) return part;
        }
        return default;
    }

    /// <summary>The player bends as far as it takes for the hand to get there.</summary>
    /// <param name="way">The line of sight, for what is pointed at: who bends far follows it, so that the pointer stays there.</param>
    public void LeanTowards(Vector3 shoulder, Vector3? place, Vector3? way = null)
    {
        if (place is not { } there || !CanReach(shoulder, there))
        {
            Wanted = default;
            return;
        }
        var arm = there - shoulder + Lean; // of somebody who stands upright
        float lacking = MathF.Max(0f, arm.Length - Reach);
        Wanted = Vector3.Lerp(arm.Normalized, way ?? arm.Normalized, Maths.InverseLerp(SlightLean, DeepLean, lacking)) * lacking;
        if (Wanted.y <= 0f) return;

        // Nobody grows: what hangs high is taken from closer below it.
        var along = MathUtils.SetY(arm, 0f);
        float reachAtHeight = MathF.Sqrt(MathF.Max(0f, (Reach * Reach) - (arm.y * arm.y)));
        Wanted = player.Hand.Held != null ? MathUtils.SetY(Wanted, 0f) : along.Normalized * Math.Clamp(along.Length - reachAtHeight, 0f, MostLean);
    }

    /// <summary>From below it, the hand doesn't get there, however far the player bends.</summary>
    public bool IsTooHigh(Vector3 shoulder, Vector3 place)
    {
        var arm = place - shoulder + Lean;
        var below = Vector3.MoveTowards(Vector3.Zero, MathUtils.SetY(arm, 0f), MostLean);
        return arm.y > 0f && Vector3.Distance(arm, below) > Reach + AlmostInReach;
    }

    /// <summary>Along the line of sight, so that the pointer stays there.</summary>
    public void StretchTo(Vector3 shoulder, Vector3 place, Vector3 way) =>
        Wanted = Lean + (way * (Vector3.Distance(place, shoulder) - Reach + StandingGain));

    /// <summary>From one key of an instrument to the next, and over the gap between them, the picture stays as far as the arm
    /// allows: the next one is where it was seen. False elsewhere.</summary>
    public bool StaysOverKeys(Vector3 shoulder, in Aim aim)
    {
        bool isBeside = played is not null && aroundPlayed.Intersects(player.LineOfSight, out _), isKey = aim.Touches && IsPlayed(aim.Hit);
        if (isKey) NotePlayed(aim.Hit.Body);
        else if (!isBeside || (aim.Touches && (IsThing(aim.Hit) || ItemAt(aim.Hit) != null))) played = null;
        if (!isBeside || played is null || Wanted == default || Wanted.Length > MostLeanOverKeys) return false; // who took a step for a click goes back

        float lacking = aim.Touches ? Vector3.Distance(aim.Hit.Point, shoulder - Lean + Wanted) - Reach : 0f;
        if (lacking <= 0f) return true;
        if (!isKey) return !CanReach(shoulder, aim.Hit.Point);

        var farther = Wanted + (aim.Way * lacking);
        if (farther.Length > MostLeanOverKeys) return false;

        Wanted = farther with { y = MathF.Min(farther.y, MathF.Max(0f, Wanted.y)) }; // nobody grows
        return true;
    }

    private void NotePlayed(Body thing)
    {
        if (ReferenceEquals(thing, played)) return;

        (played, aroundPlayed) = (thing, default);
        if (!IsButton(thing) && thing.Get<ITurnsRound>() is null && thing.Get<TappedInTurn>() is null) return;

        aroundPlayed = Bounds.Around(thing.AllBelow<Collider>().Where(c => c.Body == thing && !c.IsTrigger).Select(static c => c.Bounds)).Grown(BetweenKeys);
    }

    /// <summary>Who bends already stretches a little more, or would sway before what is almost in reach.</summary>
    public bool CanReach(Vector3 shoulder, Vector3 place)
    {
        float bent = player.Places.StepsCloser ? MostStooping : player.PuttingDown.GoesBack ? MostKneeling : MostLean;
        return Vector3.Distance(place, shoulder - Lean) < Reach + bent + (Wanted == default ? 0f : Stretch);
    }

    public float FindLacking(Vector3 shoulder, in RayHit hit) => FindLacking(shoulder, hit.Point);
    public float FindLacking(Vector3 shoulder, Vector3 place) => Vector3.Distance(place, shoulder - Lean) - Reach;

    /// <summary>Nobody crawls under a table, or puts their head into a machine, to put something down on the floor.</summary>
    public bool CanKneelTo(Vector3 shoulder, Vector3 place)
    {
        var (from, way) = (player.HeadPosition, (place - shoulder + Lean).Normalized);
        float far = FindLacking(shoulder, place);
        if (player.FindSurface(from, way, out _, far + AroundHead)) return false;

        int count = Physics.OverlapSphere(player.Origin.ToWorldPoint(from + (way * far)), AroundHead, aroundPointer, Touchable);
        for (int i = 0; i < count; i++)
            if (!player.IsHeld(aroundPointer[i])) return false;
        return true;
    }

    /// <summary>Through it one reaches, and doesn't climb.</summary>
    public bool IsHeadInHole => HeadPenetrationEffect_Fade.FindWall(player.Origin.ToWorldPoint(player.HeadPosition), AroundHead, aroundPointer) < AroundHead;

    /// <summary>A hat that was a step away goes back onto its stand with another one, once the player lets go.</summary>
    public bool IsStepAway(Vector3 shoulder, Vector3 place) => !CanReach(shoulder, place) && FindLacking(shoulder, place) < MostKneeling;

    public void StepTowards(Vector3 shoulder, Vector3 place) => Wanted = (place - shoulder + Lean).Normalized * (FindLacking(shoulder, place) + StandingGain);

    /// <summary>Whoever bends over a table with the mouse doesn't see their head, and knocks nothing off with
    /// it. What flies at it still hits, unless the hand holds something up.</summary>
    public void PassOverThings()
    {
        if (player.Head.HeadFollower is not { PhysicsItem: { } head }) return;

        if (Lean.Length < LeastBend)
        {
            foreach (var thing in belowHead) Pass(thing, false);
            belowHead.Clear();
            return;
        }
        bool isBare = player.Hand.Held == null;
        var tool = !isBare && player.Hand.Held.Get<IWorksAtTip>() is not null ? player.Hand.Held.Rigidbody : null; // a long one would lie on the head
        int count = Physics.OverlapSphere(player.Origin.ToWorldPoint(player.Eyes), AroundHead, aroundPointer, Touchable);
        for (int i = 0; i < count; i++)
        {
            if (!IsLoose(aroundPointer[i].Body)
                || (isBare && aroundPointer[i].Body.Velocity.Length > Flying)
                || (player.IsHeld(aroundPointer[i]) && aroundPointer[i].Body != tool)
                || belowHead.Contains(aroundPointer[i]))
            {
                continue;
            }

            belowHead.Add(aroundPointer[i]);
            Pass(aroundPointer[i], true);
        }

        void Pass(Collider thing, bool passes)
        {
            foreach (var own in head.AllColliders)
                if (own && thing && !own.IsTrigger) Physics.IgnorePair(own, thing, passes);
        }
    }
}
