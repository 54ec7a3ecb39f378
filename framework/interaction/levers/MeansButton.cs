namespace QuillfenVR;

/// <summary>Whoever points at this means the button that belongs to it, as with goods behind glass.</summary>
public class MeansButton : Component
{
    [Authored] private PushableButton button;

    public PushableButton Button => button;
}
