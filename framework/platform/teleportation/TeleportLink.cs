namespace QuillfenVR.Teleportation;

/// <summary>Joins two zones. The player can travel it both ways while it is enabled.</summary>
public class TeleportLink
{
    [Authored] private TeleportZoneData zoneA, zoneB;

    /// <summary>Seconds for which the player sees nothing on the way.</summary>
    [Authored] private float blackScreenTime;

    // One of them is heard on the way, from A to B and back. Each list stands in for the other when that is empty.
    [Authored] private List<SoundClip> traversalSound = [], traversalSoundReverse = [];

    public TeleportLink() { }
    public TeleportLink(TeleportZoneData zoneA, TeleportZoneData zoneB) => (this.zoneA, this.zoneB) = (zoneA, zoneB);

    public TeleportZoneData ZoneA => zoneA;
    public TeleportZoneData ZoneB => zoneB;
    public float BlackScreenTime => blackScreenTime;
    public IReadOnlyList<SoundClip> TraversalSound => traversalSound;
    public IReadOnlyList<SoundClip> TraversalSoundReverse => traversalSoundReverse;

    /// <summary>It takes so many seconds in the dark from now on, and one of these is heard on it.</summary>
    public void ChangeWay(float seconds, IEnumerable<SoundClip> sounds) => (blackScreenTime, traversalSound) = (seconds, [.. sounds]);

    public bool GoesTo(TeleportZoneData zone) => zoneA == zone || zoneB == zone;

    public IReadOnlyList<SoundClip> SoundsFrom(TeleportZoneData start)
    {
        var (own, other) = start == zoneA ? (traversalSound, traversalSoundReverse) : (traversalSoundReverse, traversalSound);
        return own.Count > 0 ? own : other;
    }

    /// <summary>A name for the way between two zones, in whichever direction.</summary>
    public static string GetStringForLinkedZones(TeleportZoneData a, TeleportZoneData b)
    {
        if (a == null || b == null) return "[Invalid TeleportLink]";

        return string.CompareOrdinal(a.UniqueName, b.UniqueName) < 0 ? $"{a.UniqueName}|{b.UniqueName}" : $"{b.UniqueName}|{a.UniqueName}";
    }

    public override string ToString() =>
        zoneA != null && zoneB != null
            ? GetStringForLinkedZones(zoneA, zoneB)
            : $"{(zoneA == null ? "[null]" : zoneA.UniqueName)}|{(zoneB == null ? "[null]" : zoneB.UniqueName)}";
}

/// <summary>Names a link from outside, for those who open and close it.</summary>
public class TeleportZoneDataPair
{
    [Authored] private TeleportZoneData zoneA, zoneB;

    public TeleportZoneData ZoneA => zoneA;
    public TeleportZoneData ZoneB => zoneB;

    public bool IsValid() => zoneA != null && zoneB != null;
    public void SetZones(TeleportZoneData a, TeleportZoneData b) => (zoneA, zoneB) = (a, b);
}
