using QuillfenVR;

/// <summary>Chooses one tile of a picture that holds many, by row and column.</summary>
public class TiledColorSetter : PropertyItem
{
    [Authored] private Vector2 targetRowColumn;
    [Authored] private Renderer targetRenderer;
    [Authored] private Renderer[] targetRenderers = [];

    protected override void OnStarted() => SetTargetRowColumn(targetRowColumn);

    public void SetTargetRowColumn(Vector2 rowColumn)
    {
        targetRowColumn = rowColumn;
        var tile = new PropertyBlock();
        tile.SetFloat("_RowIndex", rowColumn.x);
        tile.SetFloat("_ColumnIndex", rowColumn.y);
        if (targetRenderer) targetRenderer.SetPropertyBlock(tile);
        foreach (var renderer in targetRenderers) renderer.SetPropertyBlock(tile);
    }
}
