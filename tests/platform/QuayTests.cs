/*
 * Walks between zones of the scene opened as "Resort" and checks that the scene stays the same,
 * that progress lasts over a save, that a held thing comes along and that sleeping places are
 * saved. Each test makes its own world, and those that last two days make one per day. All that
 * links the days is the save in a temporary folder, which the constructor sets as the persistent
 * one.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Platform;

/// <summary>The terrace and the quay are one scene, whose places sleep while the player is elsewhere.</summary>
public sealed class QuayTests : IDisposable
{
    /// <summary>
    /// Field initialisers run before the constructor's body, so this still holds the earlier path
    /// that Dispose puts back.
    /// </summary>
    private readonly string home = Folders.Persistent;
    private readonly string folder = Directory.CreateTempSubdirectory("player").FullName;

    public QuayTests() => Folders.Persistent = folder;

    public void Dispose()
    {
        Folders.Persistent = home;
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void OneWalksItWithoutLoading()
    {
        using var world = new TestWorld();
        Resort.Open("Resort");
        var scene = World.Current.Scenes.Active;
        // The second round enters places that have been left once already.
        for (int round = 0; round < 2; round++)
        {
            foreach (string zone in (string[])["Square/AtTheFountain", "Galley/AtTheBoard", "Stage/InTheFrontRow", "Lounge/AtTheDecks", "Studio/AtTheEasel", "Resort/AtTheTable"])
            {
                world.Travel(zone);
                Assert.Equal(scene, World.Current.Scenes.Active);
            }
        }
        Assert.True(IsDone("OnceAround"));
    }

    [Fact]
    public void TheWalkAroundItMayTakeTwoDays()
    {
        foreach (string[] day in (string[][])[["Square/AtTheFountain", "Galley/AtTheBoard"], ["Stage/InTheFrontRow", "Lounge/AtTheDecks", "Studio/AtTheEasel"]])
        {
            using var world = new TestWorld();
            // The slot is set before the scene opens, so that the second day continues from the
            // first one's save.
            ContinueSavedGame.Slot = 0;
            Resort.Open("Resort");
            world.Run(1f);
            // This holds on both days: the two stops saved on the first are not enough, and the
            // other three come only below.
            Assert.False(IsDone("OnceAround"));
            foreach (string zone in day) world.Travel(zone);
            world.Run(2f);
            if (day.Length == 3) Assert.True(IsDone("OnceAround"));
            // Saving must be complete here, because the world is disposed at the end of this
            // round.
            SaveStateManager.Instance.SaveFullSaveState(allowAsync: false);
        }
    }

    [Fact]
    public void WhatOneHoldsComesAlongAndBelongsThere()
    {
        using var world = new TestWorld();
        Resort.Open("Resort");
        var lemon = Find<PickupableItem>("Lemon");
        world.Take(lemon);
        foreach (string zone in (string[])["Square/AtTheFountain", "GuestRoom/InMyRoom", "Lounge/AtTheDecks"])
        {
            world.Travel(zone);
            Assert.True(lemon.IsCurrInHand, zone);
            // Under its old root the lemon would belong to a place that the player has left.
            Assert.Equal(TeleportManager.Instance.CurrentZone.GetTransientSceneRoot(), lemon.Transform.Parent);
        }
    }

    [Fact]
    public void ASleepingPlaceIsSavedToo()
    {
        // Declared outside the loop, as it carries the position from the first day to the second.
        Vector3 left = default;
        for (int day = 0; day < 2; day++)
        {
            using var world = new TestWorld();
            ContinueSavedGame.Slot = 0;
            Resort.Open("Resort");
            world.Travel("Galley/AtTheBoard");
            if (day == 1)
            {
                Assert.InRange((Find<WorldItem>("Jelly").Transform.Position - left).Length, 0f, 0.02f);
                return;
            }
            // The body is moved, not the transform, and the 300 steps let the thing fall and
            // settle before its position is noted.
            Find<WorldItem>("Jelly").Get<Body>().Position += new Vector3(0.1f, 0.4f, -1.4f);
            world.Step(300);
            left = Find<WorldItem>("Jelly").Transform.Position;
            // The player leaves first, so that the galley is asleep when the save is made.
            world.Travel("Resort/AtTheTable");
            SaveStateManager.Instance.SaveFullSaveState(allowAsync: false);
        }
    }
}
