/*
 * Pumps up an item on a holder until it bursts into others. Attaching an item sets attachedItem,
 * and from then on OnFrame leaks pressure, adds the pump's strokes and scales the holder. At full
 * pressure a kind with a setting goes to Pop, which destroys it and spawns the first result;
 * OnFrame or a save spawns the rest. Taking the item off early starts Shrink. Detaching clears
 * attachedItem and pressure, and Pop relies on that handler, too.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>Pump, and the thing under the dome swells until it pops into many. Pressure leaks away, faster while the door is open.</summary>
public class FlavorEnhancingMachineController : Component
{
    private const float LeakOfOpenDoor = 3f, ShrinkPace = 5f, ResultSpread = 0.1f;

    /// <summary>One for each kind that pops. The others only swell.</summary>
    [Authored] private FlavorEnhancableItemSetting[] flavorEnhancingItemSettings = [];
    [Authored] private float maxInflateSize = 2f;
    [Authored] private AttachPoint itemAttachPoint;

    /// <summary>Shut at its lower end.</summary>
    [Authored] private GrabbableHinge popcornDoor;
    [Authored] private GrabbableSlider pump;

    /// <summary>What a whole stroke adds, and what is lost in a second.</summary>
    [Authored] private float inflationScale = 0.3f, inflationDecay = 0.5f;
    [Authored] private ParticleSystem genericExplodeParticle;
    [Authored] private Transform spawnResultAt;
    [Authored] private SoundClip audioOnEnhance;

    private readonly Dictionary<WorldItemData, FlavorEnhancableItemSetting> flavorEnhancingDictionary = [];
    private AttachItem attachedItem;
    private FlavorEnhancableItemSetting popping;
    private float pressure, lastStroke;
    private int leftToSpawn;

    /// <summary>0 to 1.</summary>
    public float Pressure => pressure;

    // ---- life ----
    protected override void OnCreated()
    {
        // The first setting for a kind counts; a later one is logged and passed over.
        foreach (var setting in flavorEnhancingItemSettings)
            if (!flavorEnhancingDictionary.TryAdd(setting.ItemData, setting)) Log.Error($"{Name} has more than one setting for {setting.ItemData}", this);
    }

    protected override void OnEnabled()
    {
        itemAttachPoint.OnChildAttached += Holder_OnChildAttached;
        itemAttachPoint.OnChildDetached += Holder_OnChildDetached;
        SaveStateManager.Instance?.OnPreprocessSave += WillSave;
    }

    protected override void OnDisabled()
    {
        itemAttachPoint.OnChildAttached -= Holder_OnChildAttached;
        itemAttachPoint.OnChildDetached -= Holder_OnChildDetached;
        SaveStateManager.Instance?.OnPreprocessSave -= WillSave;
    }

    /// <summary>A saved game has all that it pops into.</summary>
    private void WillSave(ProposedSave save)
    {
        while (leftToSpawn > 0) SpawnOne();
    }

    // ---- pressure ----
    private void Holder_OnChildAttached(AttachPoint holder, Attachment attachment)
    {
        attachedItem = holder.FirstAttachedItem;
        // OnFrame does not follow the pump without an item. Had it gone from 0.9 to 0.1 meanwhile,
        // an old value here would give the newcomer 0.8 * 0.3 = 0.24 at once.
        lastStroke = pump.NormalizedAxisValue;
    }

    private void Holder_OnChildDetached(AttachPoint holder, Attachment attachment)
    {
        // Off the holder the item no longer follows the holder's scale, so it is shrunk by itself,
        // starting from the pressure before that is cleared.
        if (pressure > 0f && attachedItem && IsActive) Start(Shrink(attachedItem.Transform, pressure));
        attachedItem = null;
        pressure = 0f;
        ApplyPressureToItem(0f);
    }

    public void ApplyPressureToItem(float amount) => itemAttachPoint.Transform.LocalScale = Vector3.One * SizeAt(amount);

    /// <summary>
    /// Pressure 0.5 with a limit of 2 gives 1.5 times the size; above 1 it grows no further.
    /// </summary>
    private float SizeAt(float amount) => 1f + ((maxInflateSize - 1f) * Maths.Clamp01(amount));

    protected override void OnFrame()
    {
        if (leftToSpawn > 0) SpawnOne();
        itemAttachPoint.Enabled = !popcornDoor.IsLowerLocked; // nothing gets there through the glass
        if (attachedItem == null) return;

        // Checked before the leak, so a stroke that reached 1 in the last frame still counts. A
        // kind without a setting is capped at 1 below and can be kept swollen by more pumping.
        if (pressure >= 1f && flavorEnhancingDictionary.TryGetValue(attachedItem.WorldItem.Data, out popping))
        {
            Pop();
            return;
        }
        pressure = MathF.Min(pressure, 1f);
        ApplyPressureToItem(pressure);
        // With the default values a second costs 0.5, or 1.5 with the door open. A whole push made
        // in 0.2 seconds behind a shut door thus gains 0.3 - 0.1 = 0.2.
        pressure = MathF.Max(pressure - (inflationDecay * (popcornDoor.IsLowerLocked ? 1f : LeakOfOpenDoor) * Time.Delta), 0f);
        float stroke = pump.NormalizedAxisValue;
        // A falling value is the push; drawing the pump back adds nothing.
        if (stroke < lastStroke) pressure += (lastStroke - stroke) * inflationScale;
        lastStroke = stroke;
    }

    /// <summary>Taken off early, it gets back to its size.</summary>
    private IEnumerator Shrink(Transform item, float amount)
    {
        try
        {
            while (amount > 0f && item)
            {
                // With the default decay this is 2.5 in a second, so full pressure is gone in 0.4
                // seconds.
                amount -= ShrinkPace * inflationDecay * Time.Delta;
                item.LocalScale = Vector3.One * SizeAt(amount);
                yield return null;
            }
        }
        finally
        {
            if (item) item.LocalScale = Vector3.One;
        }
    }

    // ---- pop ----
    private void Pop()
    {
        // The detach handler clears attachedItem, so the item is kept here. Pressure is zeroed
        // first, or that handler would start a Shrink on an item about to be destroyed.
        var item = attachedItem;
        pressure = 0f;
        itemAttachPoint.ForceDetachChildren(playEffects: true);
        (popping.OptionalParticleOnEnhance != null ? popping.OptionalParticleOnEnhance : genericExplodeParticle).Play();
        Destroy(item.SceneObject);
        if (audioOnEnhance != null) AudioManager.Instance?.Play(audioOnEnhance, itemAttachPoint.Transform.Position, 1f, 0.5f);
        // With 3, one appears now and the other two in the next frames, one in each.
        leftToSpawn = popping.NumberToSpawn;
        SpawnOne();
    }

    private void SpawnOne()
    {
        leftToSpawn--;
        SpawnUtils.SpawnFromTemplate(
            popping.ItemToSpawnWhenEnhanced,
            spawnResultAt.Position + (SharedRandom.InsideSphere * ResultSpread),
            SharedRandom.Rotation,
            this.GetTransientSceneRoot());
    }
}

/// <summary>What one kind pops into.</summary>
public class FlavorEnhancableItemSetting
{
    [Authored] private WorldItemData itemData;
    [Authored] private SceneObject itemToSpawnWhenEnhanced;
    [Authored] private ParticleSystem optionalParticleOnEnhance;
    [Authored] private int numberToSpawn = 1;

    public WorldItemData ItemData => itemData;
    public SceneObject ItemToSpawnWhenEnhanced => itemToSpawnWhenEnhanced;
    public ParticleSystem OptionalParticleOnEnhance => optionalParticleOnEnhance;
    public int NumberToSpawn => numberToSpawn;
}
