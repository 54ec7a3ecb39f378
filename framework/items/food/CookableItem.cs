/*
 * Cooks food by skimming heat off its temperature changes. While enabled, TakeHeat sees each
 * change that the temperature item proposes, keeps nine tenths of what lies above 40 degrees and
 * adds it to a running total. When that total reaches the two thresholds, SetToCooked and
 * SetToBurned set the flags, change look and name, and raise the events. After loading,
 * DeserializationCompleted works out both states again from the saved total. ApplyLook reads the
 * mesh cache and the first meshes, so FlexibleAwake must have run before any change of state.
 */
using QuillfenVR.Audio;
using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>Food that cooks and then burns. It keeps most of the heat beyond 40 degrees for itself, until it has had enough of it.</summary>
[DontAddIfMissing]
[Needs(typeof(MeshCache))]
public class CookableItem : PropertyItem
{
    /// <summary>What a mesh turns into; none where it stays.</summary>
    public struct CookableMeshReplacement
    {
        public Mesh originalMesh, cookedMesh, burnedMesh;
    }

    public const float TEMPERATURE_TO_START_COOKING = 40f;

    private const float PERCENTAGE_OF_EXCESS_ENERGY_TO_CONSUME = 0.9f;
    /// <summary>
    /// Counted in degrees taken away by TakeHeat, summed over all changes, and compared with
    /// totalCookingEnergyConsumed.
    /// </summary>
    private const float ENERGY_REQUIRED_TO_COOK = 55f, ENERGY_REQUIRED_TO_BURN = 210f;

    private static readonly Color cookedTint = new(0.73f, 0.65f, 0.54f), burnedTint = new(0.6f, 0.46f, 0.36f);

    [Authored] private TemperatureItem temperatureItem;

    /// <summary>Worn by all renderers instead of a tint.</summary>
    [Authored] private Material customCookedMaterial, customBurnedMaterial;
    /// <summary>
    /// Matched by originalMesh against the meshes found in FlexibleAwake, whatever the renderer
    /// shows by then.
    /// </summary>
    [Authored] private CookableMeshReplacement[] meshReplacements = [];
    [Authored] private bool useCustomEnergyRequirements;
    /// <summary>
    /// Ignored until the switch above is on. They begin at the standard values, so the switch alone
    /// changes nothing.
    /// </summary>
    [Authored] private float customEnergyRequiredToCook = ENERGY_REQUIRED_TO_COOK, customEnergyRequiredToBurn = ENERGY_REQUIRED_TO_BURN;

    /// <summary>These keep their materials.</summary>
    [Authored] private Renderer[] excludeRenderers = [];
    [Authored] private bool disableCookingSounds;

    /// <summary>
    /// Grows only. The flags isCooked and isBurned are not saved, so a forced change of state must
    /// raise this total too, or the food would load as raw.
    /// </summary>
    [SaveAndLoad] private float totalCookingEnergyConsumed;
    private LoopingEffectController cookingLoopingEffect;
    private MeshCache meshCache;
    /// <summary>
    /// Runs parallel to meshCache.MeshRenderers: ApplyLook uses one index for both, so the order of
    /// the renderers must stay as it was in FlexibleAwake.
    /// </summary>
    private Mesh[] originalMeshes = [];
    private bool isCooked, isBurned;
    private CookableAudioElement cookableAudio;

    public event Action<CookableItem> OnCooked;
    public event Action<CookableItem> OnBurned;

    public float EnergyRequiredToCook => useCustomEnergyRequirements ? customEnergyRequiredToCook : ENERGY_REQUIRED_TO_COOK;
    public float EnergyRequiredToBurn => useCustomEnergyRequirements ? customEnergyRequiredToBurn : ENERGY_REQUIRED_TO_BURN;
    public float TotalCookingEnergyConsumed => totalCookingEnergyConsumed;

    /// <summary>What it had had when it came back from a saved game, with the color it wore by then.</summary>
    public float RestoredCookingEnergy { get; private set; }
    public TemperatureItem TemperatureItem => temperatureItem;

    /// <summary>There is no way back to raw: false changes nothing.</summary>
    public bool IsCooked
    {
        get => isCooked;
        set
        {
            if (value) SetToCooked(playSound: false);
        }
    }

    /// <inheritdoc cref="IsCooked"/>
    public bool IsBurned
    {
        get => isBurned;
        set
        {
            if (value) SetToBurned(playSound: false);
        }
    }

    /// <summary>
    /// True for burned food as well, because SetToBurned goes through SetToCooked. An item without
    /// a CookableItem gives false.
    /// </summary>
    public static bool HasBeenCooked(WorldItem worldItem) => worldItem.GetPropertyItem<CookableItem>() is { isCooked: true };
    public static bool HasBeenBurned(WorldItem worldItem) => worldItem.GetPropertyItem<CookableItem>() is { isBurned: true };

