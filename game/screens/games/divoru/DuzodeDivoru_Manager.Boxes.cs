/*
 * Shows what the story says in one of three boxes: a line, a choice or an ending. The Run methods
 * each start a routine that prepares its box, slides it in and reveals the text letter by letter.
 * The routine then calls WaitForInput, and from there ManualUpdate in the same class reacts to the
 * stick. All boxes share one slider, so a move stops the tween before it and sets its own course.
 */
using System.Collections;
using QuillfenVR;
using SpeechColors = BrainControlledModule_DuzodeDivoru.SpeechColors;

// What is read: lines, choices and endings, letter by letter.
public partial class DuzodeDivoru_Manager
{
    private const float SecondsPerLetter = 0.03f, SlideSeconds = 0.25f, SlideWay = 15f;
    private const int LettersPerBlip = 3;

    /// <summary>A colour for each of <see cref="SpeechColors"/>, in their order.</summary>
    private static readonly Color[] Palette =
    [
        new(1f, 0.9196839f, 0.3820755f), new(0.788f, 0.278f, 0.322f), new(1f, 0.435f, 0.38f), new(0.651f, 0.714f, 0.439f), new(0.506f, 0.737f, 0.737f), new(0.682f, 0.859f, 0.341f),
    ];

    [Authored] private SoundClip textBlipSound;

    /// <summary>Brings the boxes in and takes them out.</summary>
    [Authored] private Transform slider;

    [Authored] private SceneObject textRoot;
    [Authored] private Text textLabel;
    [Authored] private Transform textContinueArrow, textNameRoot;
    [Authored] private Text textNameLabel;
    [Authored] private SpriteRenderer[] textWindowColorables = [];

    [Authored] private SceneObject choiceRoot;
    [Authored] private Text choiceUpperLabel, choiceLowerLabel;
    [Authored] private Transform choiceLabelMover, choiceUpArrow, choiceDownArrow, choiceAcceptArrow, choiceNameRoot;
    [Authored] private Text choiceNameLabel;
    [Authored] private SpriteRenderer[] choiceUpperColorables = [], choiceLowerColorables = [];

    [Authored] private SceneObject endingRoot;
    [Authored] private Text endingLabel;
    [Authored] private SoundClip endingSound;

    public void RunText(string text, SpeechColors color) => Start(RunTextAsync(text, color));
    public void RunChoice(string topText, SpeechColors topColor, string[] options, SpeechColors choiceColor) =>
        Start(RunChoiceAsync(topText, topColor, options, choiceColor));
    public void RunEnding(string endText) => Start(RunEndingAsync(endText));

    private IEnumerator RunTextAsync(string text, SpeechColors color)
    {
        SetColorOfArray(textWindowColorables, color);
        // The default speaker has no name plate; for the others the name shown is that of the enum
        // member, so renaming a member changes what the player reads.
        ShowSpeaker(textNameRoot, textNameLabel, color);
        textContinueArrow.SceneObject.SetActive(false);
        textLabel.Value = "";
        SliderIn();
        ShowOnly(textRoot);
        yield return RevealTextAsync(text, textLabel, 1f);

        textContinueArrow.SceneObject.SetActive(true);
        // No options means there is nothing to scroll, and -1 is what OnChoiceMade reports when
        // the player goes on.
        WaitForInput(-1, null);
    }

    private IEnumerator RunChoiceAsync(string topText, SpeechColors topColor, string[] options, SpeechColors choiceColor)
    {
        // Options that can't be chosen are null but keep their place, because the index is the
        // answer. With [null, "Knock"] the choice begins at 1 and is reported as 1.
        int first = Array.FindIndex(options, static o => !string.IsNullOrEmpty(o));
        if (first < 0)
        {
            Log.Error("invalid choice object", this);
            // Answers at once with -1, since the effect that asked is already listening and would
            // otherwise wait for a choice nobody can make.
            OnChoiceMade?.Invoke(-1);
            yield break;
        }
        SetColorOfArray(choiceUpperColorables, topColor);
        SetColorOfArray(choiceLowerColorables, choiceColor);
        choiceLowerLabel.Color = GetColorFromEnum(choiceColor);
        ShowSpeaker(choiceNameRoot, choiceNameLabel, topColor);
        choiceAcceptArrow.SceneObject.SetActive(false);
        choiceUpperLabel.Value = choiceLowerLabel.Value = "";
        SliderIn();
        ShowOnly(choiceRoot);
        yield return RevealTextAsync(topText, choiceUpperLabel, 1f);

        choiceAcceptArrow.SceneObject.SetActive(true);
        // A scroll in an earlier choice may still be moving the label, and would carry it off
        // again after the reset.
        choiceLabelMover.StopTweens();
        choiceLabelMover.LocalPosition = Vector3.Zero;
        choiceLowerLabel.Value = options[first];
        WaitForInput(first, options);
    }

