/*
 * Sounds one note for each squeeze and moves the valve to match. The base class calls Squeezed
 * every frame while the trumpet is held, after it has chosen the note.
 */
using QuillfenVR;

/// <summary>Sounds whenever its valve is squeezed, by the other hand or by the trigger.</summary>
public class TrumpetColorCodedPushButton : ColorCodedBrass
{
    private const float SqueezedFrom = 0.5f, ValveSpeed = 0.2f; // metres a second

    [Authored] private GrabbableItem squeezeGrabbable;

    /// <summary>Goes down so far with a squeeze.</summary>
    [Authored] private Transform valve;
    [Authored] private float valveWay = 0.014f;

    private bool isSqueezed;
    private float valveHeight;

    protected override void OnCreated()
    {
        base.OnCreated();
        // The valve's rest height, read before anything moves it.
        valveHeight = valve.LocalPosition.y;
    }

    protected override void Squeezed(float trigger)
    {
        bool wasSqueezed = isSqueezed;
        isSqueezed = trigger > SqueezedFrom || squeezeGrabbable.IsCurrInHand;
        // Only the change to squeezed plays, so holding on doesn't repeat the note.
        if (isSqueezed && !wasSqueezed) Play();
        MoveValve(ValveSpeed * Time.Delta);
    }

    protected override void Released(GrabbableItem item, InteractionHandController hand)
    {
        base.Released(item, hand);
        isSqueezed = false;
        // Squeezed no longer runs after release, so the valve gets its whole way in one step.
        MoveValve(valveWay);
    }

    private void MoveValve(float most)
    {
        var place = valve.LocalPosition;
        valve.LocalPosition = new(place.x, Maths.MoveTowards(place.y, isSqueezed ? valveHeight - valveWay : valveHeight, most), place.z);
    }
}
