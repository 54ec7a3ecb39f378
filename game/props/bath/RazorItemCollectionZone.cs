using QuillfenVR;

public enum RazorZoneTypes { Hair, Beard, MiscWithColor }

/// <summary>Where something grows that a razor takes off.</summary>
public class RazorItemCollectionZone : GenericPropertyItemCollectionZone<RazorController>
{
    /// <summary>The colour of what grows here, unless it is the player's own.</summary>
    [Authored] private Color color = Color.White;
    [Authored] private RazorZoneTypes razorZoneType;

    /// <summary>Somebody has shaved here long enough.</summary>
    public event Action<RazorController> OnShaveUpdate = delegate { };

    public Color GetColor => color;
    public RazorZoneTypes RazorZoneType => razorZoneType;

    public void SetHairColor(Color value) => color = value;
    public void ShaveUpdate(RazorController razor) => OnShaveUpdate(razor);

    protected override void PropertyItemEnteredEvents(RazorController razor)
    {
        base.PropertyItemEnteredEvents(razor);
        razor.EnteredRazorZone(this);
    }

    protected override void PropertyItemExitedEvents(RazorController razor)
    {
        base.PropertyItemExitedEvents(razor);
        razor.ExitedRazorZone(this);
    }
}
