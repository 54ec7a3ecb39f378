/*
 * Checks where the camera is after a save: left at the beach with a photo in it, or let go in the
 * air on the square. The first test drives SaveStateManager itself and starts both sessions
 * through Begin; the second loops over three days with SavedGame, so that each later day checks
 * the evening before.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Saving;

public sealed class LeftCameraTests
{
    private static BackpackController Backpack => BackpackShoulderZone.LastAwokenShoulderZone.Backpack;
    /// <summary>
    /// Counts inactive ones too, so a hidden second camera can't slip through.
    /// </summary>
    private static int Cameras => World.Current.Scenes.FindAll<CameraTool>(includeInactive: true).Length;

    /// <summary>The camera lies at the beach when the guest quits, and the next day the backpack makes another one.</summary>
    [Fact]
    public void ThereIsNeverASecondOne()
    {
        using (var today = Begin())
        {
            Complete("CameraFound");
            today.TravelTo("Beach");
            var here = TeleportManager.Instance.CurrentZone;
            var camera = SpawnUtils.SpawnFromTemplate(
                Assets.Load<CameraTool>("Photos/CameraTool"),
                here.Position + new Vector3(0.3f, 0.3f, 0.6f),
                Quaternion.Identity,
                here.GetTransientSceneRoot());
            var photo = SpawnUtils.SpawnFromTemplate<AttachItem>(
                Assets.Load<SceneObject>("Photos/CameraPicture"), here.Position + Vector3.Up, parent: here.GetTransientSceneRoot());
            photo.ForceAttachTo(camera.Get<AttachItem>().AttachPoints.First(static p => p.Name == "Slot"), playEffects: false, mute: true);
            today.Run(2f);
            Assert.Equal(camera, BackpackController.ExistingCamera);
            SaveStateManager.Instance.SaveFullSaveState(allowAsync: false);
        }
        using var tomorrow = Begin();
        // The old camera belongs to the beach, where the guest hasn't been yet, so asking for one
        // now has to make a new one.
        Assert.Equal(0, Cameras);
        Backpack.ReturnCameraToPreferredSlot();
        Assert.Equal(1, Cameras);
        tomorrow.TravelTo("Beach");
        // Going to the beach is where a saved camera could come back beside the new one.
        Assert.Equal(1, Cameras);
        Assert.Contains(World.Current.Scenes.FindAll<CameraPicture>(), static p => p.SceneObject.Scene.Name == "Beach"); // it lay on the other one
        SaveStateManager.Instance.SetSaveStateIndex(-1);
        SaveLoadHelper.Delete();
    }

    [Fact]
    public void LetGoInTheAirItIsBackOnItsStandTheNextDay()
    {
        const int slot = 4;
        var onStand = Vector3.Zero;
        for (int day = 0; day < 3; day++)
        {
            using var world = SavedGame.Open("Square", slot, day, 1f);
            var camera = World.Current.Scenes.FindAll<CameraTool>().Single();
            // Taken on day 0 before anybody touches the camera; the later days are measured
            // against it.
            if (day == 0) onStand = camera.Transform.Position;
            Assert.InRange(Vector3.Distance(onStand, camera.Transform.Position), 0f, 0.03f);
            world.Take(camera);
            world.Run(0.5f);
            world.HoldButton(false);
            world.Run(0.5f);
            Assert.True(camera.HangsInAir);
            // Day 1 walks away from the hanging camera and the others press Escape, so days 1 and
            // 2 each follow a different way of leaving it.
            if (day == 1) world.GoTo("Square/AtTheKiosk");
            else world.Press(Key.Escape); // the options come where it hangs
            SavedGame.Save(slot);
        }
        SaveLoadHelper.DeleteSaveState(slot);
    }

    /// <summary>
    /// The caller disposes the world. Both sessions load index 3, and the save made by the first is
    /// what makes the second differ.
    /// </summary>
    private static TestWorld Begin()
    {
        var world = new TestWorld();
        Resort.Open("Resort");
        world.Step(10);
        SaveStateManager.Instance.SetSaveStateIndex(3);
        SaveStateManager.Instance.LoadSaveState();
        world.Step(10);
        return world;
    }
}
