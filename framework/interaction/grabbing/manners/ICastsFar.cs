namespace QuillfenVR;

/// <summary>A rod: a pointer leads what it throws, and not its tip, which is held up over whatever stands there.</summary>
public interface ICastsFar : IWorksByTrigger
{
    /// <summary>What it throws is still out there.</summary>
    bool IsCast { get; }

    /// <summary>Something hangs on its end, for the other hand to take.</summary>
    bool HasCatch { get; }
}
