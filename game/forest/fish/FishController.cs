/*
 * Keeps what sets one fish apart, its growth and colouring, and makes its look and name follow.
 * Growth drives the mesh scale and whether it counts as big; colouring picks the mesh set, the
 * override colour and a name affix. ChangeColor finds the nearest colour with GetColorType and
 * passes it to SetColoring, while ChangeSize moves growth and tweens the scale. Both fields are
 * saved, and after loading DeserializationCompleted applies them through ReflectFishSettings.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A fish of any water: it swims, leaps, looks for food, and can be caught, fed and kissed.</summary>
public partial class FishController : PropertyItem, ISwims
{
    /// <summary>A fish that has grown so far is called big.</summary>
    public const float NORMALIZED_GROWTH_THRESHOLD_FOR_BIG = 0.5f;

    [Authored] private FishSpecies species;
    [Authored] protected AttachItem attachItem;
    [Authored] protected PickupableItem pickupable;
    [Authored] protected BuoyancyBodyController buoyancyBody;

    /// <summary>Scaled as it grows.</summary>
    [Authored] private Transform meshScaler;
    [Authored] private FloatRange growthScaleRange = new(1f, 1.3f);
    [Authored] private float normalizedGrowthOnEat = 0.3f;

    /// <summary>Seconds.</summary>
    [Authored] private float growTime = 0.3f;

    [Authored] private FishColorData fishColorData;
    [Authored] private FishMeshFilterSet meshFiltersToChange;

    /// <summary>Duller or darker than this, a colour counts as white or black.</summary>
    [Authored] private float minSaturationToColor = 0.25f, minValueToColor = 0.3f;

    /// <summary>Covers a change of colour, and the end of a fish out of water.</summary>
    [Authored] private OneShotEffect transform1FX;

    [SaveAndLoad] protected float growth;
    [Authored, SaveAndLoad] protected FishColoring coloring;

    private bool hasNameAffixEverBeenApplied, lastSizeFlagUsedForNameAffix;
    private FishColoring lastColoringUsedForNameAffix;

    public FishSpecies Species => species;
    public FishColoring Coloring => coloring;

    /// <summary>
    /// With the default step of 0.3, a fish that starts at 0 is big from its second step, at 0.6.
    /// </summary>
    private bool IsBig => growth >= NORMALIZED_GROWTH_THRESHOLD_FOR_BIG;
    private PhysicsItem PhysicsItem => pickupable.PhysicsItem;
    private Body Body => PhysicsItem.PrimaryRigidbody;

    // ---- questions about items ----
    public static bool MatchesSpecies(WorldItem item, FishSpecies species) => item.GetPropertyItem<FishController>() is { } fish && fish.species == species;
    public static bool MatchesColor(WorldItem item, FishColoring coloring) => item.GetPropertyItem<FishController>() is { } fish && fish.coloring == coloring;
    public static bool IsBigFish(WorldItem item) => item.GetPropertyItem<FishController>() is { IsBig: true };

    // ---- colour ----
    public virtual void SetColoring(FishColoring newColoring, bool playEffects)
    {
        // A copy may be coloured as soon as it is made, as FishControllerPrefabIniter does, so it
        // has to be awake before the rest runs.
        AwakeIfNeeded();
        var look = GetMeshSetForColor(newColoring);
        // Done even for the same colouring, since ReflectFishSettings passes the present one to
        // get its meshes shown.
        UpdateColorMeshes(look);
        if (newColoring != coloring)
        {
            WorldItem.RemoveOverrideColor(this);
            if (look is not null) WorldItem.AddOverrideColor(look.Color, this);
            coloring = newColoring;
            RefreshNameOverride();
        }
        if (playEffects) OneShotEffectManager.Instance.PlayEffect(transform1FX, Transform.Position, Transform.Rotation, look?.Color);
    }

    /// <summary>Takes on the colour of its own that comes nearest.</summary>
    public void ChangeColor(Color color)
    {
        // Without a match it stays as it is.
        int match = GetColorType(color);
        // The match is an index into MeshSetArray, so the array has to keep the order of
        // FishColoring.
        if (match >= 0) SetColoring((FishColoring)match, true);
    }

    public virtual void UpdateColorMeshes(FishMeshSet meshSet)
    {
        if (meshSet is null)
        {
            Log.Error($"Fish {Name} does not had a valid FishColorData file to swap meshes. Colors will not change until this is implemented.", this);
            return;
        }
        if (meshFiltersToChange?.BaseMesh == null)
        {
            Log.Error($"Mesh filters not properly assigned for color swaps on  {Name}", this);
            return;
        }
        if (meshSet.BaseMesh == null) Log.Error($"Meshes are not assigned in the FishColorData for fish type {species}", this);
        meshFiltersToChange.Show(meshSet);
    }

    /// <summary>
    /// Values outside the enum fall back to Blue; the defined ones need a place in the array, or
    /// indexing throws.
    /// </summary>
    public FishMeshSet GetMeshSetForColor(FishColoring coloring) => fishColorData == null ? null
        : fishColorData.MeshSetArray[Enum.IsDefined(coloring) ? (int)coloring : (int)FishColoring.Blue];

    /// <summary>Which of the fish's colours comes nearest, as a <see cref="FishColoring"/>; -1 when there is none to compare.</summary>
    public int GetColorType(Color color)
    {
        if (fishColorData == null) return -1;

        var (hue, saturation, value) = color.ToHsv();
        // A vivid colour is compared by hue with vivid looks only, a dull or dark one by
        // brightness with looks of low saturation.
        bool isVivid = saturation > minSaturationToColor && value > minValueToColor;
        int best = -1;
        float least = float.MaxValue;
        for (int i = 0; i < fishColorData.MeshSetArray.Length; i++)
        {
            if (fishColorData.MeshSetArray[i] is not { } look) continue;

            var (itsHue, itsSaturation, itsValue) = look.Color.ToHsv();
            if (isVivid ? itsSaturation < minSaturationToColor || itsValue < minValueToColor : itsSaturation > minSaturationToColor) continue;

            float gap = MathF.Abs(isVivid ? hue - itsHue : value - itsValue);
            // Hues 0.95 and 0.05 differ by 0.9 as numbers but lie only 0.1 apart on the circle.
            if (isVivid && gap > 0.5f) gap = 1f - gap; // hues go round
            if (gap < least) (best, least) = (i, gap);
        }
        return best;
    }

    // ---- size ----
    public void ChangeSize(bool grow)
    {
        const float Bounce = 0.05f;
        meshScaler.StopTweens();
        float before = growth;
        // From 0.9 a step of 0.3 ends at 1, not 1.2; a further step changes nothing, which picks
        // the bounce below.
        growth = Maths.Clamp01(growth + (grow ? normalizedGrowthOnEat : -normalizedGrowthOnEat));
        RefreshNameOverride();
        StateChanged();

        // At a limit, with the default range, it swells to 1.365 or shrinks to 0.95 and comes
        // back, each way taking half of growTime.
        var tween = growth != before ? meshScaler.ScaleTo(growthScaleRange.Lerp(growth), growTime).Ease(Easing.CubicOut)
            : meshScaler.ScaleTo(grow ? growthScaleRange.max * (1f + Bounce) : growthScaleRange.min * (1f - Bounce), growTime * 0.5f)
                .Ease(Easing.CubicOut)
                .Repeat(2, pingPong: true);
        tween.OnUpdate(NotifyPhysicsItemOfScaleTweenUpdate);
    }

    private void NotifyPhysicsItemOfScaleTweenUpdate(Tween tween) => PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();

    public void FinishScaleTween()
    {
        meshScaler.StopTweens();
        ShowGrowth();
    }

    private void ShowGrowth() => meshScaler.LocalScale = Vector3.One * growthScaleRange.Lerp(growth);

    /// <summary>Shows what it is like, at once.</summary>
    public void ReflectFishSettings()
    {
        ShowGrowth();
        SetColoring(coloring, false);
        // SetColoring refreshes the name only for a new colouring, but growth may have changed the
        // size affix.
        RefreshNameOverride();
    }

    public virtual void RefreshNameOverride()
    {
        // Growing from 0.6 to 0.9 stays big and leaves the name alone; the first call goes through
        // regardless.
        if (hasNameAffixEverBeenApplied && lastSizeFlagUsedForNameAffix == IsBig && lastColoringUsedForNameAffix == coloring) return;

        // Its old affixes go first, or they would stand beside the new ones.
        WorldItem.RemoveNameAffixes(this, evaluate: false);
        // The enum member's own name becomes the text, so renaming a member changes what the fish
        // are called.
        var color = new AffixAndType(coloring.ToString(), NameAffixes.Color);
        WorldItem.AddNameAffixes(this, IsBig ? [new AffixAndType("Big", NameAffixes.Size), color] : [color]);
        (hasNameAffixEverBeenApplied, lastSizeFlagUsedForNameAffix, lastColoringUsedForNameAffix) = (true, IsBig, coloring);
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        ReflectFishSettings();
        // ReflectFishSettings sets the scale without a tween, so no update has told the colliders
        // yet.
        PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
    }
}
