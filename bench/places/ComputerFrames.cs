using QuillfenVR.Computer;
using QuillfenVR.Teleportation;

namespace Tidewick.Bench;

/// <summary>What the guest room's computer adds to a frame without drawing, once it has started: it is on all the time that a guest sits before it.</summary>
public sealed class ComputerFrames : Limit
{
    public override double Most => 0.3;

    public override IEnumerable<(string Name, double Value)> Measure()
    {
        using var world = new World();
        Resort.Open("GuestRoom");
        TeleportManager.Instance.Teleport(world.Scenes.FindAll<TeleportZone>().First(static z => z.Name == "AtMyDesk"), instant: true);
        var computer = world.Scenes.FindAll<ComputerController>().First();
        double share = 0;
        for (int round = 0; round < 3; round++) // the last one counts: by then the runtime has compiled all for good
        {
            computer.Enabled = false;
            double off = Frame();
            computer.Enabled = true;
            share = Frame() - off;
        }
        yield return ("a frame's share for the running computer", share);

        double Frame() => Frames.Median(world, warm: 1200, count: 400);
    }
}
