/*
 * A click on the box starts a drag, and each frame of it turns the pointed spot into a value,
 * moves the thumb there and raises OnDrag. SetDragPoint moves the thumb alone, so listeners can
 * call it to show a value without starting a loop.
 */
namespace QuillfenVR;

/// <summary>A thumb that follows where the player points, within a box, as long as the click lasts.</summary>
public class Draggable : Component, ITakesClicks
{
    /// <summary>Where both values are 0.</summary>
    [Authored] private Transform minBound;
    [Authored] private bool fixX, fixY;
    [Authored] private Transform thumb;
    [Authored] private BoxCollider colliderToExistWithin;

    private bool dragging;

    /// <summary>With values from 0 to 1 along x and y.</summary>
    public event Action<Draggable, Vector2> OnDrag = delegate { };

    protected override void OnEnabled() => HandPointer.Instance.Clicked += Click;

    protected override void OnDisabled()
    {
        dragging = false;
        HandPointer.Instance?.Clicked -= Click;
    }

    private void Click(RayHit hit) => dragging = hit.Collider == colliderToExistWithin;

    protected override void OnFrame()
    {
        dragging &= HandPointer.Instance.IsDown;
        // Off the box the thumb waits but dragging stays true, so it goes on when the pointer
        // returns with the click still held.
        if (!dragging || !HandPointer.Instance.TryPoint(out var hit) || hit.Collider != colliderToExistWithin) return;

        // minBound's local position is subtracted in the space of the thumb's parent, so both need
        // the same parent. With a size.x of 0.2, a spot 0.05 from minBound gives 0.25.
        var (size, from) = (colliderToExistWithin.Size, thumb.Parent.ToLocalPoint(hit.Point) - minBound.LocalPosition);
        var value = new Vector2(Maths.Clamp01(from.x / size.x), Maths.Clamp01(from.y / size.y));
        SetDragPoint(value);
        OnDrag(this, value);
    }

    public void SetDragPoint(Vector2 value)
    {
        var place = thumb.LocalPosition;
        // A fixed axis keeps the thumb's place, yet OnDrag still reports its value.
        if (!fixX) place.x = minBound.LocalPosition.x + (value.x * colliderToExistWithin.Size.x);
        if (!fixY) place.y = minBound.LocalPosition.y + (value.y * colliderToExistWithin.Size.y);
        thumb.LocalPosition = place;
    }
}
