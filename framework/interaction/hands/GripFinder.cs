namespace QuillfenVR;

/// <summary>Finds how a hand would hold a thing: a stick in the fist, a plate at its rim, a ball in the palm, a mug by its handle.</summary>
/// <remarks>
/// It tries the ways to hold each of the thing's colliders, and takes the one that is nearest to how the hand is already and
/// has room for the palm. Directions in the hand are those of the left one; the right one is its mirror image.
/// </remarks>
internal static class GripFinder
{
    private const float PalmHeight = 0.019f, PalmThickness = 0.013f;
    private const float FarthestPart = 0.16f, FarthestReach = 0.3f;
    private const float ThickestRim = 0.022f, ThickestCard = 0.005f, NarrowestRim = 0.024f, ThickestBar = 0.066f, LargestLump = 0.08f;
    private const float HalfHandWidth = 0.04f, LeastSlant = 14f, MostSlant = 42f, RimSlant = 40f;
    private const int TurnsAroundBar = 5;
    private const float TurnStep = 30f;

    private const float LargestHidden = 0.045f, LargestFruit = 0.06f, LargestShown = 0.1f; // metres
    private const float PalmUp = 0.5f, FingersUp = 0.3f, FingersDown = 0.55f, BackAside = 0.5f; // for each metre aside, ahead, ahead and up

    // What is as bad as one of these is as bad as the other.
    private const float FarMetres = 0.1f, FarDegrees = 70f, EasyBend = 40f, HardBend = 8f,
        ThickMetres = 0.028f, ThumbBelow = 0.5f, ThumbBehind = 1f, ArmOverIt = 2f, Blocked = 1.5f;

    private static readonly Vector3 BarInHand = new(0f, 0f, 0.034f),
        RimInHand = new(0f, 0.009f, 0.02f),
        CardInHand = new(0.02f, 0.005f, 0.107f),
        PinchInHand = new(0.05f, 0f, 0.08f),
        AtFingertips = new(0.035f, -0.015f, 0.125f);

    /// <summary>Where there has to be room: the palm, its heel, the wrist, and the root of the thumb.</summary>
    private static readonly Vector3[] Flesh =
    [
        new(0f, 0f, 0.005f), new(0.025f, 0f, 0.02f), new(-0.025f, 0f, 0.02f), new(0f, 0f, -0.03f), new(0f, 0f, -0.08f), new(0.042f, -0.018f, -0.014f)
    ];

    /// <summary>Where the right arm bends, as seen from the eyes of a player who looks straight ahead.</summary>
    private static readonly Vector3 RightElbow = new(0.27f, -0.55f, 0f);

    /// <summary>Where a player's elbow is. Side is 1 for a left and -1 for a right arm.</summary>
    public static Vector3 Elbow(Vector3 eyes, Vector3 view, float side) =>
        eyes + (Quaternion.LookRotation(new Vector3(view.x, 0f, view.z)) * new Vector3(RightElbow.x * -side, RightElbow.y, RightElbow.z));

    /// <summary>The pose of a hand at the end of an arm.</summary>
    public readonly record struct Grip(Vector3 Position, Quaternion Rotation, float Side, Vector3 Elbow)
    {
        public Vector3 Forward => Rotation * Vector3.Forward;
        public Vector3 Up => Rotation * Vector3.Up;
        public Vector3 At(Vector3 inHand) => Position + (Rotation * new Vector3(inHand.x * Side, inHand.y, inHand.z));
    }

    /// <summary>The best way for a hand to hold a thing; null where nothing is near enough.</summary>
    /// <param name="thing">Its solid parts.</param>
    /// <param name="isShown">Held like a little thing, though a fist would not hide all of it.</param>
    /// <param name="isLow">Right above a table: a little thing is held from behind, as no hand has room below it.</param>
    /// <param name="isFixed">Nobody lifts it to look at it: right above a table, the hand lies on it, as on the dial of a stove.</param>
    public static Grip? Find(in Grip hand, List<Collider> thing, bool isShown = false, bool isLow = false, bool isFixed = false)
    {
        var search = new Search(hand, thing);
        if (!(isLow && isFixed) && FindLittle(thing, isShown) is { center: var middle })
        {
            if (isLow) search.TryPinchFromBehind(middle);
            else search.TryPinch(middle);
            return search.Best;
        }
        float nearest = FarthestReach;
        var there = Vector3.Zero;
        foreach (var part in thing)
        {
            var way = part.ClosestPoint(search.Palm) - search.Palm;
            if (way.Length < FarthestPart) search.Try(new Block(part));
            if (way.Length < nearest) (nearest, there) = (way.Length, way);
        }
        // The hand is below a table, say, on which the thing stays.
        return search.Best is null && nearest is > FarthestPart and < FarthestReach ? Find(hand with { Position = hand.Position + there }, thing) : search.Best;
    }

