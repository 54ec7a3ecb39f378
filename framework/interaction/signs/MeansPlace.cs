namespace QuillfenVR;

/// <summary>Whoever lets go of something here means it to stand there, as below the bell of a press, or on the rack behind an open oven's door.</summary>
public class MeansPlace : Component
{
    [Authored] private Transform place;

    public Transform Place => place;
}
