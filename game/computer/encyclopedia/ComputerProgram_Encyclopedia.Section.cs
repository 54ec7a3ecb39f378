/*
 * Shows one section's entries as a grid of buttons under a scroll bar. ShowSection stops the fill
 * that may still run and starts FillSection, which sets up a button per frame; ConfigureScrollBar
 * then works out from the entry count how far the grid can move. Clicks and drags only set
 * targetScrollValue; OnFrame eases scrollValue after it, and SetScrollValue moves the grid and
 * switches off the buttons out of view. The buttons are kept from section to section, so only the
 * first numVisibleEntries of them belong to the section shown.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.UI;

/// <summary>The entries of a section, in a grid that scrolls.</summary>
public partial class ComputerProgram_Encyclopedia
{
    /// <summary>
    /// ScrollStep, Closeness and ScrollSpeed work on the scroll value from 0 to 1, so about 40
    /// clicks lead from top to bottom. RoomBelow is a distance, added under the last row.
    /// </summary>
    private const float ScrollStep = 0.025f, RoomBelow = 0.05f, Closeness = 0.0005f, ScrollSpeed = 10f;

    // Set in the template.
    [Authored] private UIContainer sectionPageContainer;
    [Authored] private int maxEntryButtonsPerRow = 7;
    [Authored] private Vector2 entryButtonsSpacing = new(0.1f, 0.1f);

    /// <summary>How much of the grid is seen at a time.</summary>
    [Authored] private float entriesViewHeight = 0.1f;
    [Authored] private Text sectionLabelText;
    [Authored] private UIContainer entriesScrollContentContainer, scrollBarContainer;
    [Authored] private UIButton scrollUpButton, scrollDownButton, scrollTrackButton, backToDirectoryButton;
    [Authored] private SpriteRenderer scrollBarSlider;
    [Authored] private UIElement noEntriesMessage;
    [Authored] private SceneObject entryButtonWidgetPrefab;
    [Authored] private SoundClip entryUnlockedClip;
    [Authored] private bool hideLockedEntries = true;

    /// <summary>Made as they are needed, and used again.</summary>
    private readonly List<Widget_EncyclopediaEntryButton> entryButtonWidgets = [];
    private Routine populateSectionEntriesCoroutine;
    private string currSectionLabel = "";
    private int numVisibleEntries;
    /// <summary>
    /// isFillingSection stays true when a fill is cut short, which is how OnEnabled knows that it
    /// has to begin the section again.
    /// </summary>
    private bool isDraggingScrollBar, isFillingSection;

    /// <summary>0 is the top, 1 the bottom.</summary>
    private float scrollValue, targetScrollValue;
    private float totalScrollDist;

    /// <summary>
    /// The label must be a key of entriesBySectionLabel, as FillSection looks it up unchecked.
    /// ConfigureScrollBar comes after Start because it needs the entry count and the first button,
    /// both of which FillSection provides before its first yield.
    /// </summary>
    private void ShowSection(string label)
    {
        currSectionLabel = label;
        sectionLabelText.Value = label;
        ShowPage(sectionPageContainer);
        Stop(populateSectionEntriesCoroutine);
        numVisibleEntries = 0; // the last section may not have got all its buttons
        SetScrollValue(0f); // what comes first is seen at once
        populateSectionEntriesCoroutine = Start(FillSection());
        ConfigureScrollBar(toTop: true);
    }

    /// <summary>A button each frame: the first look at an item takes its portrait.</summary>
    private IEnumerator FillSection()
    {
        isFillingSection = true;
        foreach (var widget in entryButtonWidgets) widget.SceneObject.SetActive(false);
        // Lock states are read anew on each fill, so a list made once at creation still shows what
        // has been unlocked since.
        var entries = entriesBySectionLabel[currSectionLabel].FindAll(e => (e.IsUnlocked || !hideLockedEntries) && !excludedWorldItemDatas.Contains(e.worldItemData));
        numVisibleEntries = entries.Count;
        noEntriesMessage.SceneObject.SetActive(entries.Count == 0);
        for (int i = 0; i < entries.Count; i++)
        {
            // Buttons are only ever added at the end, so button i keeps grid place i whatever
            // section it serves.
            if (i == entryButtonWidgets.Count) entryButtonWidgets.Add(MakeEntryButton(i));
            entryButtonWidgets[i].SetEntry(entries[i], hideLockedEntries);
            entryButtonWidgets[i].SceneObject.SetActive(IsInView(i));
            OS.SetContextDirty();
            yield return null;
        }
        isFillingSection = false;
        // The grid may have scrolled during the fill, when SetScrollValue leaves the buttons
        // alone, so all are checked once more.
        ShowWhatIsInView();
    }

    private Widget_EncyclopediaEntryButton MakeEntryButton(int place)
    {
        var widget = SpawnUtils.SpawnFromTemplate<Widget_EncyclopediaEntryButton>(entryButtonWidgetPrefab);
        entriesScrollContentContainer.AddChildElement(widget.Container);
        // Its upper left corner lies on the grid.
        var bounds = widget.Button.HitBounds;
        // With 7 in a row, place 9 gives row 1, column 2.
        var (row, column) = (place / maxEntryButtonsPerRow, place % maxEntryButtonsPerRow);
        widget.Transform.SetLocalPose(new Vector3((entryButtonsSpacing.x * column) - bounds.Min.x, (-entryButtonsSpacing.y * row) - bounds.Max.y, 0f), Quaternion.Identity);
        // The handler reads widget.Entry at the click, not now, so a button used again opens the
        // entry it shows then.
        clicks.Add(widget.Button, () => ShowEntry(widget.Entry));
        return widget;
    }

    // ---- scrolling ----
    private bool IsInView(int place)
    {
        var widget = entryButtonWidgets[place];
        // Height of the button's upper edge, where 0 is the top of the view and lower is negative.
        // A button counts as seen while any part of it lies between 0 and -entriesViewHeight.
        float top = entriesScrollContentContainer.Transform.LocalPosition.y + widget.Transform.LocalPosition.y + widget.Button.HitBounds.Max.y;
        return top - widget.Button.HitBounds.Size.y < 0f && top >= -entriesViewHeight;
    }

    private void ConfigureScrollBar(bool toTop)
    {
        // Rounds up: 15 entries at 7 in a row make (15 + 6) / 7 = 3 rows.
        int rows = (numVisibleEntries + maxEntryButtonsPerRow - 1) / maxEntryButtonsPerRow;
        float height = rows == 0 ? 0f : ((rows - 1) * entryButtonsSpacing.y) + entryButtonWidgets[0].Button.HitBounds.Size.y;
        // A grid 0.28 high in a view of 0.1 can move 0.28 - 0.1 + 0.05 = 0.23. One that fits can't
        // move, and its scroll bar is hidden.
        totalScrollDist = height > entriesViewHeight ? height - entriesViewHeight + RoomBelow : 0f;
        scrollBarContainer.SceneObject.SetActive(totalScrollDist > 0f);
        if (toTop) scrollValue = 0f;
        SetTargetScrollValue(scrollValue);
        SetScrollValue(scrollValue);
    }

    private void SetTargetScrollValue(float value)
    {
        targetScrollValue = Maths.Clamp01(value);
        scrollBarSlider.Transform.LocalPosition = new Vector3(0f, (0.5f - targetScrollValue) * SliderWay, 0f);
        OS.SetContextDirty();
    }

    private void SetScrollValue(float value)
    {
        scrollValue = value;
        // Without a scroll bar, the grid has its room.
        entriesScrollContentContainer.Transform.LocalPosition = new Vector3(totalScrollDist > 0f ? 0f : scrollBarSlider.Size.x * 0.5f, totalScrollDist * value, 0f);
        // During a fill numVisibleEntries may already be greater than the number of buttons made,
        // and ShowWhatIsInView would reach past the end of the list.
        if (populateSectionEntriesCoroutine is not { IsRunning: true }) ShowWhatIsInView();
    }

    private void ShowWhatIsInView()
    {
        for (int i = 0; i < numVisibleEntries; i++) entryButtonWidgets[i].SceneObject.SetActive(IsInView(i));
        OS.SetContextDirty();
    }

    /// <summary>
    /// How far the slider's middle can travel within the track. Value 0 puts it half of this above
    /// the track's middle, value 1 half of it below.
    /// </summary>
    private float SliderWay => scrollTrackButton.HitBounds.Size.y - scrollBarSlider.Size.y;

    private void GrabScrollBar(UIButton track) => isDraggingScrollBar = true;

    protected override void OnFrame()
    {
        if (!sectionPageContainer.SceneObject.ActiveSelf) return;

        // Only GrabScrollBar begins a drag. This ends it once the mouse button is up or the mouse
        // is gone, even with the cursor off the track.
        isDraggingScrollBar &= OS.MouseDevice != null && OS.MouseDevice.IsButtonDown(0);
        // Undoes the formula in SetTargetScrollValue: with a way of 0.4, a cursor 0.1 above the
        // middle gives 0.5 - 0.25 = 0.25.
        if (isDraggingScrollBar) SetTargetScrollValue(0.5f - (scrollTrackButton.Transform.ToLocalPoint(OS.CursorController.Pivot.Position).y / SliderWay));
        float gap = targetScrollValue - scrollValue;
        // At 60 frames a second a sixth of the gap closes each frame. The clamp keeps a frame
        // longer than a tenth of a second from overshooting, and the snap ends an approach that
        // would otherwise drag on.
        if (gap != 0f) SetScrollValue(MathF.Abs(gap) < Closeness ? targetScrollValue : scrollValue + (gap * Maths.Clamp01(ScrollSpeed * Time.Delta)));
    }
}