    /// <summary>All of what a fist would hide; null for anything larger.</summary>
    public static Bounds? FindLittle(List<Collider> thing, bool isShown)
    {
        float largest = isShown ? LargestShown : thing is [{ IsRound: true }] ? LargestFruit : LargestHidden;
        Bounds? whole = null;
        foreach (var part in thing)
        {
            var bounds = whole ?? part.Bounds;
            bounds.Encapsulate(part.Bounds);
            whole = bounds;
        }
        return whole is { } all && all.extents.Largest < largest ? all : null;
    }

    /// <summary>The box around a collider, along its own axes; the longest is the first.</summary>
    private readonly struct Block
    {
        public readonly Vector3 Center, Long, Broad, Flat;
        public readonly float HalfLong, HalfBroad, HalfFlat;

        public Block(Collider part)
        {
            var (place, box) = (part.Transform, part.LocalBounds);
            var half = box.extents;
            Center = place.ToWorldPoint(box.center);
            Span<(float Half, Vector3 Axis)> sides =
            [
                (half.x * place.WorldScale.x, place.Right), (half.y * place.WorldScale.y, place.Up), (half.z * place.WorldScale.z, place.Forward),
            ];
            sides.Sort(static (a, b) => b.Half.CompareTo(a.Half));
            (HalfLong, Long) = sides[0];
            (HalfBroad, Broad) = sides[1];
            (HalfFlat, Flat) = sides[2];
        }
    }

    private struct Search(Grip hand, List<Collider> thing)
    {
        private float least = float.PositiveInfinity;

        public Grip? Best { get; private set; }
        public readonly Vector3 Palm => hand.At(new Vector3(0f, -PalmHeight, 0.02f));

        public void Try(in Block part)
        {
            if (part.HalfFlat <= ThickestRim && part.HalfBroad >= NarrowestRim && part.HalfBroad > part.HalfFlat * 2.2f) TryRims(part);
            else if (part.HalfBroad <= ThickestBar && part.HalfLong > part.HalfBroad * 1.03f) TryBar(part);
            else if (part.HalfLong <= LargestLump) TryLump(part);
            else TryAsItIs(part);
        }

        /// <summary>The fist closes around it, with the thumb at either end, and the arm on whichever side there is room.</summary>
        private void TryBar(in Block part)
        {
            var bar = part.Long;
            float along = Math.Clamp(Vector3.Dot(Palm - part.Center, bar), -1f, 1f) is var near && part.HalfLong > HalfHandWidth
                ? Math.Clamp(near, HalfHandWidth - part.HalfLong, part.HalfLong - HalfHandWidth) : 0f;
            var middle = part.Center + (bar * along);
            var nearestUp = Vector3.ProjectOnPlane(hand.Up, bar).Normalized;
            if (nearestUp == Vector3.Zero) nearestUp = Vector3.ProjectOnPlane(hand.Forward, bar).Normalized;
            // A stick lies across the palm as it likes, a glass doesn't.
            float mostSlant = part.HalfBroad < 0.025f ? MostSlant : 0f;
            for (int turn = -TurnsAroundBar; turn <= TurnsAroundBar; turn++)
            {
                var up = Quaternion.AngleAxis(turn * TurnStep, bar) * nearestUp;
                for (int end = -1; end <= 1; end += 2)
                {
                    var fingers = Vector3.Cross(bar * (end * hand.Side), up);
                    var slanted = Vector3.RotateTowards(fingers, bar * end, mostSlant);
                    if (mostSlant > 0f)
                        fingers = Vector3.RotateTowards(fingers, slanted, Math.Clamp(Vector3.Angle(fingers, Vector3.ProjectOnPlane(hand.Forward, up)), LeastSlant, mostSlant));
                    float cost = (part.HalfBroad / ThickMetres) + (MathF.Max(0f, -Vector3.Dot(bar * end, hand.Forward)) * ThumbBehind);
                    Consider(Quaternion.LookRotation(fingers, up), Surface(middle, up, part.HalfFlat), BarInHand, cost);
                }
            }
        }

        /// <summary>Thumb on one face, fingers on the other.</summary>
        private void TryRims(in Block part)
        {
            TryRim(part, part.Long, part.HalfLong, part.Broad, part.HalfBroad);
            TryRim(part, part.Broad, part.HalfBroad, part.Long, part.HalfLong);
        }

