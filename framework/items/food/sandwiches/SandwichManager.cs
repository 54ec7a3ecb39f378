using QuillfenVR.SceneManagement;

namespace QuillfenVR;

public enum SandwichFaceOrientation { Top, Bottom }

/// <summary>Makes sandwiches, and the parts that slices get at run time: what sticks to others, and what catches sauce.</summary>
public class SandwichManager : SingletonBehaviour<SandwichManager>
{
    /// <summary>Fluids that don't lie on bread like the others.</summary>
    public class SplatOverrideEntry
    {
        public WorldItemData[] FluidDatas = [];
        public SandwichSplatItem SplatOverrideTemplate;
    }

    /// <summary>Metres.</summary>
    [Authored] private float maxSandwichThickness = 0.5f;
    [Authored] private SandwichItem sandwichTemplate;

    // These are stored inactive: a copy must have its name before it wakes.
    [Authored] private AttachPoint faceAttachPointTemplate;
    [Authored] private AttachPoint splatStackTemplate;
    [Authored] private AttachPointStackPrecisionInteractable stackPrecisionInteractableTemplate;
    [Authored] private SandwichSplatItem splatTemplate;
    [Authored] private SandwichSplatReceiver splatReceiverTemplate;

    /// <summary>What hangs by one of these can still be taken apart, as on a plate.</summary>
    [Authored] private AttachRelationData[] parentRelationsSupportingSandwichInteractions = [];

    /// <summary>How slices lie on a pile of their kind. Another kind can be laid onto the highest, which thereby leaves the pile.</summary>
    [Authored] private AttachRelationData pileRelation;
    [Authored] private SplatOverrideEntry[] splatOverrides = [];

    private readonly Dictionary<WorldItemData, SandwichSplatItem> splatOverrideTemplatesByFluidData = [];
    private float splatThickness;

    public float MaxSandwichThickness => maxSandwichThickness;
    public float SplatThickness => splatThickness == 0f ? splatThickness = splatTemplate.Get<SandwichSliceItem>().IntegratedThickness : splatThickness;

    protected override void OnCreated()
    {
        base.OnCreated();
        RequireInactive(faceAttachPointTemplate, "Sandwich face attach point");
        RequireInactive(splatStackTemplate, "Sandwich splat stack");
        RequireInactive(stackPrecisionInteractableTemplate, "Sandwich stack precision interactable");
        foreach (var entry in splatOverrides)
            foreach (var fluid in entry.FluidDatas) splatOverrideTemplatesByFluidData[fluid] = entry.SplatOverrideTemplate;
    }

    private static void RequireInactive(Component template, string what)
    {
        if (template != null && template.SceneObject.ActiveSelf) Log.Error($"{what} template must be inactive.", template);
    }

    public bool IsOnPile(AttachItem item) => pileRelation != null && item.ParentAttachment is { } attachment && attachment.RelationData == pileRelation;

    public bool DoesParentRelationSupportSandwichInteractions(AttachRelationData relation) =>
        Array.IndexOf(parentRelationsSupportingSandwichInteractions, relation) >= 0;
    public SandwichSplatItem GetSplatTemplateForFluid(WorldItemData fluid) => splatOverrideTemplatesByFluidData.GetValueOrDefault(fluid, splatTemplate);

    // ---- parts ----

    /// <summary>A face looks out along its forward axis. Seen from either, the slice's front is up.</summary>
    public static Quaternion SandwichFaceOrientationToLocalRotation(SandwichFaceOrientation orientation) =>
        orientation == SandwichFaceOrientation.Top ? Quaternion.Euler(-90f, 0f, 180f) : Quaternion.Euler(90f, 0f, 0f);

    public AttachPoint CreateFaceAttachPoint(Transform parent, float heightOffset, SandwichFaceOrientation orientation, float thickness) =>
        CreatePoint(faceAttachPointTemplate, parent, heightOffset, orientation, thickness);

    public AttachPoint CreateSplatStack(Transform parent, float heightOffset, SandwichFaceOrientation orientation) =>
        CreatePoint(splatStackTemplate, parent, heightOffset, orientation, splatStackTemplate.Thickness);

