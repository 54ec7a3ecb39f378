/*
 * Checks when a particle system emits, how it stops and restarts, what code may change in it, and
 * what it costs. Systems are loaded from templates written on the spot, so the tests cover the
 * reading of fields as well as the simulation. Each test then advances the TestWorld and looks at
 * the count, the particles or the renderer's bounds.
 */
namespace Tidewick.Tests.Effects;

public sealed class ParticleTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Particles have no speed unless the fields say otherwise, so they stay where they are
    /// emitted. The content has to be written before it is loaded, and the test gets a copy of the
    /// template.
    /// </summary>
    private ParticleSystem Make(string fields)
    {
        world.WriteContent("Test.template", $"ParticleSystem: {{ speed: 0 {fields} }}");
        return Assets.Load<SceneObject>("Test").Copy().Get<ParticleSystem>();
    }

    [Theory] // fields, seconds that it runs, particles then, and whether it still plays
    [InlineData("rate: 20 life: 10", 1f, 20, true)]
    [InlineData("rate: 20 life: .5", 3f, 10, true)]
    [InlineData("rate: 20 life: 10 max: 7", 3f, 7, true)]
    [InlineData("rate: 20 life: 10 loops: false", 3f, 20, false)]
    [InlineData("rate: 0 life: 10 loops: false bursts: [[5 0] [3 .5]]", .4f, 5, true)]
    [InlineData("rate: 0 life: 10 loops: false bursts: [[5 0] [3 .5]]", 3f, 8, false)]
    [InlineData("rate: 0 life: 10 bursts: [5 0]", 2.5f, 15, true)]
    [InlineData("rate: 20 life: 10 delay: 1", 1.5f, 10, true)]
    [InlineData("rate: 20 life: 1 startsWarm: true", .01f, 20, true)]
    [InlineData("rate: 20 life: 10 playsWhenEnabled: false", 1f, 0, false)]
    public void EmitsAsWritten(string fields, float seconds, int count, bool isPlaying)
    {
        var system = Make(fields);
        world.Run(seconds);
        // One more or less is allowed for the frame in which a particle comes or goes. A rate of
        // 20 with a life of half a second keeps 10 alive; a burst of 5 that loops each second has
        // come three times after 2.5 seconds, which makes 15.
        Assert.InRange(system.Count, count - 1, count + 1);
        Assert.Equal(isPlaying, system.IsPlaying);
    }

    [Fact]
    public void StopsClearsAndPlaysAgain()
    {
        var system = Make("rate: 20 life: .5");
        // Stop, Play and Clear are called on the parent alone, and must reach this child too.
        var child = new SceneObject("Child", system.Transform).Add<ParticleSystem>();
        world.Run(1);
        system.Stop();
        Assert.True(!system.IsPlaying && !child.IsPlaying && system.Count > 0 && child.Count > 0);

        world.Run(0.25f);
        Assert.InRange(system.Count, 4, 6); // the live ones finish

        system.Play();
        // This switch doesn't reach the child: it goes on emitting, while the parent counts as
        // playing with no particles left.
        system.IsEmissionOn = false;
        world.Run(1);
        Assert.True(system.IsPlaying && system.Count == 0 && child.Count > 0);

        system.Clear();
        Assert.Equal(0, child.Count);
    }

    [Fact]
    public void LetsCodeEmitReadAndChange()
    {
        var system = Make("rate: 0 life: 5 color: #FF0000");
        system.Emit(2, new ParticleStart { Position = new(1, 2, 3), Velocity = Vector3.Up, Size = 0.02f, Life = 0.8f });
        system.Emit(1);
        Assert.Equal([0.8f, 0.8f, 5f], system.Particles.ToArray().Select(p => p.life));
        Assert.All(system.Particles.ToArray(), p => Assert.Equal(new Color(1, 0, 0), p.color));

        // A particle with no time left is removed in the next step, so the second one moves up to
        // index 0. At 9 m/s for 0.1 seconds it gets from x = 1 to 1.9.
        system.Particles[0].remaining = 0;
        system.Particles[1].velocity = Vector3.Right * 9;
        world.Run(0.1f);
        Assert.Equal(2, system.Count);
        Assert.True((system.Particles[0].position - new Vector3(1.9f, 2, 3)).Length < 0.01f);
    }

    [Theory] // stays in the world; where its particle is after the object has moved by 3
    [InlineData(true, 0f)]
    [InlineData(false, 3f)]
    public void FollowsItsObjectOrStays(bool stays, float x)
    {
        var system = Make($"rate: 0 life: 5 staysInWorld: {(stays ? "true" : "false")}");
        system.Emit(1);
        system.Transform.Position = new(3, 0, 0);
        world.Step();
        Assert.Equal(x, system.Get<ParticleRenderer>().Bounds.center.x, 2);
    }

    [Fact]
    public void CopiesTakeVariationsAndCurvesAlong()
    {
        var system = Make("life: { 0: 1 1: 3 } size: [2 4] color: { 0: #FF0000 1: #0000FF }");
        var copy = system.SceneObject.Copy().Get<ParticleSystem>();
        // The first argument is the time on a curve, the second the choice within a range. Halfway
        // from 1 to 3 gives 2, and halfway between 2 and 4 gives 3.
        Assert.Equal(2, copy.Life.Evaluate(0.5f, 0), 3);
        Assert.Equal(3, copy.Size.Evaluate(0, 0.5f), 3);
        Assert.Equal(new Color(0.5f, 0, 0.5f), copy.Color.Evaluate(0.5f, 0));
    }

    [Fact]
    public void DisturbsNeitherMemoryNorTheGamesChance()
    {
        var system = Make("rate: 300 life: 1 speed: [1 2] wander: .1 gravity: .5");
        var renderer = system.Get<ParticleRenderer>();
        var list = new DrawList();
        // The first 300 frames let the buffers grow to their full size, so the measured run after
        // them must get by without allocating.
        Run(300);
        var (random, memory) = (SharedRandom.State, GC.GetAllocatedBytesForCurrentThread());
        Run(300);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - memory);
        Assert.Equal(random, SharedRandom.State);

        void Run(int frames)
        {
            for (int i = 0; i < frames; i++)
            {
                world.Step();
                list.Begin(Vector3.Zero);
                renderer.Emit(list);
            }
        }
    }
}
