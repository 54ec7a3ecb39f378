namespace QuillfenVR;

// Who leads a pointer across a screen bends towards it, and has all of it in view.
public partial class DesktopPlayer
{
    private const float CloserLook = 0.33f; // of the way
    private const float SightBelow = 8f;    // degrees: what lies before the screen stays in view, too

    private Vector3? watched; // in the play space
    private Vector3 leanAtGrab;

    private void Watch(Vector3? focus)
    {
        watched = focus is { } place ? rig.Origin.ToLocalPoint(place) : null;
        wantedLean = watched is { } there ? (there - HeadPosition) * CloserLook : leanAtGrab;
    }

    /// <summary>How far the pointer gets before it turns the view: all over a watched screen, and from there back without a jerk.</summary>
    private Vector2 RoomToPoint(float aspect) => watched is null
        ? new Vector2(MathF.Max(EdgeX * aspect, MathF.Abs(pointer.x)), MathF.Max(EdgeY, MathF.Abs(pointer.y)))
        : new Vector2(aspect, 1f);

    /// <summary>The view's turn upwards, in degrees. The pointer stays on what it points at.</summary>
    private float TurnToWatched(float seconds)
    {
        if (watched is not { } place) return 0f;

        float angle = (MathF.Asin((place - Eyes).Normalized.y) * Maths.ToDegrees) - SightBelow;
        float turn = (angle + pitch) * (1f - MathF.Exp(-CenteringSpeed * seconds));
        pointer.y -= turn / (MathF.Atan(SlopeOfView) * Maths.ToDegrees);
        return turn;
    }
}
