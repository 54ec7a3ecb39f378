namespace QuillfenVR.Audio;

// What a player could reach for stays in sight: cards look for a place before what nobody works on.
public partial class CaptionHUDController
{
    private const float PastGlasses = 0.2f, Reach = 1.4f; // metres from the eyes
    private const float OverAllAtHand = 300f; // as bad as a way of so many degrees
    private const float Turned = 6f, Settled = 0.5f; // degrees
    private const int Across = 4, Down = 3; // looks through a card
    private const int Rows = 3; // of places at the sides, above and below the middle

    private static readonly int Scenery = ~LayerSettings.Mask("Hands", "Head", "HandGrabTrigger", "IgnoreHands", "Water");

    /// <summary>Where the card would float, or as near to that as it hides little at hand. It looks anew once the eyes rest elsewhere.</summary>
    private Vector2 BesideWhatIsAtHand(SpeechBoxEntry entry, Vector2 wanted)
    {
        var eye = eyeTransform.Rotation;
        bool isNew = !ReferenceEquals(entry.PlacedFor, entry.SpeechBox.Caption);
        if (isNew || (Quaternion.Angle(eye, entry.PlacedSeen) > Turned && Quaternion.Angle(eye, Transform.Rotation) < Settled))
        {
            (entry.PlacedFor, entry.PlacedSeen) = (entry.SpeechBox.Caption, eye);
            entry.Aside = FindFree(entry, InView(entry, wanted)) - wanted;
        }
        return InView(entry, wanted + entry.Aside);
    }

    private Vector2 FindFree(SpeechBoxEntry entry, Vector2 wanted)
    {
        var (nearest, least) = (wanted, HiddenAtHand(entry, wanted) * OverAllAtHand);
        Try(new(-AllTheWayDown, wanted.y));
        Try(new(AllTheWayDown, wanted.y));
        for (int row = -Rows; row <= Rows; row++)
        {
            Try(new(row * HeightOfView / (2f * Rows), -MostAside));
            Try(new(row * HeightOfView / (2f * Rows), MostAside));
        }
        return nearest;

        void Try(Vector2 edge)
        {
            var place = InView(entry, edge);
            float way = Vector2.Distance(place, wanted);
            if (way < least) way += HiddenAtHand(entry, place) * OverAllAtHand;
            if (way < least) (nearest, least) = (place, way);
        }
    }

    /// <summary>The share of a card behind which something waits for a hand.</summary>
    private float HiddenAtHand(SpeechBoxEntry entry, Vector2 eulers)
    {
        int met = 0;
        for (int look = 0; look < Across * Down; look++)
        {
            float down = (((look / Across) + 0.5f) / Down) - 0.5f, aside = (((look % Across) + 0.5f) / Across) - 0.5f;
            var way = eyeTransform.Rotation * Quaternion.Euler(eulers + new Vector2(down * entry.VerticalOccupiedAngle, aside * entry.HorizontalOccupiedAngle)) * Vector3.Forward;
            if (Physics.Raycast(eyeTransform.Position + (way * PastGlasses), way, out var hit, Reach - PastGlasses, Scenery) && hit.Collider.GetAbove<WorldItem>() is not null) met++;
        }
        return met / (float)(Across * Down);
    }
}
