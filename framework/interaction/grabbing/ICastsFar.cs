namespace QuillfenVR;

/// <summary>A rod: a pointer leads what it throws, and not its tip, which is held up over whatever stands there.</summary>
public interface ICastsFar : IWorksByTrigger;
