/*
 * Draws one caption as a card whose background is sized from the measured text, and animates its
 * scale, its fading and its arrow. SetCaption fills the card and measures it, Open and Close start
 * a scale move, and OnFrame carries that move and the change of focus on until both arrive. The
 * colours and sizes taken from the template in OnCreated are the base of all later ones, so
 * repeated changes don't add up. The HUD controller places the card, sets focus and cover, and
 * passes the arrow its target once the measures are known.
 */
using System.Text;

namespace QuillfenVR.Audio;

/// <summary>A card with one caption: it grows with the text, and an arrow on its rim points to the speaker.</summary>
public class CaptionBoxController : Component
{
    private enum Move { None, Opening, Closing }

    // Set in the template.
    [Authored] private float openDuration = 0.1f;
    [Authored] private float closeDuration = 0.1f;
    [Authored] private float focusDuration = 0.1f;
    [Authored] private float unfocusedAlphaScale = 0.2f;

    /// <summary>How far beyond the rim the speaker must be for an arrow to make sense.</summary>
    [Authored] private float minArrowToTargetDist = 0.2f;
    [Authored] private Curve openXScaleCurve = CommonCurves.Ease, openYScaleCurve = CommonCurves.Ease;
    /// <summary>
    /// Closing also runs progress from 0 to 1, so these curves should begin near full size and end
    /// near zero, or the card jumps at the ends.
    /// </summary>
    [Authored] private Curve closeXScaleCurve = CommonCurves.InverseEase, closeYScaleCurve = CommonCurves.InverseEase;
    [Authored] private SpriteRenderer backgroundRenderer;
    [Authored] private Text captionText;
    [Authored] private SpriteRenderer iconRenderer;
    [Authored] private Transform arrowPivot;
    [Authored] private Transform scalePivot;
    [Authored] private SpriteRenderer arrowRenderer;

    /// <summary>Room to the left of the text while there is an icon.</summary>
    [Authored] private float textMarginForIcon = 0.02776624f;
    [Authored] private bool isCaptionScaleLerpingEnabled;

    // As the template has them, for the text that it carries.
    private Vector2 neutralBackgroundSize, neutralCaptionSize;
    private Vector3 neutralIconPos;
    private Color origBackgroundColor, origIconColor, origCaptionTextColor, origArrowColor;

    private float halfOuterWidth, halfOuterHeight, cornerRadius, progress;
    private Move move;
    private bool isToBeFocused, isCovered;

    /// <summary>It has closed, and nobody opened it meanwhile.</summary>
    public event Action<CaptionBoxController> OnFullyClosed = delegate { };

    public Caption Caption { get; private set; }
    public float Width => halfOuterWidth * 2f;
    public float Height => halfOuterHeight * 2f;

    /// <summary>0 is one among others, 1 the one to read.</summary>
    public float Focusedness { get; private set; }
    public bool IsCaptionScaleLerpingEnabled => isCaptionScaleLerpingEnabled;

    /// <summary>
    /// Only x is read, for widths and heights alike, so the background has to be scaled evenly.
    /// </summary>
    private float BackgroundScale => backgroundRenderer.Transform.LocalScale.x;

    protected override void OnCreated()
    {
        (origBackgroundColor, neutralBackgroundSize) = (backgroundRenderer.Color, backgroundRenderer.Size);
        if (captionText != null)
        {
            (origCaptionTextColor, neutralCaptionSize) = (captionText.Color, (Vector2)captionText.TextBounds.Size);
            // Emptied only after its bounds were measured: the template's sample text is what the
            // background's size was made for.
            captionText.Value = "";
        }
        if (iconRenderer != null) (origIconColor, neutralIconPos) = (iconRenderer.Color, iconRenderer.Transform.LocalPosition);
        origArrowColor = arrowRenderer.Color;
        cornerRadius = backgroundRenderer.Sprite.Border.x / backgroundRenderer.Sprite.PixelsPerMetre * BackgroundScale;
    }

    protected override void OnEnabled()
    {
        SetFocused(false, instant: true);
        ReflectCaption();
    }

