/*
 * Tests the hiking trail: whispers in the woods, the gate with its floppy drive, the map and the
 * talking plaque. The constructor opens the resort and runs it for a second. The gate tests work
 * on gate, drive and disk directly, and wait after each change, because the gate's state and the
 * way beyond it change at different moments. TravelTo leaves for another resort, and two tests use
 * it to see what holds after a return.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;
using GateState = BrainControlledModule_HikingGate.GateState;

namespace Tidewick.Tests.Forest;

public sealed class TrailTests : IDisposable
{
    private readonly TestWorld world = new();

    public TrailTests()
    {
        Resort.Open("Hiking");
        world.Run(seconds: 1);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void WhispersGoOnWhereTheyWereWhenTheGuestLeft()
    {
        world.GoTo("Hiking/InTheLostWoods");
        world.Run(seconds: 3);
        var whispers = Find<PlaySoundInTeleportZone>("Whispers").Get<AudioSourceHelper>();
        // Noted just before leaving. The whispers are silent while the guest is away, but on
        // return must stand two to four seconds further on: from 3 seconds, somewhere between 5
        // and 7.
        float heard = whispers.Time;
        world.TravelTo("Forest");
        Assert.False(whispers.IsPlaying);
        world.TravelTo("Hiking", Assets.Load<TeleportZoneData>("Hiking/InTheLostWoods"));
        Assert.InRange(whispers.Time, heard + 2f, heard + 4f);
    }

    [Fact]
    public void TheGateBreaksAndOpensForAMendedDisk()
    {
        var gate = Find<BrainControlledModule_HikingGate>();
        var drive = gate.GetBelow<FloppyDriveController>();
        var ways = TeleportManager.Instance;
        var (here, beyond) = (ways.CurrentZoneData, Assets.Load<TeleportZoneData>("Hiking/InTheLostWoods"));
        // A local function, so the link is asked for afresh at each check, between the zone where
        // the guest began and the woods.
        bool IsOpen() => ways.IsLinkBetweenZonesActive(here, beyond);
        Assert.Equal((GateState.Closed, false), (gate.State, IsOpen()));

        gate.Break(null);
        world.Run(seconds: 3);
        var disk = Find<FloppyDiskController>();
        Assert.Equal((GateState.Broken, FloppyDiskController.DiskRepairState.Broken), (gate.State, disk.RepairState));
        // Breaking has to throw the disk out, which leaves the drive free for the attempts below.
        Assert.Null(drive.CurrentDisk);

        // The disk may or may not be attached to something at this point, hence the
        // null-conditional call; it is freed before it goes into the drive.
        disk.AttachItem.ParentPoint?.ForceDetachChildren(playEffects: false);
        drive.ForceAttachDisk(disk, accept: true);
        // First with the disk still broken: the gate must stay as it is, so the later opening can
        // be put down to the mending.
        world.Run(seconds: 1.5f);
        Assert.Equal((GateState.Broken, false), (gate.State, IsOpen()));

        disk.AttachItem.ParentPoint?.ForceDetachChildren(playEffects: false);
        disk.SetRepairState(FloppyDiskController.DiskRepairState.Patched);
        drive.ForceAttachDisk(disk, accept: true);
        world.Run(seconds: 1);
        // The state says Open a second after the disk goes in, but the link to the woods comes
        // later, within the next 1.5 seconds.
        Assert.Equal((GateState.Open, false), (gate.State, IsOpen()));
        world.Run(seconds: 1.5f);
        Assert.True(IsOpen());
    }

    [Fact]
    public void ABrokenGateSmokesAlsoForWhoComesBackFromFarAway()
    {
        var gate = Find<BrainControlledModule_HikingGate>();
        gate.Break(null);
        world.Run(seconds: 3);
        world.TravelTo("Beach");
        world.TravelTo("Hiking");
        // Break is not called again, so the smoke has to start anew on return. The reference dates
        // from before the journey, so the gate object must outlive it.
        Assert.True(gate.Transform.Find("Smoke").Get<ParticleSystem>().IsPlaying);
    }

    [Fact]
    public void AMendedDiskOpensTheGateAlsoForWhoTookItOutBeforeTheGateBroke()
    {
        var gate = Find<BrainControlledModule_HikingGate>();
        var drive = gate.GetBelow<FloppyDriveController>();
        var disk = drive.CurrentDisk;
        // Taken out while the gate is whole; this test never calls Break itself and yet expects
        // the mended disk to open the gate.
        drive.EjectDisk();
        world.Run(seconds: 2);
        disk.AttachItem.ParentPoint?.ForceDetachChildren(playEffects: false);
        disk.SetRepairState(FloppyDiskController.DiskRepairState.Patched);
        drive.ForceAttachDisk(disk, accept: true);
        world.Run(seconds: 2.5f);
        Assert.Equal(GateState.Open, gate.State);
    }

    [Fact]
    public void TheMapIsGladOfRightPins()
    {
        var map = Find<HikingMapController>();
        var goal = Assets.Load<GoalData>("Goals/MapComplete");
        void Pin(string pin, string place)
        {
            var item = World.Current.Scenes.FindAll<AttachItem>().First(i => i.WorldItem.Data.Name == pin);
            item.AttachPoints[0].ForceAttachTo(map.Transform.Find(place).Get<AttachItem>().AttachPoints[0], playEffects: false, mute: true);
        }
        Pin("WoodsPin", "Woods");
        Pin("RiverPin", "River");
        // Two right pins out of three must not be enough.
        Assert.False(GoalManager.Instance.IsGoalCompleted(goal));
        Pin("PeakPin", "Peak");
        Assert.True(GoalManager.Instance.IsGoalCompleted(goal));
    }

    [Fact]
    public void ThePlaqueSaysSomethingElseEachTime()
    {
        var plaque = Find<HikingPlaque>();
        var voice = plaque.Transform.Find("Horn").Get<AudioSourceHelper>();
        var heard = new List<string>();
        void Push() => world.PushIn(plaque.GetBelow<PushableButton>());
        voice.OnPlayStarted += (_, clip) => heard.Add(clip.Name);
        for (int i = 0; i < 4; i++)
        {
            // The second push comes while the first clip plays and must neither start a clip nor
            // use one up. Eight pushes therefore give four clips, the fourth being the first
            // again; five seconds let each one end.
            Push();
            Push(); // while it speaks
            world.Run(seconds: 5);
        }
        Assert.Equal(["plaque_gate", "plaque_disk", "plaque_view", "plaque_gate"], heard);
    }

    [Fact]
    public void TheMouseReachesThePlaque()
    {
        var plaque = Find<HikingPlaque>();
        // The mouse script finds its aim by object name, so the button gets one of its own.
        plaque.GetBelow<PushableButton>().Transform.Name = "PlaqueButton";
        Play("0: { mouse: { aim: PlaqueButton in: 25 } } 40: { mouse: { aim: PlaqueButton in: 5 } } 90: { mouse: { left: down } } 115: { mouse: { left: up } }");
        // One more than 115, so that the last entry, the release of the button, is reached too.
        world.Step(116);
        Assert.True(plaque.GetBelow<AudioSourceHelper>().IsPlaying);
    }
}
