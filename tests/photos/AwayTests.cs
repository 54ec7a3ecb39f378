/*
 * Checks that things catch up with what happened while the player was in another place. The first
 * two tests note the present scene group and zone, travel to the beach, change something there and
 * come back. The last takes a tool along in the hand and checks that it still works. Objects found
 * before the journey are read again after it, so these places have to keep them alive.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Photos;

/// <summary>What happened while the guest was elsewhere.</summary>
public sealed class AwayTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void PhotosKeptElsewhereWaitAtTheKioskAndTheRack()
    {
        Resort.Open("Square");
        world.Step(20);
        var kiosk = Find<PhotoKiosk>();
        var slots = Find<PostcardRackController>().AllBelow<PostcardRackSlotController>();
        // Both have to be read before leaving, as they name where the player is at the moment.
        var (home, zone) = (MultiSceneController.Instance.CurrentSceneGroup.Name, TeleportManager.Instance.CurrentZoneData);
        world.TravelTo("Beach");
        var photo = Assets.Load<SceneObject>("Photos/CameraPicture").Copy(Vector3.One, Quaternion.Identity).Get<CameraPicture>();
        photo.CreateDynamic(Vector3.One, Quaternion.Identity, 58f);
        PhotoStorageManager.Instance.SavePhoto(photo);
        world.TravelTo(home, zone);
        Assert.Equal("2 of 2", kiosk.Transform.Find("Count").Get<Engine.Text>().Value);
        Assert.Equal(
            [true, true, false, false],
            slots.Select(static s =>
                s.GetBelow<AttachPoint>() is { HasChildren: true } cards && cards.Attachments[0].ChildItem.Get<PostcardController>().HasPicture));
    }

    [Fact]
    public void ThePostcardBoardHasTurned()
    {
        Resort.Open("Resort");
        world.Step(20);
        var board = Find<PostcardHandInBoardController>();
        var (home, zone) = (MultiSceneController.Instance.CurrentSceneGroup.Name, TeleportManager.Instance.CurrentZoneData);
        var memory = Assets.Load<GoalData>("Goals/GreetingsFromHere");
        GoalManager.Instance.CompleteGoal(memory);
        world.TravelTo("Beach");
        // The goal is completed at home, but the watch reports it only here, while the board is
        // out of sight.
        TidewickWatchManager.Instance.MemoryGoalComplete(memory);
        world.TravelTo(home, zone);
        Assert.Equal(180f, board.Transform.Find("Hinge").LocalRotation.EulerAngles.y, 1f);
    }

    [Fact]
    public void TheHookOfARodComesAlong()
    {
        Resort.Open("Square");
        world.Step(20);
        world.GoTo("Square/AtTheQuay");
        var hand = Rig.Hands[1].InteractionHandController;
        var rod = Find<GrabberTool>().Get<PickupableItem>();
        var hook = rod.AllBelow<GrabberHookController>().Single();
        Play("0: { head: { at: [0 1.6 0] } right: { at: [.2 1.2 .4] } }");
        hand.GrabGrabbable(rod);
        world.Step(40);
        // Pressing and letting go of the trigger throws the hook. The 110 steps reach beyond the
        // release at 90, so the hook has time to come off.
        Play("0: { right: { trigger: down } } 90: { right: { trigger: up } }");
        world.Step(110);
        Assert.False(hook.AttachItem.HasParent);

        world.GoTo("Resort/AtTheTable");
        Assert.Same(rod, hand.CurrGrabbedItem);
        // The hook was left hanging out when the player went, so it must have been put back on the
        // rod.
        Assert.True(hook.IsActive && hook.AttachItem.HasParent);
        Play("0: { right: { trigger: down } } 90: { right: { trigger: up } }");
        world.Step(110);
        Assert.False(hook.AttachItem.HasParent); // it can be thrown again
    }
}
