namespace QuillfenVR;

/// <summary>Whoever points at this with something in the hand means that slot, as of a cannon: nothing lies on its barrel.</summary>
/// <remarks>Without one it is the nearest of the thing's own, as of a mug tree's pegs.</remarks>
public class MeansSlot : Component
{
    [Authored] private AttachPoint slot;

    /// <summary>The nearest of these that takes the thing is meant.</summary>
    public List<AttachPoint> Slots => field ??= slot ? [slot] : GetAbove<AttachItem>().AttachPoints;
}
