/*
 * Repairs parts of the dive boat, saves, and looks for them in a new world. Each TestWorld is one
 * day: Open brings the guest onto the boat, the test moves things between the filter cup, the chip
 * box and the repair machine, and SavedGame.Save writes the slot. The next world takes up that
 * save because ContinueSavedGame.Slot is set before Open. The parts are looked up again at every
 * read, so the same names serve each day.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Saving;

/// <summary>Whoever mends the boat over two days finds the one half done, and the other as it was.</summary>
public sealed class BoatRepairTests : IDisposable
{
    private const int Slot = 3;

    /// <summary>
    /// Runs after a failed test, too, so no test leaves its save to the next.
    /// </summary>
    public void Dispose() => SaveLoadHelper.DeleteSaveState(Slot);

    /// <summary>
    /// Single also checks: it throws if loading a save has made a second boat.
    /// </summary>
    private static Transform Boat => World.Current.Scenes.FindAll<DiveBoatController>().Single().Transform;
    private static AttachPoint FilterCup => Boat.Find("FilterPipe/Cup").Get<AttachPoint>();
    private static AttachPoint ChipBox => Boat.Find("ChipBox/Slot").Get<AttachPoint>();
    private static AttachPoint Machine => World.Current.Scenes.FindAll<JanitorRepairMachineController>().Single().Transform.Find("Slot").Get<AttachPoint>();
    /// <summary>
    /// Counts by the name in the item's data. Items without data are passed over before that name
    /// is read.
    /// </summary>
    private static WorldItem[] All(string kind) => [.. World.Current.Scenes.FindAll<WorldItem>().Where(i => i.Data && i.Data.Name == kind)];

    [Fact]
    public void NothingIsLostOrDoubled()
    {
        using (var world = new TestWorld())
        {
            Open(world);
            var filter = FilterCup.FirstAttachedItem;
            filter.Get<LiquidChangingItem>().CleanItem();
            // Taken out and put back into the same cup, so that the cup receives a filter that is
            // already clean.
            Move(filter, FilterCup);
            Move(ChipBox.FirstAttachedItem, Machine);
            world.Run(1.5f);
            SavedGame.Save(Slot);
        }
        using (var world = new TestWorld())
        {
            ContinueSavedGame.Slot = Slot;
            Open(world);
            Assert.True(FilterCup.FirstAttachedItem?.Get<LiquidChangingItem>().Clean);
            Assert.True(IsDone("BoatFilter"));
            Assert.False(FilterCup.Enabled, "open");
            Assert.False(FilterCup.FirstAttachedItem.GrabbableItem.Enabled);
            // Single throws if the chip is both in the machine and in its old box, so this proves
            // place and number at once.
            Assert.Equal(All("NavChip").Single(), Machine.FirstAttachedItem?.WorldItem);
            Assert.True(Machine.AttachItem.Transform.Find("Puzzle").SceneObject.ActiveInHierarchy);

            var chip = Machine.FirstAttachedItem;
            // Stands in for solving the puzzle. It comes before the move, as the chip box is to
            // receive a repaired chip.
            chip.Get<RepairableItem>().SetState(RepairableItem.States.Repaired);
            Move(chip, ChipBox);
            Assert.True(IsDone("BoatChip"));
            world.Run(1f);
            SavedGame.Save(Slot);
        }
        using (var world = new TestWorld())
        {
            ContinueSavedGame.Slot = Slot;
            Open(world);
            Assert.Equal(All("NavChip").Single(), ChipBox.FirstAttachedItem?.WorldItem);
            Assert.False(ChipBox.FirstAttachedItem.GrabbableItem.Enabled);
            Assert.Single(All("BoatFilter"));
        }
    }

    /// <summary>The spare engine has one, too, but sleeps below deck when the day begins.</summary>
    [Fact]
    public void ATakenFilterLeavesItsCupEmpty()
    {
        using (var world = new TestWorld())
        {
            Open(world);
            var filter = FilterCup.FirstAttachedItem;
            filter.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            filter.Rigidbody.SetPose(Boat.ToWorldPoint(new(0f, 0.1f, -0.6f)), Quaternion.Identity);
            world.Run(1f);
            SavedGame.Save(Slot);
        }
        using (var world = new TestWorld())
        {
            ContinueSavedGame.Slot = Slot;
            Open(world);
            Assert.False(FilterCup.HasChildren);
            world.GoTo("Boatyard/AtTheStern");
            world.Run(2f);
            // The one that was taken and the spare engine's, which is there once the guest stands
            // at the stern. A third would mean that the cup had been filled again.
            Assert.Equal(2, All("BoatFilter").Length);
        }
    }

    /// <summary>The spare engine sinks while nobody stands at the stern.</summary>
    [Fact]
    public void ATakenDiskIsTheOnlyOne()
    {
        // Two visits on each of two days. The disk is taken on the first visit alone, and the
        // other three must still find exactly one broken disk within 6 m of the boat.
        for (int day = 0; day < 2; day++)
        {
            using var world = new TestWorld();
            if (day == 1) ContinueSavedGame.Slot = Slot;
            Open(world);
            for (int visit = 0; visit < 2; visit++)
            {
                world.GoTo("Boatyard/AtTheStern");
                world.Run(2f);
                var disk = Assert.Single(
                    World.Current.Scenes.FindAll<FloppyDiskController>(),
                    static d => d.RepairState == FloppyDiskController.DiskRepairState.Broken
                        && Vector3.Distance(d.Transform.Position, Boat.Position) < 6f);
                if (day + visit == 0) disk.AttachItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
                world.GoTo("Boatyard/OnTheBoat");
                world.Run(3f);
            }
            SavedGame.Save(Slot);
        }
    }

    /// <summary>
    /// Expects the slot to be set already where a save is to be continued. The two seconds let the
    /// boat settle before anything is read from it.
    /// </summary>
    private static void Open(TestWorld world)
    {
        Resort.Open("DiveSite");
        world.GoTo("Boatyard/OnTheBoat");
        world.Run(2f);
    }

    /// <summary>
    /// Detaches first, as the thing may hang in another point or in the very one it goes to.
    /// </summary>
    private static void Move(AttachItem thing, AttachPoint to)
    {
        thing.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        thing.ForceAttachTo(to, playEffects: false, mute: true);
    }
}
