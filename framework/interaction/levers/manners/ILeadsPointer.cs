namespace QuillfenVR;

/// <summary>A thing that one moves to move a pointer somewhere else, where one looks meanwhile.</summary>
public interface ILeadsPointer
{
    /// <summary>How far it has to be moved, in the world, to bring its pointer under a line of sight. False if that leads elsewhere.</summary>
    bool TryFindWay(Ray sight, out Vector3 way);

    /// <summary>The middle of what a line of sight watches there; null beside it.</summary>
    Vector3? FindWatched(Ray sight);
}
