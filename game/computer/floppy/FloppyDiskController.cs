/*
 * Keeps what is on a disk and how damaged it is, and makes label, material, mesh, patch and a
 * looping effect follow those two values. SetDiskData and SetRepairState change a value, refresh
 * the looks and report StateChanged. ShowRepairState is the shared path for the repair looks: it
 * runs when the disk is enabled, attached, detached, given a new repair state or loaded. The
 * intact mesh and the running effect are kept between calls, so it can be called repeatedly.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A disk for computers and machines. It may be broken, and says so until it is in a drive.</summary>
public class FloppyDiskController : PropertyItem
{
    public enum DiskRepairState { Intact, Broken, Patched }

    private const float BrokenEffectStrength = 0.08f;

    // Set in the template.
    [Authored] private string blankLabelText = "";
    [Authored] private Material blankDiskMaterial;
    [Authored] private Text label;
    [Authored] private MeshRenderer diskRenderer;
    [Authored] private Mesh brokenDiskMesh;
    [Authored] private SceneObject patch;
    [Authored] private Transform brokenEffectPoint;
    [Authored] private AttachItem attachItem;
    [Authored] private LoopingEffect brokenEffectPrefab;

    private LoopingEffectController brokenEffect;
    private Mesh intactDiskMesh;

    [SaveAndLoad] public FloppyDiskData DiskData { get; private set; }
    [SaveAndLoad] public DiskRepairState RepairState { get; private set; }
    public AttachItem AttachItem => attachItem;

    // ---- what conditions ask ----
    public static bool HasDiskData(WorldItem item, FloppyDiskData data) => item.GetPropertyItem<FloppyDiskController>() is { } disk && disk.DiskData == data;
    /// <summary>
    /// A patched disk doesn't count as broken.
    /// </summary>
    public static bool IsBroken(WorldItem item) => item.GetPropertyItem<FloppyDiskController>() is { RepairState: DiskRepairState.Broken };

    protected override void FlexibleAwake() => SetDiskData(DiskData);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        attachItem.OnAttachedToParent += PutIn;
        attachItem.OnDetachedFromParent += PutIn;
        ShowRepairState();
    }

    protected override void OnDisabled()
    {
        attachItem.OnAttachedToParent -= PutIn;
        attachItem.OnDetachedFromParent -= PutIn;
        StopEffect();
        base.OnDisabled();
    }

    private void PutIn(AttachItem item, Attachment attachment) => ShowRepairState();

    /// <summary>Null for a blank disk.</summary>
    public void SetDiskData(FloppyDiskData data)
    {
        DiskData = data;
        label.Value = data == null ? blankLabelText : data.LabelText;
        diskRenderer.SharedMaterial = data == null ? blankDiskMaterial : data.DiskMaterial;
        StateChanged();
    }

    public void SetRepairState(DiskRepairState state)
    {
        RepairState = state;
        ShowRepairState();
        StateChanged();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // Loading fills DiskData without going through SetDiskData, so the value is passed back in
        // to refresh label and material.
        SetDiskData(DiskData);
        ShowRepairState();
    }

    private void ShowRepairState()
    {
        // The authored mesh has to be kept before the next line first replaces it; otherwise a
        // disk that becomes intact again couldn't get it back.
        intactDiskMesh ??= diskRenderer.Mesh;
        diskRenderer.Mesh = RepairState == DiskRepairState.Intact ? intactDiskMesh : brokenDiskMesh;
        patch.SetActive(RepairState == DiskRepairState.Patched);
        // The effect needs a broken disk that is loose and active. Once pushed into a drive it has
        // a parent, so the effect stops; on detaching, the same check starts it again.
        if (RepairState != DiskRepairState.Broken || attachItem.HasParent || !IsActive)
        {
            StopEffect();
            return;
        }
        // Repeated calls reuse the running effect and just set its strength again. StopEffect
        // clears the field, so that a later call can start a new one.
        brokenEffect ??= LoopingEffectManager.Instance.PlayEffect(brokenEffectPrefab, brokenEffectPoint, mute: true);
        brokenEffect?.SetMainValue(BrokenEffectStrength);
    }

    private void StopEffect()
    {
        if (brokenEffect is not null) LoopingEffectManager.Instance?.StopEffect(brokenEffect);
        brokenEffect = null;
    }
}
