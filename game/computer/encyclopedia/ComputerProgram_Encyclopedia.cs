/*
 * Sorts the encyclopedia's entries into labelled sections and leads the player from the directory
 * to a section and on to an entry. OnCreated builds the sections once, from the authored
 * categories if there are some and otherwise from the letters A to Z. OnEnabled then connects the
 * buttons and OnDisabled lets go of them, so handlers live only while the program is enabled.
 * Pages change through ShowPage, and entriesBySectionLabel and currSectionLabel tie the directory,
 * the section page and the Page property together. When the manager reports an unlocked entry, an
 * open section that holds it is filled again on the spot.
 */
using QuillfenVR;
using QuillfenVR.Computer;
using QuillfenVR.UI;

/// <summary>Lets the player read about what they have met: a directory, its sections, and a page for each kind of item.</summary>
public partial class ComputerProgram_Encyclopedia : ComputerProgram
{
    /// <summary>A section of the author's own, and the button that opens it.</summary>
    public class ButtonCategory
    {
        /// <summary>
        /// Opens the section even without a Widget_EncyclopediaSectionButton on it; then it just
        /// gets no label or picture from the category.
        /// </summary>
        public UIButton button;
        public EncyclopediaCategoryData category;
    }

    private const int Letters = 26;

    // Set in the template. Distances are in the screen's units.
    [Authored] private Text completenessText;
    [Authored] private UIContainer directoryPageContainer;
    [Authored] private int maxSectionButtonsPerRow = 7;
    [Authored] private Vector2 sectionButtonsSpacing = new(0.1f, 0.1f);
    [Authored] private UIContainer sectionButtonsContainer;
    [Authored] private SceneObject sectionButtonWidgetPrefab;
    [Authored] private List<WorldItemData> excludedWorldItemDatas = [];

    /// <summary>Sections that stand in place of the letters.</summary>
    [Authored] private ButtonCategory[] buttonCategories = [];

    /// <summary>
    /// Emptied by OnDisabled, so whatever is to be clickable again must be added in OnEnabled.
    /// </summary>
    private readonly ClickHandlers clicks = new();
    /// <summary>
    /// Holds locked and excluded entries too; FillSection leaves them out when it shows a section.
    /// </summary>
    private readonly Dictionary<string, List<EncyclopediaEntry>> entriesBySectionLabel = [];
    private readonly List<(UIButton Button, string Label)> sectionButtons = [];

    private static EncyclopediaManager Encyclopedia => EncyclopediaManager.Instance;

    /// <summary>
    /// Must run before OnEnabled, which gives click handlers only to the section buttons found
    /// here.
    /// </summary>
    protected override void OnCreated()
    {
        if (buttonCategories.Length > 0) FindCategories();
        else MakeLetters();
        pictureOfEntry = new(entryIconRenderer);
    }

    protected override void OnEnabled()
    {
        Encyclopedia.OnEntryUnlocked += EntryUnlocked;
        foreach (var (button, label) in sectionButtons) clicks.Add(button, () => ShowSection(label));
        // Entry buttons from earlier fills lost their handlers in OnDisabled. New ones get theirs
        // in MakeEntryButton.
        foreach (var widget in entryButtonWidgets) clicks.Add(widget.Button, () => ShowEntry(widget.Entry));
        clicks.Add(backToDirectoryButton, ShowDirectory);
        clicks.Add(backToSectionButton, () => ShowSection(currSectionLabel));
        // Steps from the target, not from where the grid is now, so quick clicks add up: two from
        // the top aim at 0.05 even if the grid has hardly moved.
        clicks.Add(scrollUpButton, () => SetTargetScrollValue(targetScrollValue - ScrollStep));
        clicks.Add(scrollDownButton, () => SetTargetScrollValue(targetScrollValue + ScrollStep));
        clicks.Add(printButton, PrintEntry);
        scrollTrackButton.OnPointerDown += GrabScrollBar;
        ShowCompleteness();
        if (isFillingSection && sectionPageContainer.SceneObject.ActiveSelf) ShowSection(currSectionLabel); // its place fell asleep meanwhile
    }

    public override void OnOpened() => ShowDirectory();

    /// <summary>A section, and an entry in it.</summary>
    public override string[] Page
    {
        // Worked out from the page that is active. The directory and the cleared screen both give
        // an empty array.
        get => entryPageContainer.SceneObject.ActiveSelf
            ? [currSectionLabel, currEntry.worldItemData.Name]
            : sectionPageContainer.SceneObject.ActiveSelf
            ? [currSectionLabel]
            : [];
        set
        {
            // An unknown label leaves the present page as it is.
            if (!entriesBySectionLabel.TryGetValue(value[0], out var section)) return;

            // The section comes first even when an entry is wanted: it sets currSectionLabel,
            // which the entry page's back button returns to. If the entry isn't found, the section
            // stays open.
            ShowSection(value[0]);
            if (value.Length > 1 && section.Find(e => e.worldItemData.Name == value[1]) is { } entry) ShowEntry(entry);
        }
    }

