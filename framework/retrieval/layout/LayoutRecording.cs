namespace PSC;

// For who arranges a scene for another size of play area: how it was, what has been moved since, and what a layout keeps of that.

public partial class Placement
{
    private const float EqualWithin = 1e-10f, EqualTurn = 0.999999f; // square metres; cosine
    private static readonly MemberTypes[] Members = [MemberTypes.Position, MemberTypes.Scale, MemberTypes.Rotation, MemberTypes.ActiveState];

    private Placement lastReported;

    public Placement() { }

    /// <summary>As the object is now.</summary>
    public Placement(Transform thing)
    {
        m_Transform = thing;
        Save();
    }

    /// <summary>Also of what is gone.</summary>
    public string Name => m_Transform?.Name ?? "";
    public Vector3? LocalPosition => m_LocalPosition;
    public Quaternion? LocalRotation => m_LocalRotation;
    public Vector3? LocalScale => m_LocalScale;

    /// <summary>What is not left out.</summary>
    public MemberTypes Keeps =>
        (m_LocalPosition is null ? 0 : MemberTypes.Position) | (m_LocalRotation is null ? 0 : MemberTypes.Rotation)
        | (m_LocalScale is null ? 0 : MemberTypes.Scale) | (m_ActiveSelf is null ? 0 : MemberTypes.ActiveState);

    public void Save()
    {
        if (m_Transform == null) return;

        (m_LocalPosition, m_LocalRotation, m_LocalScale) = (m_Transform.LocalPosition, m_Transform.LocalRotation, m_Transform.LocalScale);
        m_ActiveSelf = m_Transform.SceneObject.ActiveSelf;
    }

    /// <summary>The object has been moved, turned, stretched or switched since.</summary>
    public MemberTypes LocalChanges => m_Transform == null ? MemberTypes.None : DifferencesTo(new Placement(m_Transform));
    public bool HasLocalChanges => LocalChanges != MemberTypes.None;

    public MemberTypes DifferencesTo(Placement other) =>
        (m_LocalPosition is { } a && other.m_LocalPosition is { } b && (a - b).LengthSquared >= EqualWithin ? MemberTypes.Position : 0)
        | (m_LocalRotation is { } c && other.m_LocalRotation is { } d && Quaternion.Dot(c, d) <= EqualTurn ? MemberTypes.Rotation : 0)
        | (m_LocalScale is { } e && other.m_LocalScale is { } f && (e - f).LengthSquared >= EqualWithin ? MemberTypes.Scale : 0)
        | (m_ActiveSelf is { } g && other.m_ActiveSelf is { } h && g != h ? MemberTypes.ActiveState : 0);

    /// <summary>Keeps only what isn't as usual.</summary>
    public void CheckDifferences(Placement usual) => ClearMemberChangeFlags(~DifferencesTo(usual));

    public void ClearMemberChangeFlags(MemberTypes members)
    {
        if (members.HasFlag(MemberTypes.Position)) m_LocalPosition = null;
        if (members.HasFlag(MemberTypes.Rotation)) m_LocalRotation = null;
        if (members.HasFlag(MemberTypes.Scale)) m_LocalScale = null;
        if (members.HasFlag(MemberTypes.ActiveState)) m_ActiveSelf = null;
    }

    /// <summary>Reports what has been changed since it was asked last.</summary>
    public void UpdateModificationStack(ModifictionStack stack)
    {
        if (m_Transform == null) return;

        var now = new Placement(m_Transform);
        var changed = lastReported is null ? MemberTypes.None : now.DifferencesTo(lastReported);
        foreach (var member in Members)
            if (changed.HasFlag(member)) stack.ModifcationMade(m_Transform, member);
        lastReported = now;
    }

    /// <summary>Puts static things back, too: nobody plays meanwhile.</summary>
    public void Restore() => Put(MemberTypes.All);
}

/// <summary>Compares and copies where things stand, each seen from its parent.</summary>
public static class Helpers
{
    public static bool ApproximatelyEqual(Transform a, Transform b) => ApproximatelyEqual(new Placement(a), new Placement(b));
    public static bool ApproximatelyEqual(Placement placement, Transform thing) => ApproximatelyEqual(placement, new Placement(thing));
    public static bool ApproximatelyEqual(Placement a, Placement b) => a.DifferencesTo(b) == Placement.MemberTypes.None;

    public static void CopyPlacements(Transform to, Transform from)
    {
        to.SetLocalPose(from.LocalPosition, from.LocalRotation);
        to.LocalScale = from.LocalScale;
        to.SceneObject.SetActive(from.SceneObject.ActiveSelf);
    }
}

/// <summary>How everything below a place stood at one moment.</summary>
public class SerializedScene
{
    private readonly List<Placement> m_Placements = [];

    public IReadOnlyList<Placement> Placements => m_Placements;

    public void Clear() => m_Placements.Clear();

    public void SaveScene(IEnumerable<Transform> roots)
    {
        Clear();
        foreach (var root in roots) m_Placements.AddRange(root.AllBelow<Transform>(includeInactive: true).Select(static t => new Placement(t)));
    }

    /// <summary>Of each object that has been touched since, what is different.</summary>
    public List<Placement> GetSceneChanges()
    {
        var changes = new List<Placement>();
        foreach (var usual in m_Placements)
        {
            if (!usual.HasLocalChanges) continue;

            var change = new Placement(usual.Transform);
            change.CheckDifferences(usual);
            changes.Add(change);
        }
        return changes;
    }

    /// <summary>What a layout says as the scene has it by now needs no saying any more.</summary>
    public void CheckDefaultLayoutDifferenceWithLayout(Layout layout)
    {
        foreach (var usual in m_Placements) layout.GetPlacement(usual.Transform)?.CheckDifferences(usual);
    }

    public void RevertScene()
    {
        for (int i = m_Placements.Count - 1; i >= 0; i--)
        {
            if (m_Placements[i].Transform != null)
            {
                m_Placements[i].Restore();
                continue;
            }
            Log.Warning($"Placement for {m_Placements[i].Name} has been removed since the transform has been deleted");
            m_Placements.RemoveAt(i);
        }
    }
}

/// <summary>One edit: who made it, and to what.</summary>
public record PlacementModification(Transform Target, Placement.MemberTypes Type)
{
    public string LastEditedBy { get; private set; }

    /// <summary>Seconds of the minute.</summary>
    public int LastEditedAt { get; private set; }

    public void ModificationMade() => (LastEditedBy, LastEditedAt) = (Environment.UserName, DateTime.UtcNow.ToLocalTime().Second);
}

/// <summary>The last edits, the newest last; one for each thing and what was changed of it.</summary>
public class ModifictionStack
{
    public const int MAX_HISTORY_COUNT = 50;

    private readonly List<PlacementModification> m_Modifications = [];

    public void ModifcationMade(Transform thing, Placement.MemberTypes type)
    {
        Log.Info($"Mod Made: {thing.Name} type: {type}");
        var edit = m_Modifications.Find(m => m.Target == thing && m.Type == type);
        if (edit is null)
        {
            if (m_Modifications.Count >= MAX_HISTORY_COUNT) m_Modifications.RemoveAt(0);
            m_Modifications.Add(edit = new(thing, type));
        }
        edit.ModificationMade();
    }
}
