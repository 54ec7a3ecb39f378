/*
 * Draws one playing card from two pieces of state: its suit and rank, and whether it lies face up.
 * SetInfo and SetRevealed each store their part and then run RefreshVisuals, which redraws the
 * whole card from both, so they can be called in either order. A face-down card still takes on its
 * symbols and text, but they stay hidden until it is revealed.
 */
using QuillfenVR.UI;

/// <summary>
/// Both count from 0, because they index the card's arrays directly.
/// </summary>
public struct ComputerPlayingCardInfo(int suit, int rank)
{
    public int Suit = suit, Rank = rank;
}

/// <summary>A playing card on the screen. It stands for any card that it is told to be.</summary>
public class ComputerPlayingCardController : Component
{
    public class SpriteArrayContainer
    {
        public Sprite[] Sprites = [];
    }

    [Authored] private UIContainer container;
    [Authored] private UIButton button;
    [Authored] private SpriteRenderer cardRenderer;
    [Authored] private SpriteRenderer[] suitSymbolRenderers = [];
    [Authored] private Text rankText;
    [Authored] private SpriteRenderer rankSymbolRenderer;
    [Authored] private Sprite backSprite, frontSprite;

    // One for each suit.
    [Authored] private Sprite[] suitSymbols = [];
    [Authored] private Color[] suitColors = [];
    [Authored] private bool colorSuitSymbols, colorRankSymbols, colorRankText;

    /// <summary>One for each rank; an empty one shows nothing.</summary>
    [Authored] private string[] rankStrings = [];

    /// <summary>For each suit one for each rank, or none there.</summary>
    [Authored] private SpriteArrayContainer[] rankSymbols = [];

    public int NumSuits => suitSymbols.Length;
    public int NumRanks => rankStrings.Length;
    public UIContainer Container => container;
    public UIButton Button => button;
    public ComputerPlayingCardInfo Info { get; private set; }
    public bool IsRevealed { get; private set; }

    public void SetInfo(ComputerPlayingCardInfo info)
    {
        Info = info;
        RefreshVisuals();
    }

    public void SetRevealed(bool revealed)
    {
        IsRevealed = revealed;
        RefreshVisuals();
    }

    public void RefreshVisuals()
    {
        cardRenderer.Sprite = IsRevealed ? frontSprite : backSprite;
        SpriteRendererOffscreenFix.Queue(cardRenderer);
        // The suit must lie within suitSymbols, and within suitColors too where a colour flag is
        // set.
        foreach (var symbol in suitSymbolRenderers) Show(symbol, suitSymbols[Info.Suit], colorSuitSymbols);
        if (rankSymbolRenderer != null) Show(rankSymbolRenderer, RankSymbol, colorRankSymbols);
        if (rankText == null) return;

        rankText.Value = rankStrings[Info.Rank];
        rankText.SceneObject.SetActive(IsRevealed && rankText.Value.Length > 0);
        if (colorRankText) rankText.Color = suitColors[Info.Suit];
    }

    protected override void OnCreated() => RefreshVisuals();

    /// <summary>
    /// Null where the suit or rank has no entry, and Show then hides the renderer. With 3 sprites
    /// for a suit, rank 2 gets the last one and rank 3 gets none.
    /// </summary>
    private Sprite RankSymbol =>
        Info.Suit < rankSymbols.Length && Info.Rank < rankSymbols[Info.Suit].Sprites.Length ? rankSymbols[Info.Suit].Sprites[Info.Rank] : null;

    private void Show(SpriteRenderer renderer, Sprite sprite, bool colored)
    {
        renderer.SceneObject.SetActive(IsRevealed && sprite != null);
        renderer.Sprite = sprite;
        // Otherwise the renderer keeps the colour it already has.
        if (colored) renderer.Color = suitColors[Info.Suit];
        SpriteRendererOffscreenFix.Queue(renderer);
    }
}
