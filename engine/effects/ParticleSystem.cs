using System.Runtime.InteropServices;

namespace Tidewick.Engine;

/// <summary>Gives birth to particles, moves them and lets them go. <see cref="ParticleRenderer"/> shows them.</summary>
/// <remarks>
/// <code>
/// Steam: { ParticleRenderer: puff ParticleSystem: { rate: 9 life: [1 1.6] speed: .25 size: [.05
/// .09] grow: [.4 1 1.3] fade: [0 .8 0] shape: [cone .03 12 up] } }
/// </code>
/// Calls reach the systems on the objects below too, unless told otherwise.
/// </remarks>
[Needs(typeof(ParticleRenderer)), Order(Frame = 1000)]
public sealed partial class ParticleSystem : Component
{
    // How many.
    [Authored] private VariedFloat rate = 10f;
    [Authored] private ParticleBurst[] bursts = [];
    [Authored] private int max = 200;

    // The run.
    [Authored] private float duration = 1f;
    [Authored] private bool loops = true;
    [Authored] private bool playsWhenEnabled = true;
    [Authored] private bool startsWarm;
    [Authored] private VariedFloat delay;

    // What each one starts with.
    [Authored] private ParticleShape shape = new();
    [Authored] private VariedFloat life = 1f;
    [Authored] private VariedFloat speed = 1f;
    [Authored] private VariedFloat size = 0.1f;
    [Authored] private VariedFloat turn;
    [Authored] private VariedFloat spin;
    [Authored] private VariedColor color = Engine.Color.White;

    // What happens to it.
    [Authored] private float gravity;
    [Authored] private float drag;
    [Authored] private Vector3 push;
    [Authored] private float wander;
    [Authored] private bool staysInWorld;

    /// <summary>Particles a second.</summary>
    public VariedFloat Rate { get => rate; set => rate = value; }

    /// <summary>Whether the rate and the bursts count. Switch it off to pause new ones while the system plays on.</summary>
    public bool IsEmissionOn { get; set; } = true;

    /// <summary>So many particles live at once; then no new ones are born.</summary>
    public int MaxCount { get => max; set => max = value; }

    /// <summary>Seconds of one run.</summary>
    public float Duration { get => duration; set => duration = value; }
    public bool Loops { get => loops; set => loops = value; }
    public bool PlaysWhenEnabled { get => playsWhenEnabled; set => playsWhenEnabled = value; }

    public ParticleShape Shape { get => shape; set => shape = value; }

    /// <summary>Seconds from birth to death.</summary>
    public VariedFloat Life { get => life; set => life = value; }

    /// <summary>Metres a second.</summary>
    public VariedFloat Speed { get => speed; set => speed = value; }

    /// <summary>Metres across.</summary>
    public VariedFloat Size { get => size; set => size = value; }

    /// <summary>Degrees at birth.</summary>
    public VariedFloat Turn { get => turn; set => turn = value; }

    /// <summary>Degrees a second.</summary>
    public VariedFloat Spin { get => spin; set => spin = value; }
    public VariedColor Color { get => color; set => color = value; }

    /// <summary>How much of the world's gravity pulls on them; below 0 they rise.</summary>
    public float Gravity { get => gravity; set => gravity = value; }

    /// <summary>The part of their speed that the air takes in a second.</summary>
    public float Drag { get => drag; set => drag = value; }

    /// <summary>A steady acceleration, such as wind, in the world; metres a second squared.</summary>
    public Vector3 Push { get => push; set => push = value; }

    /// <summary>Particles stay where they are in the world when the object moves on.</summary>
    public bool StaysInWorld { get => staysInWorld; set => staysInWorld = value; }

    /// <summary>Between <see cref="Play"/> and <see cref="Stop"/>, or the end of a run that doesn't loop. Particles may live on.</summary>
    public bool IsPlaying { get; private set; }

    /// <summary>Since <see cref="Pause"/> all stand still in the air.</summary>
    public bool IsPaused { get; private set; }

    /// <summary>New ones are on their way.</summary>
    internal bool IsFlowing => IsPlaying && !IsPaused && IsEmissionOn && rate.High > 0f;

    /// <summary>Live particles, without those of the systems below.</summary>
    public int Count => live.Count;

    /// <summary>The live ones, oldest first, to read and to change in place. Don't keep it over a frame.</summary>
    public Span<Particle> Particles => CollectionsMarshal.AsSpan(live);

    /// <summary>Starts a run; one that is under way, or was paused, goes on.</summary>
    public void Play(bool withChildren = true)
    {
        IsPaused = false;
        if (!IsPlaying)
        {
            IsPlaying = true;
            time = -delay.Evaluate(0, dice.Next());
            owed = 0;
            nextBurst = 0;
            lastPosition = Transform.Position;
            if (startsWarm && loops) WarmUp();
        }
        if (withChildren) Below(static s => s.Play(false));
    }

    /// <summary>Until the next <see cref="Play"/>; one that rests only waits for it.</summary>
    public void Pause(bool withChildren = true)
    {
        IsPaused = true;
        if (withChildren) Below(static s => s.Pause(false));
    }

    /// <summary>Emits no more. Live particles finish, or go at once.</summary>
    public void Stop(bool withChildren = true, bool clears = false)
    {
        IsPlaying = IsPaused = false;
        if (clears) Clear(withChildren: false);
        if (withChildren) Below(clears ? static s => s.Stop(false, true) : static s => s.Stop(false, false));
    }

    /// <summary>Removes all live particles.</summary>
    public void Clear(bool withChildren = true)
    {
        live.Clear();
        Version++;
        if (withChildren) Below(static s => s.Clear(false));
    }

    /// <summary>Gives birth to so many now, whether the system plays or not.</summary>
    public void Emit(int count, in ParticleStart start = default)
    {
        for (int i = 0; i < count; i++) Spawn(Progress, Transform.Position, in start);
    }

    /// <summary>Lets so many seconds pass at once.</summary>
    public void Simulate(float seconds)
    {
        const float step = 1f / 30f;
        for (; seconds > 0; seconds -= step) Advance(MathF.Min(seconds, step));
    }

    protected internal override void OnEnabled()
    {
        if (playsWhenEnabled) Play(withChildren: false);
    }

    protected internal override void OnDisabled() => Stop(withChildren: false, clears: true);

    protected internal override void OnLateFrame()
    {
        if (!IsPaused && (IsPlaying || live.Count > 0)) Advance(Time.Delta);
    }

    private void Below(Action<ParticleSystem> call)
    {
        foreach (var child in Transform.Children) Tell(child, call);

        static void Tell(Transform at, Action<ParticleSystem> call)
        {
            if (at.SceneObject.Get<ParticleSystem>() is { } system) call(system);
            foreach (var child in at.Children) Tell(child, call);
        }
    }
}
