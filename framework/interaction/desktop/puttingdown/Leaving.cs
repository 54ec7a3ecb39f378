using QuillfenVR.Teleportation;
using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>Whoever leaves the game with full hands finds all of it again.</summary>
internal sealed class Leaving(DesktopPlayer player)
{
    private const float RoomInView = 0.15f, OnFloorAhead = 1.3f, StepAhead = 2.1f, BetweenPlaces = 0.06f; // metres
    private const float WellInView = 0.45f; // of the picture's height, from its middle
    private const float FarthestAside = 0.8f; // for each metre ahead

    /// <summary>A place as seen from the eyes: to the right, up, and ahead.</summary>
    private static readonly Vector3 BesideMiddle = new(0.25f, -0.28f, 0.62f);

    /// <summary>As it was carried, but level. What is flat doesn't stand on its edge, as a leaflet, or a lid that the hand holds by its knob, and no stick on its end.</summary>
    public static Quaternion Upright(PhysicsItem held, Quaternion turn)
    {
        if (HasFoot(held)) return Level(Vector3.Up);

        var (top, size) = (Axes.MaxBy(a => (turn * a).y), held.LocalBounds.extents);
        bool stands = top == Vector3.Up && MathF.Min(size.x, size.z) > size.y * Room.ThinEnd;
        return Level(stands ? top : Axes.MaxBy(a => (Lies(SizeOf(held, Level(a))), (turn * a).y)));

        static bool Lies(Vector3 size) => IsFlat(size) || (IsStick(size) && size.y < MathF.Max(size.x, size.z));
        Quaternion Level(Vector3 side) => Quaternion.FromTo(turn * side, Vector3.Up) * turn;
    }

    private static readonly Vector3[] Axes = [Vector3.Up, Vector3.Down, Vector3.Right, Vector3.Left, Vector3.Forward, Vector3.Back];

    private readonly Collider[] inTheWay = new Collider[32];

    /// <summary>Where the player stays, also on the way out.</summary>
    public static TeleportZone Stay => TeleportManager.Instance.LatestStay.Alive ?? TeleportManager.Instance.CurrentZone;

    /// <summary>Where whoever comes back finds what this hand holds, and how it is turned there: where it was taken, else
    /// in view on a table or on the floor, else where a nod shows it, and only without any ground there in the air.</summary>
    public (Vector3 Position, Quaternion Rotation)? FindPlace(InteractionHandController hand)
    {
        if (hand.CurrGrabbedItem is not PickupableItem { PhysicsItem: { } held } item) return null;
        if (Array.Find(player.Hands, h => h.Interaction == hand).TakenFrom is var (stay, place, turn)
            && stay == Stay.TeleportZoneData
            && IsStillFree(place, turn))
        {
            return InWorld(place, turn);
        }

        var before = player.Origin.Rotation.Inverse * held.Transform.Rotation;
        turn = Upright(held, before);
        bool falls = item is { CachedUseGravity: true, HungByItself: false } && held.Get<IGlides>() is not { Weight: 0f };
        var eyes = Vector3.Up * EyeHeight;
        float lowest = Stay.FirstLookDown + (player.Camera.FieldOfView * WellInView);
        var beside = eyes + (hand == player.Hands[0].Interaction ? BesideMiddle with { x = -BesideMiddle.x } : BesideMiddle);
        var ahead = beside with { z = OnFloorAhead };
        var farther = ahead with { z = StepAhead };
        ReadOnlySpan<(Vector3, float)> places =
        [
            (beside, Room.HighestFront), (ahead, EyeHeight), (ahead with { x = beside.x * -3f }, EyeHeight), (ahead with { x = beside.x * 3f }, EyeHeight),
            (farther, EyeHeight), (farther with { x = beside.x * -3f }, EyeHeight), (farther with { x = beside.x * 3f }, EyeHeight),
            (farther with { x = beside.x * -6f }, EyeHeight), (farther with { x = beside.x * 6f }, EyeHeight),
            (beside, EyeHeight),
        ];
        // What is long may have room only across. Best all of it is seen, and not only through a gap; else the middle will do, and else what a nod shows.
        for (int side = 0; side < 2 && falls; side++, turn = Quaternion.Euler(0f, 90f, 0f) * turn)
        {
            var size = SizeOf(held, turn);
            var (seen, below, least) = (default(Vector3?), default(Vector3?), float.PositiveInfinity);
            foreach (var (over, depth) in places)
                for (int i = 0; i < Room.Sides * Room.Rings; i++)
                {
                    var around = Quaternion.Euler(0f, 360f * i / Room.Sides, 0f) * Vector3.Forward * (i / Room.Sides * BetweenPlaces);
                    if (!player.Room.IsFree(over + around, held, turn, null, depth, out var ground) || player.Room.IsUnderWater(ground.Point)) continue;

                    var middle = ground.Point + (Vector3.Up * (size.y + Room.LowestRim));
                    if (!IsSeen(middle)) continue;
                    if (Array.TrueForAll(Hollows.ToWalls, way => IsInView(middle + Vector3.Scale(way, size) + (way * BetweenPlaces)))) return Lay(middle);

                    float down = LookDown(middle);
                    if (down < lowest) seen ??= middle;
                    else if (down < least) (below, least) = (middle, down);
                }
            if ((seen ?? below) is { } found) return Lay(found);
        }
        return Physics.OverlapSphere(player.Origin.ToWorldPoint(beside), RoomInView, inTheWay, Touchable) == 0 ? InWorld(beside, before) : null;

        (Vector3, Quaternion) Lay(Vector3 middle) => InWorld(middle - (turn * held.LocalBounds.center), turn);
        (Vector3, Quaternion) InWorld(Vector3 place, Quaternion turn) => (player.Origin.ToWorldPoint(place), player.Origin.Rotation * turn);
        float LookDown(Vector3 place) => MathF.Atan2(eyes.y - place.y, place.z) * Maths.ToDegrees;
        bool IsInView(Vector3 place) => LookDown(place) < lowest && IsSeen(place);
        bool IsSeen(Vector3 place) =>
            MathF.Abs(place.x) < place.z * FarthestAside
            && !player.FindSurface(eyes, (place - eyes).Normalized, out _, Vector3.Distance(place, eyes), Hittable);
        bool IsStillFree(Vector3 place, Quaternion turn)
        {
            int count = Physics.OverlapBox(
                player.Origin.ToWorldPoint(place + (turn * held.LocalBounds.center)),
                held.LocalBounds.extents * Slim, player.Origin.Rotation * turn, inTheWay, Touchable);
            return !Array.Exists(inTheWay[..count], c => (IsLoose(c.Body) || c.GetAbove<PickupableItem>() is not null) && c.Body != held.PrimaryRigidbody && !player.IsHeld(c));
        }
    }
}