    /// <summary>
    /// A move cut off here is dropped without OnFullyClosed.
    /// </summary>
    protected override void OnDisabled()
    {
        move = Move.None;
        isCovered = false;
        Focusedness = isToBeFocused ? 1f : 0f;
    }

    protected override void OnFrame()
    {
        if (move != Move.None) ScaleUp(GetDeltaTime());
        float wanted = isToBeFocused ? 1f : 0f;
        if (Focusedness != wanted) SetFocusedness(Maths.MoveTowards(Focusedness, wanted, GetDeltaTime() / focusDuration));
    }

    /// <param name="caption">None empties the box.</param>
    public void SetCaption(Caption caption)
    {
        Caption = caption;
        ReflectCaption();
        CalculateBoxParameters();
    }

    public virtual void ReflectCaption()
    {
        if (captionText != null)
        {
            var manager = CaptionManager.Instance;
            if (manager && manager.CurrentFontAsset != null && captionText.Font != manager.CurrentFontAsset)
            {
                captionText.Font = manager.CurrentFontAsset;
                captionText.SharedMaterial = manager.CurrentFontCaptionMaterial;
            }
            bool isBinary = manager && manager.EnableBotStyledCaptions && manager.SelectedCaptionLibraryData != null;
            // Each letter becomes eight digits, so a line of 32 characters holds 32 / 8 = 4
            // letters.
            captionText.Value = Caption is null ? "" : isBinary ? ToBinary(Caption.Text, manager.SelectedCaptionLibraryData.MaxCharsPerLine / 8) : Caption.Text;
            if (Caption is not null)
            {
                var margins = captionText.Margins;
                margins.x = Caption.Icon != null ? textMarginForIcon : 0f;
                captionText.Margins = margins;
            }
            // Measured after font, text and margins are set. Growth is negative for a text smaller
            // than the template's. The background takes it divided by its own scale, and the icon
            // moves by half of it, as the card grows to both sides: with 0.2 more width, an icon
            // at -0.1 goes to -0.2.
            var growth = (Vector2)captionText.TextBounds.Size - neutralCaptionSize;
            backgroundRenderer.Size = neutralBackgroundSize + (growth / BackgroundScale);
            if (iconRenderer != null)
                iconRenderer.Transform.LocalPosition = new(neutralIconPos.x + (growth.x * (neutralIconPos.x < 0f ? -0.5f : 0.5f)), neutralIconPos.y, 0f);
        }
        if (iconRenderer != null) iconRenderer.Sprite = Caption?.Icon;
    }

    /// <summary>
    /// Width, Height and the arrow's rim rest on these halves, so this has to follow a change of
    /// the background's size. They leave out the scale of the box itself, which callers multiply
    /// in.
    /// </summary>
    public void CalculateBoxParameters()
    {
        halfOuterWidth = backgroundRenderer.Size.x * 0.5f * BackgroundScale;
        halfOuterHeight = backgroundRenderer.Size.y * 0.5f * BackgroundScale;
    }

    public bool IsClosing => move == Move.Closing;

    /// <summary>
    /// A duration of zero counts as instant, which keeps ScaleUp from dividing by it.
    /// </summary>
    public virtual void Open(bool instant) => Begin(Move.Opening, instant || openDuration <= 0f);
    public virtual void Close(bool instant) => Begin(Move.Closing, instant || closeDuration <= 0f);

    /// <summary>
    /// Sets the goal only, and OnFrame fades towards it over focusDuration; instant, or without a
    /// duration, it is reached at once.
    /// </summary>
    public void SetFocused(bool focused, bool instant)
    {
        isToBeFocused = focused;
        if (instant || focusDuration <= 0f) SetFocusedness(focused ? 1f : 0f);
    }

    /// <summary>Another card lies over it, and through that one neither could be read: it isn't seen.</summary>
    public void SetCovered(bool covered)
    {
        if (covered == isCovered) return;

        isCovered = covered;
        // Same focus as before, applied again so that the colours take up the new cover.
        SetFocusedness(Focusedness);
    }