    protected override void OnDisabled()
    {
        // The manager may be gone before this program is, and then there is nothing to unsubscribe
        // from.
        if (Encyclopedia) Encyclopedia.OnEntryUnlocked -= EntryUnlocked;
        // Added to the button's own event rather than to clicks, so clicks.Clear wouldn't remove
        // it.
        scrollTrackButton.OnPointerDown -= GrabScrollBar;
        clicks.Clear();
    }

    /// <summary>Clears the screen for somebody who has an offer to make.</summary>
    public void ShowDealPage() => ShowPage(null);

    private void ShowDirectory() => ShowPage(directoryPageContainer);

    /// <summary>
    /// At most one of the three pages is shown; null hides them all.
    /// </summary>
    private void ShowPage(UIContainer page)
    {
        Pages.Show(page, directoryPageContainer, sectionPageContainer, entryPageContainer);
        OS.SetContextDirty();
    }

    private void FindCategories()
    {
        foreach (var (button, category) in buttonCategories.Select(static c => (c.button, c.category)))
        {
            // Keeps the order of the collection and drops kinds without an entry. The display name
            // is the key, so each category needs its own.
            List<EncyclopediaEntry> entries = [.. category.Collection.Collection.Select(Encyclopedia.GetEntry).Where(static e => e is not null)];
            entriesBySectionLabel[category.DisplayName] = entries;
            sectionButtons.Add((button, category.DisplayName));
            if (!button.TryGet(out Widget_EncyclopediaSectionButton widget)) continue;

            widget.SetLabel(category.DisplayName);
            widget.SetSprite(category.Icon ?? entries[0].Icon);
        }
    }

    /// <summary>Rows of letters, each in the middle.</summary>
    private void MakeLetters()
    {
        for (int i = 0; i < Letters; i++)
        {
            var (row, column) = (i / maxSectionButtonsPerRow, i % maxSectionButtonsPerRow);
            // The last row may be short: with 7 in a row, row 3 has 26 - 21 = 5 letters. At a
            // spacing of 0.1 they run from -0.2 to 0.2, while a full row runs from -0.3 to 0.3.
            int inRow = Math.Min(maxSectionButtonsPerRow, Letters - (row * maxSectionButtonsPerRow));
            var widget = SpawnUtils.SpawnFromTemplate<Widget_EncyclopediaSectionButton>(sectionButtonWidgetPrefab);
            sectionButtonsContainer.AddChildElement(widget.Button);
            widget.Transform.SetLocalPose(new Vector3(sectionButtonsSpacing.x * (column - ((inRow - 1) * 0.5f)), -sectionButtonsSpacing.y * row, 0f), Quaternion.Identity);
            widget.SetLabel(((char)('A' + i)).ToString());
            widget.SetGraphicIndex(i);
            // The label was set two steps before and serves as the key. All 26 lists must exist
            // before the entries are dealt out below.
            entriesBySectionLabel[widget.Label] = [];
            sectionButtons.Add((widget.Button, widget.Label));
        }
        // These come sorted by name, so each letter's list is sorted as well. An entry that fits
        // no letter is logged and can't be reached here, though it still counts towards
        // completeness.
        foreach (var entry in Encyclopedia.GetAllEntries())
        {
            if (entriesBySectionLabel.TryGetValue(FirstLetter(entry), out var section)) section.Add(entry);
            else Log.Error("Full item name does not start with a letter. This is not allowed.", entry.worldItemData);
        }
    }

    /// <summary>
    /// Case doesn't matter, but accents do: "apple" goes to A, while "Éclair" gives "É", which has
    /// no section.
    /// </summary>
    private static string FirstLetter(EncyclopediaEntry entry) => entry.worldItemData.ItemFullName[..1].ToUpperInvariant();

    /// <summary>
    /// Counts all entries the manager knows, also those that no section here shows. 13 unlocked out
    /// of 52 read as 25%.
    /// </summary>
    private void ShowCompleteness()
    {
        if (completenessText == null) return;

        float share = Encyclopedia.NumEntries == 0 ? 0f : (float)Encyclopedia.GetNumUnlockedEntries() / Encyclopedia.NumEntries;
        completenessText.Value = $"Completeness: {share * 100f:0}%";
    }

    private void EntryUnlocked(EncyclopediaEntry entry)
    {
        if (sectionPageContainer.SceneObject.ActiveSelf && entriesBySectionLabel[currSectionLabel].Contains(entry))
        {
            OS.PlaySound(entryUnlockedClip);
            // Two fills at once would write to the same buttons. With the routine stopped,
            // SetScrollValue may also refresh the view again.
            Stop(populateSectionEntriesCoroutine);
            var filling = FillSection();
            // Runs through the yields without waiting, so the grid is complete before the scroll
            // bar is measured. The price is that portraits not yet taken are all taken in this
            // frame.
            while (filling.MoveNext()) { }
            // A new entry may add a row, so the range is measured again while the player keeps
            // their share of the way down.
            ConfigureScrollBar(toTop: false);
        }
        ShowCompleteness();
        OS.SetContextDirty();
    }
}
