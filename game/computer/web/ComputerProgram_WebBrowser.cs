/*
 * Shows one page at a time out of those under pagesRoot. Until the terms are accepted, the terms
 * page stands in front and the toolbar is hidden; AgreeToTos swaps them and opens the first page.
 * Links, the address list, the history buttons and a restored Page all end in ShowPage, which
 * switches the page objects and starts the loading mask. The current page, history and consent
 * stay in fields when the program is disabled, so OnEnabled can show the same page again.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Computer;
using QuillfenVR.UI;

/// <summary>Shows the pages of a small web, after the guest has agreed to its terms.</summary>
public class ComputerProgram_WebBrowser : ComputerProgram
{
    /// <summary>
    /// A step lasts 0.05 to 0.3 seconds, so a page loads in about 0.5 to 3 seconds.
    /// </summary>
    private const int LoadingSteps = 10;
    private const float DropDownTime = 0.1f;

    [Authored] private UIContainer toolbar;
    [Authored] private UIButton backButton, forwardButton, addressButton;
    [Authored] private UIContainer addressDropdown;

    /// <summary>One for each page, in their order.</summary>
    [Authored] private UIButton[] addressChoiceButtons = [];
    [Authored] private Text addressText;

    /// <summary>The pages hang on it; the first one is shown at the start.</summary>
    [Authored] private Transform pagesRoot;

    /// <summary>Covers a page that loads, and shrinks.</summary>
    [Authored] private UIContainer loadingMask;
    [Authored] private UIContainer tosPage;
    [Authored] private UIButton readTosButton, tosAgreeButton;
    [Authored] private SoundClip tosClip;

    /// <summary>
    /// The handlers of the terms page are kept apart, so that agreeing can drop them without
    /// touching those of the toolbar.
    /// </summary>
    private readonly ClickHandlers clicks = new(), tosClicks = new();
    /// <summary>
    /// Oldest first; pageHistoryPos points at the page shown, and what lies behind it can be
    /// reached with the forward button.
    /// </summary>
    private readonly List<WebPage> pageHistory = [];
    private WebPage[] pages = [];
    private int pageHistoryPos = -1;
    private Routine dropDown, loading;
    private bool agreedToTos;

    public WebPage CurrentPage { get; private set; }

    public void GoToPage(WebPage page) => ShowPage(page, isNew: true);

    public void GoToPage(string address)
    {
        // Upper and lower case are alike; an unknown address leaves the current page as it is.
        foreach (var page in pages)
            if (string.Equals(page.Address, address, StringComparison.InvariantCultureIgnoreCase)) GoToPage(page);
    }

    /// <summary>Whoever has got to a page has agreed to the terms.</summary>
    public override string[] Page
    {
        get => agreedToTos && CurrentPage != null ? [CurrentPage.Address] : [];
        set
        {
            // This opens the first page and puts it in the history, so it is what remains if the
            // address is unknown, and where the back button leads otherwise.
            AgreeToTos();
            GoToPage(value[0]);
        }
    }

    public override void OnKeyDown(int key)
    {
        if (CurrentPage != null) CurrentPage.ProcessKeyDown(key);
    }

    protected override void OnCreated()
    {
        // The order of the children matters: the first is the start page, and the address buttons
        // are matched to pages by index.
        pages = [.. Enumerable.Range(0, pagesRoot.ChildCount).Select(i => pagesRoot.Child(i).Get<WebPage>())];
        foreach (var page in pages)
        {
            page.SetBrowser(this);
            page.SceneObject.SetActive(false);
        }
    }

    protected override void OnEnabled()
    {
        clicks.Add(addressButton, () => SetDropDownOpen(!addressDropdown.SceneObject.ActiveSelf));
        // OnDisabled may have stopped a movement halfway, so both sheets are put back to closed.
        Fold(addressDropdown);
        Fold(loadingMask);
        // Buttons beyond the last page get null, which blanks and disables them.
        for (int i = 0; i < addressChoiceButtons.Length; i++) SetUpChoice(addressChoiceButtons[i], i < pages.Length ? pages[i] : null);
        clicks.Add(backButton, () => GoThroughHistory(-1));
        clicks.Add(forwardButton, () => GoThroughHistory(1));
        toolbar.SceneObject.SetActive(agreedToTos);
        tosPage.SceneObject.SetActive(!agreedToTos);
        // After consent, a page shown before is shown again as not new, so waking up adds nothing
        // to the history.
        if (!agreedToTos)
        {
            tosClicks.Add(tosAgreeButton, AgreeToTos);
            tosClicks.Add(readTosButton, () => OS.PlaySound(tosClip));
        }
        else if (CurrentPage != null) ShowPage(CurrentPage, isNew: false);
        else ShowPage(pages[0], isNew: true);
    }

    protected override void OnDisabled()
    {
        // The computer or its sound device may be missing by the time this runs.
        if (OS != null && OS.SoundDevice != null) OS.SoundDevice.StopAllSounds();
        Stop(loading);
        Stop(dropDown);
        clicks.Clear();
        tosClicks.Clear();
    }

    private void SetUpChoice(UIButton choice, WebPage page)
    {
        // Inactive objects are included because the list was folded away just before.
        choice.GetBelow<Text>(includeInactive: true).Value = page == null ? "" : page.Address;
        choice.IsUIEnabled = page != null;
        if (page == null) return;

        clicks.Add(choice, () =>
        {
            SetDropDownOpen(false);
            GoToPage(page);
        });
    }

    private void AgreeToTos()
    {
        tosClicks.Clear();
        if (OS.SoundDevice != null) OS.SoundDevice.StopSound(0);
        agreedToTos = true;
        toolbar.SceneObject.SetActive(true);
        tosPage.SceneObject.SetActive(false);
        GoToPage(pages[0]);
        AchievementManager.CompleteAchievement(AchievementManager.TidewickAchievement.PermissionGranted);
    }

    // ---- history ----
    private void ShowPage(WebPage page, bool isNew)
    {
        if (isNew) Remember(page);
        // Off before on, so a page that is shown again also goes through both.
        if (CurrentPage != null) CurrentPage.SceneObject.SetActive(false);
        CurrentPage = page;
        page.SceneObject.SetActive(true);
        if (TitleBar != null) TitleBar.SetTitle($"{DefaultTitle} - {page.Title}");
        addressText.Value = page.Address;
        // An older routine would scale the mask as well, and at its end uncover the new page too
        // early.
        Stop(loading);
        loading = Start(Load());
    }

    /// <summary>Going on to the page that follows anyway keeps what comes after it.</summary>
    private void Remember(WebPage page)
    {
        // With A, B, C in the history and A shown, going to B moves to index 1 and keeps C; going
        // to D instead removes B and C and leaves A, D.
        pageHistoryPos++;
        if (pageHistoryPos < pageHistory.Count && pageHistory[pageHistoryPos] == page) return;

        pageHistory.RemoveRange(pageHistoryPos, pageHistory.Count - pageHistoryPos);
        pageHistory.Add(page);
    }

    private void GoThroughHistory(int step)
    {
        // At either end of the history the step is ignored: back from index 0 would be -1.
        if (!MathUtils.IsIndexInRange(pageHistory, pageHistoryPos + step)) return;

        pageHistoryPos += step;
        ShowPage(pageHistory[pageHistoryPos], isNew: false);
    }

    // ---- what moves ----
    private IEnumerator Load()
    {
        try
        {
            loadingMask.SceneObject.SetActive(true);
            for (int i = 0; i < LoadingSteps; i++)
            {
                // The height goes from 1 in the first step to 0.1 in the last; the finally block
                // then hides the rest.
                loadingMask.Transform.LocalScale = new Vector3(1f, 1f - ((float)i / LoadingSteps), 1f);
                OS.SetContextDirty();
                yield return Wait.Seconds(SharedRandom.Range(0.05f, 0.3f));
            }
        }
        finally
        {
            // Takes the mask off also when the loop ends early; the tests are there because the
            // objects may be gone by then.
            if (loadingMask) loadingMask.SceneObject.SetActive(false);
            if (OS) OS.SetContextDirty();
        }
    }

    private void SetDropDownOpen(bool open)
    {
        // An opening and a closing at once would both set the height.
        Stop(dropDown);
        dropDown = Start(MoveDropDown(open));
    }

    private IEnumerator MoveDropDown(bool open)
    {
        // Must be active while it moves in either direction, or the movement would not be seen.
        addressDropdown.SceneObject.SetActive(true);
        yield return Wait.Over(DropDownTime, way =>
        {
            addressDropdown.Transform.LocalScale = new Vector3(1f, open ? way : 1f - way, 1f);
            OS.SetContextDirty();
        });
        // The address button reads the active state as open, so closing has to end with it off.
        if (!open) addressDropdown.SceneObject.SetActive(false);
        OS.SetContextDirty();
    }

    private static void Fold(UIContainer sheet)
    {
        // Closes at once, without movement, and leaves height 0, from which opening grows.
        sheet.SceneObject.SetActive(false);
        sheet.Transform.LocalScale = new Vector3(1f, 0f, 1f);
    }
}
