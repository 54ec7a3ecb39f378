namespace Tidewick.Engine;

/// <summary>One clip on a player: where it stands, and how much it counts.</summary>
public sealed class ClipState
{
    private readonly ClipMixer mixer;
    private readonly List<(Transform Part, bool AndBelow)> limits = [];
    private float weight = 1;
    private AnimatedValue?[]? values;

    internal ClipState(ClipMixer mixer, string name, AnimationClip clip) => (this.mixer, Name, Clip) = (mixer, name, clip);

    /// <summary>A state for one queued start, with the settings of the clip's own.</summary>
    internal ClipState(ClipState model) : this(model.mixer, model.Name, model.Clip)
    {
        (Speed, Layer, Wrap, IsAdditive, IsOneStart) = (model.Speed, model.Layer, model.Wrap, model.IsAdditive, true);
        limits.AddRange(model.limits);
    }

    public string Name { get; }
    public AnimationClip Clip { get; }
    public float Length => Clip.Length;

    /// <summary>Moves on and takes part in the pose.</summary>
    public bool Enabled { get; set; }

    /// <summary>0 to 1. Within a layer, weights that sum up to more than 1 are scaled down to it. Setting it ends a fade.</summary>
    public float Weight
    {
        get => weight;
        set
        {
            weight = value;
            FadeRate = 0;
        }
    }

    /// <summary>1 is as recorded; below 0 plays backwards.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>Seconds since the clip's start; goes on counting through loops.</summary>
    public float Time { get; set; }

    /// <summary>How far it is, in clip lengths: 1 is the end.</summary>
    public float NormalizedTime
    {
        get => Length > 0 ? Time / Length : 0;
        set => Time = value * Length;
    }

    /// <summary>Higher layers take their share of the pose first; lower ones get what they leave.</summary>
    public int Layer { get; set; }

    public ClipWrap Wrap { get; set; }

    /// <summary>Adds its movement (its difference from the clip's first pose) on top of the others instead of sharing with them.</summary>
    public bool IsAdditive { get; set; }

    /// <summary>Multiplies the weight without ending a fade.</summary>
    internal float LayerWeight { get; set; } = 1;

    /// <summary>Made for one queued start, and gone after it.</summary>
    internal bool IsOneStart { get; }

    /// <summary>Plays its last moment in this frame.</summary>
    internal bool IsEnding { get; private set; }
    internal float FadeTarget { get; private set; }
    internal float FadeRate { get; private set; }

    internal ClipWrap ActualWrap => Wrap != ClipWrap.Default ? Wrap
        : mixer.Wrap != ClipWrap.Default ? mixer.Wrap
        : Clip.Wrap != ClipWrap.Default ? Clip.Wrap : ClipWrap.Once;

    /// <summary>Others wait in the queue until it has ended.</summary>
    internal bool HoldsUpQueue => Enabled && ActualWrap switch
    {
        ClipWrap.Once => true,
        ClipWrap.Hold => Speed >= 0 ? Time < Length : Time > 0,
        _ => false,
    };

    /// <summary>What each track of the clip changes; null where the object isn't there or lies outside the limits.</summary>
    internal AnimatedValue?[] Values => values ??= [.. Clip.Tracks.Select(t => mixer.Find(t) is { } value && IsWithin(value.Owner) ? value : null)];

    /// <summary>Lets the clip move only this object, or also all below it. Call again for more; without any it moves all.</summary>
    public void LimitTo(Transform part, bool andBelow = true)
    {
        limits.Add((part, andBelow));
        values = null;
    }

    /// <summary>Objects may have come since it last played: look again for those that were missing.</summary>
    internal void Start()
    {
        Enabled = true;
        if (values is not null && Array.IndexOf(values, null) >= 0) values = null;
    }

    internal void Stop()
    {
        if (Enabled && values is not null)
            foreach (var value in values) value?.LetGo();
        (Enabled, IsEnding, Time, FadeRate) = (false, false, 0, 0);
    }

    internal void FadeTo(float target, float seconds)
    {
        if (seconds <= 0) Weight = target;
        else if (FadeRate == 0 || FadeTarget != target) (FadeTarget, FadeRate) = (target, MathF.Abs(target - weight) / seconds);
    }

    /// <summary>Moves on, and tells the mixer of events on the way.</summary>
    internal void Advance(float seconds)
    {
        if (FadeRate > 0)
        {
            weight = Maths.MoveTowards(weight, FadeTarget, FadeRate * seconds);
            if (weight == FadeTarget)
            {
                FadeRate = 0;
                if (weight == 0)
                {
                    Stop();
                    return;
                }
            }
        }
        float from = Time;
        Time += seconds * Speed;
        if (ActualWrap == ClipWrap.Once && (Speed > 0 ? Time >= Length : Speed < 0 && Time <= 0))
        {
            Time = Speed > 0 ? Length : 0;
            IsEnding = true;
        }
        if (Clip.Events.Length > 0 && weight > 0 && Time != from) mixer.FindEvents(this, from, Time);
    }

    /// <summary>The moment of the clip to show.</summary>
    internal float Moment
    {
        get
        {
            switch (ActualWrap)
            {
                case ClipWrap.Loop when Length > 0:
                    // The very end of a lap is the end, not the start: somebody may have asked for it.
                    float lap = Maths.Repeat(Time, Length);
                    return lap == 0 && Time > 0 ? Length : lap;
                case ClipWrap.PingPong when Length > 0:
                    return Maths.PingPong(Time, Length);
                default:
                    return Math.Clamp(Time, 0, Length);
            }
        }
    }

    private bool IsWithin(Transform owner)
    {
        if (limits.Count == 0) return true;

        foreach (var (part, andBelow) in limits)
            if (part == owner || (andBelow && owner.IsBelow(part))) return true;
        return false;
    }
}
