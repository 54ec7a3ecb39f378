using System.Collections;
using QuillfenVR;

/// <summary>A door that opens once, and stays so.</summary>
public class ShipDoorController : ShipOpening
{
    [Authored] private HighlightModel highlightModel;

    /// <summary>All the way.</summary>
    public event Action<ShipDoorController> OnOpened = delegate { };

    public HighlightModel HighlightModel => highlightModel;

    public void Open()
    {
        if (IsOpen) return;

        IsOpen = true;
        Start(OpenUp());
    }

    private IEnumerator OpenUp()
    {
        yield return Swing();
        OnOpened(this);
    }
}
