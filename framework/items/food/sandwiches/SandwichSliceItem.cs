using System.Collections;

namespace QuillfenVR;

public enum SandwichSliceType
{
    /// <summary>A filling.</summary>
    Content,

    /// <summary>Lies only at the bottom: it has no underside.</summary>
    Base,

    /// <summary>Lies only on top.</summary>
    Cap,

    /// <summary>A filling that can also start a sandwich.</summary>
    BaseContent,

    /// <summary>A base under something, a cap on something.</summary>
    BaseCap,

    /// <summary>A filling that takes sauce by itself.</summary>
    SplattableContent,

    /// <summary>Sauce.</summary>
    Splat,
}

/// <summary>A layer of sandwiches: its faces stick to those of others. A base on which something is put becomes a sandwich.</summary>
/// <remarks>Here: measures and life. Beside it stand Faces (what may stick to them, and when) and Squishing.</remarks>
[Needs(typeof(AttachItem))]
public partial class SandwichSliceItem : PropertyItem
{
    /// <summary>How far the slice's middle is above the item's origin. Metres, as all lengths here.</summary>
    [Authored] private float centerOffset;
    [Authored] private float thickness = 0.03f;
    [Authored] private float radius = 0.1f;
    [Authored] private SandwichSliceType sliceType;

    // How a slice looks that can be both.
    [Authored] private SceneObject[] activeInBaseMode = [];
    [Authored] private SceneObject[] activeInCapMode = [];

    private AttachItem attachItem;
    private EdibleItem edibleItem;
    private SandwichItem sandwichBeingIntegratedInto;
    private Routine becomeSandwichCoroutine;
    private bool needsToBecomeSandwich;

    public AttachItem AttachItem => attachItem;
    public SandwichSliceType SliceType => sliceType;
    public bool IsValidBaseSlice => sliceType is SandwichSliceType.Base or SandwichSliceType.BaseContent or SandwichSliceType.BaseCap;
    public float LooseThickness => thickness;
    public float LooseRadius => radius;

    // In a sandwich, pressed by the others.
    public float IntegratedThickness => isSquishable ? squishedThickness : thickness;
    public float IntegratedRadius => isSquishable ? squishedRadius : radius;

    /// <summary>The slice's middle in the world.</summary>
    public Vector3 Middle => Transform.ToWorldPoint(new Vector3(0f, centerOffset * Flatness, 0f));

    protected override void FlexibleAwake()
    {
        (attachItem, edibleItem) = (Get<AttachItem>(), Get<EdibleItem>());
        if (!SandwichManager.Instance) return;

        if (sliceType != SandwichSliceType.Cap) MakeParts(top);
        if (sliceType != SandwichSliceType.Base) MakeParts(bottom);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        attachItem.OnAttachedToParent += AttachItem_OnAttachedToParent;
        attachItem.OnDetachedFromParent += AttachItem_OnDetachedFromParent;
        if (edibleItem != null) edibleItem.OnBiteTaken += Edible_OnBiteTaken;
        foreach (var side in Sides)
        {
            if (side.Face is not null) side.Face.OnChildAttached += FaceAttachPoint_OnChildAttached;
            if (side.SplatStack is null) continue;

            side.SplatStack.OnChildAttached += SplatStack_OnChildAttached;
            side.SplatStack.OnChildDetached += SplatStack_OnChildDetached;
        }
        if (needsToBecomeSandwich) BecomeSandwich();
    }

    protected override void OnStarted()
    {
        if (attachItem.PhysicsItem is not { HasPhysicsItemParent: true }) ConfigureFacesForLooseSlice();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Stop(becomeSandwichCoroutine);
        becomeSandwichCoroutine = null;
        FinishSquishing();
        attachItem.OnAttachedToParent -= AttachItem_OnAttachedToParent;
        attachItem.OnDetachedFromParent -= AttachItem_OnDetachedFromParent;
        if (edibleItem is not null) edibleItem.OnBiteTaken -= Edible_OnBiteTaken;
        foreach (var side in Sides)
        {
            if (side.Face is not null) side.Face.OnChildAttached -= FaceAttachPoint_OnChildAttached;
            if (side.SplatStack is null) continue;

            side.SplatStack.OnChildAttached -= SplatStack_OnChildAttached;
            side.SplatStack.OnChildDetached -= SplatStack_OnChildDetached;
        }
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        RefreshSplatReceivers();
    }

    /// <summary>Of a slice that grows, as a pancake in the pan.</summary>
    public void SetRadius(float newRadius)
    {
        radius = newRadius;
        foreach (var side in Sides)
            if (side.Receiver is not null) side.Receiver.SetRadius(isSquished ? IntegratedRadius : radius);
    }

    private void Edible_OnBiteTaken(EdibleItem edible, MouthController mouth) => RefreshSplatReceivers();

    /// <summary>No sauce where the slice has been eaten.</summary>
    public void RefreshSplatReceivers()
    {
        if (edibleItem == null) return;

        foreach (var side in Sides)
            if (side.Receiver is not null) side.Receiver.SetBites(edibleItem);
    }

    // ---- becoming a sandwich, once all that happens in this frame has happened ----
    public void BecomeSandwich()
    {
        needsToBecomeSandwich = true;
        if (becomeSandwichCoroutine is null && IsActive) becomeSandwichCoroutine = Start(BecomeSandwichAsync());
    }

    private IEnumerator BecomeSandwichAsync()
    {
        yield return null;

        // First: the slice is about to hang in the sandwich.
        (needsToBecomeSandwich, becomeSandwichCoroutine) = (false, null);
        if (FirstParent() is { } point) SandwichManager.Instance.CreateSandwichFromInitialAttachment(this, point.FirstAttachment);
    }

    private AttachPoint FirstParent()
    {
        foreach (var point in (AttachPoint[])[top.Face, bottom.Face, top.SplatStack, bottom.SplatStack])
            if (point is { HasChildren: true }) return point;
        return null;
    }

    /// <summary>While a sandwich piles up its slices, they take no notice of it.</summary>
    public void BeginSandwichIntegration(SandwichItem sandwich) => sandwichBeingIntegratedInto = sandwich;
    public void EndSandwichIntegration() => sandwichBeingIntegratedInto = null;
}
