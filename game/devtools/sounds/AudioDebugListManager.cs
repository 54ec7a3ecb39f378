/*
 * Shows one page of sound sources as a column of buttons and reports the one that is grabbed
 * through OnSelectionChanged. The lists and scales are shared by all panels, while page, filter
 * and selection belong to each panel. Every few frames, and after each choice,
 * RefreshAudioSourceNames drops sources that no longer count and fills the slots from the current
 * list. The sliders change the shared scales while they move, and what depends on them is told
 * when they are let go.
 */
using System.Globalization;
using QuillfenVR.Audio;

/// <summary>All sound sources by name, page by page, to choose one; and how far and along which curve all of them are heard.</summary>
public partial class AudioDebugListManager : Component
{
    private const string showingPlaying = "Showing Playing AudioSources", showingAll = "Showing All AudioSources";
    private const int LongestName = 18, FramesBetweenLooks = 4;
    private const float LeastDistanceScale = 0.1f, LeastCurveScale = 0.01f;

    [Authored] private UI_2DButton prevButton, nextButton, showPlayingButton;
    [Authored] private UI_2DSlider globalDistanceSlider, globalScaleSlider;
    [Authored] private AudioDebugListElement listElement;

    /// <summary>Metres from one name to the next.</summary>
    [Authored] private float listElementYSize = 0.05f;
    [Authored] private int listElementAmount = 10;
    [Authored] private bool showPlayingOnly = true;

    private AudioDebugListElement[] listElementsArray;

    /// <summary>Whose names stand there.</summary>
    private AudioSourceHelper[] shown;
    private AudioSourceHelper selected;
    /// <summary>
    /// Pages count from 1. The wanted page may lie beyond the end after the list has shrunk, so
    /// read ShownPage for what is seen.
    /// </summary>
    private int currentPage = 1, frames;

    public event Action<AudioSourceHelper> OnSelectionChanged;

    public bool ShowPlayingOnly => showPlayingOnly;
    public int CurrentListCount => CurrentList.Count;
    /// <summary>
    /// This is the shared list itself, not a copy: removing from it affects all panels.
    /// </summary>
    private List<AudioSourceHelper> CurrentList => showPlayingOnly ? Shared.Value.currentlyPlayingAudioSourceHelpers : Shared.Value.allAudioSourceHelpers;
    /// <summary>
    /// Rounds up, so 23 sources at 10 a page make (23 + 9) / 10 = 3 pages. An empty list still has
    /// one page, which keeps FirstEntry from going below 0.
    /// </summary>
    private int PageCount => Math.Max(1, (CurrentListCount + listElementAmount - 1) / listElementAmount);

    /// <summary>The last page there is, when the list has become shorter.</summary>
    private int ShownPage => Math.Min(currentPage, PageCount);
    /// <summary>
    /// Page 3 with 10 names a page starts at entry 20.
    /// </summary>
    private int FirstEntry => (ShownPage - 1) * listElementAmount;

    // ---- life ----
    protected override void OnCreated()
    {
        FollowAllSources();
        InitListElements();
    }

    protected override void OnStarted() => SetShowPlayingOnly(showPlayingOnly);

    /// <summary>
    /// Each handler attached here is detached in OnDisabled; keep the two in step, or a panel
    /// switched on again would answer twice.
    /// </summary>
    protected override void OnEnabled()
    {
        prevButton.OnButtonGrabbed += OnButtonGrabbed;
        nextButton.OnButtonGrabbed += OnButtonGrabbed;
        showPlayingButton.OnButtonGrabbed += OnButtonGrabbed;
        globalDistanceSlider.OnValueChanged += GlobalDistanceManipulator_OnValueChanged;
        globalDistanceSlider.OnSliderReleased += GlobalCurveManipulator_OnSliderReleased;
        globalScaleSlider.OnValueChanged += GlobalScaleSlider_OnValueChanged;
        globalScaleSlider.OnSliderReleased += GlobalScaleSlider_OnSliderReleased;
    }

    protected override void OnDisabled()
    {
        prevButton.OnButtonGrabbed -= OnButtonGrabbed;
        nextButton.OnButtonGrabbed -= OnButtonGrabbed;
        showPlayingButton.OnButtonGrabbed -= OnButtonGrabbed;
        globalDistanceSlider.OnValueChanged -= GlobalDistanceManipulator_OnValueChanged;
        globalDistanceSlider.OnSliderReleased -= GlobalCurveManipulator_OnSliderReleased;
        globalScaleSlider.OnValueChanged -= GlobalScaleSlider_OnValueChanged;
        globalScaleSlider.OnSliderReleased -= GlobalScaleSlider_OnSliderReleased;
    }

    protected override void OnFrame()
    {
        if (++frames % FramesBetweenLooks == 0) RefreshAudioSourceNames();
    }

    // ---- the list ----
    public void InitListElements()
    {
        shown = new AudioSourceHelper[listElementAmount];
        listElementsArray = new AudioDebugListElement[listElementAmount];
        for (int i = 0; i < listElementAmount; i++)
        {
            var element = listElementsArray[i] = listElement.Copy(Transform);
            // The half step puts names in the middle of their rows: at 0.05 the first is at -0.025
            // and the second at -0.075.
            element.Transform.SetLocalPose(new Vector3(0f, (i + 0.5f) * -listElementYSize, 0f), Quaternion.Identity);
            element.InitializeParamPoint(i);
            element.OnButtonGrabbed += OnElementGrabbed;
        }
    }

