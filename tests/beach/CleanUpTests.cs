/*
 * Drops things into the recycling bin and checks what is destroyed, counted or handed back, also
 * across a save. Two further tests pour water on a hot spot and hand an item to a bot beside the
 * bin. Each test opens its own scene, since they begin at different places, while Dispose resets
 * the slot and deletes the save for all of them.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Beach;

/// <summary>The recycling bin, and the host who bakes beside it.</summary>
public sealed class CleanUpTests : IDisposable
{
    private const int Slot = 6;

    private TestWorld world = new();

    public void Dispose()
    {
        ContinueSavedGame.Slot = -1;
        SaveLoadHelper.DeleteSaveState(Slot);
        world.Dispose();
    }

    /// <summary>
    /// Searched anew at each use, so throwing in Litter[0] twice takes two different pieces,
    /// provided that the first has left the list.
    /// </summary>
    private static PickupableItem[] Litter =>
        [.. World.Current.Scenes.FindAll<PickupableItem>().Where(static i => i.Transform.Parent?.Name == "Litter")];

    private void ThrowIn(PickupableItem item)
    {
        item.Rigidbody.SetPose(Find<BeachTrashController>("RecyclingBin").Transform.Position + (Vector3.Up * 0.9f), Quaternion.Identity);
        // Any speed left over would carry the item past the opening instead of letting it fall in.
        item.Rigidbody.Velocity = Vector3.Zero;
        world.Run(1f);
    }

    [Fact]
    public void TheBinEatsAllAndCountsLitterButHandsBackWhatLives()
    {
        Resort.Open("Beach/ByTheCastle");
        world.Run(1f);
        var (label, shell) = (Find<Engine.Text>("Label"), Find<PickupableItem>("StumpShell"));
        var starfish = Assets.Load<PickupableItem>("Beach/Starfish").Copy(shell.Transform.Position + Vector3.Up, Quaternion.Identity);
        Assert.Equal(8, Litter.Length);
        ThrowIn(shell);
        // A destroyed item converts to false.
        Assert.False(shell);
        ThrowIn(starfish);
        Assert.True(starfish && Vector3.Distance(starfish.Transform.Position, label.Transform.Position) > 0.3f);
        ThrowIn(Litter[0]);
        ThrowIn(Litter[0]);
        // Two of eight pieces are gone, which leaves six; the shell was eaten too but does not
        // count.
        Assert.Equal((6, "2 out of 8\n Recycled"), (Litter.Length, label.Value));

        SavedGame.Save(Slot);
        world.Dispose();
        world = SavedGame.Open("Beach/ByTheCastle", Slot, day: 1, seconds: 2f);
        Assert.Equal((6, "2 out of 8\n Recycled"), (Litter.Length, Find<Engine.Text>("Label").Value));
        while (Litter.Length > 0) ThrowIn(Litter[0]);
        // The loop before this ends only because each throw takes a piece off the list.
        Assert.Equal("Beach is clean!", Find<Engine.Text>("Label").Value);
        Assert.True(IsDone("CleanBeach"));
    }

    [Fact]
    public void WaterHissesOnWhoLiesInTheSun()
    {
        Resort.Open("Beach/AtTheSunbed");
        world.Run(2f);
        var heat = Find<ParticleImpactZone>("Heat");
        var steam = heat.Transform.Find("Steam").Get<ParticleSystem>();
        var splash = new FluidImpactParticleManager.FluidImpactDetails { pos = heat.Transform.Position };
        splash.Add(Assets.Load<WorldItemData>("Items/Water"), Color.White, 5f);
        heat.ApplyFluidImpact(splash);
        world.Run(0.7f);
        Assert.True(steam.IsPlaying);
        // Makes 1.3 seconds since the splash: the steam still blew at 0.7 and has to be over by
        // now.
        world.Run(0.6f);
        Assert.False(steam.IsPlaying);
    }

    [Fact]
    public void WhatAHostIsHandedOverTheBinGetsThere()
    {
        Resort.Open("Beach/ByTheCastle");
        world.Run(1f);
        var disk = Find<PickupableItem>("Disk");
        disk.Rigidbody.SetPose(Find<BeachTrashController>("RecyclingBin").Transform.Position + new Vector3(1.05f, -0.12f, -1.29f), Quaternion.Identity);
        Find<Bot>("TheDune").InventoryController.AddItemToInventory(disk.WorldItem);
        world.Run(2f);
        Assert.True(disk);
    }
}