    public void SetFocusedness(float focusedness)
    {
        Focusedness = focusedness;
        // With an unfocused scale of 0.2, a focusedness of 0.5 gives 0.6 of each template colour's
        // own alpha.
        float alpha = isCovered ? 0f : Maths.Lerp(unfocusedAlphaScale, 1f, focusedness);
        backgroundRenderer.Color = Faded(origBackgroundColor);
        arrowRenderer.Color = Faded(origArrowColor);
        if (captionText != null) captionText.Color = Faded(origCaptionTextColor);
        if (iconRenderer != null) iconRenderer.Color = Faded(origIconColor);

        Color Faded(Color color) => MathUtils.SetA(color, color.a * alpha);
    }

    /// <summary>Turns the arrow towards a point in the box's plane, or hides it when that is too near.</summary>
    public void SetLocalArrowTarget(Vector2 target)
    {
        // Begin has hidden the arrow, and it stays hidden until the card has its final scale.
        if (move != Move.None) return;

        float innerWidth = halfOuterWidth - cornerRadius, innerHeight = halfOuterHeight - cornerRadius;
        // The nearest point of the card without its rounded rim; the arrow sits one corner radius
        // from there towards the target. With half a width of 0.2 and a radius of 0.02, a target
        // at (0.5, 0) gives (0.18, 0), and the arrow stands at (0.2, 0). Math.Clamp throws when
        // its limits are reversed, so neither half may be less than the radius.
        var nearest = new Vector2(Math.Clamp(target.x, -innerWidth, innerWidth), Math.Clamp(target.y, -innerHeight, innerHeight));
        var way = target - nearest;
        bool isFar = way.Length * Transform.LocalScale.x > cornerRadius + minArrowToTargetDist;
        arrowPivot.SceneObject.SetActive(isFar);
        if (isFar) arrowPivot.SetLocalPose(nearest + (way.Normalized * cornerRadius), Quaternion.Euler(0f, 0f, MathF.Atan2(way.y, way.x) * Maths.ToDegrees));
    }

    /// <summary>Boxes also move while the game stands still, when the manager says so.</summary>
    public static float GetDeltaTime() =>
        CaptionManager.Instance && CaptionManager.Instance.UpdateMode == CaptionUpdateMode.Unscaled ? Time.RealDelta : Time.Delta;

    private void Begin(Move wanted, bool instant)
    {
        // Asking again for the running move doesn't restart it, but an instant call ends it now.
        // The opposite move replaces it from progress 0, so a card reopened while closing doesn't
        // report that it closed.
        if (move == wanted && !instant) return;

        (move, progress) = (wanted, instant ? 1f : 0f);
        arrowPivot.SceneObject.SetActive(false);
        // Applies the first scale in this call, not a frame later. An instant move ends here, so
        // OnFullyClosed is raised before Close returns.
        ScaleUp(0f);
    }

    private void ScaleUp(float seconds)
    {
        bool isOpening = move == Move.Opening;
        // In a move of 0.1 seconds, a frame of 0.02 adds 0.2.
        if (seconds > 0f) progress += seconds / (isOpening ? openDuration : closeDuration);
        if (progress < 1f)
        {
            var (x, y) = isOpening ? (openXScaleCurve, openYScaleCurve) : (closeXScaleCurve, closeYScaleCurve);
            scalePivot.LocalScale = new(x.Evaluate(progress), y.Evaluate(progress), 1f);
            return;
        }
        // Cleared before the event, so that a handler may call Open and its new move isn't wiped
        // out.
        move = Move.None;
        scalePivot.LocalScale = isOpening ? Vector3.One : Vector3.Zero;
        if (!isOpening) OnFullyClosed(this);
    }

    /// <summary>As robots read it.</summary>
    public static string ToBinary(string text, int charsPerLine)
    {
        var digits = new StringBuilder();
        // Chunk throws for sizes below 1, which a line limit under 8 would give.
        foreach (char[] line in text.Replace('\n', ' ').Trim().Chunk(Math.Max(charsPerLine, 1)))
        {
            // "A" is 65 and becomes 01000001. Letters above 255 need more than eight digits and
            // make their line longer.
            foreach (char letter in line) digits.Append(Convert.ToString(letter, 2).PadLeft(8, '0'));
            digits.Append('\n');
        }
        return digits.ToString();
    }
}
