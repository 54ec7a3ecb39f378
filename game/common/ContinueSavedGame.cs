using QuillfenVR.Brain;
using QuillfenVR.Saving;

/// <summary>Takes up the saved game as soon as the game's managers are there, before any place is built.</summary>
public class ContinueSavedGame : Component
{
    private const string ChosenSlotKey = "QuillfenLabs-SaveSlot";
    private const string SailedHomeKey = "QuillfenLabs-SailedHome";

    private static readonly PerWorld<int> ChosenSlot = new(static () => -1);

    /// <summary>Where this run of the game is kept, to be set before it opens; -1 keeps nothing.</summary>
    public static int Slot { get => ChosenSlot.Value; set => ChosenSlot.Value = value; }

    /// <summary>Goes on with another slot, also the next time.</summary>
    public static void Choose(int slot)
    {
        Slot = slot;
        Settings.Set(ChosenSlotKey, slot);
        Settings.Flush(); // also for who never gets to quit
        SaveStateManager.Instance.SetSaveStateIndex(slot);
    }

    /// <summary>Whoever leaves by boat is expected back: the next run tells the hosts.</summary>
    public static void SailHome() => Settings.Set(SailedHomeKey, 1);

    protected override void OnCreated()
    {
        if (Slot < 0) return;

        SaveStateManager.Instance.SetSaveStateIndex(Settings.GetInt(ChosenSlotKey, Slot));
        SaveStateManager.Instance.LoadSaveState();
        if (!Settings.Has(SailedHomeKey)) return;

        Settings.Delete(SailedHomeKey);
        BrainManager.Instance.GlobalVariableListStatus.SetVariable("IsBackFromHome", true);
    }
}
