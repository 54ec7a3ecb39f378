namespace PSC;

/// <summary>What a layout has to say of one object, beside where it stands.</summary>
public class LayoutObjectAttributes
{
    /// <summary>There is no such thing in this layout.</summary>
    [Authored] public bool removeFromLayout;
    [Authored] private Transform m_Transform;

    public LayoutObjectAttributes() { }
    public LayoutObjectAttributes(Transform thing) => m_Transform = thing;
    public LayoutObjectAttributes(LayoutObjectAttributes other) => (m_Transform, removeFromLayout) = (other.m_Transform, other.removeFromLayout);

    public Transform Transform => m_Transform;

    /// <summary>It says nothing that wouldn't hold anyway.</summary>
    public bool IsSuperfluous => !removeFromLayout;
}

// Options are edited as copies, and hold once they are saved.
public partial class Layout
{
    [Authored] private List<LayoutObjectAttributes> m_Attributes = [];

    private readonly List<LayoutObjectAttributes> m_PendingAttributes = [];

    public bool HasPendingAttributeChanges =>
        m_PendingAttributes.Exists(p => p.removeFromLayout != (GetExistingAttributes(p.Transform)?.removeFromLayout ?? false));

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
        m_Attributes.RemoveAll(static a => a.IsSuperfluous);
    }

    public void ClearPendingAttributes() => m_PendingAttributes.Clear();

    /// <summary>What this layout leaves out is gone for good: a place is laid out once, as it is made.</summary>
    private void RemoveWhatIsLeftOut(Transform parentFilter)
    {
        foreach (var options in m_Attributes)
            if (options.removeFromLayout
                && options.Transform is { } thing
                && thing
                && (parentFilter == null || thing.IsBelow(parentFilter)))
            {
                EngineObject.Destroy(thing.SceneObject);
            }
    }
}
