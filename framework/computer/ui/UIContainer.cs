namespace QuillfenVR.UI;

/// <summary>Holds elements in order: what comes later is drawn later, and asked first when the pointer looks for something.</summary>
public class UIContainer : UIElement
{
    private static readonly Comparison<UIElement> BySortOrder = static (a, b) => a.SortOrder.CompareTo(b.SortOrder);

    /// <summary>Left out, these are the elements on the objects right below.</summary>
    [Authored] private List<UIElement> childElements;

    private bool isApplicationQuitting, hasLookedForChildren;

    /// <summary>A context draws it: its rectangle is in its own space.</summary>
    public bool IsRoot { get; set; }

    public override bool IsContainer => true;
    public int ChildElementCount => Children.Count;

    private List<UIElement> Children
    {
        get
        {
            if (hasLookedForChildren) return childElements;

            hasLookedForChildren = true;
            return childElements ??= FindChildren();
        }
    }

    public UIElement GetChildElement(int index) => Children[index];

    public void AddChildElement(UIElement child)
    {
        if (isApplicationQuitting || Children.Contains(child)) return;

        Children.Add(child);
        if (child.Transform.Parent != Transform) child.Transform.SetParent(Transform, keepWorldPose: false);
        SortChildren();
    }

    /// <summary>Without a new parent its object stays where it is.</summary>
    public void RemoveChildElement(UIElement child, Transform newParent)
    {
        if (isApplicationQuitting || !Children.Remove(child)) return;

        if (newParent != null) child.Transform.SetParent(newParent, keepWorldPose: false);
        SortChildren();
    }

    /// <summary>Equal ones keep their order.</summary>
    public void SortChildren()
    {
        // By insertion: lists are short, nearly always in order, and this sort keeps equals as they stand.
        var all = Children;
        for (int i = 1; i < all.Count; i++)
        {
            var moved = all[i];
            int at = i;
            for (; at > 0 && BySortOrder(all[at - 1], moved) > 0; at--) all[at] = all[at - 1];
            all[at] = moved;
        }
    }

    public override void Layout()
    {
        foreach (var child in Children) child.Layout();
    }

    public override void UpdateRect()
    {
        foreach (var child in Children)
            if (TakesPart(child)) child.UpdateRect();
        base.UpdateRect();
    }

    /// <summary>Around all that can be hit. A first child that can't lets the container's own corner count too.</summary>
    public override UIBounds CalculateRect()
    {
        UIBounds all = default;
        for (int i = 0; i < Children.Count; i++)
        {
            var child = Children[i];
            if (TakesPart(child)) all = i == 0 ? child.Rect : all.Union(child.Rect);
        }
        return IsRoot ? all : all.Translate(Place);
    }

    /// <summary>The foremost element at a point of the container's own space. One that is a container covers all below its rectangle.</summary>
    public bool HitTest(Vector2 point, out UIElement hit)
    {
        hit = null;
        if (!IsActive) return false;

        for (int i = Children.Count - 1; i >= 0; i--)
        {
            var child = Children[i];
            if (!child.IsUIEnabled || !TakesPart(child) || !child.HitTest(point)) continue;

            hit = child;
            return true;
        }
        return false;
    }

    public void AddChildrenToRenderList(UIRenderList list)
    {
        if (!IsUIEnabled || !IsActive) return;

        foreach (var child in Children)
        {
            if (!child.IsUIEnabled || !child.IsActive) continue;

            switch (child)
            {
                case UIGraphic graphic:
                    list.Add(graphic);
                    break;
                case UIButton button:
                    if (button.Background != null) list.Add(button.Background);
                    if (button.Foreground != null) list.Add(button.Foreground);
                    break;
                case UIContainer container:
                    container.AddChildrenToRenderList(list);
                    break;
            }
        }
    }

    protected override void OnEnabled() => SortChildren();
    protected override void OnQuitting() => isApplicationQuitting = true;

    private static bool TakesPart(UIElement child) => child.IsActive && (child.IsContainer || child.IsInteractable);

    private List<UIElement> FindChildren()
    {
        var found = new List<UIElement>();
        for (int i = 0; i < Transform.ChildCount; i++)
            if (Transform.Child(i).TryGet<UIElement>(out var child)) found.Add(child);
        return found;
    }
}