    private static AttachPoint CreatePoint(AttachPoint template, Transform parent, float heightOffset, SandwichFaceOrientation orientation, float thickness)
    {
        var place = parent.ToWorldPoint(new Vector3(0f, heightOffset, 0f));
        var point = SpawnUtils.SpawnFromTemplate(template, place, parent.Rotation * SandwichFaceOrientationToLocalRotation(orientation), parent);
        point.Thickness = thickness;
        point.SceneObject.Name += $"_{orientation}";
        point.SceneObject.SetActive(true);
        return point;
    }

    public SandwichSplatReceiver CreateSplatReceiver(SandwichFaceOrientation orientation, AttachPoint targetAttachPoint, AttachPoint comparedAttachPoint)
    {
        var receiver = SpawnAt(splatReceiverTemplate, targetAttachPoint);
        receiver.Init(orientation, targetAttachPoint, comparedAttachPoint);
        receiver.SceneObject.Name += $"_{orientation}";
        return receiver;
    }

    public AttachPointStackPrecisionInteractable CreateStackPrecisionInteractable(AttachPoint stack)
    {
        var precision = SpawnAt(stackPrecisionInteractableTemplate, stack);
        precision.SetStack(stack);
        precision.SceneObject.SetActive(true);
        return precision;
    }

    private static T SpawnAt<T>(T template, AttachPoint point) where T : Component =>
        SpawnUtils.SpawnFromTemplate(template, point.Transform.Position, point.Transform.Rotation, point.Transform);

    /// <summary>Sauce on a face. Without a radius it is as large as sauce usually is; a variant of -1 is any.</summary>
    public SandwichSplatItem CreateSplat(
        WorldItemData fluid, float targetRadius, int numBitesTaken, int variantIndex, SandwichFaceOrientation orientation, AttachPoint attachPoint)
    {
        var splat = SpawnUtils.SpawnFromTemplate(GetSplatTemplateForFluid(fluid));
        splat.Init(fluid, targetRadius, numBitesTaken, variantIndex);
        if (attachPoint != null)
        {
            var slice = splat.Get<SandwichSliceItem>();
            (orientation == SandwichFaceOrientation.Bottom ? slice.TopFaceAttachPoint : slice.BottomFaceAttachPoint).ForceAttachTo(attachPoint, playEffects: true, mute: false);
        }
        splat.Spread(immediate: false);
        return splat;
    }

    // ---- sandwiches ----

    /// <summary>Of a base and what somebody has just put on it: a slice, sauce or a whole sandwich.</summary>
    public SandwichItem CreateSandwichFromInitialAttachment(SandwichSliceItem baseSlice, Attachment initialAttachment)
    {
        baseSlice.GiveWay();
        initialAttachment.ParentPoint.ForceRealignChildren(); // it sinks with the face that it lies on
        var (root, point, child) = (baseSlice.GetTransientSceneRoot(), initialAttachment.ChildPoint.Transform, initialAttachment.ChildItem.WorldItem);
        var sandwich = SpawnUtils.SpawnFromTemplate(sandwichTemplate, point.Position, Quaternion.LookRotation(point.Up, -point.Forward));
        var (slices, place) = child.GetPropertyItem<SandwichSliceItem>() is { } slice
            ? ([baseSlice, slice], slice.Middle)
            : ((SandwichSliceItem[])[baseSlice, .. child.GetPropertyItem<SandwichItem>()?.GetAllSlices() ?? []], child.Transform.Position);
        sandwich.AddSlices(slices, place - baseSlice.Middle);
        sandwich.Rebuild(SandwichItem.RebuildAnchorMode.Middle);
        sandwich.Transform.SetParent(root);
        return sandwich;
    }

    /// <summary>Of slices that lie ready, the lowest first.</summary>
    public SandwichItem CreateSandwichFromOrderedSlices(SandwichSliceItem[] slices)
    {
        var first = slices[0];
        var root = first.GetTransientSceneRoot();
        var sandwich = SpawnUtils.SpawnFromTemplate(sandwichTemplate, first.Transform.Position, first.Transform.Rotation);
        sandwich.AddSlices(slices, Vector3.Zero);
        sandwich.Rebuild(SandwichItem.RebuildAnchorMode.Bottom);
        sandwich.Transform.SetParent(root);
        return sandwich;
    }
}
