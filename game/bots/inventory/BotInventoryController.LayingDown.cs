using System.Collections;
using QuillfenVR;
using QuillfenVR.Teleportation;

// What a guest doesn't take is laid down on a table, where he finds it.
public partial class BotInventoryController
{
    private const float SecondsToHoldOut = 25f, SecondsToRefuse = 1.5f, BetweenLooks = 3f;
    private const int Places = 2000;
    private const float BetweenPlaces = 0.03f, SunflowerAngle = 137.5f; // metres; degrees: the next seed in its head fills a gap
    private const float LowestTable = 0.5f, HighestTable = 1.15f, NearestToHead = 0.3f, ArmsReach = 1.05f, LeaningOver = 1.25f; // metres
    private const float Level = 0.98f, Even = 0.005f, Slack = 0.01f; // cosine; metres
    private const float Foot = 0.6f; // so much of the width

    private static readonly Collider[] inTheWay = new Collider[1]; // one is enough
    private static readonly Vector3[] corners = [new(1f, 0f, 1f), new(1f, 0f, -1f), new(-1f, 0f, 1f), new(-1f, 0f, -1f)];

    private bool isLayingDown; // and looks for more room only then

    /// <summary>Over the table, then down. It can be taken all the while.</summary>
    private IEnumerator LayDown(WorldItem item, Vector3 place, Quaternion rotation)
    {
        isLayingDown = true;
        try
        {
            var (from, turn) = (item.Transform.Position, item.Transform.Rotation);
            float seconds = MathF.Max(Vector3.Distance(from, place) / CarrySpeed, SettleSeconds);
            for (float time = 0f; time < seconds; time += Time.Delta)
            {
                float t = CommonCurves.Ease.Evaluate(time / seconds);
                Offer(item, MathUtils.SetY(Vector3.Lerp(from, place, t), Maths.Lerp(from.y, place.y, t * t)), Quaternion.Slerp(turn, rotation, t));
                yield return null;
                if (item == null || !itemsBeingHeldOut.Contains(item)) yield break;
            }
            Offer(item, place, rotation);
            OfferTaken(item);
            item.PutIntoWorld();
        }
        finally
        {
            isLayingDown = false;
        }
    }

    /// <summary>Where no table has room, it comes to who stands before the bot, as what was thrown away does.</summary>
    private void LayAtFeet(WorldItem item)
    {
        var retrieval = ItemRetrievalManager.Instance;
        if (item.GrabbableItem is not PickupableItem thing
            || retrieval.GetPlayspaceByTeleportZone(TeleportManager.Instance.CurrentZone) is not { } playspace
            || !playspace.IsItemPhysicallyInsidePlayspace(thing))
        {
            return;
        }

        OfferTaken(item);
        item.PutIntoWorld();
        retrieval.BringTo(playspace, thing);
    }

    /// <summary>The free place nearest to the bot's hand that the guest can reach from where he is, or
    /// else from where he can go, or else by leaning over; and how the thing lies there.</summary>
    private (Vector3 Place, Quaternion Rotation)? FindTable(WorldItem item)
    {
        if (bot.PlayerHead == null || !item.TryGet(out PhysicsItem thing) || TeleportManager.Instance.CurrentZone is not { } zone) return null;

        return FindTable(thing, bot.PlayerHead.Position, zone.Position.y, ArmsReach)
            ?? TeleportManager.Instance.GetReachableZones().Select(z => FindTable(thing, z.Position, z.Position.y, ArmsReach)).FirstOrDefault(static found => found is not null)
            ?? FindTable(thing, bot.PlayerHead.Position, zone.Position.y, LeaningOver);
    }

    private (Vector3 Place, Quaternion Rotation)? FindTable(PhysicsItem thing, Vector3 head, float floor, float reach)
    {
        var (middle, size) = (thing.LocalBounds.center, thing.LocalBounds.extents);
        bool stands = size.y <= MathF.Max(size.x, size.z) || HasFoot(thing);
        var upright = Quaternion.LookRotation(MathUtils.SetY(-Transform.Forward, 0f)); // as it was held out; but who looks up or down leans, the table doesn't
        var rotation = stands ? upright : upright * Quaternion.Euler(90f, 0f, 0f);
        var room = new Vector3(size.x + Slack, stands ? size.y : size.z, (stands ? size.z : size.y) + Slack);
        int layers = Physics.Layers.MaskOf(thing.SceneObject.Layer); // a hat lies in the way of another
        for (int i = 0; i < Places; i++)
        {
            var over = HandOverLocation + (Quaternion.Euler(0f, SunflowerAngle * i, 0f) * Vector3.Forward * (MathF.Sqrt(i) * BetweenPlaces));
            float away = MathUtils.SetY(over - head, 0f).Length;
            if (away < NearestToHead || away > reach) continue;

            over.y = floor + HighestTable;
            if (FindTop(over, layers) is { } top
                && Array.TrueForAll(corners, c => FindTop(over + (upright * Vector3.Scale(c, room)), layers) is { } corner && MathF.Abs(corner.y - top.y) < Even)
                && Physics.OverlapBox(top + (Vector3.Up * (room.y + Slack)), room, upright, inTheWay, layers) == 0)
            {
                return (top + (Vector3.Up * (room.y + Slack)) - (rotation * middle), rotation);
            }
        }
        return null;
    }

    /// <summary>A bottle does, but a cone would fall over and roll away.</summary>
    private static bool HasFoot(PhysicsItem thing)
    {
        var (bounds, up) = (thing.LocalBounds, thing.Transform.Up);
        return Array.TrueForAll(corners, c =>
        {
            var below = thing.Transform.ToWorldPoint(bounds.center + Vector3.Scale(bounds.extents, new(c.x * Foot, -1f, c.z * Foot))) - (up * Slack);
            return thing.AllColliders.Any(part => part.Raycast(below, up, out _, Slack + Even));
        });
    }

    private static Vector3? FindTop(Vector3 over, int layers) =>
        Physics.Raycast(over, Vector3.Down, out var hit, HighestTable - LowestTable, layers)
            && hit.Body is null
            && hit.Normal.y > Level
            ? hit.Point
            : null;
}
