using QuillfenVR;

/// <summary>Where one hand holds a paddle.</summary>
public class RaftingPaddleGrip : Component, IPaddlesInPairs, ILaidOutAnew
{
    public GrabbableItem Partner { get; set; }

    Ray? IWorksInPairs.End => null;
}
