using QuillfenVR.Saving;

namespace Tidewick.Tests.Saving;

internal static class SavedGame
{
    /// <summary>A place on day 0 as it is for a new guest, and later as it was saved.</summary>
    public static TestWorld Open(string place, int slot, int day, float seconds)
    {
        var world = new TestWorld();
        if (day > 0) ContinueSavedGame.Slot = slot;
        Resort.Open(place);
        world.Run(seconds);
        return world;
    }

    /// <summary>Ends the game and keeps it in a slot.</summary>
    public static void Save(int slot)
    {
        SaveStateManager.Instance.SetSaveStateIndex(slot);
        World.Current.Quit();
        SaveStateManager.Instance.SetSaveStateIndex(-1);
    }

    /// <summary>Keeps it as it is when the guest looks at another window, behind which the system may end the program.</summary>
    public static void SaveInPause(int slot)
    {
        SaveStateManager.Instance.SetSaveStateIndex(slot);
        World.Current.TellPause(true);
        SaveStateManager.Instance.SetSaveStateIndex(-1);
    }
}
