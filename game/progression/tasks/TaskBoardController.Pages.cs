/*
 * Slides pages through the board's view with two controllers, one in view and one waiting.
 * TransitionToNextPage completes the page in view and starts a turn; EndTurn, called by timer when
 * the slide is over, swaps the two controllers. While isTweeningBetweenPages is set, further calls
 * for the next page are counted in turnsToCome and served one by one. BeginTask goes through
 * ShowBetweenTasks and PutFirstPageAside, so that the first turn brings up the first page.
 */
using QuillfenVR;

// What is in view: a page of the task, that it is complete, or that the next one is on its way.
public partial class TaskBoardController
{
    private const float SecondsToReadQuote = 2f;

    private static readonly Vector3 slideOffscreenPos = new(1.4f, 0f, 0f);

    // Set in the template. Two plain pages take turns.
    [Authored] private TaskPageController[] defaultTaskPagesControllers = [];
    [Authored] private TaskPageController currentPageController, nextPageController;
    [Authored] private float pageTransitionTime = 1.5f;
    [Authored] private Transform completePage, taskContinuePage, taskSkippedPage;

    /// <summary>On the page between two tasks: empty until the next one is there.</summary>
    [Authored] private SubtaskDisplayController taskContinueSubtask;
    [Authored] private Text skipTaskLoadingLabel, skipTaskQuotesLabel, skipTaskAttributionLabel;
    [Authored] private SkipTaskQuotes skipTaskQuotesSO;
    [Authored] private float skipTaskLoadingTime = 0.4f;

    private ElementSequence<SkipTaskQuotes.QuoteData> skipTaskQuotesRandom;
    private Vector3 taskContinuePageInitialLocalPosition;
    private int skipTextLoadingNum, turnsToCome;

    /// <summary>Among the task's pages, of which one may come twice; -1 before the first.</summary>
    private int currentPlace = -1;
    private bool isTweeningBetweenPages;

    private TaskPageController CurrentPageController => currentPageController;

    private void PreparePages()
    {
        // Read before any slide moves the page; ShowBetweenTasks puts it back here after SlideAway
        // has left it at the left.
        taskContinuePageInitialLocalPosition = taskContinuePage.LocalPosition;
        skipTaskQuotesRandom = new(skipTaskQuotesSO.SkipQuotes);
        completePage.SceneObject.SetActive(false);
        taskSkippedPage.SceneObject.SetActive(false);
        taskContinueSubtask.UpdateCompletionPercentage(0f, instant: true);
    }

    // ---- between tasks ----

    private void ShowBetweenTasks(TaskData task)
    {
        completePage.SceneObject.SetActive(false);
        taskContinueSubtask.UpdateCompletionPercentage(task != null ? 1f : 0f, instant: true);
        // A quote in view stays up: without a task only the title goes, and with one it slides off
        // after SecondsToReadQuote, the title following when the slide begins.
        if (taskSkippedPage.SceneObject.ActiveSelf)
        {
            if (task != null) SlideAway(taskSkippedPage, SecondsToReadQuote, () => EndSkipping(task));
            else SetTaskTitleText("");
        }
        else if (task != null)
        {
            SetTaskTitleText(task.TaskHeader);
            SlideAway(taskContinuePage, 0f, null);
        }
        else
        {
            SetTaskTitleText("");
            taskContinuePage.StopTweens();
            taskContinuePage.LocalPosition = taskContinuePageInitialLocalPosition;
            taskContinuePage.SceneObject.SetActive(true);
        }
    }

    private void EndSkipping(TaskData task)
    {
        // AdvanceLoadingText keeps calling itself through the timer until it is cancelled.
        TimeManager.CancelInvoke(AdvanceLoadingText);
        SetTaskTitleText(task.TaskHeader);
    }

    private void SlideAway(Transform page, float delay, Action whenItBegins)
    {
        page.StopTweens();
        var slide = page.MoveLocalTo(-slideOffscreenPos, pageTransitionTime).After(delay).OnComplete(_ => page.SceneObject.SetActive(false));
        if (whenItBegins is not null) slide.OnBegin(_ => whenItBegins());
    }

    private static void Hide(Transform page)
    {
        page.StopTweens();
        page.SceneObject.SetActive(false);
    }

    private void PutFirstPageAside()
    {
        // The first TransitionToNextPage then turns to place -1 + 1 = 0.
        currentPlace = -1;
        // A controller made for one page is not used again: it is destroyed, and a plain one that
        // is not waiting as next takes its place.
        if (!IsDefault(currentPageController))
        {
            Destroy(currentPageController.SceneObject);
            currentPageController = OtherDefault(nextPageController);
        }
        currentPageController.BecomeCurrentPage(0f);
        currentPageController.Setup(null);
        PrepareNext(Pages.Count > 0 ? Pages[0] : null);
    }

    private bool IsDefault(TaskPageController page) => Array.IndexOf(defaultTaskPagesControllers, page) >= 0;
    private TaskPageController OtherDefault(TaskPageController than) => Array.Find(defaultTaskPagesControllers, p => p != than);

