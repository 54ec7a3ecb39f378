/// <summary>Shows one cell of a texture that many renderers share, so that they are still drawn together.</summary>
public class InstancedWithAtlas : Component
{
    [Authored] private MeshRenderer _renderer;
    [Authored] private int _columnsInAtlas = 1, _rowsInAtlas = 1;
    [Authored] private int _columnIndex, _rowIndex;

    private readonly PropertyBlock _propertyBlock = new();

    protected override void OnEnabled() => Show();

    protected override void OnDisabled()
    {
        // Takes the block off, so that the renderer goes back to the material's own values.
        if (_renderer != null) _renderer.SetPropertyBlock(null);
    }

    /// <summary>
    /// Columns and rows count from 0.
    /// </summary>
    public void SetIndex(int column, int row)
    {
        (_columnIndex, _rowIndex) = (column, row);
        Show();
    }

    private void Show()
    {
        if (_renderer == null) return;

        // Neither count may be 0. With 4 columns and 2 rows, column 3 and row 1 give a scale of
        // (0.25, 0.5) and an offset of (0.75, 0.5).
        var scale = new Vector2(1f / _columnsInAtlas, 1f / _rowsInAtlas);
        _propertyBlock.SetVector(PropertyName.MainTextureArea, new Vector4(scale.x, scale.y, scale.x * _columnIndex, scale.y * _rowIndex));
        _renderer.SetPropertyBlock(_propertyBlock);
    }
}
