/*
 * Checks what survives between play sessions by opening a fresh world for each simulated day,
 * while the save folder stays the same for the whole test. The constructor points the static
 * Folders.Persistent at a new temporary directory and Dispose puts the old path back, so the days
 * of one test share files but separate tests do not. The looping tests act or check on day 0 and
 * look at the result on later days.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Saving;

/// <summary>The player leaves, and comes back another day.</summary>
public sealed class TerraceMemoryTests : IDisposable
{
    /// <summary>
    /// Field initializers run before the constructor body, so this holds the old path before it is
    /// replaced.
    /// </summary>
    private readonly string home = Folders.Persistent;
    private readonly string folder = Directory.CreateTempSubdirectory("player").FullName;

    public TerraceMemoryTests() => Folders.Persistent = folder;

    public void Dispose()
    {
        // Restored before the delete, so the static path is right again even if deleting throws.
        Folders.Persistent = home;
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void EverythingIsAsItWasLeft()
    {
        List<(string Item, Vector3 At)> left = null;
        for (int day = 0; day < 3; day++)
        {
            // Disposed at the end of each pass, after the inventory is taken and before the next
            // day's world is created.
            using var world = new TestWorld();
            ContinueSavedGame.Slot = 0;
            Resort.Open("Resort");
            world.Step(120);
            if (left is not null)
            {
                var found = Inventory();
                // Each match is taken out of the list, so two equal forks need two counterparts.
                // If nothing matches, Find gives the default tuple, Remove returns false and the
                // assertion fails.
                foreach (var thing in left)
                    Assert.True(found.Remove(found.Find(f => f.Item == thing.Item && (f.At - thing.At).Length < 0.01f)), $"Not found: {thing}");
                // What remains was not there the day before. Day 2 is compared with day 1, which
                // already had the new banana, so nothing may remain. The trailing space is the
                // separator before a missing colour.
                Assert.Equal(day == 1 ? ["Banana "] : [], found.Select(static f => f.Item)); // what was gone, the hosts have replaced
            }
            if (day == 0)
            {
                EngineObject.DestroyNow(Find<WorldItem>("Banana").SceneObject);
                var hat = Find<WorldItem>("StrawHat").GetPropertyItem<AttachItem>();
                hat.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
                hat.Transform.Position = new Vector3(-0.6f, 0.3f, 0.4f);
                var otherHat = Find<WorldItem>("CaptainHat").GetPropertyItem<AttachItem>();
                otherHat.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
                otherHat.ForceAttachTo(Find<WorldItem>("HighStand").GetPropertyItem<AttachItem>(), playEffects: false, mute: true);
                Find<WorldItem>("Duck").Get<ColorableItem>().ChangeColor(new Color(0.2f, 0.6f, 0.4f));
                Find<WorldItem>("Drawer").Get<GrabbableSlider>().TweenToNormalizedAxisValue(0f, 0.5f); // with all forks and spoons
                Find<WorldItem>("Juice").Get<Body>().Position = new Vector3(0.2f, 0.05f, 0.6f);
                world.Step(200);
                TrackedPlayer.Hold(Find<WorldItem>("Lemon").PickupableItem); // it will hover where the hand was
            }
            left = Inventory();
        }
    }

    [Fact]
    public void NobodyEarnsAMemoryByComingBack()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort/AtTheShuffleboard", slot: 0, day, seconds: 8f);
            Assert.Equal([], GoalManager.Instance.GetCompletedMemoryGoals().Select(static g => g.Name));
            SavedGame.Save(slot: 0);
        }
    }

    /// <summary>It weighs so little that it would hang there until somebody touched it.</summary>
    [Fact]
    public void WhatRoseToTheHandOfWhoQuitsLiesOnTheFloorTheNextDay()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort", slot: 0, day, seconds: 1f);
            var plane = Find<PickupableItem>("RailingPlane");
            if (day == 0)
            {
                plane.Rigidbody.Position = new Vector3(0.02f, 0.02f, -1.15f);
                world.Run(2f);
                Play("0: { head: { at: [0 1.3 -.1] turn: [66 0 0] } right: { at: [-.04 .5 .1] } }");
                world.Run(6f);
            }
            // One assertion covers both days: above 0.25 on day 0, which proves the plane did
            // rise, and no higher than that on day 1.
            Assert.Equal(day == 0, plane.Transform.Position.y > 0.25f);
            SavedGame.Save(slot: 0);
        }
    }

    [Fact]
    public void WhoSailedHomeIsWelcomedBack()
    {
        using var world = new TestWorld();
        ContinueSavedGame.SailHome();
        ContinueSavedGame.Slot = 0;
        Resort.Open("Resort");
        world.RunUntil(static () => CaptionManager.Instance.GetActiveCaptions().Length > 0);
        Assert.Contains("your chair", CaptionManager.Instance.GetActiveCaptions()[0].Text);
    }

    // What a host wears goes about with him.
    private static List<(string Item, Vector3 At)> Inventory() =>
    [
        .. World.Current.Scenes.FindAll<PickupableItem>()
            .Select(static i => (
                $"{i.Name.Split('-')[0]} {i.Get<ColorableItem>()?.CurrentColor}",
                i.GetAbove<Bot>() is { } ? Vector3.Zero : i.Transform.Position)),
    ];
}