    /// <summary>The page waits at the right, on a controller of its own if it wants one.</summary>
    private void PrepareNext(PageData page)
    {
        if (!IsDefault(nextPageController))
        {
            Destroy(nextPageController.SceneObject);
            // If the page in view is plain, the other plain one must be taken, or both fields
            // would hold the same controller.
            nextPageController = OtherDefault(currentPageController);
        }
        if (page != null && page.CustomLayoutOverride != null) nextPageController = page.CustomLayoutOverride.Copy(nextPageController.Transform.Parent);
        nextPageController.BecomeNextPage();
        nextPageController.Setup(page);
    }

    // ---- turning ----

    /// <summary>The page in view counts as done. Behind the last one, the task is complete.</summary>
    public void TransitionToNextPage()
    {
        if (isTweeningBetweenPages)
        {
            // Two calls during a turn make this 2, and EndTurn then starts two more turns, one
            // after the other.
            turnsToCome++;
            return;
        }
        // Has to come before Hide, which switches the tested page off and stops the slide that
        // would have ended the skipping.
        if (taskSkippedPage.SceneObject.ActiveSelf && CurrentTask != null) EndSkipping(CurrentTask); // sooner than planned
        Hide(taskContinuePage);
        Hide(taskSkippedPage);
        var shown = currentPageController.PageData;
        if (shown != null) shown.CompletePage();
        if (Pages.Count == 0) return;

        // With two pages, currentPlace goes -1, 0, 1, and the third call ends the task.
        if (currentPlace == Pages.Count - 1)
        {
            OnTaskCompleted(CurrentTask);
            TurnToComplete();
        }
        else TurnTo(Pages[currentPlace + 1], currentPlace + 1);
    }

    public void TransitionToPage(PageData page)
    {
        if (currentPageController.PageData is { } shown)
        {
            if (shown == page) return;

            // CompletePage does nothing on a finished page, so resetting it first makes its
            // completion events fire again.
            shown.GeneratePage();
            shown.CompletePage();
        }
        // A page outside the task gets place -1, so the next TransitionToNextPage goes to the
        // first page. A page that comes twice gets its first place.
        if (page != null) TurnTo(page, Pages.ToList().IndexOf(page));
    }

    public void TransitionToComplete()
    {
        TurnToComplete();
        OnTaskCompleted(CurrentTask);
    }

    private void TurnTo(PageData page, int place)
    {
        currentPlace = place;
        // Set up again even when already waiting, since OverridePageWithPage may have exchanged it
        // meanwhile.
        PrepareNext(page);
        nextPageController.BecomeCurrentPage(pageTransitionTime);
        Turn(pageAdvanceSound);
    }

    private void TurnToComplete()
    {
        currentPlace = -1;
        PrepareNext(null);
        completePage.StopTweens();
        // PrepareNext has just put an empty page in the waiting place; the complete page starts
        // from there and slides in instead of it.
        completePage.Position = nextPageController.Transform.Position;
        completePage.SceneObject.SetActive(true);
        completePage.MoveLocalTo(Vector3.Zero, pageTransitionTime);
        Turn(taskCompleteChime);
    }

    private void Turn(SoundClip sound)
    {
        isTweeningBetweenPages = true;
        currentPageController.BecomeCompletedPage(pageTransitionTime);
        Play(sound);
        TimeManager.CancelInvoke(EndTurn); // a page that is called for at once takes the place of the one on its way
        TimeManager.Invoke(EndTurn, pageTransitionTime);
    }

    private void EndTurn()
    {
        (currentPageController, nextPageController) = (nextPageController, currentPageController);
        // Cleared before TransitionToNextPage below, which would otherwise only count the turn
        // again.
        isTweeningBetweenPages = false;
        currentPageController.CatchUp();
        OnPageTurnComplete(currentPageController);
        if (turnsToCome == 0) return;

        turnsToCome--;
        TransitionToNextPage();
    }

    // ---- skipping ----

    /// <summary>A quote passes the time until another task is there.</summary>
    public void TransitionToSkip()
    {
        Hide(completePage);
        Hide(taskContinuePage);
        currentPageController.BecomeCompletedPage(pageTransitionTime);
        nextPageController.BecomeCompletedPage(pageTransitionTime);
        Play(taskSkipClip);

        var quote = skipTaskQuotesRandom.GetNext();
        (skipTaskQuotesLabel.Value, skipTaskAttributionLabel.Value) = ($"\"{quote.quote}\"", $"- {quote.attribution}");
        taskSkippedPage.StopTweens();
        taskSkippedPage.LocalPosition = slideOffscreenPos;
        // Active at once although it slides in later: ShowBetweenTasks tells by this that a task
        // is being skipped.
        taskSkippedPage.SceneObject.SetActive(true);
        taskSkippedPage.MoveLocalTo(Vector3.Zero, pageTransitionTime).After(pageTransitionTime).OnBegin(_ =>
        {
            SetTaskTitleText("");
            AdvanceLoadingText();
        });
    }

    private void AdvanceLoadingText()
    {
        skipTaskLoadingLabel.Value = "SKIPPING GIG" + new string('.', skipTextLoadingNum);
        // The dots go 0, 1, 2, 3 and, as (3 + 1) % 4 = 0, start over.
        skipTextLoadingNum = (skipTextLoadingNum + 1) % 4;
        TimeManager.Invoke(AdvanceLoadingText, skipTaskLoadingTime);
    }
}
