/*
 * Lets a snapping dial choose the palette colour of the shells that sit on the spawners. Each snap
 * goes to SetMaterialIndex, which tints the handles and recolours the listed shells. Shells join
 * the list when they attach and leave it when they detach, so one that was taken no longer follows
 * the dial. A shell that comes later gets the current colour on arrival.
 */
using QuillfenVR;
using static PalletteColoredItem;

/// <summary>A dial that colours the shells beside it. Those that were taken keep what they have.</summary>
public class SandBoxRotatingColorPicker : Component
{
    /// <summary>
    /// Indexed by the dial's snap position, as dialTints is, so both need an entry for each
    /// position in the same order. Position 3, for example, gives Blue.
    /// </summary>
    private static readonly PaletteColorIndex[] materialIndexToPaletteColorIndex =
    [
        PaletteColorIndex.Red, PaletteColorIndex.Pink, PaletteColorIndex.Purple, PaletteColorIndex.Blue,
        PaletteColorIndex.Teal, PaletteColorIndex.Green, PaletteColorIndex.Yellow, PaletteColorIndex.Orange,
    ];

    [Authored] private GrabbableHinge dial;

    /// <summary>One for each of its positions.</summary>
    [Authored] private Color[] dialTints = [];
    [Authored] private Renderer[] handleRenderers = [];

    /// <summary>Turns with the dial.</summary>
    [Authored] private Transform copyDialTransform;
    [Authored] private AttachPoint[] shellSpawners = [];

    private readonly List<PalletteColoredItem> spawnedShells = [];
    /// <summary>
    /// Starts at -1, which is no position, so that the first SetMaterialIndex(0) is not skipped as
    /// unchanged. ShellCame uses it as an index, so a position has to be set before a shell comes.
    /// </summary>
    private int materialIndex = -1;
    private bool hasTriggeredEvent;

    protected override void OnCreated() => SetMaterialIndex(0);

    protected override void OnEnabled()
    {
        dial.OnSnapIndexSelected += Selected;
        dial.Grabbable.OnGrabbed += Grabbed;
        dial.OnAxisValueChanged += Follow;
        foreach (var spawner in shellSpawners)
        {
            spawner.OnChildAttached += ShellCame;
            spawner.OnChildDetached += ShellLeft;
        }
    }

    protected override void OnDisabled()
    {
        dial.OnSnapIndexSelected -= Selected;
        dial.Grabbable.OnGrabbed -= Grabbed;
        dial.OnAxisValueChanged -= Follow;
        foreach (var spawner in shellSpawners)
        {
            spawner.OnChildAttached -= ShellCame;
            spawner.OnChildDetached -= ShellLeft;
        }
    }

    protected override void OnStarted()
    {
        // Takes in shells that were attached before anybody listened. One that was already
        // announced is only coloured again, as ShellCame lists a shell once.
        foreach (var spawner in shellSpawners)
            if (spawner.FirstAttachment is { } attachment) ShellCame(spawner, attachment);
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        // Only the first grab in this component's life is reported.
        if (!hasTriggeredEvent) item.WorldItem.Report(WorldEvents.ACTIVATED);
        hasTriggeredEvent = true;
    }

    private void Follow(LimitedIndirectGrabbableController turned) => copyDialTransform.LocalRotation = dial.Transform.LocalRotation;

    private void Selected(GrabbableHinge hinge, int index) => SetMaterialIndex(index);

    public void SetMaterialIndex(int index)
    {
        if (index == materialIndex) return;

        materialIndex = index;
        var look = new PropertyBlock();
        look.SetColor(PropertyName.Color, dialTints[index]);
        foreach (var handle in handleRenderers) handle.SetPropertyBlock(look);
        foreach (var shell in spawnedShells) shell.SetPaletteIndex(materialIndexToPaletteColorIndex[index]);
    }

    private void ShellCame(AttachPoint spawner, Attachment attachment)
    {
        if (!attachment.ChildItem.TryGet(out PalletteColoredItem shell)) return;

        shell.SetPaletteIndex(materialIndexToPaletteColorIndex[materialIndex]);
        if (!spawnedShells.Contains(shell)) spawnedShells.Add(shell);
    }

    private void ShellLeft(AttachPoint spawner, Attachment attachment)
    {
        // Things that are no shells pass silently, since ShellCame does not list them either.
        if (attachment.ChildItem is { } item && item.Get<PalletteColoredItem>() is { } shell && !spawnedShells.Remove(shell))
            Log.Error("Tried to remove a shell from a list it was not a part of!", this);
    }
}
