/*
 * Keeps which mouth is licking the item and passes the start and end of a lick on to listeners,
 * driven by the two notify methods.
 */
namespace QuillfenVR;

/// <summary>Notices when a mouth licks it.</summary>
public class LickableItem : PropertyItem
{
    /// <summary>
    /// The empty handler keeps both events from being null, so they are raised without a check.
    /// </summary>
    public event Action<LickableItem, MouthController> OnStartLick = delegate { };
    public event Action<LickableItem, MouthController> OnEndLick = delegate { };

    public MouthController LickingMouth { get; private set; }
    public bool IsBeingLicked { get; private set; }

    public void _NotifyStartLick(MouthController mouth)
    {
        (LickingMouth, IsBeingLicked) = (mouth, true);
        OnStartLick(this, mouth);
        StateChanged();
    }

    public void _NotifyEndLick(MouthController mouth)
    {
        (LickingMouth, IsBeingLicked) = (null, false);
        // LickingMouth is already null here, so listeners must take the mouth from the argument.
        OnEndLick(this, mouth);
        StateChanged();
    }
}
