namespace PSC;

/// <summary>A size of play area for which scenes have a layout of their own.</summary>
public class LayoutConfiguration : Asset
{
    /// <summary>Width and depth.</summary>
    [Authored] private Vector2 m_SizeInMeters;
    [Authored] private Vector2 m_offsetInMeters;

    public Vector2 SizeInMeters => m_SizeInMeters;
    public Vector2 OffsetInMeters => m_offsetInMeters;
}

/// <summary>Where one object stands in a layout. What is left out stays as the scene has it.</summary>
public partial class Placement
{
    [Flags]
    public enum MemberTypes { None = 0, Position = 2, Rotation = 4, Scale = 8, ActiveState = 16, All = 30 }

    [Authored] private Transform m_Transform;
    [Authored] private Vector3? m_LocalPosition;
    [Authored] private Quaternion? m_LocalRotation;
    [Authored] private Vector3? m_LocalScale;
    [Authored] private bool? m_ActiveSelf;

    private bool wasActive; // when a layout in two steps began

    public Transform Transform => m_Transform;
    public bool ActiveSelf => m_ActiveSelf ?? (m_Transform != null && m_Transform.SceneObject.ActiveSelf);
    public bool HasActiveSelfChange => m_ActiveSelf is not null;

    public void ApplyToRoom(MemberTypes members = MemberTypes.All)
    {
        if (m_Transform == null) return;

        var thing = m_Transform.SceneObject;
        if (thing.IsStatic) Log.Error($"You are attempting to runtime change the position or activation state of a static object:{thing.Name}", thing);
        Put(members);
    }

    private void Put(MemberTypes members)
    {
        if (m_LocalPosition is { } position && members.HasFlag(MemberTypes.Position)) m_Transform.LocalPosition = position;
        if (m_LocalRotation is { } rotation && members.HasFlag(MemberTypes.Rotation)) m_Transform.LocalRotation = rotation;
        if (m_LocalScale is { } scale && members.HasFlag(MemberTypes.Scale)) m_Transform.LocalScale = scale;
        if (m_ActiveSelf is { } active
            && members.HasFlag(MemberTypes.ActiveState)
            && m_Transform.SceneObject.ActiveSelf != active)
        {
            m_Transform.SceneObject.SetActive(active);
        }
    }

    public void LoadPhaseOne()
    {
        if (m_Transform == null) return;

        wasActive = m_Transform.SceneObject.ActiveSelf;
        ApplyToRoom(MemberTypes.All & ~MemberTypes.ActiveState);
    }

    /// <summary>What has switched itself in the meantime keeps that.</summary>
    public void LoadPhaseTwo()
    {
        if (m_Transform != null && m_ActiveSelf is { } active) m_Transform.SceneObject.SetActive(active != (m_Transform.SceneObject.ActiveSelf != wasActive));
    }
}

/// <summary>How a scene is arranged for one size of play area.</summary>
public partial class Layout
{
    [Authored] private LayoutConfiguration m_Configuration;
    [Authored] private List<Placement> m_Placements = [];

    public Layout() { }
    public Layout(LayoutConfiguration configuration) => m_Configuration = configuration;

    public LayoutConfiguration Config => m_Configuration;
    public List<Placement> Placements => m_Placements;

    public Placement GetPlacement(Transform thing) => m_Placements.Find(p => p.Transform == thing);

    /// <summary>Only what stands below the filter, if there is one.</summary>
    public void Apply(Transform parentFilter = null, Placement.MemberTypes members = Placement.MemberTypes.All)
    {
        if (parentFilter != null) Log.Info($"Apply Layout: {m_Configuration?.Name} : {parentFilter.Name}", parentFilter);
        foreach (var placement in m_Placements)
            if (parentFilter == null || (placement.Transform != null && placement.Transform.IsBelow(parentFilter))) placement.ApplyToRoom(members);
        ApplyAttributes(parentFilter);
    }

    public void LoadPhaseOne() => m_Placements.ForEach(static p => p.LoadPhaseOne());
    public void LoadPhaseTwo() => m_Placements.ForEach(static p => p.LoadPhaseTwo());
}
