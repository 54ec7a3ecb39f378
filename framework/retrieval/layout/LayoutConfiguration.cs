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
public class Placement
{
    [Authored] private Transform m_Transform;
    [Authored] private Vector3? m_LocalPosition;
    [Authored] private Quaternion? m_LocalRotation;
    [Authored] private Vector3? m_LocalScale;
    [Authored] private bool? m_ActiveSelf;

    public Transform Transform => m_Transform;
    public bool ActiveSelf => m_ActiveSelf ?? (m_Transform != null && m_Transform.SceneObject.ActiveSelf);
    public bool HasActiveSelfChange => m_ActiveSelf is not null;

    public void ApplyToRoom()
    {
        if (m_Transform == null) return;

        var thing = m_Transform.SceneObject;
        if (thing.IsStatic) Log.Error($"You are attempting to runtime change the position or activation state of a static object:{thing.Name}", thing);
        if (m_LocalPosition is { } position) m_Transform.LocalPosition = position;
        if (m_LocalRotation is { } rotation) m_Transform.LocalRotation = rotation;
        if (m_LocalScale is { } scale) m_Transform.LocalScale = scale;
        if (m_ActiveSelf is { } active) thing.SetActive(active);
    }
}

/// <summary>How a scene is arranged for one size of play area.</summary>
public class Layout
{
    [Authored] private LayoutConfiguration m_Configuration;
    [Authored] private List<Placement> m_Placements = [];

    public LayoutConfiguration Config => m_Configuration;

    public Placement GetPlacement(Transform thing) => m_Placements.Find(p => p.Transform == thing);

    /// <summary>Only what stands below the filter, if there is one.</summary>
    public void Apply(Transform parentFilter = null)
    {
        foreach (var placement in m_Placements)
            if (parentFilter == null || (placement.Transform != null && placement.Transform.IsBelow(parentFilter))) placement.ApplyToRoom();
    }
}
