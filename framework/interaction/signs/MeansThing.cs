namespace QuillfenVR;

/// <summary>Whoever points at this means what belongs to it, as the button for goods behind
/// glass, the cord of a bell, or the gate that guards a cover.</summary>
public class MeansThing : Component
{
    [Authored] private Transform thing;
    [Authored] private bool whileShut; // as a chest's front its lid: once that is up, one reaches inside

    public bool IsMeant => !whileShut || thing.Get<LimitedIndirectGrabbableController>().IsLowerLocked;

    public Vector3 Middle => thing.TryGet(out Body body) ? body.WorldCenterOfMass : thing.Position;

    public bool IsPartOfThing(Collider hit) => hit.Transform.IsBelow(thing);
}