    private IEnumerator RunEndingAsync(string endText)
    {
        ShowOnly(null);
        yield return Wait.Seconds(1f);

        endingLabel.Value = "";
        ShowOnly(endingRoot);
        SliderIn();
        yield return Wait.Seconds(1f);

        contentController.PlayAudio(endingSound, loop: false, 2);
        yield return RevealTextAsync(endText, endingLabel, 0.2f);

        // Has to be set before input counts: Accept then goes back to the title instead of raising
        // OnChoiceMade.
        isEnding = true;
        WaitForInput(-1, null);
    }

    /// <summary>
    /// A speed below 1 slows the letters down: 20 letters take 0.6 seconds at speed 1 and 3 seconds
    /// at the 0.2 of an ending. Null counts as empty text, which finishes without waiting.
    /// </summary>
    private IEnumerator RevealTextAsync(string text, Text label, float speed)
    {
        label.Value = "";
        text = Wording.Say(text ?? "");
        for (int i = 0; i < text.Length; i++)
        {
            yield return Wait.Seconds(SecondsPerLetter / speed);
            // Sounds at letters 0, 3, 6 and so on, so that the blips don't pile up.
            if (i % LettersPerBlip == 0) contentController.PlayAudio(textBlipSound, loop: false, 1);
            label.Value = text[..(i + 1)];
        }
    }

    private void ShowOnly(SceneObject box)
    {
        // With null, no box matches and all three are hidden.
        foreach (var one in (ReadOnlySpan<SceneObject>)[textRoot, choiceRoot, endingRoot]) one.SetActive(one == box);
    }

    private static void ShowSpeaker(Transform root, Text label, SpeechColors speaker)
    {
        root.SceneObject.SetActive(speaker != SpeechColors.Default);
        label.Value = $"{speaker}";
    }

    /// <summary>
    /// A speaker without an entry in the palette gets a glaring magenta instead of an exception, so
    /// a colour missing after a new speaker is added can be seen.
    /// </summary>
    private static Color GetColorFromEnum(SpeechColors speaker) =>
        MathUtils.IsIndexInRange(Palette, (int)speaker) ? Palette[(int)speaker] : new Color(1f, 0f, 1f);

    private static void SetColorOfArray(SpriteRenderer[] parts, SpeechColors speaker)
    {
        foreach (var part in parts) part.Color = GetColorFromEnum(speaker);
    }

    // ---- moves ----
    private void ResetSlider()
    {
        // A tween still running would pull the slider away from zero again.
        slider.StopTweens();
        slider.LocalPosition = Vector3.Zero;
    }

    private void SliderIn()
    {
        slider.StopTweens();
        // Sets the starting place outright, since SliderOut heads for the opposite side, at -15.
        slider.LocalPosition = new Vector3(SlideWay, 0f, 0f);
        slider.MoveLocalTo(Vector3.Zero, SlideSeconds).Ease(Easing.QuadIn);
    }

    private void SliderOut()
    {
        slider.StopTweens();
        slider.MoveLocalTo(new Vector3(-SlideWay, 0f, 0f), SlideSeconds).Ease(Easing.QuadIn).After(SlideSeconds);
    }

    /// <summary>Three times round.</summary>
    private static void SpinArrow(Transform arrow)
    {
        arrow.StopTweens();
        // Keeps the direction the arrow points in and drops any tilt left by a spin that was cut
        // short; 1080 degrees are the three turns.
        arrow.LocalRotation = Quaternion.Euler(0f, 0f, arrow.LocalEulerAngles.z);
        arrow.TurnLocalBy(new Vector3(1080f, 0f, 0f), 0.5f).Ease(Easing.QuintOut);
    }
}
