using System.Globalization;

/// <summary>A subtask on the board: its pictures, its count, and a colour that rises behind them.</summary>
public class SubtaskDisplayController : Component
{
    public enum SubtaskType { Single, Double }

    private const int FewestToCount = 2, MostToCount = 20;
    private const float FillSeconds = 0.15f;

    /// <summary>What is shown of a subtask.</summary>
    public readonly record struct Look(SubtaskType Type, Sprite First, Sprite Second, int Amount)
    {
        public bool ShowsAmount => Amount is >= FewestToCount and <= MostToCount;
    }

    // Set in the template.
    [Authored] private Rect subtaskContentBounds = new(-0.5f, -0.5f, 1f, 1f);
    [Authored] private Color partiallyCompletedColor = new(1f, 0.823935f, 0.08823532f), fullyCompletedColor = new(0.4923449f, 1f, 0.1176471f);

    /// <summary>Centimetres of a picture's longer side: alone or on the left, and on the right.</summary>
    [Authored] private float scaleRatio = 29.44f, scaleRatioRight = 29.44f;

    // One picture alone, or two side by side.
    [Authored] private SceneObject singleContainer, doubleContainer;
    [Authored] private SpriteRenderer singleItemSprite, leftItemSprite, rightItemSprite;
    [Authored] private Text singleQuantityLabel, leftQuantityLabel;

    /// <summary>They grow as high as what is done.</summary>
    [Authored] private SpriteRenderer singleBackgroundComplete, rightBackgroundComplete;

    private SubtaskType type;
    private float shownFill;

    public Rect SubtaskContentBounds => subtaskContentBounds;
    public float CurrentCompletionPercent { get; private set; }
    public SubtaskData CurrentSubtaskData { get; private set; }

    private SpriteRenderer Fill => type == SubtaskType.Double ? rightBackgroundComplete : singleBackgroundComplete;

    /// <param name="done">What the board knows of it, 0 to 1.</param>
    public void Setup(SubtaskData subtask, in Look look, float done)
    {
        (CurrentSubtaskData, type) = (subtask, look.Type);
        bool isDouble = type == SubtaskType.Double;
        singleContainer.SetActive(!isDouble);
        doubleContainer.SetActive(isDouble);
        Show(isDouble ? leftItemSprite : singleItemSprite, look.First, scaleRatio);
        Show(rightItemSprite, look.Second, scaleRatioRight);
        var count = isDouble ? leftQuantityLabel : singleQuantityLabel;
        count.Value = string.Create(CultureInfo.InvariantCulture, $"X{look.Amount}");
        count.SceneObject.SetActive(look.ShowsAmount);
        UpdateCompletionPercentage(done, instant: true);
    }

    /// <summary>Whatever a picture was drawn for, here all are of one size.</summary>
    private static void Show(SpriteRenderer place, Sprite picture, float centimetres)
    {
        place.Sprite = picture;
        if (picture != null)
            place.Transform.LocalScale = new Vector3(1f, 1f, 0f) * (centimetres * 0.01f / MathF.Max(picture.Size.x, picture.Size.y)) + Vector3.Forward;
    }

    public void UpdateCompletionPercentage(float newPercentComplete, bool instant)
    {
        bool wasComplete = CurrentSubtaskData != null && CurrentSubtaskData.IsComplete;
        CurrentCompletionPercent = wasComplete ? 1f : Math.Clamp(newPercentComplete, 0f, 1f);
        var fill = Fill;
        fill.Color = CurrentCompletionPercent >= 1f ? fullyCompletedColor : partiallyCompletedColor;
        this.StopTweens();
        if (instant || !IsActive) ShowFill(CurrentCompletionPercent);
        else Tweens.Number(this, shownFill, CurrentCompletionPercent, FillSeconds, ShowFill);
        if (CurrentCompletionPercent >= 1f && CurrentSubtaskData != null && !wasComplete) CurrentSubtaskData.CompleteSubtask();
    }

    private void ShowFill(float done)
    {
        shownFill = done;
        Fill.Enabled = done > 0f;
        Fill.Transform.LocalScale = new Vector3(1f, done, 1f);
    }
}
