using QuillfenVR;

/// <summary>A place on the sand table for a single thing, and who stands there.</summary>
public abstract class SandBoxCellController<T> : Component where T : Component
{
    [Authored] private AttachPoint attachPoint;

    private T attached;

    public AttachPoint AttachPoint => attachPoint;

    /// <summary>Row, column and layer.</summary>
    public Vector3Int Coords { get; private set; }
    public bool IsOccupied => attachPoint.HasChildren;
    protected T Attached => attached;

    public void SetCoords(Vector3Int coords, string pointName)
    {
        Coords = coords;
        attachPoint.SceneObject.Name = $"{pointName} [{coords.x}, {coords.y}, {coords.z}]";
    }

    protected override void OnEnabled()
    {
        attachPoint.OnChildAttached += Review;
        attachPoint.OnChildDetached += Review;
        Review(attachPoint, null); // a loaded game puts things also into cells that sleep
    }

    protected override void OnDisabled()
    {
        attachPoint.OnChildAttached -= Review;
        attachPoint.OnChildDetached -= Review;
    }

    private void Review(AttachPoint point, Attachment change)
    {
        var now = point.FirstAttachedItem is { } item ? item.Get<T>() : null;
        if (ReferenceEquals(now, attached)) return;

        var before = attached;
        attached = now;
        if (before is not null) Tell(before, isHere: false);
        if (now is not null) Tell(now, isHere: true);
    }

    protected abstract void Tell(T thing, bool isHere);
}
