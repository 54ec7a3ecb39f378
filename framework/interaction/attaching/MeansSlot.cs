namespace QuillfenVR;

/// <summary>Whoever points at this with something in the hand means that slot, as of a cannon: nothing lies on its barrel.</summary>
public class MeansSlot : Component
{
    [Authored] private AttachPoint slot;

    public AttachPoint Slot => slot;
}
