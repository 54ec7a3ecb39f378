using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>What the player points at, and what is chosen from afar, without a hand.</summary>
internal sealed class Pointing(DesktopPlayer player)
{
    private const float OverLeader = 0.2f, BehindRim = 0.25f, IntoGlass = 0.002f, OnFace = 0.12f; // metres
    private const float FarthestPicture = 3f, LongestPart = 0.15f; // metres
    private const float WidestRing = 0.03f, RingShare = 0.5f; // metres, and of half a button, beyond its collider
    private const float AroundSlot = 0.08f; // metres from its middle
    private const float MostSway = 10f; // degrees
    private const float MostAslant = 0.2f; // a board is hardly seen
    private const float DotDistance = 0.12f; // nearer than the options, which would hide it

    /// <summary>Until the player has taken a first thing, nobody overlooks it.</summary>
    private const float SizeAtFirst = 2.2f;

    /// <summary>A hat passes through a statue's head, but who points there means it.</summary>
    private static readonly int Seen = Touchable | LayerSettings.Mask("Head");

    private readonly Collider[] inTheWay = new Collider[32];

    private GrabbableItem leader; // of what the player points at, as a screen's mouse
    private bool hasDot; // no hand shows where the pointer is
    private bool hasTaken;

    private (Vector3 Place, Vector3 Head, Quaternion Turn)? spot; // under the pointer, in the play space, and how the player stood
    private (PickupableItem Item, Vector3 Place)? offer; // under the pointer when the mouse last moved, and where on it

    /// <summary>The line of sight from the eyes through the pointer, in the play space.</summary>
    public Ray Ray { get; private set; }

    /// <summary>The same, but to what a click there chooses, as a colour, if the pointer has just missed it.</summary>
    public Ray ToChosen { get; private set; }

    /// <summary>What is meant there.</summary>
    public Aim See()
    {
        var (eye, way) = (player.Eyes, player.Sight(player.View.Pointer));
        Ray = ToChosen = new Ray(eye, way);
        var aim = StayOnOffer(Mean(FindSeen(eye, way)));
        if (aim.Touches && TakesClicks(aim.Hit.Collider)) ToChosen = new Ray(eye, (aim.Hit.Point - eye).Normalized);
        hasDot = leader != null;
        return aim;
    }

    /// <summary>For who steers with both hands, and takes nothing.</summary>
    public void OnlyPoint()
    {
        Ray = ToChosen = new Ray(player.Eyes, player.Sight(player.View.Pointer));
        hasDot = player.Travelling.IsChoosing;
        ShowDot();
    }

    public void NeedDot() => hasDot = true;

    public void ShowDot()
    {
        hasTaken |= player.Hand.Held != null;
        player.Dot.SceneObject.SetActive(hasDot);
        player.Dot.LocalScale = Vector3.One * (hasTaken ? 1f : SizeAtFirst);
        player.Dot.LocalPosition = player.HeadRotation.Inverse * Ray.direction * DotDistance;
    }

    /// <summary>Who bends towards something small still points at it when they click.</summary>
    public void StayOn(Vector3 place) => spot = (place, player.HeadPosition, player.HeadRotation);

    /// <summary>Away from what the player has just pointed at, though they leave the mouse alone.</summary>
    public void Jump(Vector2 pointer) => (player.View.Pointer, spot) = (pointer, null);

    /// <summary>The pointer of who leaves the mouse alone stays there while they bend towards it, and back.</summary>
    public void StayOnSpot()
    {
        if (spot is not var (place, head, turn)
            || player.View.IsPushed
            || (head != player.HeadPosition && !player.Walking.GoesThere)
            || (turn != player.HeadRotation && player.View.Watched is null))
        {
            spot = null;
            return;
        }
        spot = (place, head, player.HeadRotation);
        var seen = player.HeadRotation.Inverse * (place - player.Eyes);
        if (seen.z < NearestHold) return;

        // Once a lever has turned the view to what it leads, the lever itself may be at the edge of the picture.
        var room = player.Walking.GoesThere ? player.View.RoomToPoint(player.Camera.Aspect) : new Vector2(player.Camera.Aspect, 1f);
        var wanted = new Vector2(seen.x, seen.y) / (seen.z * player.SlopeOfView);
        player.View.Pointer = new Vector2(Math.Clamp(wanted.x, -room.x, room.x), Math.Clamp(wanted.y, -room.y, room.y));
        if (player.Walking.GoesThere) player.View.Follow(wanted - player.View.Pointer); // what is on the ground comes to lie before the feet
        player.Posture.IgnorePointer();
    }

