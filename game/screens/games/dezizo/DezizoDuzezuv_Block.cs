using System.Collections;

/// <summary>Fills a cell.</summary>
public class DezizoDuzezuv_Block : Component
{
    [Authored] private SpriteRenderer spriteRenderer;

    /// <summary>Seconds of the fade with which it goes.</summary>
    [Authored] private float fadeTime = 0.2f;

    public event Action<DezizoDuzezuv_Block> OnBlockDestroyed;

    public Vector2Int GridPos { get; private set; }
    public float FadeTime => fadeTime;

    /// <summary>Blocks of a shape can move one after another, also into cells that the next one has yet to leave.</summary>
    public void SetGridPos(DezizoDuzezuv_Grid grid, Vector2Int pos)
    {
        if (grid.IsInside(GridPos) && grid.GetBlockAtCell(GridPos) == this) grid.SetGridCell(GridPos, null);
        GridPos = pos;
        grid.SetGridCell(pos, this);
        Transform.Position = grid.PointOf(pos);
    }

    public void SetColor(Color color) => spriteRenderer.Color = color;

    /// <summary>Its cell is the caller's to empty.</summary>
    public void FadeOut(float delayTime, Sprite fadeSprite) => Start(FadeOut_Async(delayTime, fadeSprite));

    private IEnumerator FadeOut_Async(float delayTime, Sprite fadeSprite)
    {
        spriteRenderer.Sprite = fadeSprite;
        SetColor(Color.White);
        yield return Wait.Seconds(delayTime);

        yield return Wait.Over(fadeTime, way => SetColor(new Color(1f, 1f, 1f, 1f - way)));
        Destroy(SceneObject);
    }

    protected override void OnDestroyed()
    {
        if (!World.Current.IsQuitting) OnBlockDestroyed?.Invoke(this);
    }
}
