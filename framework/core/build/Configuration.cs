/*
 * Reads the exhibitor's settings from a JSON file in the program's folder and keeps them in
 * memory. GetConfigurationData answers from the cache when it can; otherwise it looks for the file
 * and parses it, and logs a missing or unreadable one.
 */
using System.Text.Json;

namespace QuillfenVR;

/// <summary>What an exhibitor can set in a file beside the program.</summary>
public class ConfigurationData
{
    public float DemoDurationInSeconds;
    public bool UseConferenceAudioMix;
    public bool AllowWaveToSkip;
}

public static class Configuration
{
    private const string CONFIG_FILENAME = "config.cfg";
    /// <summary>
    /// The serializer skips public fields by default, and the settings are fields.
    /// </summary>
    private static readonly JsonSerializerOptions Fields = new() { IncludeFields = true };

    /// <summary>
    /// Stays null after a failure, so the next call tries the file again.
    /// </summary>
    private static ConfigurationData cachedData;

    /// <summary>The file's settings, read once; null without a readable file.</summary>
    public static ConfigurationData GetConfigurationData()
    {
        if (cachedData is not null) return cachedData;

        string path = Path.Combine(Folders.Program, CONFIG_FILENAME);
        if (!File.Exists(path))
        {
            Log.Error($"Unable to locate {CONFIG_FILENAME}");
            return null;
        }
        try
        {
            cachedData = JsonSerializer.Deserialize<ConfigurationData>(File.ReadAllText(path), Fields);
        }
        catch (Exception fault) when (fault is JsonException or IOException or UnauthorizedAccessException)
        {
            Log.Error($"{CONFIG_FILENAME} can't be read: {fault.Message}");
        }
        return cachedData;
    }
}
