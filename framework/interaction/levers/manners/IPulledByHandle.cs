namespace QuillfenVR;

/// <summary>Whoever holds its handle moves more than that, as a drawer by a knob that turns.</summary>
public interface IPulledByHandle
{
    GrabbableItem Handle { get; }
    LimitedIndirectGrabbableController Pulled { get; }
}