    /// <summary>What a host holds out goes up and down with him. Who leaves the mouse alone still means it.</summary>
    private Aim StayOnOffer(in Aim aim)
    {
        if (player.View.IsPushed || offer is not { Item: { IsOffered: true } item, Place: var place })
        {
            offer = player.Hand.Held == null && aim.Touches && ItemAt(aim.Hit) is PickupableItem { IsOffered: true } seen
                ? (seen, seen.Transform.ToLocalPoint(player.Origin.ToWorldPoint(aim.Hit.Point))) : null;
            return aim;
        }
        var inWorld = item.Transform.ToWorldPoint(place);
        return Vector3.Angle(player.Origin.ToLocalPoint(inWorld) - aim.Eye, aim.Way) < MostSway && LooksAt(inWorld, aim.Eye, out var hit) && ItemAt(hit) == item
            ? aim with { Touches = true, Hit = hit } : aim;
    }

    /// <summary>The player points at a screen, and bends towards its mouse.</summary>
    public bool MeansLeader => leader != null;

    /// <summary>It stays in the hand without the button, which may be up again before the hand is there.</summary>
    public bool IsTakingLeader => player.Hand.Held == null && leader != null && player.Clicks.Item == leader && player.Clicks.IsRecent;

    /// <summary>Hands go through hosts, but nobody means what is hidden behind one, as the back of their hat's brim.
    /// Who lies there is touched like any other thing.</summary>
    private Aim FindSeen(Vector3 eye, Vector3 way)
    {
        bool touches = FindInside(eye, way, out var hit, Seen);
        bool isBehind = player.FindSurface(eye, way, out var host, touches ? Vector3.Distance(eye, hit.Point) : FarthestSight, Hosts)
            && Greeting.IsHost(host)
            && !(touches && Greeting.IsHost(hit) && Vector3.Distance(hit.Point, host.Point) < OnFace);
        return isBehind ? new Aim(eye, way, Greeting.IsLying(host.Transform), host) : new Aim(eye, way, touches, hit);
    }

    /// <summary>The first surface, or what an empty hand would take from behind it.</summary>
    private bool FindInside(Vector3 eye, Vector3 way, out RayHit hit, int layers = 0)
    {
        if (!player.FindSurface(eye, way, out hit, layers: layers)) return false;

        if (player.Hand.Held == null
            && hit.Collider.TryGet(out MeansInside _)
            && player.FindSurface(hit.Point + (way * IntoGlass), way, out var inside, BehindRim)
            && IsThing(inside))
        {
            hit = inside;
        }
        return true;
    }

    /// <summary>Whoever points a thumb's width beside something small or a button, or through a banana's bend, means it; and at a screen, its mouse.</summary>
    private Aim Mean(in Aim aim)
    {
        var screen = aim.Touches && aim.Hit.Body is null ? aim.Hit.Collider.GetAbove<ILedFromAfar>() : null;
        leader = null;
        if (!aim.Touches || (player.Hand.Held != null && player.Hand.Held.Get<ILeadsPointer>() is null && player.Taken.IsUnmoved(aim))) spot = null;
        else if (player.Hand.Held != null || screen?.Leader != null) spot ??= (aim.Hit.Point, player.HeadPosition, player.HeadRotation);
        if (player.Hand.Held == null
            && aim.Touches
            && player.Pairs.FindOwnGrip(ItemAt(aim.Hit)) is { } grip
            && LooksAt(grip.Transform.Position, aim.Eye, out var hold))
        {
            return aim with { Hit = hold };
        }

        if (player.Hand.Held != null) return aim;
        if (aim.Touches
            && aim.Hit.Collider.TryGet(out MeansThing sign)
            && sign.IsMeant
            && LooksAt(sign.Middle, aim.Eye, out var thing)
            && sign.IsPartOfThing(thing.Collider))
        {
            return aim with { Hit = thing };
        }

        if (aim.Touches && TakesClicks(aim.Hit.Collider)) return aim;
        if (aim.Touches && (aim.Hit.Body is not null || ItemAt(aim.Hit) != null)) return FindHangingAt(aim);

        var meant = FindSmall(aim);
        if (meant == aim) meant = FindPictured(aim);
        if (screen?.Leader == null
            || meant != aim
            || !player.FindSurface(player.Origin.ToLocalPoint(screen.Leader.Transform.Position) + (Vector3.Up * OverLeader), Vector3.Down, out var top, OverLeader))
        {
            return meant;
        }

        leader = screen.Leader;
        return aim with { Hit = top };
    }

