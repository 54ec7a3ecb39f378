/*
 * Checks what becomes of the beach's bucket when a guest carries it off to the sunken ship, and
 * how often its shell is reported as added. The first test saves on day 0, opens day 1 from the
 * same slot and expects one usable bucket at the beach. The second listens to world events while
 * the guest leaves and returns.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Beach;

public sealed class LeftBucketTests
{
    private const int Slot = 3;

    /// <summary>It lies on the sunken ship from yesterday, and the beach has another one to fill.</summary>
    [Theory]
    [InlineData("Beach")]
    [InlineData("SunkenShip")]
    public void TheBeachDoesWithoutTheOneThatWasTakenAway(string morning)
    {
        try
        {
            // The first day has to be disposed before the next one opens, hence its own block.
            using (var today = SavedGame.Open("Beach", Slot, day: 0, 1f))
            {
                today.GoTo("Beach/AtTheSandTable");
                today.Run(1f);
                today.Take(Find<PickupableItem>("Bucket"));
                SaveStateManager.Instance.SetSaveStateIndex(Slot);
                // Saved with the bucket still in the hand, and not async, so that the save is
                // complete before the journey.
                SaveStateManager.Instance.SaveFullSaveState(allowAsync: false); // as at each door
                today.TravelTo("SunkenShip");
                today.HoldButton(false);
                today.Run(1f);
                SavedGame.Save(Slot);
            }
            using var tomorrow = SavedGame.Open(morning, Slot, day: 1, 1f);
            if (morning != "Beach") tomorrow.TravelTo("Beach");
            tomorrow.GoTo("Beach/AtTheSandTable");
            tomorrow.Run(2f);
            // Single also fails on two buckets, such as the carried one next to a new one.
            var bucket = World.Current.Scenes.FindAll<PickupableItem>().Single(static i => i.Name == "Bucket");
            var goal = Assets.Load<GoalData>("Goals/ShellInBucket");
            Assert.False(goal.IsComplete);

            Find<PickupableItem>("Shell").Rigidbody.SetPose(bucket.Transform.Position + (0.15f * Vector3.Up), Quaternion.Identity);
            tomorrow.Run(2f);
            Assert.True(goal.IsComplete);
        }
        finally
        {
            // Runs after a failed check too, so the next case does not find this save.
            SaveLoadHelper.DeleteSaveState(Slot);
        }
    }

    [Fact]
    public void ItsShellsCountOnceHoweverOftenTheGuestComesBack()
    {
        using var world = SavedGame.Open("Beach", Slot, day: 0, 1f);
        var (bucket, shell) = (Find<PickupableItem>("Bucket"), Find<PickupableItem>("Shell"));
        // Events end in the shell's and the bucket's names; cutting that off leaves the kind of
        // event.
        string both = $":{shell.WorldItem.Data.ItemName}:{bucket.WorldItem.Data.ItemName}";
        List<string> told = [];
        WorldEventsManager.Instance.OnEventOccurred += happened =>
        {
            if (happened.EndsWith(both)) told.Add(happened[..^both.Length]);
        };
        shell.Rigidbody.SetPose(bucket.Transform.Position + (0.15f * Vector3.Up), Quaternion.Identity);
        world.Run(1f);
        world.TravelTo("Resort");
        world.TravelTo("Beach");
        // Exactly one entry: coming back must not report the shell again.
        Assert.Equal([WorldEvents.ADDED_TO], told);

        shell.Rigidbody.SetPose(bucket.Transform.Position + Vector3.Up + Vector3.Right, Quaternion.Identity);
        world.Run(0.5f);
        Assert.Equal(WorldEvents.REMOVED_FROM, told[^1]);
    }
}
