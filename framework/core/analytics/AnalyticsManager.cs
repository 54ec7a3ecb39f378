namespace QuillfenVR;

/// <summary>The gate through which the game reports notable moments. It is shut: nothing is recorded or sent.</summary>
public static class AnalyticsManager
{
    /// <summary>Where moments go once the gate is open.</summary>
    [Flags]
    public enum AnalyticsEngines
    {
        /// <summary>To the <see cref="Collector"/>.</summary>
        EngineAnalytics = 1,

        /// <summary>Into the rows of a table, through <see cref="GoogleSheetsInterface"/>.</summary>
        GoogleSheets = 2,
    }

    public static AnalyticsEngines Engines { get; set; } = AnalyticsEngines.EngineAnalytics;

    /// <summary>Takes an event's name and its fields, if anybody collects them.</summary>
    public static Action<string, KeyValuePair<string, object>[]> Collector { get; set; }

    public static bool ANALYTICS_ENABLED { get; set; }

    private static bool IsOpen => ANALYTICS_ENABLED && FenPlatformManager.CurrentHardware is not (HardwareType.PSVR or HardwareType.PSVR2);

    public static void CustomEvent(string eventName, string eventDataName) => CustomEvent(eventName, eventDataName, "");
    public static void CustomEvent(string eventName, string eventDataName, string eventDataValue) => Send(eventName, eventDataName, eventDataValue);
    public static void CustomEvent(string eventName, string eventDataName, int eventDataValue) => Send(eventName, eventDataName, eventDataValue);
    public static void CustomEvent(string eventName, string eventDataName, float eventDataValue) => Send(eventName, eventDataName, eventDataValue);
    public static void CustomEvent(string eventName, string eventDataName, bool eventDataValue) => Send(eventName, eventDataName, eventDataValue);

    public static void CustomEvent(string eventName, string[] eventDataNames, string[] eventDataValues)
    {
        if (eventDataNames.Length != eventDataValues.Length)
        {
            Log.Error("Analytics call failed! eventDataNames must be the same length as eventDataValues.");
            return;
        }
        if (IsOpen) Send(eventName, [.. eventDataNames.Zip(eventDataValues, static (name, value) => new KeyValuePair<string, object>(name, value))]);
    }

    private static void Send<T>(string eventName, string name, T value)
    {
        if (IsOpen) Send(eventName, [new(name, value)]);
    }

    private static void Send(string eventName, KeyValuePair<string, object>[] fields)
    {
        if (Engines.HasFlag(AnalyticsEngines.GoogleSheets))
            foreach (var (name, value) in fields) GoogleSheetsInterface.Event(eventName, name, $"{value}");
        if (Engines.HasFlag(AnalyticsEngines.EngineAnalytics)) Collector?.Invoke(eventName, fields);
    }
}
