/*
 * Times one frame of a full particle system, movement and corners, against a loop over plain
 * structs. Prepare emits all particles at once, and their long life keeps the number the same from
 * round to round. Ours simulates and then lets the renderer write into the draw list; Bare does
 * both in one pass over its motes and overwrites the same corner array each time.
 */
using System.Runtime.InteropServices;

namespace Tidewick.Bench;

/// <summary>2,000 particles fall, fade and get their corners, against the same sums over one plain array.</summary>
internal sealed class ManyParticles : Benchmark
{
    private const int Count = 2000;
    private const float Frame = 1f / 90f;

    private readonly DrawList list = new();
    private readonly Mote[] motes = new Mote[Count];
    private readonly Corner[] corners = new Corner[Count * 4];
    private ParticleSystem system;
    private ParticleRenderer renderer;

    public override string Name => "2,000 particles: a frame of movement, and their corners";
    public override double Target => 2.5;

    public override void Prepare()
    {
        var thing = new SceneObject("Particles");
        system = thing.Add<ParticleSystem>();
        // Not added here: adding the system has to bring its renderer along.
        renderer = thing.Get<ParticleRenderer>();
        (system.MaxCount, system.Rate, system.Life, system.Speed, system.Gravity) = (Count, 0, 1e9f, 0.1f, 0.001f);
        renderer.Fade = Curve.Line(0, 1, 1, 0);
        system.Emit(Count);
        for (int i = 0; i < Count; i++) motes[i] = new Mote { Velocity = Vector3.Up, Size = 0.1f, Life = 1e9f, Left = 1e9f, Color = Color.White };
    }

    public override void Ours()
    {
        system.Simulate(Frame);
        list.Begin(Vector3.Zero);
        renderer.Emit(list);
    }

    public override void Bare()
    {
        // The factor 0.001 repeats the system's Gravity from Prepare; change both together.
        var pull = Physics.Gravity * (0.001f * Frame);
        for (int i = 0; i < Count; i++)
        {
            // By reference, so that the new speed and position land in the array and not in a
            // copy.
            ref var m = ref motes[i];
            m.Left -= Frame;
            m.Velocity += pull;
            m.Position += m.Velocity * Frame;
            // A copy, so the fade starts from the mote's own colour each frame and does not pile
            // up.
            var color = m.Color;
            color.a *= m.Left / m.Life;
            float half = m.Size * 0.5f;
            var (sin, cos) = MathF.SinCos(m.Turn);
            for (int k = 0; k < 4; k++)
            {
                // Goes round the square: k = 0 to 3 gives (-,-), (-,+), (+,+), (+,-), and Uv
                // follows the same order.
                float x = k >= 2 ? half : -half, y = k is 1 or 2 ? half : -half;
                // The four corners share the mote's middle as Position; only Offset, turned by the
                // angle, tells them apart.
                corners[(i * 4) + k] = new Corner
                {
                    Position = m.Position,
                    Color = color,
                    Offset = new((x * cos) - (y * sin), (x * sin) + (y * cos)),
                    Uv = new(k >= 2 ? 1 : 0, k is 1 or 2 ? 1 : 0),
                };
            }
        }
    }

    [StructLayout(LayoutKind.Sequential)]
    private struct Mote
    {
        public Vector3 Position, Velocity;
        public Color Color;
        public float Size, Turn, Life, Left;
    }

    [StructLayout(LayoutKind.Sequential)]
    private struct Corner
    {
        public Vector3 Position, Axis;
        public Color Color;
        public Vector2 Uv, Offset;
    }
}
