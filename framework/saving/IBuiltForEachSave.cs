namespace QuillfenVR.Saving;

/// <summary>A part of an item whose state changes unnoticed: it is built for each save, so that to build it ahead would be in vain.</summary>
public interface IBuiltForEachSave;
