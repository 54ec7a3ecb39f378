/*
 * Hands a row and a column to renderers through a property block, which leaves their shared
 * material unchanged. This happens at the start, after loading and with each new choice.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Chooses one tile of a picture that holds many, by row and column.</summary>
public class TiledColorSetter : PropertyItem
{
    [Authored, SaveAndLoad] private Vector2 targetRowColumn;
    [Authored] private Renderer targetRenderer;
    [Authored] private Renderer[] targetRenderers = [];

    public Vector2 TargetRowColumn => targetRowColumn;

    protected override void OnStarted() => Show();

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        Show();
    }

    public void SetTargetRowColumn(Vector2 rowColumn)
    {
        targetRowColumn = rowColumn;
        Show();
        // Only a new choice reports a change; showing a loaded one doesn't.
        StateChanged();
    }

    private void Show()
    {
        var tile = new PropertyBlock();
        // The row is x and the column y: (2, 5) means row 2, column 5.
        tile.SetFloat("_RowIndex", targetRowColumn.x);
        tile.SetFloat("_ColumnIndex", targetRowColumn.y);
        if (targetRenderer) targetRenderer.SetPropertyBlock(tile);
        foreach (var renderer in targetRenderers) renderer.SetPropertyBlock(tile);
    }
}
