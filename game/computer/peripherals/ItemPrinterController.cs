using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Computer;
using QuillfenVR.Saving;

/// <summary>Makes an item and slides it out, on a point from which the player takes it.</summary>
public class ItemPrinterController : ComputerHardwareComponent
{
    private const float PrintPitch = 0.8f;

    // Set in the template.
    [Authored] private float printDuration = 3f;
    [Authored] private Transform printSource, printTarget;
    [Authored] private AudioSourceHelper printAudio;
    [Authored] private SoundClip printClip;
    [Authored] private OneShotEffect itemAppearEffect;
    [Authored] private Renderer printLightRenderer;
    [Authored] private Material printLightOff, printLightPrinting;
    [Authored] private Text printLabel;

    /// <summary>Its first relation is the one by which printed items hang there.</summary>
    [Authored] private AttachPoint printerAttachPoint;

    public event Action<ItemPrinterController, WorldItem> OnPrintingFinished;

    public bool IsPrintingItem { get; private set; }

    /// <summary>What can be carried, and isn't the only one of its kind. Hands and heads are neither.</summary>
    public static bool CanMake(SceneObject template) =>
        template != null && SpawnUtils.GetBaseTemplate(template) is { } item && item.TryGet(out PickupableItem _) && !item.TryGet(out UniqueObject _);

    protected override void OnCreated() => ShowPrinting(false);

    protected override void OnDisabled()
    {
        base.OnDisabled();
        StopRoutines();
    }

    /// <summary>None while it prints another, and for what is no item.</summary>
    /// <param name="preprocessor">Sets the new item up before anybody sees it.</param>
    public WorldItem PrintFromPrefab(SceneObject template, Action<WorldItem> preprocessor = null) =>
        IsPrintingItem ? null : Print(SpawnUtils.SpawnFromTemplate<WorldItem>(template, printSource.Position, printSource.Rotation), preprocessor);

    /// <inheritdoc cref="PrintFromPrefab"/>
    public WorldItem PrintFromItemState(WorldItemState state, Action<WorldItem> preprocessor = null) =>
        IsPrintingItem ? null : Print(state.InstantiateItemFromSerializedInfo(printSource.Position, printSource.Rotation), preprocessor);

    private WorldItem Print(WorldItem item, Action<WorldItem> preprocessor)
    {
        if (item != null) Start(PrintItem(item, preprocessor));
        return item;
    }

    private IEnumerator PrintItem(WorldItem item, Action<WorldItem> preprocessor)
    {
        AttachItem hanging = null;
        bool isDone = false;
        ShowPrinting(true);
        try
        {
            if (printerAttachPoint.HasChildren)
            {
                printerAttachPoint.ForceDetachChildren(playEffects: true);
                yield return null;
            }
            printerAttachPoint.Transform.Position = printSource.Position;
            preprocessor?.Invoke(item);
            if (printAudio != null && printClip != null)
            {
                (printAudio.PitchScale, printAudio.Loop) = (PrintPitch, true);
                printAudio.Play(printClip);
            }
            AttachItemAssimilator.Assimilate(item, [printerAttachPoint._AllowedRelations[0].RelationData], AttachItemAssimilationMode.NeedsAllRelations);
            hanging = item.GetPropertyItem<AttachItem>();
            hanging.ForceAttachTo(printerAttachPoint, playEffects: false, mute: true);
            if (itemAppearEffect != null) OneShotEffectManager.Instance.PlayEffect(itemAppearEffect, printSource.Position, mute: true);
            yield return Wait.Over(printDuration, progress => printerAttachPoint.Transform.Position = Vector3.Lerp(printSource.Position, printTarget.Position, progress));
            isDone = true;
        }
        finally
        {
            if (printAudio)
            {
                printAudio.Stop();
                (printAudio.PitchScale, printAudio.Loop) = (1f, false);
            }
            ShowPrinting(false);
            // Switched off, half an item is none, unless somebody has taken it already. Who only goes away finds it printed.
            if (!isDone && Enabled && hanging is not null) printerAttachPoint.Transform.Position = printTarget.Position;
            else if (!isDone && item && (hanging is null || hanging.ParentPoint == printerAttachPoint)) EngineObject.Destroy(item.SceneObject);
        }
        if (item) OnPrintingFinished?.Invoke(this, item);
    }

    private void ShowPrinting(bool isPrinting)
    {
        IsPrintingItem = isPrinting;
        if (printLabel) printLabel.Value = isPrinting ? "Status: Printing" : "Status: Ready";
        if (printLightRenderer) printLightRenderer.SharedMaterial = isPrinting ? printLightPrinting : printLightOff;
    }
}
