namespace Tidewick.Engine;

/// <summary>Runs a component's code so that a fault in it is logged and harms nobody else.</summary>
internal static class Guard
{
    public static void Run<T>(T target, Action<T> call) where T : EngineObject
    {
        try
        {
            call(target);
        }
        catch (Exception fault)
        {
            Log.Exception(fault, target);
        }
    }

    public static void Run<T, TArgument>(T target, TArgument argument, Action<T, TArgument> call) where T : EngineObject
    {
        try
        {
            call(target, argument);
        }
        catch (Exception fault)
        {
            Log.Exception(fault, target);
        }
    }
}
