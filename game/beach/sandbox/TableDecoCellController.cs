using QuillfenVR;

/// <summary>A place for a decoration that stands on the table itself.</summary>
public class TableDecoCellController : SandBoxCellController<WorldItem>
{
    public event Action<TableDecoCellController, WorldItem> OnTableDecoAttached = delegate { };
    public event Action<TableDecoCellController, WorldItem> OnTableDecoDetached = delegate { };

    public WorldItem AttachedTableDeco => Attached;

    protected override void Tell(WorldItem thing, bool isHere) => (isHere ? OnTableDecoAttached : OnTableDecoDetached)(this, thing);

    /// <summary>Destroys the decoration. Returns whether there was one.</summary>
    public bool Clear(bool playEffects)
    {
        if (!IsOccupied) return false;

        AttachPoint.DestroyChildren(playEffects);
        return true;
    }
}
