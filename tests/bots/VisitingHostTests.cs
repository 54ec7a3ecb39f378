/*
 * Follows Heath's hat from his head into a guest's hand, and through saved games from one day to
 * the next. The first test needs just one world. The second opens a new one for each of three
 * days, checks his head and the number of hats, and saves to the slot that the next day reads.
 * What passes between the days goes through that slot, which is deleted at the end.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Bots;

/// <summary>Heath lives on the trail, which sleeps while he welcomes guests at the gate.</summary>
public sealed class VisitingHostTests
{
    private const int Slot = 5;

    private static Bot Heath => World.Current.Scenes.FindAll<Bot>().First(static b => b.WorldItem.Data.Name == "Heath");
    private static PickupableItem[] Hats => [.. World.Current.Scenes.FindAll<PickupableItem>().Where(static i => i.WorldItem.Data.Name == "BobbleHat")];

    [Fact]
    public void WhatAGuestTakesOffHimStaysInTheHand()
    {
        using var world = new TestWorld();
        Resort.Open("Hiking");
        world.Run(2f);
        var hat = Hats.Single();
        world.Take(hat);
        world.PointAt(Rig.Head.Transform.ToWorldPoint(new(0.3f, -0.3f, 0.5f)), 100);
        // Being in the hand is not enough: the hat must also be active, and his head must be bare.
        Assert.True(hat.IsCurrInHand && hat.SceneObject.ActiveInHierarchy && !Heath.HatAttachPoint.HasChildren);
    }

    [Theory] // what a guest leaves on his head
    [InlineData(null)]
    [InlineData("PaperHat")]
    [InlineData("BobbleHat")]
    public void WearsTheNextDayWhatHeWoreWhenTheGuestLeft(string left)
    {
        try
        {
            for (int day = 0; day < 3; day++)
            {
                // Disposed at the end of each turn of the loop, so no object of one day lives on
                // into the next.
                using var world = SavedGame.Open("Hiking", Slot, day, seconds: 2f);
                var head = Heath.HatAttachPoint;
                if (day == 0)
                {
                    var own = head.FirstAttachedItem;
                    // His own hat has to come off first, to free the place for the guest's.
                    own.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
                    if (left is not null)
                        Assets.Load<AttachItem>(SerializationHelper.GetResourcesPathOfAssetFromName<WorldItem>(left))
                            .Copy()
                            .ForceAttachTo(head, playEffects: false, mute: true);
                    own.Rigidbody.SetPose(Rig.Origin.ToWorldPoint(new(0.2f, 0.2f, 0.4f)), Quaternion.Identity);
                    own.Transform.SetParent(Rig.GetTransientSceneRoot());
                    world.Run(1f);
                }
                // Null stands for a bare head, so the first case demands that he doesn't get his
                // own hat back overnight.
                Assert.Equal(left, head.FirstAttachedItem?.SceneObject.Template);
                // His own hat still lies about. A second BobbleHat on his head makes 2, while a
                // paper hat or none leaves 1.
                Assert.Equal(left == "BobbleHat" ? 2 : 1, Hats.Length);
                SavedGame.Save(Slot);
            }
        }
        finally
        {
            // Static, so it would outlast this test and reach the next one. It is reset even when
            // an assertion fails.
            ContinueSavedGame.Slot = -1;
            SaveLoadHelper.DeleteSaveState(Slot);
        }
    }
}
