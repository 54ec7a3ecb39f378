/*
 * Shows one choice of a quiz question and is reused from question to question. The quiz program
 * calls Initialize once for the index and key picture, then SetChoiceData for each question, and
 * SetChecked when the choice is made. The tick grows in a routine of its own, while clicks are
 * handled by the program through Button.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.UI;

/// <summary>One of the answers to a question, with its picture and its key.</summary>
public class Widget_QuizChoiceButton : Component
{
    /// <summary>
    /// Seconds for the tick to grow.
    /// </summary>
    private const float CHECK_DURATION = 0.25f;

    [Authored] private UIContainer container;
    [Authored] private UIButton button;
    [Authored] private Text indexText;
    [Authored] private SpriteRenderer graphicRenderer;
    [Authored] private Text captionText;
    [Authored] private SpriteRenderer keyRenderer;

    /// <summary>One for each answer.</summary>
    [Authored] private Sprite[] keySprites = [];
    [Authored] private UIElement checkmark;

    private FittedPicture frame;
    /// <summary>
    /// Kept because AnimateCheck overwrites the scale, and each frame is reckoned from the full
    /// size.
    /// </summary>
    private Vector3 origCheckmarkScale;
    private Routine checkCoroutine;

    public UIContainer Container => container;
    public UIButton Button => button;
    /// <summary>
    /// -1 until Initialize; after that, the position among the choices.
    /// </summary>
    public int ChoiceIndex { get; private set; } = -1;

    public void Initialize(int choiceIndex)
    {
        ChoiceIndex = choiceIndex;
        // The number and the key picture are both optional: either may be left unset.
        if (indexText != null) indexText.Value = $"{choiceIndex}";
        if (keyRenderer == null || !MathUtils.IsIndexInRange(keySprites, choiceIndex)) return;

        keyRenderer.Sprite = keySprites[choiceIndex];
        SpriteRendererOffscreenFix.Queue(keyRenderer);
    }

    public void SetChoiceData(QuizQuestionChoiceData choice)
    {
        captionText.Value = choice.Caption;
        if (choice.Sprite != null) frame.Show(choice.Sprite);
        else frame.ShowFirst();
        SetChecked(false);
    }

    public void SetChecked(bool isChecked)
    {
        // Otherwise two routines would set the scale in turn.
        Stop(checkCoroutine);
        checkmark.SceneObject.SetActive(isChecked);
        if (isChecked) checkCoroutine = Start(AnimateCheck());
    }

    protected override void OnCreated()
    {
        frame = new FittedPicture(graphicRenderer);
        origCheckmarkScale = checkmark.Transform.LocalScale;
        checkmark.SceneObject.SetActive(false);
        // Stays off until the program lets the guest choose.
        button.IsUIEnabled = false;
    }

    protected override void OnDisabled() => Stop(checkCoroutine);

    private IEnumerator AnimateCheck()
    {
        for (float way = 0f; ; way = MathF.Min(way + (Time.Delta / CHECK_DURATION), 1f))
        {
            // Set before the test, so the final size at 1 is also drawn. With frames of 0.1
            // seconds, way runs 0, 0.4, 0.8, 1.
            checkmark.Transform.LocalScale = origCheckmarkScale * CommonCurves.Overshoot.Evaluate(way);
            if (way >= 1f) yield break;

            yield return null;
        }
    }
}
