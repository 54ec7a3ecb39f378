/*
 * Steps a system through time: births by rate and by burst, motion, and death. Every step goes
 * through Advance, which ages and moves the live list, then lets Run add newcomers while the
 * system plays, and last notes where the object stood. Rate, bursts and emission by hand all end
 * in Spawn, which holds the limit and appends, so the list stays in order of birth. The run's
 * clock, the debt of the rate and the next burst carry over between steps, and Play resets them.
 */
using System.Runtime.InteropServices;

namespace Tidewick.Engine;

// All on the processor, in one array: a steady system makes no garbage.
public sealed partial class ParticleSystem
{
    private readonly List<Particle> live = [];
    private ParticleDice dice;

    // Seconds into the run (below 0: the delay), and particles that the rate owes.
    private float time, owed;
    private int nextBurst;
    private Vector3 lastPosition;

    public ParticleSystem() => dice = new ParticleDice(Id);

    /// <summary>Grows whenever particles have moved, so that a picture of them knows that it is old.</summary>
    internal int Version { get; private set; }

    /// <summary>How much of the run is over.</summary>
    private float Progress => duration > 0 ? Maths.Clamp01(time / duration) : 0f;

    private void WarmUp()
    {
        time = 0;
        // Long enough for the first particles to reach their full age: a duration of 1 with lives
        // of 1 to 1.6 runs 1.6 seconds. IsPlaying must be set already, or nothing is born.
        Simulate(MathF.Max(duration, life.IsCurve ? duration : life.High));
    }

    private void Advance(float seconds)
    {
        if (seconds <= 0) return;

        // Before Run, since newcomers get their own part of this step there and would otherwise
        // move twice.
        Move(seconds);
        if (IsPlaying) Run(seconds);
        lastPosition = Transform.Position;
        Version++;
    }

    /// <summary>What accelerates the particles, in their own space.</summary>
    private Vector3 Pull
    {
        get
        {
            var pull = (Physics.Gravity * gravity) + push;
            return staysInWorld || pull == Vector3.Zero ? pull : Transform.ToLocalVector(pull);
        }
    }

    private void Move(float seconds)
    {
        var pull = Pull;
        var particles = CollectionsMarshal.AsSpan(live);
        int kept = 0;
        for (int i = 0; i < particles.Length; i++)
        {
            ref var p = ref particles[i];
            Advance(ref p, seconds, pull);
            if (p.remaining <= 0) continue;

            // Survivors close the gaps in order; the leftover tail is cut off below.
            if (kept != i) particles[kept] = p;
            kept++;
        }
        if (kept < live.Count) live.RemoveRange(kept, live.Count - kept);
    }

    private void Advance(ref Particle p, float seconds, Vector3 pull)
    {
        p.remaining -= seconds;
        // Held at 0, or strong drag over a long step would throw particles backwards: 40 over 0.05
        // seconds gives -1.
        p.velocity = (p.velocity + (pull * seconds)) * MathF.Max(1f - (drag * seconds), 0f);
        p.position += p.velocity * seconds;
        if (wander > 0) p.position += Stray(in p) * (wander * seconds);
        p.turn += p.spin * seconds;
    }

    /// <summary>A slow loop of its own for each particle.</summary>
    private static Vector3 Stray(in Particle p)
    {
        float age = p.life - p.remaining, own = p.nature * 40f;
        return new(MathF.Sin((age * 2.3f) + own), MathF.Sin((age * 1.7f) + (own * 1.3f)), MathF.Sin((age * 2.9f) + (own * 1.7f)));
    }

    private void Run(float seconds)
    {
        float before = time;
        time += seconds;
        if (time <= 0) return;

        // Only the part of the step inside the run counts: from -0.02, a step of 0.05 emits for
        // 0.03.
        float emitting = MathF.Min(seconds, time);
        if (!loops) emitting = MathF.Min(emitting, MathF.Max(duration - before, 0));
        if (IsEmissionOn)
        {
            float perSecond = rate.Evaluate(Progress, dice.Next());
            owed += perSecond * emitting;
            var to = Transform.Position;
            for (; owed >= 1f && live.Count < max; owed--)
            {
                // Each at its own moment of the frame, on the way that the object went, or they would come in clumps.
                float ago = (owed - 1f) / perSecond;
                // At 10 a second, a step of 0.25 owes 2.5: births 0.15 and 0.05 seconds ago, with
                // 0.5 carried over.
                Spawn(Progress, Vector3.Lerp(to, lastPosition, ago / seconds), default);
                Advance(ref CollectionsMarshal.AsSpan(live)[^1], ago, Pull);
            }
            // Whole particles refused at the limit are forgotten, not made up for later.
            owed %= 1f;
        }
        Burst();
        if (time < duration) return;

        if (!loops)
        {
            IsPlaying = false;
            return;
        }
        time = duration > 0 ? time % duration : 0;
        nextBurst = 0;
        // Bursts early in the new run are due within this same step.
        Burst();
    }

    private void Burst()
    {
        // Needs bursts sorted by time, as it halts at the first that is not yet due.
        for (; nextBurst < bursts.Length && bursts[nextBurst].time <= time; nextBurst++)
        {
            if (IsEmissionOn) Emit((int)MathF.Round(bursts[nextBurst].count.Evaluate(Progress, dice.Next())));
        }
    }

    private void Spawn(float progress, Vector3 from, in ParticleStart start)
    {
        if (live.Count >= max) return;

        shape.Pick(ref dice, out var position, out var direction);
        var velocity = direction * speed.Evaluate(progress, dice.Next());
        if (staysInWorld)
        {
            position = from + Transform.ToWorldVector(position);
            velocity = Transform.ToWorldDirection(velocity);
        }
        float span = start.Life ?? life.Evaluate(progress, dice.Next());
        live.Add(new Particle
        {
            position = start.Position ?? position,
            velocity = start.Velocity ?? velocity,
            color = start.Color ?? color.Evaluate(progress, dice.Next()),
            size = start.Size ?? size.Evaluate(progress, dice.Next()),
            turn = start.Turn ?? turn.Evaluate(progress, dice.Next()),
            spin = spin.Evaluate(progress, dice.Next()),
            life = span,
            remaining = span,
            nature = dice.Next(),
        });
        Version++;
    }
}
