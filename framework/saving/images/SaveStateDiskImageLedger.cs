using System.Text;

namespace QuillfenVR.Saving;

/// <summary>Knows which pictures the save on the disk refers to, and deletes those that the next one no longer does.</summary>
public static class SaveStateDiskImageLedger
{
    private static readonly PerWorld<string> SaveStateFile = new(static () => "");
    private static readonly PerWorld<Dictionary<string, SaveableTexture>> OnDisk = new(static () => new(10)), Written = new(static () => new(10));

    /// <summary>Begins to read or write a save. What is known of another one is forgotten.</summary>
    public static void Open(string saveStateFile)
    {
        if (SaveStateFile.Value == saveStateFile) return;

        Clear();
        SaveStateFile.Value = saveStateFile;
    }

    public static void Clear()
    {
        SaveStateFile.Value = "";
        OnDisk.Value.Clear();
        Written.Value.Clear();
    }

    public static void RecordRead(SaveableTexture picture) => Record(OnDisk.Value, picture);
    public static void RecordWrite(SaveableTexture picture) => Record(Written.Value, picture);

    /// <summary>Pictures of the last save are still on their way to the disk.</summary>
    public static bool IsWaiting
    {
        get
        {
            foreach (var picture in Written.Value.Values)
                if (picture.IsOnItsWay) return true;
            return false;
        }
    }

    /// <summary>Writes those here and now.</summary>
    public static void WriteNow()
    {
        string folder = Path.GetDirectoryName(SaveStateFile.Value);
        foreach (var picture in Written.Value.Values)
            if (picture.IsOnItsWay) picture.Save(folder, allowAsync: false);
    }

    /// <summary>A save has replaced the one on the disk.</summary>
    public static void Reconcile(string rootPathOverride = "")
    {
        foreach (var (path, picture) in OnDisk.Value)
        {
            if (Written.Value.ContainsKey(path)) continue;

            string file = rootPathOverride.Length > 0 ? Path.Combine(rootPathOverride, path) : path;
            try
            {
                if (!File.Exists(file)) continue;

                File.Delete(file);
                picture.DiskImageDeleted();
            }
            catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
            {
                Log.Error($"Failed to delete unused image! Image: {file}; Exception: {fault}");
            }
        }
        OnDisk.Value.Clear();
        (OnDisk.Value, Written.Value) = (Written.Value, OnDisk.Value);
    }

    /// <summary>Who is killed during a save leaves pictures behind that no file in the slot's folder names.</summary>
    public static void DeleteStrays(string folder)
    {
        string pictures = Path.Combine(folder, SaveableTexture.ImagesFolder);
        if (!Directory.Exists(pictures)) return;

        try
        {
            byte[][] saves = [.. Directory.GetFiles(folder).Select(File.ReadAllBytes)];
            foreach (string picture in Directory.GetFiles(pictures))
            {
                byte[] name = Encoding.UTF8.GetBytes(Path.GetFileName(picture));
                if (!Array.Exists(saves, s => s.AsSpan().IndexOf(name) >= 0)) File.Delete(picture);
            }
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Pictures that belong to no save can't be deleted: {fault.Message}");
        }
    }

    private static void Record(Dictionary<string, SaveableTexture> list, SaveableTexture picture)
    {
        if (SaveStateFile.Value.Length == 0) throw new InvalidOperationException("Save state disk image ledge never opened!");

        list[picture.FullSavePath] = picture;
    }
}
