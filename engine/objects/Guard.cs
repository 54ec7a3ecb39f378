namespace Tidewick.Engine;

/// <summary>Runs code so that a fault in it is logged and harms nobody else.</summary>
public static class Guard
{
    internal static void Run<T>(T target, Action<T> call) where T : class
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

    internal static void Run<T, TArgument>(T target, TArgument argument, Action<T, TArgument> call) where T : class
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

    /// <summary>One step of several that must all be tried.</summary>
    public static void Run(Action step)
    {
        try
        {
            step();
        }
        catch (Exception fault)
        {
            Log.Exception(fault, step.Target);
        }
    }

    /// <summary>Tells all who listen to an event, also when one of them fails: for events after which somebody must go on.</summary>
    public static void Raise<T>(this T? listeners, Action<T> tell) where T : Delegate
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try
            {
                tell(listener);
            }
            catch (Exception fault)
            {
                Log.Exception(fault, listener.Target);
            }
        }
    }

    /// <summary>Calls each listener that expects nothing; the fault of one harms no other.</summary>
    public static void Raise(this Action? listeners) => listeners.Raise(static listener => listener());
}
