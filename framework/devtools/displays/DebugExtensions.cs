namespace QuillfenVR;

/// <summary>Log lines that only one object writes: the one whose id you looked up.</summary>
public static class DebugExtensions
{
    public static void Log(this EngineObject thing, int id, string message, object context = null)
    {
        if (thing.Id == id) Tidewick.Engine.Log.Info(message, context);
    }

    public static void LogWarning(this EngineObject thing, int id, string message, object context = null)
    {
        if (thing.Id == id) Tidewick.Engine.Log.Warning(message, context);
    }

    public static void LogError(this EngineObject thing, int id, string message, object context = null)
    {
        if (thing.Id == id) Tidewick.Engine.Log.Error(message, context);
    }
}
