using QuillfenVR;
using QuillfenVR.UI;

/// <summary>The page of one kind of item, which can also be printed.</summary>
public partial class ComputerProgram_Encyclopedia
{
    /// <summary>Fresh from the encyclopedia, things are ice-cold.</summary>
    private const float PrintedTemperature = -10f;

    // Set in the template.
    [Authored] private UIContainer entryPageContainer;
    [Authored] private SpriteRenderer entryIconRenderer;
    [Authored] private Text entryNameText, entryDescriptionText;
    [Authored] private UIButton printButton, backToSectionButton;

    /// <summary>What a printed waffle may show.</summary>
    [Authored] private SceneObject[] validWaffleSourcePrefabs = [];

    private QuillfenVR.UI.PictureFrame pictureOfEntry;
    private EncyclopediaEntry currEntry;

    public event Action<ComputerProgram_Encyclopedia, WorldItem> OnCreatedCollectionItem;

    private void ShowEntry(EncyclopediaEntry entry)
    {
        currEntry = entry;
        ShowPage(entryPageContainer);
        entryNameText.Value = entry.worldItemData.ItemFullName;
        entryDescriptionText.Value = entry.worldItemData.ItemDescription;
        pictureOfEntry.Show(entry.Icon);
        printButton.SceneObject.SetActive(ItemPrinterController.CanMake(entry.LoadPrefab()));
    }

    private void PrintEntry()
    {
        if (OS.GetDevice<ComputerItemPrinterDevice>() is not { } printer || printer.PrintFromPrefab(currEntry.LoadPrefab(), Prepare) is not { } item) return;

        if (OS.TryGet(out WorldItem computer)) WorldEventsManager.Instance.EventOccurredItemAppliedToItem(item.Data, computer.Data, "CREATED_BY");
        OnCreatedCollectionItem?.Invoke(this, item);
    }

    private void Prepare(WorldItem item)
    {
        if (item.GetPropertyItem<TemperatureItem>() is { } temperature) temperature.ForceSetTemperature(PrintedTemperature);
        if (item.GetPropertyItem<WaffleItem>() is not { } waffle || validWaffleSourcePrefabs.Length == 0) return;

        var source = SpawnUtils.SpawnFromTemplate<WorldItem>(MathUtils.Random(validWaffleSourcePrefabs), item.Transform.Position);
        waffle.RenderItemToWaffle(source, instant: true); // and eats it up
    }
}
