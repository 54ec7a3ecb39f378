using System.Collections;
using QuillfenVR;
using static Belongings;

/// <summary>Lays what was saved to rest where it lay, each time its place wakes: else what hovers would fall, and what leans would tip.</summary>
internal sealed class Resting
{
    public const float Unmoved = 0.02f; // metres that a thing settles by itself
    private const float LongestFall = 1f; // seconds

    private readonly List<(Body Body, Vector3 Position, Quaternion Rotation, bool IsBorne)> sleepers = [];
    private readonly List<(PickupableItem Item, PlaceMemory.LooseItem How, Vector3 Position, Quaternion Rotation)> landing = []; // what has yet to come to rest, be it on others
    private readonly List<(PickupableItem Item, string PlayspaceLeft)> strays = [];
    private bool areAtRest;

    /// <summary>Writes down how it lies, for <see cref="Add"/>.</summary>
    public void Describe(PickupableItem thing, PlaceMemory.LooseItem item)
    {
        var (body, carrier, host) = (thing.Rigidbody, CarrierOf(thing), FindHostOffering(thing));
        bool isHeld = carrier is not null || IsInHand(thing) || host is not null;
        item.IsAsleep = isHeld || (body != null && body.IsAtRest)
            || (!areAtRest && sleepers.Exists(s => s.Body == body)); // the guest quits before it was laid to rest
        item.IsBorne = !isHeld && body is { HangsInAir: false } && !sleepers.Exists(s => s.Body == body && !s.IsBorne);
        item.IsLaidDown = body is { IsLaidDown: true };
        item.HangsInAir = thing.Get<IHangsInAir>() is { HangsInAir: true };
        item.OfferedBy = NameOf(host);
        item.SentBy = NameOf(carrier?.Host);
        if (!isHeld) item.PlayspaceLeft = ItemRetrievalManager.Instance.Alive?.FindPlayspaceLeft(thing) ?? strays.Find(s => s.Item == thing).PlayspaceLeft;
    }

    private static string NameOf(Bot host) => host?.Get<UniqueObject>()?.UniqueObjectData?.UniqueName;

    /// <summary>More is about to be laid there.</summary>
    public void Begin() => areAtRest = false;

    /// <param name="how">As it lay; none for what the tide brings.</param>
    public void Add(PickupableItem thing, PlaceMemory.LooseItem how, Vector3 position, Quaternion rotation)
    {
        landing.Add((thing, how, position, rotation));
        if (how is null || thing.Rigidbody is not { } body) return;

        if (how.HangsInAir || how.OfferedBy is not null) body.IsKinematic = true;
        else if (how.IsAsleep) sleepers.Add((body, position, rotation, how.IsBorne));
        if (how.IsLaidDown) body.IsLaidDown = true;
        if (how.PlayspaceLeft is { } left) strays.Add((thing, left));
    }

    /// <summary>Once drawers and lids stand as they were left: until then, what lies in a heap pushes its neighbours about.</summary>
    public IEnumerator LayToRest()
    {
        if (areAtRest) sleepers.RemoveAll(static s => !s.Body || Vector3.Distance(s.Body.Transform.Position, s.Position) > Unmoved);
        if (sleepers.Count + landing.Count + strays.Count == 0) yield break;

        yield return null;
        yield return null;

        foreach (var (item, how, position, rotation) in landing)
        {
            if (!item) continue;

            if (FindHost(how?.SentBy) is { } sender) sender.LetHover(item.WorldItem, position, rotation);
            else if (FindHost(how?.OfferedBy) is { } host) host.EjectItem(item.WorldItem, new() { ejectType = EjectionMethodInfo.EjectTypes.HoldOutToPlayer });
            else if (how?.OfferedBy is not null) item.WorldItem.PutIntoWorld();
            item.WorldItem.GetPropertyItem<BreakableItem>()?.Protect(LongestFall);
        }
        landing.Clear();
        while (Time.Scale <= 0f) yield return null; // while a guest is on the way here, time stands still, and nothing falls
        sleepers.RemoveAll(static s => !s.Body || s.Body.IsKinematic); // a machine has taken it in
        foreach (var (body, position, rotation, _) in sleepers)
        {
            body.SetPose(position, rotation);
            body.Halt();
        }
        yield return Wait.PhysicsStep; // they have to feel what they lie on, or that would wake them

        sleepers.RemoveAll(static s => !s.Body || (s.IsBorne && Falls(s.Body)));
        for (int i = 0; i < sleepers.Count; i++)
        {
            bool falls = Falls(sleepers[i].Body); // though it may touch something
            sleepers[i].Body.Sleep();
            sleepers[i] = sleepers[i] with { IsBorne = !falls && !sleepers[i].Body.HangsInAir };
        }
        areAtRest = true;
        foreach (var (item, left) in strays)
            if (item) ItemRetrievalManager.Instance.ProcessRestoredStray(item, left);
        strays.Clear();
    }

    private static BotInventoryController FindHost(string name) =>
        name is null ? null : UniqueObjectManager.Instance.Find(name)?.Get<Bot>()?.InventoryController;

    /// <summary>After a single step: what leans or lies on a slope is slower.</summary>
    private static bool Falls(Body body) =>
        Vector3.Dot(body.Velocity, Physics.Gravity) > 0.75f * Physics.Gravity.LengthSquared * Time.StepLength;
}
