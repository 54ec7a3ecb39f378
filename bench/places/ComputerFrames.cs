using QuillfenVR.Computer;
using QuillfenVR.Teleportation;

namespace Tidewick.Bench;

/// <summary>What the guest room's computer adds to a frame without drawing, once it has started: it is on all the time that a guest sits before it.</summary>
public sealed class ComputerFrames : Limit
{
    private const int Start = 1200, Measured = 400;

    public override double Most => 0.3;

    public override IEnumerable<(string Name, double Milliseconds)> Measure()
    {
        using var world = World.Current;
        Resort.Open("GuestRoom");
        TeleportManager.Instance.Teleport(world.Scenes.FindAll<TeleportZone>().First(static z => z.Name == "AtMyDesk"), instant: true);
        var computer = world.Scenes.FindAll<ComputerController>().First();
        double share = 0;
        for (int round = 0; round < 3; round++) // the last one counts: by then the runtime has compiled all for good
        {
            computer.Enabled = false;
            double off = Frame(world);
            computer.Enabled = true;
            share = Frame(world) - off;
        }
        yield return ("a frame's share for the running computer", share);
    }

    private static double Frame(World world)
    {
        var times = new double[Measured];
        for (int i = -Start; i < Measured; i++)
        {
            double time = ThreadTime.Of(() => world.Step(1f / 90f));
            if (i >= 0) times[i] = time;
        }
        Array.Sort(times);
        return times[Measured / 2];
    }
}
