using System.Collections;

namespace QuillfenVR.Saving;

/// <summary>Where the slots are on the disk. A slot's folder holds all that belongs to it, pictures too.</summary>
public static class SaveLoadHelper
{
    public const string SAVE_DIRECTORY = "Save";
    public const string SAVE_FILENAME = "TidewickSave.dat";
    public const string STANDALONE_SAVE_FOLDER_NAME = "User";

    public static bool SUPPORT_SAVING => true;

    // A suffix is the slot's number, or empty for the slot that has none.
    public static string GetCurrentFilePath(string suffix) => GetUserSavePath(suffix);
    public static string GetUserSavePath(string suffix) => Path.Combine(GetUserSaveDirectory(), GetSaveFilename(suffix));
    public static string GetUserSaveDirectory() => Path.Combine(Folders.Persistent, STANDALONE_SAVE_FOLDER_NAME);
    public static string GetSaveFilename(string suffix) => Path.Combine(SAVE_DIRECTORY + suffix, SAVE_FILENAME);

    public static void WriteSaveState(SaveState state, int slot, bool allowAsync) => WriteSaveState(GetCurrentFilePath(Suffix(slot)), state, allowAsync);

    /// <summary>Writes a slot's save in small steps, between which nothing may change.</summary>
    internal static IEnumerator WriteInSteps(SaveState state, int slot, bool allowAsync)
    {
        string path = GetCurrentFilePath(Suffix(slot));
        Directory.CreateDirectory(Path.GetDirectoryName(path));
        return SaveStateWriter.WriteInSteps(state, path, allowAsync);
    }

    public static void WriteSaveState(string path, SaveState state, bool allowAsync)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path));
        SaveStateWriter.Write(state, path, allowAsync);
    }

    /// <summary>An empty state for a slot that was never saved.</summary>
    /// <param name="lightVersion">Leaves out the scenes: enough to show what a slot holds.</param>
    public static SaveState ReadSaveState(int slot, bool loadImages = true, bool lightVersion = false, SaveableTextureTagsFilter textureTagsFilter = default)
    {
        Log.Info(slot < 0 ? "Reading editor save state" : $"Reading save state from slot {slot}");
        return ReadSaveStateFullPath(GetCurrentFilePath(Suffix(slot)), loadImages, lightVersion, textureTagsFilter);
    }

    public static SaveState ReadSaveStateFullPath(string path, bool loadImages = true, bool lightVersion = false, SaveableTextureTagsFilter textureTagsFilter = default) =>
        SaveStateReader.Read(path, loadImages, lightVersion, textureTagsFilter);

    public static void DeleteSaveState(int slot) => Delete(Suffix(slot));

    public static void Delete(string suffix)
    {
        SaveStateWriter.Finish(); // what is still on its way would look for its folder
        string folder = Path.Combine(GetUserSaveDirectory(), SAVE_DIRECTORY + suffix);
        if (Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
    }

    public static void Delete()
    {
        foreach (string suffix in (string[])["", "0", "1", "2", "3", "4"]) Delete(suffix);
    }

    private static string Suffix(int slot) => slot < 0 ? "" : $"{slot}";
}
