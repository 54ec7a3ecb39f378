namespace QuillfenVR;

/// <summary>Is where the player's avatar looks: at what the player holds up, be it a lemon or a camera, else straight ahead.</summary>
public class AvatarGaze : Component
{
    private const float Ahead = 2f, Farthest = 0.9f, InView = 0.6f; // metres, and the cosine of the angle
    private const float Quickness = 9f; // shares of the way a second

    [Authored] private Transform face;

    private Vector3 place = Vector3.Forward * Ahead;

    protected override void OnFrame()
    {
        place = Vector3.Lerp(place, Interest(), Maths.Clamp01(Time.Delta * Quickness));
        Transform.Position = face.ToWorldPoint(place);
    }

    /// <summary>As the face sees it.</summary>
    private Vector3 Interest()
    {
        var (best, most) = (Vector3.Forward * Ahead, InView);
        foreach (var hand in Rig.Hands)
        {
            if (hand.InteractionHandController.CurrGrabbedItem.Alive is not { } held) continue;

            var way = face.ToLocalPoint(held.Transform.Position);
            float view = way.Normalized.z;
            if (view > most && way.Length < Farthest) (best, most) = (way, view);
        }
        return best;
    }
}
