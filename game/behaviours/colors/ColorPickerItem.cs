using QuillfenVR;

/// <summary>Paints whatever can be coloured with the touch of its tip.</summary>
public class ColorPickerItem : Component, IWorksAtTip
{
    [Authored] private Color color;

    /// <summary>Shows the colour.</summary>
    [Authored] private MeshRenderer meshRenderer;

    /// <summary>Paints as this item is coloured, in place of its own colour.</summary>
    [Authored] private ColorableItem optionalConnectedColorable;

    /// <summary>Paints only while this is held.</summary>
    [Authored] private PickupableItem optionalConnectedPickupable;

    /// <summary>The side that paints; without one, every side does.</summary>
    [Authored] private Transform tipLocation;

    /// <summary>Metres around the tip.</summary>
    [Authored] private float tipDistanceLimit = 0.05f;

    /// <summary>Something has taken on the colour.</summary>
    public event Action<ColorPickerItem, ColorableItem> OnPainted = delegate { };

    public Ray Tip => tipLocation != null ? new(tipLocation.Position, tipLocation.Forward) : new(Transform.Position, Transform.Forward);
    public Color CurrentColor => optionalConnectedColorable != null ? optionalConnectedColorable.CurrentColor : color;

    public bool HasDone(Body thing) => thing.Get<ColorableItem>() is { } item && item.CurrentColor == CurrentColor;

    protected override void OnCreated() => SetColor(color);

    public void SetColor(Color newColor)
    {
        color = newColor;
        if (meshRenderer == null) return;

        var look = new PropertyBlock();
        look.SetColor(PropertyName.Color, newColor);
        meshRenderer.SetPropertyBlock(look);
    }

    protected override void OnContactBegan(Contact contact)
    {
        if (optionalConnectedPickupable != null && !optionalConnectedPickupable.IsCurrInHand) return;
        // On its way to where a mouse lays it down, it paints only what the mouse was on.
        if (optionalConnectedPickupable is { CurrInteractableHand.Guide: { PutsDown: true } guide } && guide.Pointed != contact.OtherBody) return;
        if (!TouchesTip(contact) || FindTarget(contact) is not { } target) return;
        if (target.TryGet(out ColorPickerItem picker) && !picker.TouchesTip(contact)) return;

        target.ChangeColor(CurrentColor);
        OnPainted(this, target);
        if (this.TryGet(out WorldItem brush))
            WorldEventsManager.Instance.EventOccurredItemAppliedToItem(brush.Data, target.WorldItem.Data, WorldEvents.LIQUID_MODIFIED_ITEM);
    }

    private bool TouchesTip(Contact contact)
    {
        if (tipLocation == null) return true;

        foreach (var point in contact.Points)
            if (Vector3.Distance(point.Position, tipLocation.Position) <= tipDistanceLimit) return true;
        return false;
    }

    private static ColorableItem FindTarget(Contact contact)
    {
        if (contact.OtherBody != null && contact.OtherBody.Get<ColorableItem>() is { } item) return item;

        return contact.Other.TryGet(out ColorableColliderPointer pointer) ? pointer.ColorableItem : null;
    }
}

/// <summary>Painted, it passes the colour on to an item elsewhere.</summary>
public class ColorableColliderPointer : Component
{
    [Authored] private ColorableItem colorableItem;

    public ColorableItem ColorableItem => colorableItem;
    public void SetColorableItem(ColorableItem item) => colorableItem = item;
}
