/*
 * Plays two guests in turn through one running world and checks that the second inherits nothing
 * from the first. A byte snapshot of each global item is taken before any slot is chosen, then
 * again after slot 3 is played and saved. Slot 4 holds an unreadable file, so loading it must
 * bring back the first snapshot. Returning to slot 3 must then restore what was played.
 */
using QuillfenVR;
using QuillfenVR.Saving;

namespace Tidewick.Tests.Saving;

/// <summary>One guest goes, and another comes, while the program runs on.</summary>
public sealed class NewGuestTests
{
    [Fact]
    public void ANewGuestGetsNothingOfTheLast()
    {
        using var world = new TestWorld();
        Resort.Open("Resort");
        var saves = SaveStateManager.Instance;
        world.Step(5);
        var fresh = Things();
        int mail = EmailManager.Instance.GetAllEmailRecords().Count; // they bear the hour

        // The first one plays, and fills the backpack.
        saves.SetSaveStateIndex(3);
        saves.LoadSaveState();
        var backpack = World.Current.Scenes.FindAll<BackpackController>(includeInactive: true).Single();
        var camera = SpawnUtils.SpawnFromTemplate(Assets.Load<CameraTool>("Photos/CameraTool"));
        backpack.ReturnCameraToPreferredSlot();
        Assert.True(backpack.TryStowItem(SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>("Photos/CameraPicture"))));
        Assert.True(backpack.TryStowItem(SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>("Items/Lemon"))));
        TimeOfDayManager.Instance.ChangeTimeOfDay(TimeOfDay.Night);
        World.Current.Scenes.FindAll<ColorableAvatar>()[0].ChangeColor(Color.Blue);
        GoalManager.Instance.CompleteGoal(Assets.LoadAll<GoalData>("Goals").First(static g => g.Subgoals.Length == 0));
        world.Step(30);
        saves.SaveFullSaveState(allowAsync: false);
        var played = Things();
        // Proves that play changed at least five items; otherwise the later match against the
        // fresh snapshot could pass without any reset.
        Assert.True(fresh.Count(f => !f.Value.SequenceEqual(played[f.Key])) >= 5);

        // The second one's pass can't be read.
        string slot = SaveLoadHelper.GetCurrentFilePath("4");
        Directory.CreateDirectory(Path.GetDirectoryName(slot));
        // Three bytes make the header check fail, which leads to the two errors expected below.
        File.WriteAllBytes(slot, [1, 2, 3]);
        saves.SetSaveStateIndex(4);
        saves.LoadSaveState();
        world.Step(30);
        world.ExpectError("Invalid file header");
        world.ExpectError("Save read failed!");
        Assert.Equal(mail, EmailManager.Instance.GetAllEmailRecords().Count);
        // Mail is compared by count above, since its records carry the hour and their bytes can
        // differ.
        foreach (var (name, state) in Things()) Assert.True(name == "Mail" || fresh[name].SequenceEqual(state), $"{name} is that of the last guest");
        Assert.False(camera);

        // The first one comes back.
        saves.SetSaveStateIndex(3);
        saves.LoadSaveState();
        world.Step(30);
        foreach (string name in (string[])["Time", "Goals", "KeptPhotos"]) Assert.Equal(played[name], Things()[name]);
        Assert.Contains(backpack.Inventory, static i => i.HasChildren && i.FirstAttachedItem.Name == "Lemon");
        Assert.True(BackpackController.ExistingCamera);
        saves.SetSaveStateIndex(-1);
        SaveLoadHelper.Delete();
    }

    /// <summary>The global things, as a file has them.</summary>
    private static Dictionary<string, byte[]> Things() => SaveStateManager.Instance.GlobalPersistentItems.ToDictionary(static i => i.Name, static i =>
    {
        // Each item is written in a state of its own, so a difference can be pinned to one name.
        byte[] file = SaveStateWriter.WriteData(
            new SaveState { GlobalPersistentItems = [i.BuildWorldItemState(representsInstance: false)] },
            "/nowhere",
            allowAsync: false,
            reconcileImages: false);
        // Drops the first 33 bytes and stops before the offset stored as a 64-bit integer at byte
        // 9; an offset of 100 would give 67 bytes.
        return file[33..(int)BitConverter.ToInt64(file, 9)];
    });
}
