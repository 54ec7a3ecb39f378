/*
 * Saves the beach to a slot, opens it again in a new world on a later day and compares what stands
 * on the sand table. Each first world is disposed before the second opens, so what the second
 * shows can't be left over from the first. The slot and the static slot number outlive a world,
 * and Dispose resets both after each test.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Beach;

/// <summary>The tide doesn't reach the sand table.</summary>
public sealed class SavedCastleTests : IDisposable
{
    private const int Slot = 4;

    public void Dispose()
    {
        // Static, so a number left here would reach the tests that run later.
        ContinueSavedGame.Slot = -1;
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    /// <summary>
    /// Describes each cube in a cell by place, kind, direction and colour. Cubes whose parent point
    /// has another name, or that have none, are left out, and sorting makes two worlds comparable
    /// whatever order the search returns.
    /// </summary>
    private static string[] Castle() =>
    [
        .. World.Current.Scenes.FindAll<SandCubeController>().Where(static c => c.CellAttachPoint.ParentPoint?.Name.StartsWith("SandCube") == true)
            .Select(static c => $"{c.CellAttachPoint.ParentPoint.Name} {c.WorldItemData.Name} {c.Transform.Forward} {c.Transform.Up} {c.Colorable.CurrentColor}").Order(),
    ];

    [Fact]
    public void ACastleStandsThereTheNextDayAsItWasLeft()
    {
        string[] before;
        using (var world = new TestWorld())
        {
            Resort.Open("Beach");
            world.Run(1f);
            var table = Find<SandBoxController>();
            table.GetSandCubeCell(2, 3, 0).Clear(playEffects: false); // one corner is left to hang on its neighbours
            table.LoadCastleFromSerializable(new()
            {
                SandCubes = [new() { coordinates = new(1, 4, 0), sandCubeDataName = "SandGate", attachLocationEulerAngles = new(0f, 90f, 0f), color = Color.Red }],
            });
            world.Run(1f);
            before = Castle();
            // Makes sure that the turned gate is in the list before saving; otherwise two castles
            // without it would compare as equal.
            Assert.Contains(before, static c => c.StartsWith("SandCubeAttachPoint [1, 4, 0] SandGate (-1.00, 0.00"));
            SavedGame.Save(Slot);
        }
        using (var world = SavedGame.Open("Beach", Slot, day: 1, seconds: 1f))
        {
            Assert.Equal(before, Castle());
            Assert.Equal(before.Length, world.Scenes.FindAll<SandBoxController>().Single().NumAttachedCubes);
        }
    }

    [Fact]
    public void WhatLiesInAPaintPotHasItsColourTheNextDayToo()
    {
        using (var world = SavedGame.Open("Beach", Slot, day: 0, seconds: 1f))
        {
            SpawnUtils.SpawnFromTemplate<AttachItem>(Assets.Load<SceneObject>("Beach/SandRoof")).ForceAttachTo(Sun(world), playEffects: false, mute: true);
            // The roof must have the pot's colour before saving, or the check on the next day
            // would say little.
            Assert.Equal(Sun(world).GetAbove<ColorPickerItem>().CurrentColor, ColorInSun(world));
            SavedGame.Save(Slot);
        }
        using (var world = SavedGame.Open("Beach", Slot, day: 1, seconds: 1f)) Assert.Equal(Sun(world).GetAbove<ColorPickerItem>().CurrentColor, ColorInSun(world));

        static AttachPoint Sun(TestWorld world) => world.Scenes.FindAll<AttachPoint>().Single(static p => p.Name == "SunDip");
        static Color ColorInSun(TestWorld world) => Sun(world).FirstAttachedItem.Get<ColorableItem>().CurrentColor;
    }

    [Fact]
    public void WhatCrumbledWhenTheGameWasLeftDoesntHangInTheAirTheNextDay()
    {
        using (var world = SavedGame.Open("Beach/AtTheSandTable", Slot, day: 0, seconds: 1f))
        {
            var table = Find<SandBoxController>();
            // Clears the lowest layer only, with effects. Cubes are still attached right
            // afterwards, and the game is saved in that state.
            for (int column = 0; column < SandBoxController.NUM_COLUMNS; column++)
                for (int row = 0; row < SandBoxController.NUM_ROWS; row++) table.GetSandCubeCell(row, column, 0).Clear(playEffects: true);
            Assert.NotEqual(0, table.NumAttachedCubes);
            SavedGame.Save(Slot);
        }
        using (SavedGame.Open("Beach/AtTheSandTable", Slot, day: 1, seconds: 3f)) Assert.Equal(0, Find<SandBoxController>().NumAttachedCubes);
    }
}