    public void RefreshAudioSourceNames()
    {
        // The slots don't exist until InitListElements has run.
        if (listElementsArray is null) return;

        // Clearing comes first, because it may shorten the list and so move the page and its first
        // entry.
        CheckValidityOfSourcesInList();
        var list = CurrentList;
        for (int i = 0; i < listElementAmount; i++)
        {
            int entry = FirstEntry + i;
            var source = entry < list.Count ? list[entry] : null;
            var element = listElementsArray[i];
            element.SceneObject.SetActive(source is not null);
            element.SetEnableSelectedMode(source is not null && ReferenceEquals(source, selected));
            // The label is written only when the slot gets another source, which spares setting
            // the text at each look.
            if (ReferenceEquals(source, shown[i])) continue;

            shown[i] = source;
            string name = source?.SceneObject.Name ?? "";
            element.SetObjectText(name.Length > LongestName ? name[..LongestName] : name);
        }
    }

    /// <summary>Forgets sources that are gone, asleep or, where only those count, silent.</summary>
    public void CheckValidityOfSourcesInList()
    {
        var list = CurrentList;
        // Goes backwards so that a removal shifts only entries that have been checked already.
        for (int i = list.Count - 1; i >= 0; i--)
        {
            var source = list[i];
            if (source != null && (showPlayingOnly ? source.IsPlaying : source.SceneObject.ActiveInHierarchy)) continue;

            // A silent source leaves just the playing list. It is still followed, and its next
            // start brings it back.
            if (showPlayingOnly) list.RemoveAt(i);
            else RemoveToAudioSourceHelpersList(source); // it comes back when it wakes up
        }
    }

    public void SetSelectedListElement(int slot)
    {
        CheckValidityOfSourcesInList();
        var list = CurrentList;
        if (list.Count > 0)
        {
            // The list may have become shorter since the names were drawn. On page 2 of 10 a page,
            // slot 3 means entry 13; with only 12 sources left, the last one, entry 11, is taken.
            int entry = Math.Min(FirstEntry + slot, list.Count - 1);
            Log.Info($"{slot} is the selected index. {entry} is the final selection result");
            // With an empty list this is skipped: the old selection stays and no event is raised.
            selected = list[entry];
            OnSelectionChanged?.Invoke(selected);
        }
        RefreshAudioSourceNames();
    }

    /// <summary>
    /// Paging goes round and starts from the page that is seen: of three pages, the one before 1 is
    /// 3 and the one after 3 is 1.
    /// </summary>
    public void GoToPrevPage() => GoToPage(ShownPage == 1 ? PageCount : ShownPage - 1);
    public void GoToNextPage() => GoToPage(ShownPage == PageCount ? 1 : ShownPage + 1);

    private void GoToPage(int page)
    {
        currentPage = page;
        RefreshAudioSourceNames();
    }

    /// <summary>
    /// The wanted page is kept when the filter changes, and ShownPage limits it to the new list.
    /// </summary>
    public void SetShowPlayingOnly(bool playingOnly)
    {
        showPlayingOnly = playingOnly;
        showPlayingButton.SetLabel(playingOnly ? showingPlaying : showingAll);
        RefreshAudioSourceNames();
    }

    // ---- hands ----
    private void OnElementGrabbed(UI_2DButton element) => SetSelectedListElement(((AudioDebugListElement)element).Index);

    /// <summary>
    /// Only three buttons are attached to this handler, so the last branch means showPlayingButton.
    /// </summary>
    private void OnButtonGrabbed(UI_2DButton button)
    {
        if (button == prevButton) GoToPrevPage();
        else if (button == nextButton) GoToNextPage();
        else SetShowPlayingOnly(!showPlayingOnly);
    }

    private void GlobalDistanceManipulator_OnValueChanged(float delta) =>
        Change(ref Shared.Value.globalDistanceScale, delta, LeastDistanceScale, float.MaxValue, globalDistanceSlider);

    /// <summary>
    /// The curve scale stays between 0.01 and 1, whereas the distance scale has no practical upper
    /// limit.
    /// </summary>
    private void GlobalScaleSlider_OnValueChanged(float delta) => Change(ref Shared.Value.globalCurveScale, delta, LeastCurveScale, 1f, globalScaleSlider);

    private static void Change(ref float value, float delta, float least, float most, UI_2DSlider slider)
    {
        // The slider hands over a change, not a position, so it is added to what is there. A
        // distance scale of 1 with a change of -2 stops at 0.1.
        value = Math.Clamp(value + delta, least, most);
        // The invariant culture keeps the decimal point the same in all languages; 0.456 reads
        // 0.46.
        slider.Label.Value = value.ToString("0.##", CultureInfo.InvariantCulture);
    }

    private void GlobalCurveManipulator_OnSliderReleased(UI_2DSlider slider)
    {
        // The distance reaches sources on release, and only those in the playing list. Setting it
        // must not start or end a sound, because changing the list during this loop would throw.
        foreach (var source in Shared.Value.currentlyPlayingAudioSourceHelpers)
            if (source != null) source.SetMaxDistanceMultiplier(Shared.Value.globalDistanceScale);
        Shared.Value.OnCurveChanged?.Invoke();
    }

    /// <summary>
    /// Sets nothing on the sources itself; whoever listens to OnCurveChanged has to act.
    /// </summary>
    private void GlobalScaleSlider_OnSliderReleased(UI_2DSlider slider) => Shared.Value.OnCurveChanged?.Invoke();
}
