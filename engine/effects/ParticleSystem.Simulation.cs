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
        Simulate(MathF.Max(duration, life.IsCurve ? duration : life.High));
    }

    private void Advance(float seconds)
    {
        if (seconds <= 0) return;

        Move(seconds);
        if (IsPlaying) Run(seconds);
        lastPosition = Transform.Position;
        Version++;
    }

    private void Move(float seconds)
    {
        var pull = (Physics.Gravity * gravity) + push;
        if (!staysInWorld && pull != Vector3.Zero) pull = Transform.ToLocalVector(pull);
        pull *= seconds;
        float keep = MathF.Max(1f - (drag * seconds), 0f);

        var particles = CollectionsMarshal.AsSpan(live);
        int kept = 0;
        for (int i = 0; i < particles.Length; i++)
        {
            ref var p = ref particles[i];
            p.remaining -= seconds;
            if (p.remaining <= 0) continue;

            p.velocity = (p.velocity + pull) * keep;
            p.position += p.velocity * seconds;
            if (wander > 0) p.position += Stray(in p) * (wander * seconds);
            p.turn += p.spin * seconds;
            if (kept != i) particles[kept] = p;
            kept++;
        }
        if (kept < live.Count) live.RemoveRange(kept, live.Count - kept);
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

        float emitting = MathF.Min(seconds, time);
        if (!loops) emitting = MathF.Min(emitting, MathF.Max(duration - before, 0));
        if (IsEmissionOn)
        {
            owed += rate.Evaluate(Progress, dice.Next()) * emitting;
            var to = Transform.Position;
            int count = (int)owed;
            owed -= count;
            // Along the way that the object went, or a quick one would leave clumps.
            for (int i = 0; i < count && live.Count < max; i++) Spawn(Progress, Vector3.Lerp(lastPosition, to, (i + 0.5f) / count), default);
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
        Burst();
    }

    private void Burst()
    {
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
