/*
 * Starts a timed burst of particles, sound and an optional scene object when the player swallows
 * something listed in worldItemDataCollection. The MouthController above it reports food and
 * fluid: matching food starts the effect at once, while fluid is counted until
 * numFluidUnitsToActivate is reached. Both ways lead to InitEffect, which sets IsEffectInProgress
 * and has TimeManager call EffectComplete after the chosen duration. Until then the two handlers
 * ignore what is swallowed.
 */
namespace QuillfenVR;

/// <summary>What happens to the player who has eaten up certain food, or drunk enough of certain drinks.</summary>
public class ItemConsumptionEffect : Component
{
    [Authored] private WorldItemDataCollection worldItemDataCollection;

    /// <summary>Millilitres, after the first good sip.</summary>
    [Authored] private int numFluidUnitsToActivate = 1;
    [Authored] private ParticleSystem[] particleEffects = [];

    /// <summary>They take the colour of what was eaten.</summary>
    [Authored] private ParticleSystem[] coloredParticleEffects = [];
    [Authored] private SoundClip[] customConsumptionAudioClip = [];

    /// <summary>Reported about nothing in particular.</summary>
    [Authored] private string eventToFire = "";
    [Authored] private SceneObject activateDuringEffect;

    /// <summary>Seconds; otherwise as long as its particles.</summary>
    [Authored] private float effectDurationOverride;

    private MouthController mouthController;
    private ElementSequence<SoundClip> sounds;
    /// <summary>
    /// Shared by the listed fluids, so two sips of one and one of another make three. It goes back
    /// to zero when a drink starts the effect.
    /// </summary>
    private int currentNumFluidUnitsConsumed;

    public event Action<ItemConsumptionEffect> OnEffectActivated = delegate { };
    public event Action<ItemConsumptionEffect> OnEffectDeactivated = delegate { };

    public bool IsEffectInProgress { get; private set; }

    protected override void OnCreated()
    {
        mouthController = GetAbove<MouthController>();
        sounds = new(customConsumptionAudioClip);
        if (activateDuringEffect != null) activateDuringEffect.SetActive(false);
    }

    protected override void OnEnabled()
    {
        // Needs the controller that OnCreated has looked up. OnDisabled takes the same handlers
        // off again, otherwise enabling twice would make one sip count twice.
        mouthController.OnEdibleItemConsumed += MouthController_OnEdibleItemConsumed;
        mouthController.OnFluidConsumed += MouthController_OnFluidConsumed;
    }

    protected override void OnDisabled()
    {
        mouthController.OnEdibleItemConsumed -= MouthController_OnEdibleItemConsumed;
        mouthController.OnFluidConsumed -= MouthController_OnFluidConsumed;
    }

    private void MouthController_OnEdibleItemConsumed(EdibleItem edible)
    {
        if (IsEffectInProgress) return;

        var eaten = edible.WorldItem;
        foreach (var kind in worldItemDataCollection.Collection)
        {
            // Food matches by its own kind or by what it contains at any depth, so a listed
            // filling in an unlisted dish is enough. The first match returns, and food that fits
            // two kinds still starts one effect.
            if (!eaten.Data.IsConsideredAs(kind)
                && !(eaten.GetPropertyItem<ContentsItem>() is { } contents && contents.DoesContainAllItemsRecursive([kind])))
            {
                continue;
            }

            InitEffect(eaten.OverallColor);
            return;
        }
    }

    private void MouthController_OnFluidConsumed(WorldItemData fluid)
    {
        // The order matters: a sip during the effect, or of an unlisted fluid, stops before the
        // increment and isn't counted. With a threshold of 3, two sips bring the counter to 1 and
        // 2 and return; the third makes 3 < 3 false and goes on.
        if (IsEffectInProgress || !worldItemDataCollection.Collection.Contains(fluid) || ++currentNumFluidUnitsConsumed < numFluidUnitsToActivate) return;

        currentNumFluidUnitsConsumed = 0;
        InitEffect(fluid.OverallColor);
    }

    public void InitEffect(Color color)
    {
        IsEffectInProgress = true;
        OnEffectActivated(this);
        float duration = 0f;
        foreach (var particles in coloredParticleEffects) particles.Color = color;
        foreach (var particles in particleEffects.Concat(coloredParticleEffects))
        {
            particles.Play();
            // The longest system decides: 2 and 5 seconds give 5. An override above zero replaces
            // this below, even when it is shorter.
            duration = MathF.Max(duration, particles.Duration);
        }
        if (activateDuringEffect != null) activateDuringEffect.SetActive(true);
        if (customConsumptionAudioClip.Length > 0) mouthController.PlayOtherMouthSounds(sounds.GetNext());
        TimeManager.Invoke(EffectComplete, effectDurationOverride > 0f ? effectDurationOverride : duration);
        if (eventToFire.Length > 0) WorldEventsManager.Instance.EventOccurredNoItem(eventToFire);
    }

    private void EffectComplete()
    {
        // Cleared before the listeners are told, so they already see the effect as over.
        IsEffectInProgress = false;
        if (activateDuringEffect != null) activateDuringEffect.SetActive(false);
        OnEffectDeactivated(this);
    }
}