    /// <summary>Between two lenses one means the glasses, and not the rack on which they hang; and
    /// nobody takes a rod from themselves with a fish on it, also where the rod hides the fish.</summary>
    private Aim FindHangingAt(in Aim aim)
    {
        if (ItemAt(aim.Hit) is not { } rack) return FindInSlot(aim);

        bool isOwn = rack == player.OtherHand.Held;
        if (!isOwn && !IsTethered(rack)) return aim;
        if (isOwn && player.FindSurface(aim.Eye, aim.Way, out var hidden, aim.Hit.Distance + BehindRim, rack: rack)) return aim with { Hit = hidden };

        var meant = FindSmall(aim);
        return HangsOn(meant.Hit.Collider, rack) ? meant : aim;
    }

    /// <summary>In the open backpack all of a slot means what it holds.</summary>
    private Aim FindInSlot(in Aim aim)
    {
        if (aim.Hit.Collider.GetAbove<MeansTaking>().Alive?.Get<AttachItem>() is not { } pack) return aim;

        var place = player.Origin.ToWorldPoint(aim.Hit.Point);
        var slot = pack.AttachPoints.Where(static p => p.IsActive).MinBy(p => Vector3.Distance(p.Transform.Position, place));
        if (slot?.FirstAttachedItem.Alive is not { } thing || Vector3.Distance(slot.Transform.Position, place) > AroundSlot * player.Scale) return aim;

        return thing.PhysicsItem.AllColliders.MinBy(c => Vector3.Distance(c.ClosestPoint(place), place)) is { } part
            && Shows(Vector3.Lerp(part.ClosestPoint(place), part.Bounds.center, 0.2f), thing.GrabbableItem, aim.Eye, out var hit)
            ? aim with { Hit = hit } : aim;
    }

    /// <summary>Also what is hard to hold, as a bucket's handle or a lid's corner, belongs to its thing; and so does the gap between the arms of glasses.</summary>
    private Aim FindPictured(in Aim aim)
    {
        var (from, way) = (player.Origin.ToWorldPoint(aim.Eye), player.Origin.ToWorldDirection(aim.Way));
        float nearest = aim.Hit.Collider is null ? FarthestPicture : (Vector3.Distance(aim.Eye, aim.Hit.Point) + (aim.Touches ? 0f : OnFace)) * player.Scale;
        int count = Physics.OverlapCapsule(from + (way * NearestHold), from + (way * MathF.Min(nearest, FarthestPicture)), LongestPart, inTheWay, Touchable);
        var meant = aim;
        Component last = null;
        float distance = float.PositiveInfinity, inGap = MathF.BitDecrement(nearest); // what has its picture there comes first
        for (int i = 0; i < count; i++)
        {
            if (ThingOn(inTheWay[i]) is not { } thing || player.IsHeld(inTheWay[i])) continue;

            if (thing != last) (last, distance) = (thing, MathF.Min(DistanceOfPicture(thing, from, way), HasInGap(thing, aim) ? inGap : float.PositiveInfinity));
            if (distance >= nearest) continue;

            // Its middle may be hidden, or past the edge of what is long.
            var beside = Vector3.Lerp(inTheWay[i].ClosestPoint(from + (way * distance)), inTheWay[i].Bounds.center, 0.2f);
            if (Shows(inTheWay[i].Bounds.center, thing, aim.Eye, out var hit) || Shows(beside, thing, aim.Eye, out hit))
                (nearest, meant) = (distance, aim with { Touches = true, Hit = hit });
        }
        return meant;
    }

    /// <summary>The pointer is on what one sees between the parts of a thing that says so.</summary>
    private bool HasInGap(Component thing, in Aim aim) =>
        aim.Touches
        && thing is PickupableItem { PhysicsItem: { } item }
        && thing.TryGet(out MeansGap _)
        && item.LocalBounds.Contains(item.Transform.ToLocalPoint(player.Origin.ToWorldPoint(aim.Hit.Point)));

    private bool Shows(Vector3 inWorld, Component thing, Vector3 eye, out RayHit hit) => LooksAt(inWorld, eye, out hit) && ThingOn(hit.Collider) == thing;

    /// <summary>What a click there would take, move or press.</summary>
    private static Component ThingOn(Collider collider) => ItemOn(collider) ?? (Component)collider.Body?.Get<PushableButton>();

    private static float DistanceOfPicture(Component thing, Vector3 from, Vector3 way)
    {
        float nearest = float.PositiveInfinity;
        if (thing.Get<HighlightModel>() is not { } model) return thing.Get<MeshRenderer>() is { } only ? DistanceOf(only, from, way) : nearest;

        foreach (var picture in model.MeshFilters) nearest = MathF.Min(nearest, DistanceOf(picture, from, way));
        return nearest;
    }

