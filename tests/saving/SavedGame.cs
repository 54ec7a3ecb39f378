using QuillfenVR.Saving;

namespace Tidewick.Tests.Saving;

internal static class SavedGame
{
    /// <summary>Writes the game into a slot, as if the player left now, and plays on without one.</summary>
    public static void Save(int slot)
    {
        SaveStateManager.Instance.SetSaveStateIndex(slot);
        SaveStateManager.Instance.SaveFullSaveState(allowAsync: false);
        SaveStateManager.Instance.SetSaveStateIndex(-1);
    }
}
