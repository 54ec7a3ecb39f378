namespace QuillfenVR.Saving;

/// <summary>Settings that belong to the player's progress, under names of their own. Saved games themselves are files.</summary>
public static class SaveStatePlayerPrefsSerializer
{
    public const string CURRENT_PROGRESSION_STAGE_NAME_KEY = "CurrentProgressionStageName";

    public static string GetPlayerPrefsKey(string key) => "QuillfenLabs-" + key;

    public static void SetBool(bool value, string key) => SetInt(value ? 1 : 0, key);
    public static bool GetBool(string key) => GetInt(key) == 1;
    public static void SetInt(int value, string key) => Settings.Set(GetPlayerPrefsKey(key), value);

    /// <summary>-1 for one that was never set.</summary>
    public static int GetInt(string key) => Settings.GetInt(GetPlayerPrefsKey(key), -1);
    public static void SetString(string value, string key) => Settings.Set(GetPlayerPrefsKey(key), value);
    public static string GetString(string key) => Settings.GetText(GetPlayerPrefsKey(key), null);
    public static void Save() => Settings.Flush();
    public static void ClearPlayerPrefs() => Settings.Delete(GetPlayerPrefsKey(CURRENT_PROGRESSION_STAGE_NAME_KEY));
}
