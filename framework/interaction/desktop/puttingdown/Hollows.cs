using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>Who points into a bowl, a basket or a jug, at its side or its rim, means to put things there.</summary>
internal sealed class Hollows(DesktopPlayer player)
{
    public const float Widest = 0.5f, Deepest = 0.45f;
    private const float Shallowest = 0.03f, ThickestWall = 0.08f, WallWithHandle = 0.13f, BelowRim = 0.01f;

    public static readonly Vector3[] ToWalls = [Vector3.Right, Vector3.Forward, Vector3.Left, Vector3.Back];

    private readonly RayHit[] hits = new RayHit[64];

    /// <summary>Where the middle of a held thing has room right over a hollow, in the play space.</summary>
    public bool Find(in RayHit hit, PhysicsItem held, out Vector3 opening)
    {
        var normal = player.Origin.ToWorldDirection(hit.Normal);
        var point = player.Origin.ToWorldPoint(hit.Point) + (Vector3.Down * BelowRim);
        float thickness = hit.Collider.GetAbove<LimitedIndirectGrabbableController>() == null ? ThickestWall : WallWithHandle;
        var beyondWall = normal.y > MostlyUp ? player.Origin.ToWorldDirection(player.Pointing.Ray.direction) : -normal;
        var acrossWall = MathUtils.SetY(beyondWall, 0f).Normalized * thickness;
        if (!FeelWalls(point + (normal * ItemOverSurface), hit.Body, held, out opening)
            && !FeelWalls(point + acrossWall, hit.Body, held, out opening)
            && !(normal.y > MostlyUp && FeelWalls(point - acrossWall, hit.Body, held, out opening)))
        {
            return false; // on its far rim
        }

        if (IsTooWideFor(opening, hit.Body, held)) return false;

        opening = player.Origin.ToLocalPoint(opening);
        return true;
    }

    /// <summary>However it is turned, it would only fall off the rim, as a shaker off a glass.</summary>
    private bool IsTooWideFor(Vector3 opening, Body body, PhysicsItem held)
    {
        var size = held.LocalBounds.extents;
        float width = MathF.Max(MathF.Min(size.x, size.y), MathF.Min(MathF.Max(size.x, size.y), size.z)); // neither its length nor its thickness
        var inside = opening + (Vector3.Down * (2f * BelowRim));
        foreach (var way in ToWalls)
            if (FindWall(inside, way, width, body, out _)) return true;
        return false;
    }

    /// <summary>There are walls on all sides of it, a floor not far below their rim, and nothing above.</summary>
    private bool FeelWalls(Vector3 from, Body body, PhysicsItem held, out Vector3 opening)
    {
        opening = from;
        Span<float> gaps = stackalloc float[ToWalls.Length];
        float rim = from.y;
        for (int i = 0; i < gaps.Length; i++)
        {
            if (!FindWall(from, ToWalls[i], Widest, body, out var wall)) return false;

            gaps[i] = wall.Distance;
            rim = MathF.Max(rim, wall.Collider.Bounds.Max.y);
        }
        var size = held.LocalBounds.extents;
        float room = size.Length * 0.72f;
        opening = new(Between(from.x, gaps[2], gaps[0]), rim, Between(from.z, gaps[3], gaps[1]));
        return rim - from.y < Deepest
            && FindWall(opening, Vector3.Down, Deepest, body, out var floor)
            && floor.Distance > Shallowest
            && floor.Point.y < from.y + (0.5f * BelowRim) // or it felt its way inside a table
            && !FindWall(MathUtils.SetY(opening, from.y), Vector3.Up, rim - from.y + (2f * room), body, out _); // an oven has a roof

        float Between(float at, float below, float above)
        {
            float middle = at + ((above - below) * 0.5f), play = MathF.Max(0f, ((above + below) * 0.5f) - room);
            return Math.Clamp(at, middle - play, middle + play);
        }
    }

    /// <summary>What is longer than the opening is wide, as a banana over a jar, goes in with one end first, or it would stay lying on the rim.</summary>
    public Quaternion UprightInto(DesktopHand hand, Vector3 opening, Body body, Quaternion rotation)
    {
        var size = hand.Held.PhysicsItem.LocalBounds.extents;
        int longest = size.x > size.y && size.x > size.z ? 0 : size.y > size.z ? 1 : 2;
        var axis = Vector3.Zero;
        axis[longest] = 1f;
        float length = size[longest], width = MathF.Max(size[(longest + 1) % 3], size[(longest + 2) % 3]);
        var along = rotation * hand.Interaction.TurnInGrip * axis;
        if (width > length * 0.5f || MathF.Abs(along.y) > MostlyUp) return rotation;

        var level = MathUtils.SetY(player.Origin.ToWorldDirection(along), 0f).Normalized;
        var over = player.Origin.ToWorldPoint(opening) + (Vector3.Down * (2f * BelowRim));
        bool fits = !FindWall(over, level, length, body, out _) && !FindWall(over, -level, length, body, out _);
        if (fits || FindWall(over, Vector3.Down, length, body, out _)) return rotation; // in a shallow one it would fall over

        // The hand comes to be before it or on its own side, and not behind it.
        if (Vector3.Dot(along, player.Heading * new Vector3(-hand.SideSign, 0f, 1f)) < 0f) along = -along;
        return Quaternion.FromTo(along, Vector3.Up) * rotation;
    }

    /// <summary>The nearest wall of the thing itself, or of the furniture there: what lies in it doesn't count, nor what stands around.</summary>
    private bool FindWall(Vector3 from, Vector3 way, float distance, Body body, out RayHit wall)
    {
        wall = default;
        int count = Physics.RaycastAll(from, way, hits, distance, Touchable);
        for (int i = 0; i < count; i++)
            if (!player.IsHeld(hits[i].Collider)
                && (hits[i].Body == body || (!IsThing(body) && !IsThing(hits[i].Body)))
                && (wall.Collider is null || hits[i].Distance < wall.Distance))
            {
                wall = hits[i];
            }
        return wall.Collider is not null;
    }
}
