using System.Globalization;
using System.Text;

namespace Tidewick.Engine;

/// <summary>What the player chose, by key: kept from one run of the program to the next. Main thread only.</summary>
/// <remarks>A text file, one setting a line in the notation of content files, so that a person can read and mend it.</remarks>
public static class Settings
{
    private static readonly Dictionary<string, object> Values = [];
    private static string? file;
    private static bool hasChanged;

    private static Dictionary<string, object> Loaded
    {
        get
        {
            // The folder can be set anew, by the program at start and by tests.
            string wanted = Path.Combine(Folders.Persistent, "settings.txt");
            if (file != wanted) Load(file = wanted);
            return Values;
        }
    }

    public static bool Has(string key) => Loaded.ContainsKey(key);

    /// <summary>The default also answers for a value of another kind.</summary>
    public static int GetInt(string key, int otherwise = 0) => Loaded.GetValueOrDefault(key) is int x ? x : otherwise;
    public static float GetFloat(string key, float otherwise = 0f) => Loaded.GetValueOrDefault(key) switch { float x => x, int x => x, _ => otherwise };
    public static string GetText(string key, string otherwise = "") => Loaded.GetValueOrDefault(key) is string x ? x : otherwise;

    public static void Set(string key, int value) => Put(key, value);
    public static void Set(string key, float value) => Put(key, value);
    public static void Set(string key, string value) => Put(key, value ?? "");

    public static void Delete(string key) => hasChanged |= Loaded.Remove(key);

    public static void DeleteAll()
    {
        Loaded.Clear();
        hasChanged = true;
    }

    /// <summary>Writes changes to the disk now. Otherwise they are written when the program ends.</summary>
    public static void Flush()
    {
        if (!hasChanged) return;

        var text = new StringBuilder();
        foreach (var (key, value) in Loaded.OrderBy(static s => s.Key, StringComparer.Ordinal))
            text.Append(Quote(key)).Append(": ").Append(Write(value)).Append('\n');
        try
        {
            SafeFile.Write(file!, Encoding.UTF8.GetBytes(text.ToString()));
            hasChanged = false;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The settings can't be saved: {fault.Message}");
        }
    }

    private static void Put(string key, object value)
    {
        if (Loaded.TryGetValue(key, out object? old) && old.Equals(value)) return;

        Values[key] = value;
        hasChanged = true;
    }

    private static void Load(string from)
    {
        Values.Clear();
        hasChanged = false;
        if (!File.Exists(from)) return;

        int number = 0;
        try
        {
            foreach (string line in File.ReadLines(from))
            {
                number++;
                try
                {
                    foreach (var (key, value) in Sheet.Parse(line).Entries) Values[key] = Read(value);
                }
                catch (SheetException fault)
                {
                    // The other lines are as good as ever.
                    Log.Warning($"{from}:{number}: a setting is lost: {fault.Message}");
                }
            }
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The settings can't be read: {fault.Message}");
        }
    }

    private static object Read(Sheet value) =>
        value.IsQuoted ? value.Text
        : int.TryParse(value.Text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int whole) ? whole
        : value.TryNumber(out float number) ? number
        : value.Text;

    // A float always shows its point, so that it comes back as a float.
    private static string Write(object value) => value switch
    {
        int x => x.ToString(CultureInfo.InvariantCulture),
        float x when float.IsInteger(x) && MathF.Abs(x) < 1e7f => x.ToString("F1", CultureInfo.InvariantCulture),
        float x => x.ToString("R", CultureInfo.InvariantCulture),
        _ => Quote((string)value),
    };

    private static string Quote(string text)
    {
        var quoted = new StringBuilder("\"");
        foreach (char c in text)
        {
            if (c is '"' or '\\') quoted.Append('\\').Append(c);
            else if (char.IsControl(c) || c is '\u2028' or '\u2029' || char.IsSurrogate(c)) quoted.Append(CultureInfo.InvariantCulture, $"\\u{(int)c:X4}");
            else quoted.Append(c);
        }
        return quoted.Append('"').ToString();
    }
}
