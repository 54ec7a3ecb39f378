namespace QuillfenVR.Saving;

/// <summary>A part of an item whose state changes unnoticed: it is built for each save, so that to build it ahead would be in vain.</summary>
public interface IBuiltForEachSave
{
    /// <summary>Called before the first of a scene is built, in a frame of its own: what it finds out now, all of them know while the world stands still.</summary>
    void LookAround();
}
