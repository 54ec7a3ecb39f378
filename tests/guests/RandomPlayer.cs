using QuillfenVR;
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Guests;

/// <summary>Somebody who does whatever comes to mind. The same seed plays the same game.</summary>
internal abstract class RandomPlayer(int seed)
{
    private const int LongestDiary = 14;

    /// <summary>By name; none for all.</summary>
    private static readonly string[] only = System.Environment.GetEnvironmentVariable("GUEST_ZONES")?.Split(' ') ?? [];

    protected readonly Random random = new(seed);
    protected readonly MasterHMDAndInputController rig = Rig;

    /// <summary>What was done lately, the newest last.</summary>
    public Queue<string> Diary { get; } = new();

    /// <summary>Lets go of everything, and stands still.</summary>
    public bool IsResting { get; set; }

    /// <summary>Does nothing any more, and keeps what is held.</summary>
    public abstract void Leave();

    public void Note(string what)
    {
        Diary.Enqueue($"{Time.FrameCount}:{what}");
        if (Diary.Count > LongestDiary) Diary.Dequeue();
    }

    protected float Range(float from, float to) => from + ((to - from) * random.NextSingle());
    protected T Any<T>(IReadOnlyList<T> list) => list.Count == 0 ? default : list[random.Next(list.Count)];

    protected static Vector3 Middle(Component thing) =>
        thing.Transform.ToWorldPoint(thing.Get<PhysicsItem>().Alive is { } body ? body.LocalBounds.center : Vector3.Zero);

    /// <summary>Whatever is awake and not too far below the eyes.</summary>
    protected List<T> Near<T>(float reach, Predicate<T> isMeant = null) where T : Component
    {
        var chest = rig.Head.Transform.Position + (Vector3.Down * 0.5f);
        return [.. World.Current.Scenes.FindAll<T>().Where(c => Vector3.Distance(Middle(c), chest) < reach && isMeant?.Invoke(c) != false)];
    }

    /// <summary>A hook, a frame, a drive or a plate that would take it.</summary>
    protected AttachPoint SlotFor(WorldItem thing, float reach) => thing && thing.GetPropertyItem<AttachItem>().Alive is { } item
        ? Any(
            Near<AttachPoint>(
                reach,
                slot => slot.AttachItem != item
                    && slot.IsFreeToBeParent
                    && item.AttachPoints.Any(p => p.IsFreeToBeChild && p.GetValidRelationToParent(slot) != null)))
        : null;

    /// <summary>Sets off for any zone, of this place or to another one. False when that isn't possible now.</summary>
    public bool Travel(bool far)
    {
        var zone = Any(
            TeleportManager.Instance.GetReachableZones()
                .Where(z => only.Length > 0 ? only.Contains(z.Name) : !far || z.PointType == TeleportZone.TeleportPointTypes.SceneLink)
                .ToList());
        if (zone == null) return false;
        Note($"travel {zone.Name}");
        return TeleportManager.Instance.Teleport(zone, instant: false) is not null;
    }
}
