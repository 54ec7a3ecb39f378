using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>A tap of the key that turns a held thing shows its back at once. A camera keeps looking where it looks: the player steps before its lens.</summary>
internal sealed class Turning(DesktopPlayer player)
{
    public const float LongestTap = 0.25f, StillMouse = 0.04f; // seconds; halves of the picture's height

    /// <summary>Degrees from the middle of the picture: the player to one side, and whom they were looking at to the other.</summary>
    private const float Aside = 22f, CompanyAside = 12f;
    private const float BeforeLens = 0.3f; // metres

    private float keyDownAt;
    private bool isTurning;

    /// <summary>How far the mouse has turned the thing since the key went down, in halves of the picture's height.</summary>
    public float ByMouse { get; private set; }

    /// <summary>A camera is held below what the player points at, and looks at it all the same. It doesn't look back at the table it lies on.</summary>
    public Vector3 FromLens(GrabbableItem camera)
    {
        var place = player.Origin.ToLocalPoint(camera.Transform.Position);
        float nearest = Vector3.Distance(player.Pointing.Ray.origin, place) + BeforeLens;
        var sight = player.Pointing.Ray;
        float distance = player.FindSurface(sight.origin, sight.direction, out var seen, Shooting.FarthestMark, Hittable)
            ? Vector3.Distance(sight.origin, seen.Point)
            : Shooting.FarthestMark;
        return (player.Pointing.Ray.origin + (player.Pointing.Ray.direction * MathF.Max(nearest, distance)) - place).Normalized;
    }

    /// <summary>What is turned is first lifted over what stands around it.</summary>
    public void Clear(DesktopHand hand, ref Vector3 place, ref Quaternion rotation)
    {
        isTurning = player.Controls.turnItem.IsDown || (isTurning && Quaternion.Angle(hand.Rotation, rotation) > Upright);
        if (!isTurning) return;

        float rise = player.Obstacles.RiseToTurn(hand);
        if (rise > 0f) (rise, rotation) = (rise + Clearance, hand.Rotation); // a little higher, or it would only come ever closer to that height
        place.y = MathF.Max(place.y, hand.Position.y + rise);
    }

    /// <summary>A photo or card, like a page, while it lay in the hand.</summary>
    public bool IsTurnedOver(DesktopHand hand) =>
        hand.Held is PickupableItem { PhysicsItem: { } item } && FaceOf(item) is not null && (hand.Turn * Vector3.Up).y < 0f;

    public void NoteTap(float push)
    {
        if (player.Controls.turnItem.WentDown) (keyDownAt, ByMouse) = (Time.RealNow, 0f);
        ByMouse += push;
        if (player.Controls.turnItem.WentUp && Time.RealNow < keyDownAt + LongestTap && ByMouse < StillMouse) TurnRound(player.Hand);
    }

    public bool Turn(Vector2 push)
    {
        if (player.Hand.Held == null || !player.Controls.turnItem.IsDown) return false;

        player.Hand.Turn = (Quaternion.AngleAxis(-push.x * 120f, Vector3.Up) * Quaternion.AngleAxis(push.y * 120f, Vector3.Right) * player.Hand.Turn).Normalized;
        return true;
    }

    private void TurnRound(DesktopHand hand)
    {
        if (!ITakesPhotos.IsCamera(hand.Held))
        {
            // A photo or card that lies in the hand is turned over like a page; but nothing that others lie on, or that might break, as a plate over its pile.
            bool lies = hand.Held is PickupableItem { PhysicsItem: { } item }
                && FaceOf(item) is { } face
                && (MathF.Abs((item.Transform.Rotation * face).y) > MostlyUp || IsTurnedOver(hand))
                && item.WorldItem.GetPropertyItem<BreakableItem>() is null
                && !player.Load.IsOn(hand.Held);
            hand.Turn = (Quaternion.AngleAxis(180f, lies ? Vector3.Forward : Vector3.Up) * hand.Turn).Normalized;
            return;
        }
        float before = player.View.Yaw;
        bool wasSelfie = hand.IsSelfie;
        float turn = wasSelfie ? 180f - Aside : 180f + Aside;
        hand.Turn = wasSelfie ? Quaternion.Identity : Quaternion.AngleAxis(-turn, Vector3.Up);
        if (!wasSelfie) LookAtCompany();
        player.View.Turn(turn);
        hand.Jump(player.Eyes + (Quaternion.AngleAxis(player.View.Yaw - before, Vector3.Up) * (hand.Position - player.Eyes)), hand.Rotation);
    }

    /// <summary>Whoever is there is in the picture, too, and both faces are at its height, even if the camera was turned round right over its table.</summary>
    private void LookAtCompany()
    {
        var (way, aside) = player.Greeting.FindCompany() is { } host
            ? (player.Origin.ToLocalPoint(host.Transform.Position) - player.Eyes, CompanyAside)
            : (player.Pointing.Ray.direction, 0f);
        player.View.Face((MathF.Atan2(way.x, way.z) * Maths.ToDegrees) + aside);
    }
}
