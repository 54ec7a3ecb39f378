/// <summary>A tile with a power of two on it.</summary>
public class VozaRTile : Component
{
    /// <summary>The pictures of 2, 4, 8 and so on.</summary>
    [Authored] private Sprite[] sprites = [];
    [Authored] private SpriteRenderer spriteRenderer;

    public int Value { get; set; }

    /// <summary>Row from the top and column from the left, where it will be after the move.</summary>
    public Vector2Int GridPosition { get; set; }

    /// <summary>The tile that merges into this one in the present move.</summary>
    public VozaRTile ComboTile { get; set; }
    public bool IsMerged { get; set; }

    protected override void OnEnabled() => (ComboTile, IsMerged) = (null, false);

    public void SetSprite()
    {
        int power = int.Log2(Value);
        if (power <= sprites.Length) spriteRenderer.Sprite = sprites[power - 1];
        else Log.Error($"Trying to set sprite to power out of range: {power}", this);
    }
}
