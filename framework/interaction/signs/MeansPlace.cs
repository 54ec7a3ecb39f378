namespace QuillfenVR;

/// <summary>Whoever lets go of something here means it to stand there, as below the bell of a press, or on the rack behind an open oven's door.</summary>
public class MeansPlace : Component
{
    [Authored] private Transform place;
    [Authored] private bool exceptVessels; // as at a machine with a tap, below which one puts them

    public Transform Place => place;
    public bool IsMeantFor(WorldItem held) => !exceptVessels || held.GetPropertyItem<FluidContainerController>() is null;
}
