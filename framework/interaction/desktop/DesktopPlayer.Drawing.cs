namespace QuillfenVR;

// A slingshot is held out towards what the player points at. While it is used the other hand draws it, and then lets go.
public partial class DesktopPlayer
{
    private const float SecondsToDraw = 0.45f, AtBand = 0.07f, FarthestMark = 45f; // metres, but for the first

    private static readonly Vector3 HeldOut = new(0.08f, -0.2f, 0.5f);

    private float drawn; // the share of the longest draw

    /// <summary>False for anything else, and over what is near: there it is put down.</summary>
    private bool AimSlingshot(DesktopHand hand, in Aim aim, float seconds)
    {
        if (hand.Held.Get<IDrawnByOtherHand>() is not { } slingshot || (aim.Touches && drawn == 0f && !controls.use.IsDown && aim.Hit.Normal.y > MostlyUp)) return false;

        slingshot.Mark = FindMark(aim.Way);
        isHandAtPointer = false; // the fork stands beside the mark
        LeanTowards(Shoulder(hand), null);
        hand.Follow(Eyes + (HeadRotation * hand.OnItsSide(HeldOut)), Quaternion.LookRotation(aim.Way, Vector3.Up), seconds);
        return true;
    }

    /// <summary>Past all that is near: also past what lies in the band.</summary>
    private Vector3 FindMark(Vector3 way)
    {
        var (from, direction) = (rig.Origin.ToWorldPoint(Eyes), rig.Origin.ToWorldDirection(way));
        int count = Physics.RaycastAll(from, direction, hits, FarthestMark, Hittable);
        float nearest = FarthestMark;
        for (int i = 0; i < count; i++)
            if (hits[i].Distance > NearestAim && !IsHeld(hits[i].Collider)) nearest = MathF.Min(nearest, hits[i].Distance);
        return from + (direction * nearest);
    }

    /// <summary>True while the other hand is busy with it.</summary>
    private bool DrawSlingshot(DesktopHand hand, float seconds)
    {
        if (Hand.Held == null || Hand.Held.Get<IDrawnByOtherHand>() is not { } slingshot || !controls.use.IsDown)
        {
            if (drawn > 0f) hand.KeepsHold = false;
            drawn = 0f;
            return false;
        }
        var rest = rig.Origin.ToLocalPoint(slingshot.Draw.origin);
        var back = rig.Origin.ToLocalDirection(slingshot.Draw.direction) * slingshot.LongestDraw;
        var rotation = Quaternion.LookRotation(-back, Vector3.Up) * Quaternion.Euler(0f, 0f, -80f * hand.SideSign);
        hand.Guide.IsSoft = true;
        if (drawn == 0f)
        {
            hand.Follow(rest, rotation, seconds);
            if (Vector3.Distance(hand.Position, rest) > AtBand) return true;

            if (hand.Held == null) slingshot.Load(hand.Interaction);
        }
        hand.KeepsHold = true;
        drawn = MathF.Min(1f, drawn + (seconds / SecondsToDraw));
        hand.Follow(rest + (back * drawn), rotation, seconds);
        return true;
    }
}
