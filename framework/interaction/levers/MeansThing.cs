namespace QuillfenVR;

/// <summary>Whoever points at this means what belongs to it, as the button for goods behind glass, or the cord of a bell.</summary>
public class MeansThing : Component
{
    [Authored] private Body thing;

    public Body Thing => thing;
}
