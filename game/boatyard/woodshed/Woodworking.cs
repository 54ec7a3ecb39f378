/*
 * Spawns the wooden item whose button was pushed, then paints it, engraves it or lets it fall. The
 * piece is not remembered: OnStage asks the zone each time, while selection only holds the entry
 * whose indicator is lit. Buttons and pieces find their entry by their WorldItemData, through a
 * dictionary filled in FlexibleAwake. The lever clears the selection and takes the dividers away
 * for a while, during which the selection buttons do nothing.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A thing that the bench can make, and the button that asks for it.</summary>
public class WoodworkingItem : Component
{
    [Authored] private MeshRenderer indicator;
    [Authored] private PushableButton selectionButton;
    [Authored] private BaseTemplateSpawner spawner;

    /// <summary>An item of the same kind as the button.</summary>
    [Authored] private WorldItem worldItem;

    public MeshRenderer Indicator => indicator;
    public PushableButton SelectionButton => selectionButton;
    public BaseTemplateSpawner Spawner => spawner;
    public WorldItem WorldItem => worldItem;
}

/// <summary>A bench that makes things of wood, paints them, cuts names into them, and drops them at the pull of a lever.</summary>
public class Woodworking : PropertyItem
{
    private const float SecondsToDrop = 2f, JustWoken = 0.5f;
    private const string BareHand = "HAND";

    [Authored] private Material selectionOn, selectionOff;
    [Authored] private PushableButton paintButton, letteringButton;
    [Authored] private GrabbableHinge confirmationLever;
    [Authored] private ColorPickerSlider colorPicker;
    [Authored] private ColorableItem paintEffects;
    [Authored] private ParticleSystem paintPFX;
    [Authored] private WoodworkingItem[] entries = [];

    /// <summary>What stands on the bench stands on these.</summary>
    [Authored] private SceneObject dropDividers;

    /// <summary>What stands on them is worked on, also if it was made another day.</summary>
    [Authored] private EngravableItemCollectionZone stage;

    /// <summary>Whatever lies here gives its name.</summary>
    [Authored] private PhysicsItemCollectionZone letteringCollectionZone;
    [Authored] private Text letteringPreviewText;

    /// <summary>
    /// Keyed by the kind that button and product share; of two entries with the same kind, the
    /// later one wins.
    /// </summary>
    private readonly Dictionary<WorldItemData, WoodworkingItem> entryDictionary = [];
    private WoodworkingItem selection;
    private Routine droppingItemRoutine, spawnRoutine;
    private float wokeAt;
    /// <summary>
    /// True once a word was loaded or taken from an item. The setter sees to both.
    /// </summary>
    private bool hasWord;

    [SaveAndLoad]
    private string Lettering
    {
        get => letteringPreviewText.Value;
        set => (letteringPreviewText.Value, hasWord) = (value, true);
    }

    private bool IsDropping => droppingItemRoutine is { IsRunning: true };

    /// <summary>None once it was dropped, or taken.</summary>
    public EngravableItem OnStage => stage.CollectionList is [var piece, ..] ? piece : null;

    protected override void FlexibleAwake()
    {
        foreach (var entry in entries) entryDictionary[entry.WorldItem.Data] = entry;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        wokeAt = Time.Now;
        foreach (var entry in entries) entry.SelectionButton.OnButtonPushed += SelectionButton_OnButtonPushed;
        paintButton.OnButtonPushed += PaintButton_OnButtonPushed;
        letteringButton.OnButtonPushed += LetteringButton_OnButtonPushed;
        confirmationLever.OnHingeActivated += ConfirmationLever_OnHingeActivated;
        letteringCollectionZone.OnPropertyItemEntered += Lettering_OnPropertyItemEntered;
        stage.OnPropertyItemEntered += Stage_OnPropertyItemEntered;
        stage.OnPropertyItemExited += Stage_OnPropertyItemExited;
    }

    protected override void OnDisabled()
    {
        foreach (var entry in entries) entry.SelectionButton.OnButtonPushed -= SelectionButton_OnButtonPushed;
        paintButton.OnButtonPushed -= PaintButton_OnButtonPushed;
        letteringButton.OnButtonPushed -= LetteringButton_OnButtonPushed;
        confirmationLever.OnHingeActivated -= ConfirmationLever_OnHingeActivated;
        letteringCollectionZone.OnPropertyItemEntered -= Lettering_OnPropertyItemEntered;
        stage.OnPropertyItemEntered -= Stage_OnPropertyItemEntered;
        stage.OnPropertyItemExited -= Stage_OnPropertyItemExited;
        base.OnDisabled();
    }

    // ---- making ----
    private void SelectionButton_OnButtonPushed(PushableButton button)
    {
        var kind = button.WorldItem.Data;
        // The same kind is refused only while something stands on the stage; once that is gone,
        // the same button makes another.
        if (IsDropping || (OnStage != null && kind == selection?.WorldItem.Data)) return;

        // An unknown kind gives null, which puts the light out and leaves the stage as it is.
        Select(entryDictionary.GetValueOrDefault(kind));
        if (selection == null) return;

        // MakeSelected waits a frame before it spawns, so two quick pushes could otherwise leave
        // two pieces.
        spawnRoutine?.Stop();
        spawnRoutine = Start(MakeSelected());
    }

    private void Select(WoodworkingItem entry)
    {
        if (selection != null) selection.Indicator.SharedMaterial = selectionOff;
        selection = entry;
        if (selection != null) selection.Indicator.SharedMaterial = selectionOn;
    }

    private IEnumerator MakeSelected()
    {
        // The old piece gets a frame to disappear before the new one takes its place.
        if (OnStage is { } old) Destroy(old.SceneObject);
        yield return null;

        selection.Spawner.SpawnObject();
    }

    /// <summary>It may stand there since yesterday.</summary>
    private void Stage_OnPropertyItemEntered(EngravableItem piece)
    {
        // A piece just made arrives with its entry selected already. One that was there before
        // finds none, and lights its own button.
        if (selection == null) Select(entryDictionary.GetValueOrDefault(piece.WorldItem.Data));
    }

    private void Stage_OnPropertyItemExited(EngravableItem piece)
    {
        // Only a piece taken by hand clears the selection. One that is destroyed to make room must
        // not, as MakeSelected still needs the selection a frame later.
        if (piece && piece.GrabbableItem.IsCurrInHand) Select(null);
    }

    // ---- finishing ----
    private void PaintButton_OnButtonPushed(PushableButton button)
    {
        // Without a piece, or with one that takes no paint, there is no spray either.
        if (OnStage?.Get<ColorableItem>() is not { } colorable) return;

        var color = colorPicker.GetCurrentColor;
        colorable.ChangeColor(color);
        paintEffects.ChangeColor(color);
        paintPFX.Play();
    }

    private void Lettering_OnPropertyItemEntered(PhysicsItem item)
    {
        // Only a word that is already there is protected; with none, what lies in the zone gives
        // its name at once.
        if (hasWord && Time.Now - wokeAt < JustWoken) return; // it has lain there since the guest left, when the word may have been another's

        // An item without a WorldItem is treated as a bare hand and dropped by the next line. One
        // called "Oar" gives "OAR".
        string name = item.WorldItem == null ? BareHand : item.WorldItem.ItemName.ToUpperInvariant();
        if (name is BareHand or "") return;

        Lettering = name;
        // Told here and not in the setter, which loading uses too.
        StateChanged();
    }

    /// <summary>
    /// Uses the word on the preview, and does nothing with an empty stage.
    /// </summary>
    private void LetteringButton_OnButtonPushed(PushableButton button) => OnStage?.Engrave(Lettering);

    private void ConfirmationLever_OnHingeActivated(GrabbableHinge lever)
    {
        Select(null);
        // A spawn still waiting for its frame would find the selection null.
        spawnRoutine?.Stop();
        // Pulling again starts the two seconds anew. The old routine has to end first, or it would
        // put the dividers back in the middle of the new drop.
        droppingItemRoutine?.Stop();
        droppingItemRoutine = Start(Drop());
    }

    private IEnumerator Drop()
    {
        try
        {
            dropDividers.SetActive(false);
            yield return Wait.Seconds(SecondsToDrop);
        }
        finally
        {
            // In a finally, so that the dividers also return when the wait is broken off.
            dropDividers.SetActive(true);
        }
    }
}
