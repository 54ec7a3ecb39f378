using QuillfenVR;

/// <summary>Is held over what it is to strike, and comes down when it is used.</summary>
public class Axe : Component, IWorksAtTip, IWorksByTrigger
{
    /// <summary>Its edge; it looks where the blow goes.</summary>
    [Authored] private Transform edge;

    public Ray Tip => new(edge.Position, edge.Forward);
    public bool Strikes => true;
}
