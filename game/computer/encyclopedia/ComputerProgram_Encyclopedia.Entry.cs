using QuillfenVR;
using QuillfenVR.UI;

/// <summary>The page of one kind of item, which can also be printed.</summary>
public partial class ComputerProgram_Encyclopedia
{
    /// <summary>Fresh from the printer, things are ice-cold.</summary>
    private const float PrintedTemperature = -10f;

    /// <summary>Seconds between two things that come down a tube.</summary>
    private const float PrinterButtonCooldownDuration = 2.25f;

    /// <summary>Metres from the eyes, as when one holds a camera oneself.</summary>
    private const float ArmsLength = 0.45f;
    private const float PortraitFieldOfView = 58f;

    // Set in the template.
    [Authored] private UIContainer entryPageContainer;
    [Authored] private SpriteRenderer entryIconRenderer;
    [Authored] private Text entryNameText, entryDescriptionText;
    [Authored] private UIButton printButton, backToSectionButton;

    /// <summary>What a printed waffle may show.</summary>
    [Authored] private SceneObject[] validWaffleSourcePrefabs = [];

    /// <summary>The printer beside the computer makes it. Otherwise the delivery robot sends it down his tube.</summary>
    [Authored] private bool usePrinter = true;

    private bool isPrinterButtonReady = true;
    private FittedPicture pictureOfEntry;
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
        if (!isPrinterButtonReady || Make(currEntry.LoadPrefab()) is not { } item) return;

        if (OS.TryGet(out WorldItem computer)) WorldEventsManager.Instance.EventOccurredItemAppliedToItem(item.Data, computer.Data, WorldEvents.CREATED_BY);
        OnCreatedCollectionItem?.Invoke(this, item);
    }

    private WorldItem Make(SceneObject template)
    {
        if (usePrinter) return OS.GetDevice<ComputerItemPrinterDevice>() is { } printer ? printer.PrintFromPrefab(template, Prepare) : null;
        if (OS.GetDevice<ComputerItemBotDeliveryScreen>() is not { } tube || tube.PrintFromPrefab(template, Complete) is not { } item) return null;

        isPrinterButtonReady = false;
        TimeManager.Invoke(ReadyPrinterButton, PrinterButtonCooldownDuration);
        return item;
    }

    private void ReadyPrinterButton() => isPrinterButtonReady = true;

    private void Prepare(WorldItem item)
    {
        if (item.GetPropertyItem<TemperatureItem>() is { } temperature) temperature.ForceSetTemperature(PrintedTemperature);
        Complete(item);
    }

    private void Complete(WorldItem item)
    {
        ShapeWaffle(item);
        TakePhoto(item);
    }

    /// <summary>No photo is blank: it shows who wanted one.</summary>
    private static void TakePhoto(WorldItem item)
    {
        if (item.GetPropertyItem<CameraPicture>() is not { Texture: null } photo) return;

        var head = Rig.CameraTransform;
        photo.CreateDynamic(head.Position + (head.Forward * ArmsLength), Quaternion.LookRotation(-head.Forward, Vector3.Up), PortraitFieldOfView);
    }

    /// <summary>No waffle is without a shape.</summary>
    private void ShapeWaffle(WorldItem item)
    {
        if (item.GetPropertyItem<WaffleItem>() is not { } waffle || validWaffleSourcePrefabs.Length == 0) return;

        var source = SpawnUtils.SpawnFromTemplate<WorldItem>(MathUtils.Random(validWaffleSourcePrefabs), item.Transform.Position);
        waffle.RenderItemToWaffle(source, instant: true); // and eats it up
    }
}
