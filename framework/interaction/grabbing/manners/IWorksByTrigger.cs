namespace QuillfenVR;

/// <summary>A held thing that does something when its trigger is pulled.</summary>
public interface IWorksByTrigger;
