namespace PSC;

/// <summary>Whether a thing that never moves in a layout is drawn and lit as one with the others.</summary>
public enum StaticTypeWhenBaked { UseEngineSettings, CompletelyStatic, LightmapStaticOnly }

/// <summary>What a layout has to say of one object, beside where it stands.</summary>
public class LayoutObjectAttributes
{
    /// <summary>There is no such thing in this layout.</summary>
    [Authored] public bool removeFromLayout;
    [Authored] public StaticTypeWhenBaked makeStatic;
    [Authored] private Transform m_Transform;

    public LayoutObjectAttributes() { }
    public LayoutObjectAttributes(Transform thing) => m_Transform = thing;
    public LayoutObjectAttributes(LayoutObjectAttributes other) =>
        (m_Transform, removeFromLayout, makeStatic) = (other.m_Transform, other.removeFromLayout, other.makeStatic);

    public Transform Transform => m_Transform;

    /// <summary>It says nothing that wouldn't hold anyway.</summary>
    public bool IsSuperfluous => !removeFromLayout && makeStatic == StaticTypeWhenBaked.UseEngineSettings;

    public bool DiffersFrom(LayoutObjectAttributes other) => (removeFromLayout, makeStatic) != (other.removeFromLayout, other.makeStatic);
}

// Options are edited as copies, and hold once they are saved.
public partial class Layout
{
    [Authored] private List<LayoutObjectAttributes> m_Attributes = [];

    private readonly List<LayoutObjectAttributes> m_PendingAttributes = [];

    public bool HasPendingAttributeChanges =>
        m_PendingAttributes.Exists(p => GetExistingAttributes(p.Transform) is { } holds ? p.DiffersFrom(holds) : !p.IsSuperfluous);

    public LayoutObjectAttributes GetExistingAttributes(Transform thing) => m_Attributes.FindLast(a => a.Transform == thing);

    /// <summary>To be changed by whoever arranges the layout.</summary>
    public LayoutObjectAttributes GetRecordableAttributes(Transform thing)
    {
        if (m_PendingAttributes.Find(a => a.Transform == thing) is { } pending) return pending;

        m_PendingAttributes.Add(GetExistingAttributes(thing) is { } holds ? new(holds) : new(thing));
        return m_PendingAttributes[^1];
    }

    public void SavePendingAttributes()
    {
        foreach (var pending in m_PendingAttributes)
        {
            if (GetExistingAttributes(pending.Transform) is { } former) m_Attributes.Remove(former);
            m_Attributes.Add(pending);
        }
        ClearPendingAttributes();
        CullAttributes();
    }

    public void CullAttributes() => m_Attributes.RemoveAll(static a => a.IsSuperfluous);

    /// <summary>Drops what it says of things that are gone.</summary>
    public void VerifyPlacementsAndAttributes()
    {
        m_Placements.RemoveAll(p => IsGone(p.Transform, "placement"));
        m_Attributes.RemoveAll(a => IsGone(a.Transform, "attributes object"));

        bool IsGone(Transform thing, string what)
        {
            if (thing != null) return false;

            Log.Warning($"The {what} '{thing?.Name}' was destroyed and will be removed from {m_Configuration?.Name} layout");
            return true;
        }
    }

    public void ClearPendingAttributes() => m_PendingAttributes.Clear();

    /// <summary>What this layout leaves out is gone for good: a place is laid out once, as it is made.</summary>
    private void ApplyAttributes(Transform parentFilter)
    {
        foreach (var options in m_Attributes)
        {
            if (options.Transform.Alive is not { } thing || !(parentFilter == null || thing.IsBelow(parentFilter))) continue;

            if (options.removeFromLayout) EngineObject.Destroy(thing.SceneObject);
            else if (options.makeStatic == StaticTypeWhenBaked.CompletelyStatic) thing.SceneObject.IsStatic = true;
        }
    }
}
