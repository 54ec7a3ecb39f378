namespace QuillfenVR;

/// <summary>A rod: a pointer leads what it throws, and not its tip, which is held up over whatever stands there.</summary>
public interface ICastsFar : IWorksByTrigger
{
    /// <summary>What it throws is still out there.</summary>
    bool IsCast { get; }

    /// <summary>What hangs on its end, for the other hand to take; null without.</summary>
    PickupableItem Catch { get; }
}
