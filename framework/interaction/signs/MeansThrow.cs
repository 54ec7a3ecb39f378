namespace QuillfenVR;

/// <summary>Whoever points at this with something in the hand means to throw it in, as into lava, however near a table is.</summary>
public class MeansThrow : Component
{
    [Authored] private WorldItemData[] only = []; // as the marble that is to roll down a chute; without any, whatever it is
    [Authored] private Transform into; // else right where the pointer is

    public Vector3 PlaceFor(Vector3 pointer) => into?.Position ?? pointer;
    public bool IsMeantFor(WorldItem held) => only.Length == 0 || Array.IndexOf(only, held.Data) >= 0;
}
