namespace QuillfenVR.UI;

/// <summary>An area of a screen to point at and click.</summary>
public class UIButton : UIElement
{
    /// <summary>Drawn first.</summary>
    [Authored] private UIGraphic background;
    [Authored] private UIGraphic foreground;

    // While the pointer is on it.
    [Authored] private Material highlightMaterial;
    [Authored] private Sprite highlightSprite;

    /// <summary>Where a click counts, in the button's own space. Left out, it is as large as the background's picture.</summary>
    [Authored] private Bounds hitBounds;

    /// <summary>For the program that owns the button.</summary>
    [Authored] private string metadata = "";

    private Material preHighlightReplacementMaterial;
    private Sprite preHighlightSprite;
    private bool isHighlighted;

    public event Action<UIButton> OnPointerDown;
    public event Action<UIButton> OnPointerUp;

    /// <summary>Pressed and released without leaving it.</summary>
    public event Action<UIButton> OnClicked;
    public event Action<UIButton> OnPointerEntered;
    public event Action<UIButton> OnPointerExited;

    public UIGraphic Background => background;
    public UIGraphic Foreground => foreground;
    public bool IsDown { get; private set; }
    public Bounds HitBounds
    {
        get
        {
            // The background wakes after the button.
            if (hitBounds.extents == Vector3.Zero && Picture is { Sprite: not null } picture)
                hitBounds = new Bounds(background.Transform.LocalPosition, picture.Size * 0.5f);
            return hitBounds;
        }
    }
    public string Metadata { get => metadata; set => metadata = value; }
    public override bool IsInteractable => true;

    private SpriteRenderer Picture => background != null && background.Renderers is [SpriteRenderer picture, ..] ? picture : null;

    public override UIBounds CalculateRect() => new UIBounds(HitBounds).Translate(Place);

    public override void HandleInteractionEvent(Vector3 position, UIInteractionEvent interaction)
    {
        switch (interaction.EventType)
        {
            case UIInteractionEventType.PointerEnter:
                SetHighlighted(true);
                OnPointerEntered?.Invoke(this);
                break;
            case UIInteractionEventType.PointerExit:
                SetHighlighted(false);
                IsDown = false;
                OnPointerExited?.Invoke(this);
                break;
            case UIInteractionEventType.PointerDown:
                IsDown = true;
                OnPointerDown?.Invoke(this);
                break;
            case UIInteractionEventType.PointerUp:
                OnPointerUp?.Invoke(this);
                if (!IsDown) break;

                IsDown = false;
                OnClicked?.Invoke(this);
                break;
        }
    }

    protected override void OnDisabled() => IsDown = false;

    private void SetHighlighted(bool value)
    {
        // A screen that was frozen under the pointer may tell of the same entering twice.
        if (background == null || value == isHighlighted) return;

        isHighlighted = value;
        if (value) preHighlightReplacementMaterial = background.ReplacementMaterial;
        background.ReplacementMaterial = value ? highlightMaterial : preHighlightReplacementMaterial;
        if (highlightSprite == null || Picture is not { } picture) return;

        if (value) preHighlightSprite = picture.Sprite;
        picture.Sprite = value ? highlightSprite : preHighlightSprite;
    }
}