    public static float DistanceOf(MeshRenderer picture, Vector3 from, Vector3 way)
    {
        if (!picture || !picture.IsActive || picture.Mesh is not { } mesh) return float.PositiveInfinity;

        var (start, end) = (picture.Transform.ToLocalPoint(from), picture.Transform.ToLocalPoint(from + way));
        return mesh.IsMetBy(new Ray(start, end - start), out float distance) ? distance / Vector3.Distance(start, end) : float.PositiveInfinity;
    }

    /// <summary>A colour, say, which has no body and is no item.</summary>
    private static bool TakesClicks(Collider thing) => thing.GetAbove<ITakesClicks>() is not null;

    private bool LooksAt(Vector3 inWorld, Vector3 eye, out RayHit hit) =>
        player.FindSurface(eye, (player.Origin.ToLocalPoint(inWorld) - eye).Normalized, out hit);

    /// <summary>Of the board in which a button sits, and behind which it goes on.</summary>
    private static float DistanceOfFront(PushableButton button, Vector3 from, Vector3 way)
    {
        var (place, into) = (button.Transform.Position - from, button.PushDirection);
        float straight = Vector3.Dot(way, into);
        return straight > MostAslant ? Vector3.Dot(place, into) / straight : Vector3.Dot(place, way);
    }

    /// <summary>How far a button's cap and the ring around it reach beyond its collider.</summary>
    private static float RingAround(Vector3 halfSize) => MathF.Min(WidestRing, RingShare * MathF.Min(halfSize.x, MathF.Min(halfSize.y, halfSize.z)));

    /// <summary>Whoever clicks at a host's face waves, and doesn't mean the hat above it.</summary>
    private static bool IsWornByPointedAt(Collider thing, in Aim aim) =>
        !aim.Touches && aim.Hit.Collider is { } host && thing.Transform.IsBelow(host.Transform);

    /// <summary>Means also what is small and only almost under the pointer.</summary>
    public Aim FindSmall(in Aim aim)
    {
        var (eye, localWay) = aim;
        float distance = aim.Hit.Collider is not null ? Vector3.Distance(aim.Eye, aim.Hit.Point) * player.Scale : FarthestSight;
        var (from, way) = (player.Origin.ToWorldPoint(aim.Eye), player.Origin.ToWorldDirection(aim.Way));
        int count = Physics.OverlapCapsule(
            from + (way * NearestHold), from + (way * (distance + BehindRim)),
            (ThumbWidth * (distance + player.Posture.Lean.Length)) + WidestRing, inTheWay, Touchable);
        var meant = aim;
        float least = ThumbWidth;
        for (int i = 0; i < count; i++)
        {
            var item = ItemOn(inTheWay[i]); // what lies in a holder has no body of its own
            if (!(IsLoose(inTheWay[i].Body) || IsButton(inTheWay[i].Body) || item is PickupableItem || TakesClicks(inTheWay[i]))
                || player.IsHeld(inTheWay[i])
                || inTheWay[i].Bounds.Size.Length > LargestMeant
                || IsWornByPointedAt(inTheWay[i], aim))
            {
                continue;
            }

            var middle = inTheWay[i].Bounds.center - from;
            var button = inTheWay[i].Body?.Get<PushableButton>();
            float away = button == null ? Vector3.Dot(middle, way) : DistanceOfFront(button, from, way);
            var seen = inTheWay[i].ClosestPoint(from + (way * away)) - from;
            var within = Vector3.Lerp(seen, middle, 0.2f);
            if (button != null)
            {
                // Its side sinks out of sight while it is pressed.
                Shows(seen, inTheWay[i].ClosestPoint(from + within - button.PushDirection) - from, inTheWay[i], item, RingAround(inTheWay[i].Bounds.extents));
                continue;
            }
            // Of a ball in a bowl one may see only the top.
            if (!Shows(seen, within, inTheWay[i], item))
                Shows(middle + (Vector3.Up * (inTheWay[i].Bounds.extents.y * 0.8f)), null, inTheWay[i], item);
        }
        return meant;

        bool Shows(Vector3 spot, Vector3? within, Collider part, GrabbableItem item, float ring = 0f)
        {
            float aside = (Vector3.ProjectOnPlane(spot, way).Length - ring) / (spot.Length + player.Posture.Lean.Length);
            if (aside >= least
                || !FindInside(eye, player.Origin.ToLocalDirection((within ?? spot).Normalized), out var hit)
                || hit.Body != part.Body
                || ItemAt(hit) != item
                || (hit.Body is null && item == null && hit.Collider != part))
            {
                return false;
            }

            (least, meant) = (aside, new(eye, localWay, true, hit));
            return true;
        }
    }
}
