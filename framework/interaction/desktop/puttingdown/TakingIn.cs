using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>What the thing under the pointer does with another: takes it in, holds it among others, or lets it roll off.</summary>
internal sealed class TakingIn(DesktopPlayer player)
{
    private const float LeastForSeveral = 0.06f; // metres: what comes on top of others would roll out of a dish

    private readonly Collider[] around = new Collider[32];
    private readonly RayHit[] under = new RayHit[48];

    /// <summary>What is put there is taken in, as by the flap of a bin. What a held shaker takes in doesn't count.</summary>
    public bool IsCollecting(Vector3 place)
    {
        int count = Physics.OverlapSphere(player.Origin.ToWorldPoint(place), PalmOverSurface, around, Touchable, triggers: true);
        for (int i = 0; i < count; i++)
            if (around[i].Bounds.Size.Length < 2f * LargestMeant
                && !player.IsHeld(around[i])
                && !IsTooNarrow(around[i])
                && around[i].TryGet(out BaseCollectionZone zone)
                && (zone.Get<BodyPartItemCollectionZone>() is null || zone.Get<PickupableItemCollectionZone>() is not null)) // and doesn't only wait for a hand
            {
                return true;
            }
        return false;
    }

    /// <summary>A bucket takes in no bowl, which would only slide off its rim.</summary>
    private bool IsTooNarrow(Collider zone) =>
        IsLoose(zone.Body) && player.Hand.Held is PickupableItem { PhysicsItem: { } held } && HalfWidth(held) > zone.Bounds.Size.Largest;

    /// <summary>It lies among others in something hollow, as the topmost fruit in a bowl, which makes room.</summary>
    public bool LiesInHollow(in RayHit hit, PhysicsItem held)
    {
        foreach (var floor in FindHollowsBelow(hit, held))
        {
            var inside = floor;
            inside.Point.y += LeastForSeveral; // over a crate's low front, too, it would roll out
            if (player.Hollows.Find(inside, held, out var opening)) return !FallsOverOthers(opening, floor.Body, held);
        }
        return false;
    }

    /// <summary>In a shallow one, as a pan, it would roll off what lies there: it goes beside that.</summary>
    public Aim? IntoGap(in Aim aim, PhysicsItem held)
    {
        var size = player.Room.SizeThere(held);
        foreach (var floor in FindHollowsBelow(aim.Hit, held))
        {
            foreach (var aside in Rings.Around(player.Heading * Vector3.Right, 0f, Clearance))
            {
                if (player.FindSurface(floor.Point + aside + (Vector3.Up * LeastForSeveral), Vector3.Down, out var gap, 2f * LeastForSeveral)
                    && gap.Body == floor.Body
                    && player.Hollows.Find(gap, held, out var opening)
                    && !HasOthers(opening with { y = gap.Point.y + size.y }, size, gap.Body))
                {
                    return aim with { Hit = gap };
                }
            }
        }
        return null;
    }

    /// <summary>The floors of what this thing lies in.</summary>
    private IEnumerable<RayHit> FindHollowsBelow(RayHit hit, PhysicsItem held)
    {
        int count = Physics.RaycastAll(player.Origin.ToWorldPoint(hit.Point), Vector3.Down, under, Hollows.Deepest, Touchable);
        under.AsSpan(0, count).Sort(static (a, b) => a.Distance.CompareTo(b.Distance));
        for (int i = 0; i < count; i++)
        {
            if (under[i].Body == hit.Body || player.IsHeld(under[i].Collider)) continue;

            var inside = player.InPlaySpace(under[i]);
            if (player.Hollows.Find(inside, held, out _)) yield return inside;
            if (!IsLoose(under[i].Body)) yield break; // what is farther down doesn't carry it
        }
    }

    /// <summary>What lies in the hollow makes room for one more fruit. What holds a drink is to stand, and would fall over on top of them,
    /// or between them and the rim. Where things are gathered, as on scales, it goes among them all the same.</summary>
    public bool FallsOverOthers(Vector3 opening, Body hollow, PhysicsItem held)
    {
        if (held.WorldItem.GetPropertyItem<FluidContainerController>() is null || IsCollecting(opening)) return false;

        var lower = player.Room.SizeThere(held);
        lower.y *= 0.5f;
        return HasOthers(opening + (Vector3.Down * lower.y), lower, hollow);
    }

    private bool HasOthers(Vector3 middle, Vector3 size, Body hollow)
    {
        int count = Physics.OverlapBox(player.Origin.ToWorldPoint(middle), size, player.Origin.Rotation, around, Touchable);
        for (int i = 0; i < count; i++)
            if (around[i].Body != hollow && IsLoose(around[i].Body) && !player.IsHeld(around[i])) return true;
        return false;
    }

    public bool ShowsSlotFor(in RayHit hit, PhysicsItem held) =>
        held.Get<AttachItem>() is { } item
        && player.Slots.FindMeant(hit, item) != null;

    /// <summary>The thing hangs onto it, as ham onto bread.</summary>
    public static bool TakesOntoItself(in RayHit hit, PhysicsItem held)
    {
        if (hit.Collider.GetAbove<AttachItem>() is not { } below || held.Get<AttachItem>() is not { } item) return false;

        foreach (var slot in below.AttachPoints)
            if (Slots.Takes(slot, item)) return true;
        return false;
    }
}
