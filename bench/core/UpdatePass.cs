/*
 * Compares a frame of the update manager with a plain loop over an array, both reaching the same
 * 10,000 workers. Prepare makes the world, then the manager, and then registers each worker as it
 * puts it into the array, so neither side has objects that the other lacks.
 */
using QuillfenVR;

namespace Tidewick.Bench;

/// <summary>One frame pass over registrants of eight classes, against a loop of virtual calls over the same objects.</summary>
public sealed class UpdatePass : Benchmark
{
    private const int Count = 10_000;
    private readonly Worker[] workers = new Worker[Count];
    private UpdateManager manager;

    public override string Name => $"Update manager's pass over {Count} registrants | loop of virtual calls";
    public override double Target => 1.5;

    public override void Prepare()
    {
        _ = new World();
        manager = new SceneObject().Add<UpdateManager>();
        for (int i = 0; i < Count; i++)
        {
            // 7919 leaves 7 when divided by 8, so the classes come as A, H, G, F, E, D, C, B and
            // over again: neighbours always differ, and each class gets 1250 workers.
            workers[i] = (i * 7919 % 8) switch
            {
                0 => new A(),
                1 => new B(),
                2 => new C(),
                3 => new D(),
                4 => new E(),
                5 => new F(),
                6 => new G(),
                _ => new H(),
            };
            UpdateManager.RegisterManualUpdate(workers[i]);
        }
    }

    public override void Ours() => manager.OnFrame();

    public override void Bare()
    {
        foreach (var worker in workers) worker.ManualUpdate();
    }

    private abstract class Worker : IManualUpdate
    {
        /// <summary>
        /// Each class adds a different number, so the eight bodies differ while their work stays
        /// equally small.
        /// </summary>
        protected int Done;
        public abstract void ManualUpdate();
    }

    private sealed class A : Worker { public override void ManualUpdate() => Done += 1; }
    private sealed class B : Worker { public override void ManualUpdate() => Done += 2; }
    private sealed class C : Worker { public override void ManualUpdate() => Done += 3; }
    private sealed class D : Worker { public override void ManualUpdate() => Done += 4; }
    private sealed class E : Worker { public override void ManualUpdate() => Done += 5; }
    private sealed class F : Worker { public override void ManualUpdate() => Done += 6; }
    private sealed class G : Worker { public override void ManualUpdate() => Done += 7; }
    private sealed class H : Worker { public override void ManualUpdate() => Done += 8; }
}
