/*
 * Gives a layer of sauce its fluid, size and mesh, and lets it grow to full width. For new sauce,
 * SandwichManager.CreateSplat calls Init, attaches one face if there is a point for it, and then
 * calls Spread, which relies on the target radius from Init. Loaded sauce goes through
 * DeserializationCompleted instead and appears at full size. The fluid is kept as the first
 * content of the ContentsItem; variant and radius are saved here.
 */
using System.Collections;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>Sauce that lies on something: a thin slice of one fluid, which spreads out, and dissolves when somebody pulls it off.</summary>
[Needs(typeof(ContentsItem))]
public class SandwichSplatItem : PropertyItem
{
    // Metres.
    [Authored] private float minRadius = 0.02f, maxRadius = 0.2f;

    /// <summary>Becomes as large as what it lies on; otherwise all are alike.</summary>
    [Authored] private bool useTargetRadius;
    [Authored] private float spreadDuration = 0.2f;
    [Authored] private SandwichSliceItem slice;
    [Authored] private ContentsItem contentsItem;
    [Authored] private MeshRenderer fullSplatMeshFilter, bittenSplatMeshFilter;

    /// <summary>Two lists in step.</summary>
    [Authored] private Mesh[] fullSplatMeshes = [], bittenSplatMeshes = [];

    /// <summary>Gets larger as the sauce spreads.</summary>
    [Authored] private Transform spreadRoot;
    [Authored] private SoundClip[] spreadClips = [];
    [Authored] private OneShotEffect dissolveEffectTemplate;

    [SaveAndLoad] private int variantIndex;
    [SaveAndLoad] private float targetRadius;
    private float neutralRadius;
    private Routine spreadCoroutine;

    public WorldItemData FluidData => contentsItem.NumContents > 0 ? contentsItem.Contents[0] : null;
    public int VariantIndex => variantIndex;
    public int NumVariants => fullSplatMeshes.Length;

    /// <summary>
    /// Only the width changes: a neutral radius of 0.1 and a target of 0.15 give (1.5, 1, 1.5).
    /// </summary>
    private Vector3 SpreadScale => new(targetRadius / neutralRadius, 1f, targetRadius / neutralRadius);

    /// <summary>
    /// Must be read before Init or loading calls slice.SetRadius, which overwrites LooseRadius;
    /// SpreadScale needs the size that the mesh has at scale 1.
    /// </summary>
    protected override void FlexibleAwake() => neutralRadius = slice.LooseRadius;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Get<AttachItem>().OnDetachedFromParent += AttachItem_OnDetachedFromParent;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        // Sauce that is disabled while spreading jumps to its full size, so it isn't found half
        // grown later.
        if (spreadCoroutine is { IsRunning: true }) Spread(immediate: true);
        if (Get<AttachItem>() is { } attachItem) attachItem.OnDetachedFromParent -= AttachItem_OnDetachedFromParent;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // WearFluid reads the fluid's colour and name, so it can't run without contents.
        if (FluidData != null) WearFluid();
        // Wraps a saved number into the present list, also a negative one: with 4 meshes 5 becomes
        // 1, and -1 becomes 4294967295 % 4 = 3.
        variantIndex = VariantOf(variantIndex);
        ReflectVariantIndex();
        // Zero, negative, infinite and NaN radii fail this test and fall back to the slice's own
        // radius, which keeps SpreadScale usable.
        if (useTargetRadius && targetRadius is > 0f and < float.PositiveInfinity) slice.SetRadius(targetRadius);
        else targetRadius = slice.LooseRadius;
        spreadRoot.LocalScale = SpreadScale;
    }

    /// <summary>A radius of 0 leaves the usual one; a variant of -1 is any.</summary>
    public void Init(WorldItemData fluid, float radius, int numBitesTaken, int variant)
    {
        // Has to come first, as WearFluid takes the fluid from the contents.
        contentsItem.SetContent(fluid);
        WearFluid();
        if (WorldItem.GetPropertyItem<EdibleItem>() is { } edible) edible.ForceNumBitesTaken(numBitesTaken);
        // The Max keeps the random range from being empty when there are no meshes.
        variantIndex = VariantOf(variant < 0 ? SharedRandom.Range(0, Math.Max(NumVariants, 1)) : variant);
        ReflectVariantIndex();
        // With limits of 0.02 and 0.2 a requested 0.3 becomes 0.2. A radius of 0 skips the clamp
        // and gives the neutral size.
        targetRadius = radius > 0f && useTargetRadius ? Math.Clamp(radius, minRadius, maxRadius) : neutralRadius;
        slice.SetRadius(targetRadius);
        spreadRoot.LocalScale = SpreadScale;
        StateChanged();
    }

    private void WearFluid()
    {
        WorldItem.RemoveOverrideColor(this);
        WorldItem.AddOverrideColor(FluidData.OverallColor, this);
        WorldItem.SetNameAffix(new AffixAndType(FluidData.ItemFullName, NameAffixes.Name), this);
        WorldItem.GetPropertyItem<ColorableItem>().ChangeColor(FluidData.OverallColor);
    }

    /// <summary>Any number names one of those there are.</summary>
    private int VariantOf(int number) => NumVariants > 0 ? (int)((uint)number % (uint)NumVariants) : 0;

    private void ReflectVariantIndex()
    {
        // One index serves both lists, and NumVariants counts only the full meshes, so the bitten
        // list must be at least as long.
        if (NumVariants > 0) (fullSplatMeshFilter.Mesh, bittenSplatMeshFilter.Mesh) = (fullSplatMeshes[variantIndex], bittenSplatMeshes[variantIndex]);
    }

    public void Spread(bool immediate, bool mute = false)
    {
        if (immediate)
        {
            Stop(spreadCoroutine);
            spreadCoroutine = null;
            spreadRoot.LocalScale = SpreadScale;
        }
        else StartOnce(ref spreadCoroutine, SpreadAsync(mute));
    }

    private IEnumerator SpreadAsync(bool mute)
    {
        // The length test guards the random pick from an empty list; "is var" always matches and
        // only names the clip.
        if (spreadClips.Length > 0 && MathUtils.Random(spreadClips) is var clip && !mute) AudioManager.Instance?.Play(clip, Transform, 0.5f);
        // The factor applies to all three axes, so the sauce also thickens from nothing. The clamp
        // stops the curve from pushing it past full size.
        yield return Wait.Over(spreadDuration, way => spreadRoot.LocalScale = SpreadScale * Maths.Clamp01(CommonCurves.SteepDeceleration.Evaluate(way)));
        // Ends at the exact size, whatever value the curve ends on.
        spreadRoot.LocalScale = SpreadScale;
    }

    /// <summary>Only hands dissolve it: a sandwich moves it about.</summary>
    private void AttachItem_OnDetachedFromParent(AttachItem item, Attachment attachment)
    {
        if (item.IsGrabbed) Dissolve();
    }

    public void Dissolve()
    {
        // The effect is played by its manager, and the colour read, before this object is
        // destroyed. Without a template or manager the sauce just disappears.
        if (dissolveEffectTemplate != null && OneShotEffectManager.Instance)
            OneShotEffectManager.Instance.PlayEffect(dissolveEffectTemplate, Transform.Position, Quaternion.Identity, WorldItem.OverallColor);
        Destroy(SceneObject);
    }
}
