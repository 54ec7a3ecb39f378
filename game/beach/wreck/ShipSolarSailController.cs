using System.Collections;

/// <summary>A sail that catches light instead of wind. It counts as open only when it is, and opens as often as it is told.</summary>
public class ShipSolarSailController : ShipOpening
{
    /// <summary>All the way.</summary>
    public event Action<ShipSolarSailController> OnOpened = delegate { };

    public void Open() => Start(Unfold());

    private IEnumerator Unfold()
    {
        yield return Swing();
        OnOpened(this);
    }
}
