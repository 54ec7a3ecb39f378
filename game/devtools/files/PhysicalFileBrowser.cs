/*
 * Shows a tree of folders and files through a fixed set of slots. Populate loads the top folder
 * and must run before there is anything to show; after that, scrolling and pushing a slot both end
 * in BuildBrowser, which walks the open folders in order and hands a window of the rows to the
 * slots. The count of rows turns the scrollbar's position into the first row of that window, so it
 * is taken again whenever a folder opens or closes.
 */
using QuillfenVR;

namespace Experimental;

/// <summary>The game's data as a list on the wall: push a folder to open or close it, a file to choose it, and slide the list up and down.</summary>
public class PhysicalFileBrowser : Component
{
    [Authored] private int maxItems = 20;
    [Authored] private float verticalSpacing = 0.1f, indentSpacing = 0.03f;

    /// <summary>The list begins at its upper end.</summary>
    [Authored] private GrabbableSlider scrollbar;
    [Authored] private PhysicalFileBrowserSlot slotPrefab;

    private readonly List<PhysicalFileBrowserSlot> slotInstances = [];
    private PhysicalFileBrowserItem topLevelFolder;
    private int totalNumberOfItems;

    public event Action<PhysicalFileBrowserSlot> OnFileSelected;

    protected override void OnCreated()
    {
        // The slots are made once and then only given other items, so maxItems is also the number
        // of rows visible at a time.
        for (int i = 0; i < maxItems; i++)
        {
            var slot = slotPrefab.Copy(Transform);
            slot.Transform.SetLocalPose(new(0f, -verticalSpacing * i, 0f), Quaternion.Identity);
            slot.OnSelected += SlotSelected;
            slotInstances.Add(slot);
        }
    }

    protected override void OnEnabled() => scrollbar.OnAxisValueChanged += Scrolled;
    protected override void OnDisabled() => scrollbar.OnAxisValueChanged -= Scrolled;

    /// <param name="relativePath">Within the game's data; empty for all of it.</param>
    public void Populate(string relativePath)
    {
        // The full path has any ".." resolved, so the check below judges where the path really
        // leads: "a/../b" passes, "../b" is refused.
        string path = Path.GetFullPath(Path.Join(Folders.Content, relativePath));
        if (Path.GetRelativePath(Folders.Content, path).StartsWith("..", StringComparison.Ordinal))
            throw new ArgumentException($"\"{relativePath}\" leads out of the game's data", nameof(relativePath));

        topLevelFolder = new("[Root]", path, isFolder: true) { IsExpanded = true };
        topLevelFolder.LoadDirectory();
        totalNumberOfItems = ScanFolder(topLevelFolder);
        BuildBrowser(0);
    }

    /// <summary>Itself, and all that shows below it.</summary>
    private static int ScanFolder(PhysicalFileBrowserItem item)
    {
        // A closed folder or a file counts 1, an open folder with three files 4. The top folder is
        // counted too, though it gets no row.
        int count = 1;
        if (item.IsExpanded)
            foreach (var inner in item.ContainedItems) count += ScanFolder(inner);
        return count;
    }

    private void BuildBrowser(int startIndex)
    {
        // index counts the rows passed, those above the window included; used counts the slots
        // filled. The slots that remain are emptied afterwards, or they would keep showing old
        // items.
        int used = 0, index = 0;
        BuildFolder(topLevelFolder, 0);
        while (used < slotInstances.Count) slotInstances[used++].Show(null, 0f);

        void BuildFolder(PhysicalFileBrowserItem folder, int depth)
        {
            foreach (var item in folder.ContainedItems)
            {
                // Once the slots are full, each outer level stops here as well at its next item.
                if (used == slotInstances.Count) return;

                if (index++ >= startIndex) slotInstances[used++].Show(item, indentSpacing * depth);
                if (item.IsExpanded) BuildFolder(item, depth + 1);
            }
        }
    }

    private void Scrolled(LimitedIndirectGrabbableController bar) => RefreshScrollbar();

    private void RefreshScrollbar()
    {
        // Turned round, because the list begins at the slider's upper end: at 0.75 with 40 items,
        // the window starts at 0.25 * 40 = 10 and skips ten rows. The slider may move before
        // Populate has run, hence the check.
        if (topLevelFolder != null) BuildBrowser((int)MathF.Round((1f - scrollbar.NormalizedAxisValue) * totalNumberOfItems));
    }

    private void SlotSelected(PhysicalFileBrowserSlot slot)
    {
        // A slot below the end of the list holds no item, and pushing it does nothing.
        if (slot.CurrentItem is not { } item) return;

        if (!item.IsFolder) OnFileSelected?.Invoke(slot);
        // Turns a folder over and leaves a file closed. The rows must be counted after this, since
        // opening or closing changes their number.
        item.IsExpanded = item.IsFolder && !item.IsExpanded;
        totalNumberOfItems = ScanFolder(topLevelFolder);
        RefreshScrollbar();
    }
}