    /// <summary>The item's own counts too.</summary>
    public static bool ContainsCookedChildren(WorldItem worldItem) => Array.Exists(worldItem.AllBelow<CookableItem>(), static c => c.isCooked);
    public bool IsAChildCooked() => ContainsCookedChildren(WorldItem);

    /// <summary>
    /// Changes nothing visible by itself; the material is put on at the next ShowDoneness.
    /// </summary>
    public void SetCustomCookedMaterial(Material material) => customCookedMaterial = material;
    public void SetCustomBurnedMaterial(Material material) => customBurnedMaterial = material;

    // ---- life ----
    protected override void FlexibleAwake()
    {
        meshCache = Get<MeshCache>();
        originalMeshes = [.. meshCache.MeshRenderers.Select(static r => r.Mesh)];
        if (meshCache.MeshRenderers.Count == 0) return;

        // A custom material is put on all renderers that are not excluded, so differing materials
        // would become one. That is only logged here, and the food still cooks.
        var first = meshCache.MeshRenderers[0].SharedMaterial;
        foreach (var renderer in meshCache.MeshRenderers)
        {
            if (renderer.SharedMaterial != first && !excludeRenderers.Contains(renderer))
                Log.Warning($"CookableItem does not currently support multiple materials for cooking:{renderer.Name}", renderer);
        }
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // The food may already be hot when it is enabled, and then no temperature event need come
        // to start the effect.
        UpdateLoopingEffectState();
        temperatureItem.OnPreProcessProposedTemperatureChange += TakeHeat;
        temperatureItem.OnTemperatureChangeWholeUnit += TemperatureItem_OnChange;
        temperatureItem.OnInitComplete += TemperatureItem_OnChange;
        WorldItem.OnWorldItemDataHasChanged += InitCookableItemAudioElement;
        // The event tells only of later changes, so the sounds for the present data are looked up
        // here.
        InitCookableItemAudioElement(WorldItem);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        temperatureItem.OnPreProcessProposedTemperatureChange -= TakeHeat;
        temperatureItem.OnTemperatureChangeWholeUnit -= TemperatureItem_OnChange;
        temperatureItem.OnInitComplete -= TemperatureItem_OnChange;
        WorldItem.OnWorldItemDataHasChanged -= InitCookableItemAudioElement;
        // With the temperature events unhooked nothing else would end the loop once the food
        // cools.
        StopLoopingEffect();
    }