        private void TryRim(in Block part, Vector3 across, float halfAcross, Vector3 rim, float halfRim)
        {
            // A photo is held by the fingertips, or they would cover what it shows.
            var inHand = thing is [_] && part.HalfFlat < ThickestCard ? CardInHand : RimInHand;
            float most = MathF.Max(halfRim - HalfHandWidth, 0f), along = Math.Clamp(Vector3.Dot(Palm - part.Center, rim), -most, most);
            for (int end = -1; end <= 1; end += 2)
            {
                var edge = part.Center + (rim * along) + (across * (halfAcross * end));
                float overIt = MathF.Max(0f, -Vector3.Dot(across * end, (hand.Elbow - edge).Normalized)) * ArmOverIt;
                for (int face = -1; face <= 1; face += 2)
                {
                    var up = part.Flat * face;
                    var fingers = Vector3.RotateTowards(across * -end, Vector3.ProjectOnPlane(hand.Forward, up).Normalized, RimSlant);
                    Consider(Quaternion.LookRotation(fingers, up), edge + (up * part.HalfFlat), inHand, overIt + (up.y > 0f ? ThumbBelow : 0f));
                }
            }
        }

        /// <summary>Into the palm, from where the hand is, or from above.</summary>
        private void TryLump(in Block part)
        {
            TryLump(part, hand.Up);
            TryLump(part, (hand.Position - part.Center).Normalized);
        }

        private void TryLump(in Block part, Vector3 up) =>
            Consider(Quaternion.LookRotation(Vector3.ProjectOnPlane(hand.Forward, up), up), Surface(part.Center, up, part.HalfFlat), BarInHand, part.HalfBroad / ThickMetres);

        /// <summary>Between thumb and fingers, with the palm to the side: what is little shows above them.</summary>
        public void TryPinch(Vector3 middle)
        {
            var ahead = MathUtils.SetY(hand.Forward, 0f).Normalized;
            var up = ((Vector3.Cross(Vector3.Up, ahead) * -hand.Side) + (Vector3.Down * PalmUp)).Normalized;
            var fingers = Vector3.ProjectOnPlane(ahead + (Vector3.Up * FingersUp), up).Normalized;
            Consider(Quaternion.LookRotation(fingers, up), Surface(middle, up, 0f), PinchInHand, 0f);
        }

        /// <summary>Between thumb and fingers, with the back of the hand up, and the wrist above the table.</summary>
        public void TryPinchFromBehind(Vector3 middle)
        {
            var ahead = MathUtils.SetY(hand.Forward, 0f).Normalized;
            var aside = Vector3.Cross(Vector3.Up, ahead) * -hand.Side;
            var fingers = (ahead + (Vector3.Down * FingersDown)).Normalized;
            var up = Vector3.ProjectOnPlane(Vector3.Up + (aside * BackAside), fingers).Normalized;
            Consider(Quaternion.LookRotation(fingers, up), middle, AtFingertips, 0f);
        }

        /// <summary>What is too large for a hand gets the palm laid on it.</summary>
        private void TryAsItIs(in Block part)
        {
            var palm = Palm;
            var (there, distance) = (palm, FarthestPart);
            foreach (var collider in thing)
            {
                var point = collider.ClosestPoint(palm);
                if (Vector3.Distance(point, palm) < distance) (there, distance) = (point, Vector3.Distance(point, palm));
            }
            Consider(hand.Rotation, there, new Vector3(0f, 0f, 0.02f), 2f);
        }

        /// <summary>Where the palm would touch the thing above a point inside.</summary>
        private readonly Vector3 Surface(Vector3 inside, Vector3 up, float usually)
        {
            const float From = 0.12f;
            float highest = usually;
            foreach (var collider in thing)
                if (collider.Raycast(inside + (up * From), -up, out var hit, From)) highest = MathF.Max(highest, From - hit.Distance);
            return inside + (up * highest);
        }

        /// <param name="rotation">Of the hand.</param>
        /// <param name="surface">The spot on the thing that touches the palm.</param>
        /// <param name="inHand">Where on the palm that is.</param>
        /// <param name="cost">How bad a hold it is, wherever the hand comes from.</param>
        private void Consider(Quaternion rotation, Vector3 surface, Vector3 inHand, float cost)
        {
            inHand.y -= PalmHeight;
            var grip = hand with { Position = surface - (rotation * new Vector3(inHand.x * hand.Side, inHand.y, inHand.z)), Rotation = rotation };
            float turn = Quaternion.Angle(rotation, hand.Rotation) / FarDegrees;
            cost += (Vector3.Distance(grip.Position, hand.Position) / FarMetres) + (turn * turn); // a little is nothing, a lot breaks the wrist
            float bend = MathF.Max(0f, Vector3.Angle(hand.Elbow - grip.Position, -grip.Forward) - EasyBend) / FarDegrees;
            cost += HardBend * bend * bend;
            foreach (var spot in Flesh)
            {
                if (cost >= least) return;
                if (IsInside(grip.At(spot))) cost += Blocked;
            }
            if (cost < least) (Best, least) = (grip, cost);
        }

        private readonly bool IsInside(Vector3 point)
        {
            foreach (var collider in thing)
                if ((collider.ClosestPoint(point) - point).LengthSquared < PalmThickness * PalmThickness) return true;
            return false;
        }
    }
}
