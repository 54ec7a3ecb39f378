using static QuillfenVR.Desktop.Measures;

namespace QuillfenVR.Desktop;

/// <summary>A slingshot is held out towards what the player points at. When it is used the other hand
/// draws it, all the way also for a short tap, and then lets go.</summary>
internal sealed class Shooting(DesktopPlayer player)
{
    private const float SecondsToDraw = 0.45f, AtBand = 0.07f; // and metres
    public const float FarthestMark = 45f;
    private const float FullyDrawn = 1.5f;

    private static readonly Vector3 HeldOut = new(0.08f, -0.2f, 0.5f);

    private readonly RayHit[] hits = new RayHit[64];

    private float drawn; // the share of the longest draw, and more until the hand has come after
    private bool isDrawing;

    /// <summary>False for anything else, and over what is near: there it is put down.</summary>
    public bool Lead(DesktopHand hand, in Aim aim, Quaternion turn, float seconds)
    {
        if (hand.Held.Get<IDrawnByOtherHand>() is not { } slingshot
            || (aim.Touches && !isDrawing && !player.Controls.use.IsDown && aim.Hit.Normal.y > MostlyUp))
        {
            return false;
        }

        slingshot.Mark = FindMark(aim.Way);
        player.Pointing.NeedDot(); // the fork stands beside the mark
        player.Posture.LeanTowards(player.Shoulder(hand), null);
        hand.Follow(player.Eyes + (player.HeadRotation * hand.OnItsSide(HeldOut)), Quaternion.LookRotation(aim.Way, Vector3.Up), seconds);
        return true;
    }

    /// <summary>Past all that is near: also past what lies in the band.</summary>
    public Vector3 FindMark(Vector3 way)
    {
        var (from, direction) = (player.Origin.ToWorldPoint(player.Eyes), player.Origin.ToWorldDirection(way));
        int count = Physics.RaycastAll(from, direction, hits, FarthestMark, Hittable);
        float nearest = FarthestMark;
        for (int i = 0; i < count; i++)
            if (hits[i].Distance > Throwing.NearestAim && !player.IsHeld(hits[i].Collider)) nearest = MathF.Min(nearest, hits[i].Distance);
        return from + (direction * nearest);
    }

    /// <summary>True while the other hand is busy with it.</summary>
    public bool Draw(DesktopHand hand, float seconds)
    {
        var slingshot = player.Hand.Held == null ? null : player.Hand.Held.Get<IDrawnByOtherHand>();
        isDrawing = slingshot is not null && (player.Controls.use.IsDown || (isDrawing && drawn < FullyDrawn));
        if (!isDrawing)
        {
            if (drawn > 0f) hand.LetGo();
            drawn = 0f;
            return false;
        }
        var rest = player.Origin.ToLocalPoint(slingshot.Draw.origin);
        var back = player.Origin.ToLocalDirection(slingshot.Draw.direction) * slingshot.LongestDraw;
        var rotation = Quaternion.LookRotation(-back, Vector3.Up) * Quaternion.Euler(0f, 0f, -80f * hand.SideSign);
        hand.Guide.IsSoft = true;
        if (drawn == 0f)
        {
            hand.Follow(rest, rotation, seconds);
            if (Vector3.Distance(hand.Position, rest) > AtBand) return true;

            if (hand.Held == null) slingshot.Load(hand.Interaction);
        }
        hand.HoldOn("it draws what the other hand holds out");
        drawn = MathF.Min(FullyDrawn, drawn + (seconds / SecondsToDraw));
        hand.Follow(rest + (back * MathF.Min(1f, drawn)), rotation, seconds);
        return true;
    }
}
