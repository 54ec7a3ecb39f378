namespace QuillfenVR.UI;

/// <summary>A piece of a screen. It lies flat in its parent's xy plane; only its local x and y place it.</summary>
public class UIElement : Component
{
    /// <summary>Off, it is neither seen nor hit, while its object stays active.</summary>
    [Authored] private bool isUIEnabled = true;

    /// <summary>Among its siblings; the highest is in front.</summary>
    [Authored] private int sortOrder;

    private UIBounds _rect;

    public bool IsUIEnabled { get => isUIEnabled; set => isUIEnabled = value; }
    public int SortOrder { get => sortOrder; set => sortOrder = value; }

    /// <summary>Where it was at the last drawing, in the parent's space.</summary>
    public UIBounds Rect => _rect;

    public virtual bool IsInteractable => false;
    public virtual bool IsContainer => false;

    public Matrix4x4 LocalToParentMatrix { get; private set; } = Matrix4x4.Identity;
    public Matrix4x4 ParentToLocalMatrix { get; private set; } = Matrix4x4.Identity;

    protected Vector2 Place => (Vector2)Transform.LocalPosition;

    public virtual void Layout() { }
    public virtual bool HitTest(Vector2 point) => _rect.Contains(point);
    public virtual void UpdateRect() => _rect = CalculateRect();
    public virtual UIBounds CalculateRect() => new(Place);
    public virtual void HandleInteractionEvent(Vector3 position, UIInteractionEvent interaction) =>
        Log.Info($"Interaction Event ({interaction.EventType}): {Name}", this);

    public void RecalculateParentLocalMatrices()
    {
        var parent = Transform.Parent;
        LocalToParentMatrix = parent == null ? Matrix4x4.Identity : parent.ToWorld.Inverse * Transform.ToWorld;
        ParentToLocalMatrix = parent == null ? Matrix4x4.Identity : Transform.ToWorld.Inverse * parent.ToWorld;
    }
}
