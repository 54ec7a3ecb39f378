namespace QuillfenVR;

/// <summary>The gate through which the game reports notable moments. It is shut: nothing is recorded or sent.</summary>
public static class AnalyticsManager
{
    /// <summary>Takes an event's name and its fields, if anybody collects them.</summary>
    public static Action<string, KeyValuePair<string, object>[]> Collector { get; set; }

    public static bool ANALYTICS_ENABLED { get; set; }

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
        if (IsOpen) Collector(eventName, [.. eventDataNames.Zip(eventDataValues, static (name, value) => new KeyValuePair<string, object>(name, value))]);
    }

    private static bool IsOpen =>
        ANALYTICS_ENABLED && Collector is not null && FenPlatformManager.CurrentHardware is not (HardwareType.PSVR or HardwareType.PSVR2);

    private static void Send<T>(string eventName, string name, T value)
    {
        if (IsOpen) Collector(eventName, [new(name, value)]);
    }
}
