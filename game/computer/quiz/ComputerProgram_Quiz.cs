/*
 * Runs a quiz from the home page through its questions to a result page. Begin resets the answers,
 * Answer stores one, and the ChangeQuestion routine slides the old question out, raises
 * currQuestionIndex and either slides the next one in or calls ShowResult. One such routine runs
 * at a time, and the choice buttons are switched off while questions move. The finished answers
 * are read as a binary number that looks up the result. Page stores a quiz in progress as its
 * title and answers, and can restore it.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Computer;
using QuillfenVR.UI;

/// <summary>Asks a guest what nobody needs to know, and draws conclusions.</summary>
public class ComputerProgram_Quiz : ComputerProgram
{
    /// <summary>
    /// Seconds, used twice: to change an answer before the question leaves, and as a gap before the
    /// next one comes.
    /// </summary>
    private const float Pause = 0.25f;

    [Authored] private UIContainer homePageContainer;

    /// <summary>One for each quiz.</summary>
    [Authored] private UIButton[] quizButtons = [];
    [Authored] private UIContainer questionPageContainer;

    /// <summary>Seconds, out and in.</summary>
    [Authored] private float questionSlideDuration = 0.5f;

    /// <summary>How far to the side a question is out of sight.</summary>
    [Authored] private float slideDistance = 1f;
    [Authored] private UIContainer questionSlideContainer;
    [Authored] private Text questionText;
    [Authored] private SceneObjectTemplateSpawner[] choiceButtonWidgetSpawners = [];
    [Authored] private UIButton homeButton;
    [Authored] private SoundClip makeChoiceClip;
    [Authored] private UIContainer resultPageContainer;
    [Authored] private Text resultNameText, resultDetailsText;
    [Authored] private SpriteRenderer resultGraphicRenderer;
    [Authored] private UIButton takeAnotherQuizButton;
    [Authored] private SoundClip resultClip;
    [Authored] private QuizData[] quizDatas = [];

    private readonly ClickHandlers clicks = new();
    private Widget_QuizChoiceButton[] choiceButtonWidgets = [];
    private FittedPicture resultFrame;
    private QuizData currQuizData;
    /// <summary>
    /// One slot for each question, 0 until answered; the slots before currQuestionIndex hold
    /// answers that stand.
    /// </summary>
    private int[] currQuizChoiceIndices = [];
    /// <summary>
    /// -1 until ChangeQuestion raises it to the first question.
    /// </summary>
    private int currQuestionIndex = -1;
    private Routine goToNextQuestionCoroutine;

    public override void OnKeyDown(int key)
    {
        int choice = ComputerKeys.DigitOf(key);
        // Keys are stricter than buttons: they are ignored as long as the routine runs, while a
        // click still counts during the first pause.
        if (questionPageContainer.IsActive
            && goToNextQuestionCoroutine is not { IsRunning: true }
            && MathUtils.IsIndexInRange(choiceButtonWidgets, choice))
        {
            Answer(choice);
        }
    }

    protected override void OnCreated()
    {
        choiceButtonWidgets = new Widget_QuizChoiceButton[choiceButtonWidgetSpawners.Length];
        for (int i = 0; i < choiceButtonWidgets.Length; i++)
        {
            // Spawned here because OnEnabled adds click handlers to these widgets; the index given
            // to Initialize is what a click later hands to Answer.
            var widget = choiceButtonWidgets[i] = choiceButtonWidgetSpawners[i].SpawnObject().Get<Widget_QuizChoiceButton>();
            widget.Initialize(i);
            questionSlideContainer.AddChildElement(widget.Container);
        }
        resultFrame = new FittedPicture(resultGraphicRenderer);
        Slide(1f);
        foreach (var quiz in quizDatas)
        {
            // Two ways to answer each question make 2 to the power of their number: 3 questions
            // need 8 entries. A mismatch is logged and the quiz stays playable, as ShowResult
            // falls back on the first result.
            if (quiz.ResultLookup.Length != 1 << quiz.Questions.Length)
                Log.Error($"Quiz result lookup table size not compatible with number of questions in quiz. Quiz title: {quiz.Title}", this);
        }
    }

    public override void OnOpened() => ShowPage(homePageContainer);

    /// <summary>The quiz, and the answers so far.</summary>
    public override string[] Page
    {
        // On the third question, after the answers 1 and 0, this gives the title, "1" and "0".
        // Away from the question page there is nothing to keep.
        get => questionPageContainer.SceneObject.ActiveSelf
            ? [currQuizData.Title, .. currQuizChoiceIndices.Take(currQuestionIndex).Select(static c => $"{c}")]
            : [];
        set
        {
            // The title takes one place, so a quiz of 3 questions accepts at most 2 answers, which
            // leaves a question to show. An unknown title changes nothing.
            if (Array.Find(quizDatas, q => q.Title == value[0]) is not { } quiz || value.Length > quiz.Questions.Length) return;

            Begin(quiz);
            // Begin has started the routine that brings in the first question; it must not go on,
            // as the steps below set the question themselves.
            Stop(goToNextQuestionCoroutine);
            for (int i = 1; i < value.Length; i++) currQuizChoiceIndices[i - 1] = value[i] == "1" ? 1 : 0;
            // The number of stored answers is also the index of the first open question.
            currQuestionIndex = value.Length - 1;
            ShowQuestion(quiz.Questions[currQuestionIndex]);
            LetChoose();
        }
    }

    protected override void OnEnabled()
    {
        for (int i = 0; i < quizButtons.Length && i < quizDatas.Length; i++)
        {
            // A local of its own for each round, because the handler runs after the loop, when i
            // has moved on.
            var quiz = quizDatas[i];
            quizButtons[i].Foreground.Get<Text>().Value = quiz.Title;
            clicks.Add(quizButtons[i], () => Begin(quiz));
        }
        foreach (var widget in choiceButtonWidgets) clicks.Add(widget.Button, () => Answer(widget.ChoiceIndex));
        clicks.Add(homeButton, GoHome);
        clicks.Add(takeAnotherQuizButton, GoHome);
        // OnDisabled may have stopped the routine with the question out of sight and the buttons
        // off. If the index was not raised yet, the same question returns and can be answered
        // again.
        LetChoose(); // its place may have fallen asleep between two questions
    }

    protected override void OnDisabled()
    {
        Stop(goToNextQuestionCoroutine);
        clicks.Clear();
    }

    private void ShowPage(UIContainer page) => Pages.Show(page, homePageContainer, questionPageContainer, resultPageContainer);

    private void GoHome()
    {
        Stop(goToNextQuestionCoroutine);
        ShowPage(homePageContainer);
    }

    private void Begin(QuizData quiz)
    {
        (currQuizData, currQuizChoiceIndices, currQuestionIndex) = (quiz, new int[quiz.Questions.Length], -1);
        Slide(1f); // a quiz that was broken off has left its question in sight
        ShowPage(questionPageContainer);
        GoToNextQuestion();
    }

    private void Answer(int choice)
    {
        // A second click during the pause overwrites the same slot, since the index has not been
        // raised yet.
        currQuizChoiceIndices[currQuestionIndex] = choice;
        choiceButtonWidgets[choice].SetChecked(true);
        OS.PlaySound(makeChoiceClip);
        GoToNextQuestion();
    }

    private void GoToNextQuestion()
    {
        // Two routines at once would raise the index twice and skip a question.
        Stop(goToNextQuestionCoroutine);
        goToNextQuestionCoroutine = Start(ChangeQuestion());
    }

    private IEnumerator ChangeQuestion()
    {
        // False just after Begin, when there is no question to slide out.
        if (currQuestionIndex >= 0)
        {
            // Time to change one's mind, with the tick growing meanwhile.
            yield return Wait.Over(Pause, _ => OS.SetContextDirty());
            // From here on the answer stands.
            SetChoosable(false);
            // The cube starts slowly and leaves fast, from 0 to -1; halfway it is at -0.125. The
            // next question comes from the other side, from 1 to 0, and slows down as it arrives.
            yield return Wait.Over(questionSlideDuration * 0.5f, way => Slide(-way * way * way));
            yield return Wait.Seconds(Pause);
        }
        SetChoosable(false);
        // Raised only after the slide out, so a routine stopped earlier leaves the old question
        // current.
        if (++currQuestionIndex >= currQuizData.Questions.Length)
        {
            ShowResult();
            yield break;
        }
        ShowQuestion(currQuizData.Questions[currQuestionIndex]);
        yield return Wait.Over(questionSlideDuration * 0.5f, way => Slide((1f - way) * (1f - way) * (1f - way)));
        SetChoosable(true);
    }

    private void Slide(float way)
    {
        questionSlideContainer.Transform.SetLocalPositionXOnly(way * slideDistance);
        OS.SetContextDirty();
    }

    private void LetChoose()
    {
        Slide(0f);
        SetChoosable(true);
    }

    private void SetChoosable(bool isChoosable)
    {
        foreach (var widget in choiceButtonWidgets) widget.Button.IsUIEnabled = isChoosable;
    }

    private void ShowQuestion(QuizQuestionData question)
    {
        questionText.Value = question.Question;
        // SetChoiceData also takes away the tick from the question before.
        for (int i = 0; i < choiceButtonWidgets.Length && i < question.Choices.Length; i++) choiceButtonWidgets[i].SetChoiceData(question.Choices[i]);
    }

    private void ShowResult()
    {
        int number = 0;
        // Each answer is pushed in from the right: 1, 0, 1 gives 1, then 2, then 5, so entry 5 of
        // the table. The mask keeps one bit per answer, so a choice 2 would count as 0.
        foreach (int choice in currQuizChoiceIndices) number = (number << 1) | (choice & 1);
        // A table that is too short leads to the first result instead of an exception.
        int place = MathUtils.IsIndexInRange(currQuizData.ResultLookup, number) ? currQuizData.ResultLookup[number] : 0;
        if (place >= currQuizData.Results.Length)
        {
            Log.Error("Quiz result index is too big for result array.", this);
            place = 0;
        }
        var result = currQuizData.Results[place];
        ShowPage(resultPageContainer);
        (resultNameText.Value, resultDetailsText.Value) = (result.Name, result.Details);
        resultFrame.Show(result.Sprite);
        OS.PlaySound(resultClip);
        OS.SetContextDirty();
    }
}