    /// <summary>What the food is follows from the heat that it has had.</summary>
    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // NaN would fail both comparisons below and spoil each later sum, and infinity would count
        // as burned. Either starts again from raw.
        if (!float.IsFinite(totalCookingEnergyConsumed)) totalCookingEnergyConsumed = 0f;
        // Cooked comes before burned, so that SetToBurned finds isCooked set and has only its own
        // step left to do.
        if (totalCookingEnergyConsumed >= EnergyRequiredToCook) SetToCooked(playSound: false);
        if (totalCookingEnergyConsumed >= EnergyRequiredToBurn) SetToBurned(playSound: false);
        RestoredCookingEnergy = totalCookingEnergyConsumed;
        UpdateLoopingEffectState();
    }

    /// <summary>None when the food cooks in silence.</summary>
    private void InitCookableItemAudioElement(WorldItem item)
    {
        var sounds = disableCookingSounds || item.Data == null || !QuillfenVRSettings.Instance ? null : QuillfenVRSettings.Instance.CookableItemAudioMatrix;
        cookableAudio = sounds == null ? null : sounds.GetCookableAudioElement(item.Data);
    }

    // ---- heat ----
    private void TakeHeat(ProposedTemperatureChange change)
    {
        // Burned food takes nothing more, so its temperature then changes as proposed.
        if (isBurned || change.NewTemperature <= TEMPERATURE_TO_START_COOKING) return;

        // A proposed 100 degrees gives (100 - 40) * 0.9 = 54, and the food ends at 46. With the
        // standard 55 it is still raw, and the next such change cooks it.
        float consumed = (change.NewTemperature - TEMPERATURE_TO_START_COOKING) * PERCENTAGE_OF_EXCESS_ENERGY_TO_CONSUME;
        change.SetNewTemperature(change.NewTemperature - consumed);
        totalCookingEnergyConsumed += consumed;
        // One change can pass both thresholds: 300 degrees from raw gives 234, above 55 and 210,
        // so the food is cooked and then burned in the same call.
        if (totalCookingEnergyConsumed >= EnergyRequiredToCook && !isCooked) SetToCooked(playSound: true);
        if (totalCookingEnergyConsumed >= EnergyRequiredToBurn && !isBurned) SetToBurned(playSound: true);
        StateChanged();
    }

    private void TemperatureItem_OnChange(TemperatureItem item) => UpdateLoopingEffectState();

    /// <summary>It steams and sizzles while it is hot, burnt or not.</summary>
    private void UpdateLoopingEffectState()
    {
        // At exactly 40 the effect runs, though TakeHeat needs more than 40 to take anything.
        if (!IsActive || temperatureItem.TemperatureCelsius < TEMPERATURE_TO_START_COOKING) StopLoopingEffect();
        else if (cookingLoopingEffect == null && LoopingEffectManager.Instance && QuillfenVRSettings.Instance is { CookableItemIsHotEffect: { } effect })
            cookingLoopingEffect = LoopingEffectManager.Instance.PlayEffect(effect, Transform);
    }

    private void StopLoopingEffect()
    {
        // The handle is cleared even when no manager is left, so a later heating can start a new
        // effect.
        if (cookingLoopingEffect != null) LoopingEffectManager.Instance?.StopEffect(cookingLoopingEffect);
        cookingLoopingEffect = null;
    }

    // ---- done, and overdone ----
    public void SetToCooked(bool playSound)
    {
        // Food that is cooked by force at a total of 10 is raised to 55, so it loads as cooked. A
        // higher total stays.
        totalCookingEnergyConsumed = MathF.Max(totalCookingEnergyConsumed, EnergyRequiredToCook);
        if (isCooked) return;

        // Set before ShowDoneness, which reads it, and before the event, so that a listener
        // calling back in returns at the check above.
        isCooked = true;
        ShowDoneness();
        WorldItem.Report(WorldEvents.COOKED);
        OnCooked?.Invoke(this);
        if (playSound) PlaySound(cookableAudio?.GetCookedSound());
        PlayEffect(QuillfenVRSettings.Instance?.CookableItemBecameCookedEffect, mute: !playSound);
        WorldItem.SetNameAffix(new AffixAndType("Cooked", NameAffixes.CookState), this);
        StateChanged();
    }

    public void SetToBurned(bool playSound)
    {
        if (isBurned) return;

        if (!isCooked) SetToCooked(playSound: true);
        // From here on ShowDoneness picks the burned look, as it asks for isBurned first.
        isBurned = true;
        totalCookingEnergyConsumed = MathF.Max(totalCookingEnergyConsumed, EnergyRequiredToBurn);
        ShowDoneness();
        WorldItem.Report(WorldEvents.BURNED);
        OnBurned?.Invoke(this);
        if (playSound) PlaySound(cookableAudio?.GetBurntSound());
        WorldItem.SetNameAffix(new AffixAndType("Burnt", NameAffixes.CookState), this);
        PlayEffect(QuillfenVRSettings.Instance?.CookableItemBecameBurnedEffect, mute: !playSound);
        StateChanged();
    }

    /// <summary>For food whose own colour has changed since it was done.</summary>
    public void ShowDoneness()
    {
        // Burned food has isCooked set too, so this test must come first.
        if (isBurned) ApplyLook(customBurnedMaterial, burnedTint, static r => r.burnedMesh, "burned state");
        else if (isCooked) ApplyLook(customCookedMaterial, cookedTint, static r => r.cookedMesh, "cook state.");
    }

    private void ApplyLook(Material material, Color tint, Func<CookableMeshReplacement, Mesh> becomes, string what)
    {
        // A custom material wins over a colour. Without one, the tint is multiplied with the
        // colorable item's default colour, so the burned tint does not build on the cooked one.
        if (material != null)
        {
            foreach (var renderer in meshCache.MeshRenderers)
                if (!excludeRenderers.Contains(renderer)) renderer.SharedMaterial = material;
        }
        else if (WorldItem.GetPropertyItem<ColorableItem>() is { } colorable) colorable.ChangeColor(colorable.DefaultColor * tint);
        else Log.Error($"CookableItem has no custom materials and no colorable item, won't visually reflect {what}", this);

        // The earlier override goes before OverallColor is read, so the new tint does not multiply
        // the one set here before.
        WorldItem.RemoveOverrideColor(this);
        WorldItem.AddOverrideColor(WorldItem.OverallColor * tint, this);

        // By the first meshes: the second change must find what the first one has replaced.
        foreach (var replacement in meshReplacements)
        {
            // Without a mesh for this state the renderer keeps what it shows, which may be the
            // cooked mesh on burned food.
            if (becomes(replacement).Alive is not { } mesh) continue;

            for (int i = 0; i < originalMeshes.Length; i++)
                if (originalMeshes[i] == replacement.originalMesh) meshCache.MeshRenderers[i].Mesh = mesh;
        }
    }

    private void PlaySound(SoundClip clip)
    {
        if (clip != null) AudioManager.Instance?.Play(clip, Transform, SharedRandom.Range(0.7f, 1f), SharedRandom.Range(0.8f, 1.2f));
    }

    private void PlayEffect(OneShotEffect effect, bool mute)
    {
        // A silent change of state still plays its effect, with only the mute flag set.
        if (effect != null) OneShotEffectManager.Instance?.PlayEffect(effect, Transform.Position, Transform.Rotation, mute);
    }
}
