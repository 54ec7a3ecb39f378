/*
 * Runs a quiz as a coroutine: it waits for a cartridge in the stand's slot, then for each question
 * has the bot speak it, puts the answers on the stand, opens the buttons and waits for a push. The
 * push comes back through OnAnswerGiven into AnswerJustGiven, which the coroutine polls. Progress
 * and outcome go out as world events on performanceWorldItemData. CleanUp undoes what the run did
 * to the stand, so that the next run can subscribe and lock afresh.
 */
using System.Collections;
using QuillfenVR;

/// <summary>A quiz on the stage: the quizmaster asks, the guest pushes a button.</summary>
public class TriviaPerformanceController : TheaterPerformanceController
{
    /// <summary>
    /// Lies outside the button numbers, which start at 0.
    /// </summary>
    private const int None = -1;
    private const float PauseAfterReply = 0.2f, SecondsToReadScore = 2.5f;

    /// <summary>Whose events tell how it goes.</summary>
    [Authored] private WorldItemData performanceWorldItemData;
    [Authored] private UniqueObjectData quizmasterBotData, TriviaResponseControllerUniqueData;

    // What the quizmaster says to an answer, and between two questions.
    [Authored] private BotActionData[] correctResponses = [], incorrectResponses = [], transitions = [];

    private Bot quizmasterBot;
    private TriviaResponseController responseController;
    private int AnswerJustGiven = None;

    protected override void OnEnabled() => quizmasterBot = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(quizmasterBotData);

    protected override IEnumerator DoPerformanceAsync()
    {
        Report(WorldEvents.OPENED);
        responseController = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<TriviaResponseController>(TriviaResponseControllerUniqueData);
        responseController.OnAnswerGiven += AnswerGiven;
        // The stand logs an error when it is told to lock twice, so its state is asked first.
        if (!responseController.IsLocked) responseController.LockAllButtons();

        var slot = responseController.CartridgeAttachPoint;
        if (!slot.HasChildren) Theater.Teleprompter.ShowWaitScreen("Plug a quiz into\nthe middle slot");
        while (!slot.HasChildren) yield return null;

        var questions = TriviaCartridge.Of(slot.FirstAttachedItem.WorldItem).QuizData;
        int hits = 0;
        for (int i = 0; i < questions.Length; i++)
        {
            // The returned length is not waited for here, so the guest may answer before the
            // question has been spoken to its end.
            Say(questions[i].VOClip);
            Theater.Teleprompter.ShowWaitScreen(questions[i].Question);
            // Must come before the buttons open; otherwise the last question's answer would end
            // the wait below at once.
            AnswerJustGiven = None;
            responseController.ApplyTriviaQuestion(questions[i].Answers);
            responseController.UnlockAllButtons();
            while (AnswerJustGiven == None) yield return null;

            responseController.BlankTriviaAnswers();
            responseController.LockAllButtons();
            bool isRight = AnswerJustGiven == questions[i].CorrectAnswerIndex;
            if (isRight)
            {
                hits++;
                Report(WorldEvents.DELIVERED);
            }
            yield return Wait.Seconds(Say(MathUtils.Random(isRight ? correctResponses : incorrectResponses)) + PauseAfterReply);

            Theater.Teleprompter.ShowWaitScreen("");
            // Only between questions: of three, the first two are followed by a transition, the
            // last goes straight to the score.
            if (i < questions.Length - 1) yield return Wait.Seconds(Say(MathUtils.Random(transitions)));
        }
        // Only a full score gives ACTIVATED: 3 of 3 does, 2 of 3 gives DEACTIVATED.
        Report(hits < questions.Length ? WorldEvents.DEACTIVATED : WorldEvents.ACTIVATED);
        Theater.Teleprompter.ShowWaitScreen($"{hits} of {questions.Length}");
        yield return Wait.Seconds(SecondsToReadScore);
        Finish();
    }

    protected override void CleanUp()
    {
        if (responseController)
        {
            // Left subscribed, the handler would be called twice for each push in the next run.
            responseController.OnAnswerGiven -= AnswerGiven;
            responseController.BlankTriviaAnswers();
            if (!responseController.IsLocked) responseController.LockAllButtons();
            responseController.PutCartridgeBack();
        }
        Report(WorldEvents.CLOSED);
    }

    /// <summary>The last push counts.</summary>
    public void AnswerGiven(int index)
    {
        if (AnswerJustGiven != None) Log.Error("Answer was reported twice for some reason!", this);
        AnswerJustGiven = index;
    }

    /// <returns>How long it takes.</returns>
    private float Say(BotActionData line)
    {
        quizmasterBot.VoiceController.PlayAudio(line, BotVoiceController.VOImportance.OverrideOnlySelf, BotVoiceController.VOType.Normal);
        return line.GetTotalLength();
    }

    private void Report(string verb) => WorldEventsManager.Instance.EventOccurredSingleItem(performanceWorldItemData, verb);
}
